// Models and the pictures that lie in them: a worker fetches and decodes them and builds atlases, while the page goes
// on. Where there is none, or it fails, the page does the same itself.
import type { Texture } from 'three'
import type { Hueco } from './copiar'
import type { ModeloGlb } from './modelo_glb'

/** Bytes, or the number of a picture that the worker has read. */
export type Pieza = Hueco & { de: number | Uint8Array }

/** To the worker; without more than its number: to forget all pictures. */
export type Pedido =
  | { n: number; bytes: ArrayBuffer; tipo: string }
  | { n: number; url: string }
  | { n: number; W: number; H: number; piezas: Pieza[] }
  | { n: number }

/** A picture that no model before this one has brought. */
export interface ImagenGlb {
  n: number
  /** Its place in the model's list. */
  textura: number
  imagen: ImageBitmap
  leida: boolean
}

export interface Respuesta {
  n: number
  imagen?: ImageBitmap
  /** The worker has its bytes, too. */
  leida?: boolean
  datos?: Uint8Array<ArrayBuffer>
  /** A model's file, where the page has to read it. */
  bytes?: ArrayBuffer
  modelo?: ModeloGlb
  numeros?: ArrayBuffer
  imagenes?: ImagenGlb[]
  /** The server's answer in place of a file. */
  falta?: number
}

let hilo: Worker | null | undefined
let ultimo = 0
const esperan = new Map<number, (r: Respuesta) => void>()
const numeros = new WeakMap<Texture['source'], number>()

function abrirHilo(): Worker | null {
  if (typeof Worker === 'undefined' || typeof OffscreenCanvas === 'undefined') return null
  const w = new Worker(new URL('./imagenes_hilo.ts', import.meta.url), { type: 'module' })
  w.onmessage = ({ data }: MessageEvent<Respuesta>) => {
    esperan.get(data.n)?.(data)
    esperan.delete(data.n)
  }
  w.onerror = () => {
    hilo = null
    for (const [n, listo] of esperan) listo({ n })
    esperan.clear()
  }
  return w
}

/** Starts the worker, so that it is there when the first model comes. */
export function prepararImagenes(): void {
  if (hilo === undefined) hilo = abrirHilo()
}

type SinNumero<T> = T extends unknown ? Omit<T, 'n'> : never

function pedir(m: SinNumero<Pedido>): Promise<Respuesta> {
  prepararImagenes()
  const n = ++ultimo
  return new Promise(listo => {
    if (!hilo) return listo({ n })
    esperan.set(n, listo)
    hilo.postMessage({ ...m, n })
  })
}

/** Makes a texture of a picture, without colour conversion. Rejects when it is broken. */
export async function abrirImagen(bytes: ArrayBuffer, tipo: string, crear: (i: ImageBitmap) => Texture) {
  const { n, imagen, leida } = await pedir({ bytes, tipo })
  if (!imagen) {
    const op: ImageBitmapOptions = { premultiplyAlpha: 'none', colorSpaceConversion: 'none' }
    return crear(await createImageBitmap(new Blob([bytes], { type: tipo }), op))
  }
  const t = crear(imagen)
  if (leida) numeros.set(t.source, n)
  return t
}

/** Fetches a model. Where the answer holds none of it, the page has to do so itself. */
export const traerModelo = (url: string): Promise<Respuesta> =>
  pedir({ url: new URL(url, document.baseURI).href })

/** Tells which picture of the worker's a texture shows. */
export function anotarImagen(t: Texture, { n, leida }: ImagenGlb): void {
  if (leida) numeros.set(t.source, n)
}

/** The worker's number for a texture whose bytes it has. */
export const numeroImagen = (t: Texture): number | undefined => numeros.get(t.source)

/** An atlas as the worker puts it together; null when it can't. */
export const armarAparte = async (W: number, H: number, piezas: Pieza[]) =>
  (await pedir({ W, H, piezas })).datos ?? null

/** With the stage. */
export function olvidarImagenes(): void {
  hilo?.postMessage({ n: 0 } satisfies Pedido)
}
