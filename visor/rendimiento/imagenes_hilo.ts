// Beside the page: fetches models, decodes their pictures, and puts those together that share an atlas.
import { copiar } from './copiar'
import type { Pedido, Respuesta } from './imagenes'
import { Lector } from './lector'
import { juntarNumeros, leerGlb, type TexturaGlb } from './modelo_glb'

/** The worker's side of the global scope. */
declare function postMessage(m: Respuesta, entrega?: Transferable[]): void

let lector: Lector | null = null
/** RGBA of the pictures that a canvas could read, by their numbers. */
const leidas = new Map<number, Uint8Array>()

interface Abierta {
  imagen: ImageBitmap
  leida: boolean
}

async function decodificar(n: number, bytes: BlobPart, tipo: string): Promise<Abierta> {
  const imagen = await createImageBitmap(new Blob([bytes], { type: tipo }), {
    premultiplyAlpha: 'none',
    colorSpaceConversion: 'none',
  })
  lector ??= new Lector(new OffscreenCanvas(64, 64).getContext('2d', { willReadFrequently: true }))
  const texeles = lector.leer(imagen, imagen)
  if (texeles) leidas.set(n, texeles)
  return { imagen, leida: texeles !== null }
}

/** Pictures go as copies: WebKit empties those that are handed over. */
function entregar(m: Respuesta, suyas: readonly Abierta[], entrega: Transferable[] = []): void {
  postMessage(m, entrega)
  for (const { imagen } of suyas) imagen.close()
}

async function abrir(n: number, bytes: ArrayBuffer, tipo: string): Promise<void> {
  const abierta = await decodificar(n, bytes, tipo)
  entregar({ n, ...abierta }, [abierta])
}

/** The pictures of models, by the names under which they share them. Each goes to the page once. */
const deModelos = new Map<string, { n: number; abierta: Promise<Abierta>; enviada: boolean }>()
/** Their numbers; the page counts its own upwards. */
let ultima = 0

function deModelo(bytes: ArrayBuffer, { clave, tipo, en, largo }: TexturaGlb) {
  let una = deModelos.get(clave)
  if (!una) {
    const n = --ultima
    una = { n, abierta: decodificar(n, new Uint8Array(bytes, en, largo), tipo), enviada: false }
    deModelos.set(clave, una)
    // It may be whole in the next file.
    una.abierta.catch(() => deModelos.delete(clave))
  }
  return una
}

async function traer(n: number, url: string): Promise<void> {
  const r = await fetch(url)
  if (!r.ok) return postMessage({ n, falta: r.status })
  const bytes = await r.arrayBuffer()
  const modelo = leerGlb(bytes)
  const suyas = modelo?.texturas.map(t => deModelo(bytes, t)) ?? []
  const abiertas = await Promise.all(suyas.map(s => s.abierta)).catch(() => null)
  // With a broken picture the page goes its own way, and says what it meets there.
  if (!modelo || !abiertas) return postMessage({ n, bytes }, [bytes])
  const imagenes = suyas.flatMap((s, textura) => {
    if (s.enviada) return []
    s.enviada = true
    return { n: s.n, textura, ...abiertas[textura] }
  })
  const numeros = juntarNumeros(modelo, bytes)
  entregar({ n, modelo, numeros, imagenes }, imagenes, [numeros])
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
    else if ('url' in m) await traer(m.n, m.url)
    else if ('piezas' in m) armar(m.n, m)
    else {
      leidas.clear()
      deModelos.clear()
    }
  } catch {
    // The page does it itself, and meets the reason.
    postMessage({ n: m.n })
  }
})
