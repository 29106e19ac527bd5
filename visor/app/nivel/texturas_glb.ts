// The models of a stage repeat their pictures, and each file brings its own copy: only the first one is decoded.
import { ImageBitmapLoader, Loader, Texture } from 'three'
import type { GLTFLoaderPlugin, GLTFParser } from 'three/addons/loaders/GLTFLoader.js'
import {
  abrirImagen,
  anotarImagen,
  claveTextura,
  type ImagenGlb,
  type ModeloGlb,
  olvidarImagenes,
  prepararImagenes,
} from '../../rendimiento'
import { crearTextura } from './armar_modelo'

prepararImagenes()

interface Documento {
  textures?: { name?: string; source?: number }[]
  images?: { bufferView?: number; mimeType?: string }[]
  materials?: { name?: string; pbrMetallicRoughness?: { baseColorTexture?: { index?: number } } }[]
}

/** By the name under which materials share them. */
const pedidas = new Map<string, Promise<Texture>>()

/** Those that the worker has sent. */
const llegadas = new Map<string, Texture>()

function claveDe({ textures, materials }: Documento, i: number): string | null {
  const nombre = textures?.[i]?.name
  if (!nombre) return null
  const t0 = materials?.some(
    m => m.name?.endsWith('_t0') && m.pbrMetallicRoughness?.baseColorTexture?.index === i,
  )
  return claveTextura(nombre, t0 === true)
}

/**
 * Takes a picture straight from the file's bytes. The loader would give each one an address and fetch it from there,
 * which on a phone takes longer than the decoding.
 */
class DesdeBytes extends Loader<Texture> {
  /** Loaders with this mark are handed bytes. */
  readonly isKTX2Loader = true

  constructor(private readonly tipo: string) {
    super()
  }

  parse(bytes: ArrayBuffer, listo: (t: Texture) => void, fallo: (e: unknown) => void): void {
    abrirImagen(bytes, this.tipo, imagen => new Texture(imagen)).then(t => {
      t.needsUpdate = true
      listo(t)
    }, fallo)
  }
}

function leer(parser: GLTFParser, i: number): Promise<Texture> {
  const { textures, images }: Documento = parser.json
  const fuente = textures?.[i]?.source
  const imagen = fuente === undefined ? undefined : images?.[fuente]
  // Browsers that can't decode bitmaps this way have another loader.
  const directa = parser.textureLoader instanceof ImageBitmapLoader && imagen?.bufferView !== undefined
  return directa && fuente !== undefined
    ? parser.loadTextureImage(i, fuente, new DesdeBytes(imagen.mimeType ?? ''))
    : parser.loadTexture(i)
}

export const sinRepetir = (parser: GLTFParser): GLTFLoaderPlugin => ({
  name: 'HW_sin_repetir',
  loadTexture(i) {
    const clave = claveDe(parser.json, i)
    const hay = clave && pedidas.get(clave)
    if (hay) return hay
    const textura = leer(parser, i)
    if (clave) {
      pedidas.set(clave, textura)
      // A picture that failed comes as nothing; it may be whole in the next file.
      void textura.then(t => t ?? pedidas.delete(clave))
    }
    return textura
  },
})

/** The textures of a model that the worker has read; null when a picture is missing, which the file still has. */
export function texturasDe({ texturas }: ModeloGlb, nuevas: readonly ImagenGlb[]): Texture[] | null {
  for (const i of nuevas) {
    const suya = texturas[i.textura]
    const t = crearTextura(i.imagen, suya)
    anotarImagen(t, i)
    llegadas.set(suya.clave, t)
  }
  const todas = texturas.flatMap(t => llegadas.get(t.clave) ?? [])
  return todas.length === texturas.length ? todas : null
}

/** With the stage. */
export function olvidarTexturas(): void {
  pedidas.clear()
  llegadas.clear()
  olvidarImagenes()
}
