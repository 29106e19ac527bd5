// The models of a stage repeat their pictures, and each file brings its own copy: only the first one is decoded.
import type { Texture } from 'three'
import type { GLTFLoaderPlugin, GLTFParser } from 'three/addons/loaders/GLTFLoader.js'

interface Documento {
  textures?: { name?: string }[]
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

export const sinRepetir = (parser: GLTFParser): GLTFLoaderPlugin => ({
  name: 'HW_sin_repetir',
  loadTexture(i) {
    const clave = claveDe(parser.json, i)
    const hay = clave && pedidas.get(clave)
    if (hay) return hay
    const textura: Promise<Texture> = parser.loadTexture(i)
    if (clave) {
      pedidas.set(clave, textura)
      // A picture that failed comes as nothing; it may be whole in the next file.
      void textura.then(t => t ?? pedidas.delete(clave))
    }
    return textura
  },
})

/** With the stage. */
export const olvidarTexturas = (): void => pedidas.clear()
