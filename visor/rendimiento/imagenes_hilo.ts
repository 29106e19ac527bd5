// Beside the page: decodes the pictures of models, and puts those together that share an atlas.
import { copiar } from './copiar'
import type { Pedido, Respuesta } from './imagenes'
import { Lector } from './lector'

/** The worker's side of the global scope. */
declare function postMessage(m: Respuesta, entrega?: Transferable[]): void

let lector: Lector | null = null
/** RGBA of the pictures that a canvas could read, by their numbers. */
const leidas = new Map<number, Uint8Array>()

async function abrir(n: number, bytes: ArrayBuffer, tipo: string): Promise<void> {
  const imagen = await createImageBitmap(new Blob([bytes], { type: tipo }), {
    premultiplyAlpha: 'none',
    colorSpaceConversion: 'none',
  })
  lector ??= new Lector(new OffscreenCanvas(64, 64).getContext('2d', { willReadFrequently: true }))
  const texeles = lector.leer(imagen, imagen)
  if (texeles) leidas.set(n, texeles)
  postMessage({ n, imagen, leida: texeles !== null }, [imagen])
}

function armar(n: number, { W, H, piezas }: Extract<Pedido, { piezas: unknown }>): void {
  const datos = new Uint8Array(W * H * 4)
  const palabras = new Uint32Array(datos.buffer)
  for (const p of piezas) {
    const bytes = typeof p.de === 'number' ? leidas.get(p.de) : p.de
    if (!bytes) throw new Error('forgotten')
    copiar(palabras, W, p, bytes)
  }
  postMessage({ n, datos }, [datos.buffer])
}

addEventListener('message', async ({ data: m }: MessageEvent<Pedido>) => {
  try {
    if ('bytes' in m) await abrir(m.n, m.bytes, m.tipo)
    else if ('piezas' in m) armar(m.n, m)
    else leidas.clear()
  } catch {
    // The page does it itself, and meets the reason.
    postMessage({ n: m.n })
  }
})
