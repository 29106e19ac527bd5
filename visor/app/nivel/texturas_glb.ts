// The models of a stage repeat their pictures, and each file brings its own copy: only the first one is decoded.
import { ImageBitmapLoader, Loader, Texture } from 'three'
import type { GLTFLoaderPlugin, GLTFParser } from 'three/addons/loaders/GLTFLoader.js'
import { abrirImagen, olvidarImagenes, prepararImagenes } from '../../rendimiento'

prepararImagenes()

interface Documento {
  textures?: { name?: string; source?: number }[]
  images?: { bufferView?: number; mimeType?: string }[]
  materials?: { name?: string; pbrMetallicRoughness?: { baseColorTexture?: { index?: number } } }[]
}

/** By the name under which materials share them. */
const pedidas = new Map<string, Promise<Texture>>()

/** Half-transparent materials have pictures of their own under the same names. */
function claveDe({ textures, materials }: Documento, i: number): string | null {
  const nombre = textures?.[i]?.name
  if (!nombre) return null
  const t0 = materials?.some(
    m => m.name?.endsWith('_t0') && m.pbrMetallicRoughness?.baseColorTexture?.index === i,
  )
  return t0 ? `${nombre}#t0` : nombre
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

/** With the stage. */
export function olvidarTexturas(): void {
  pedidas.clear()
  olvidarImagenes()
}
