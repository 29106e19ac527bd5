// What everybody who shows models shares: the page's model loader and the textures read by address.
// It stands by itself so that the loader and its users needn't import each other.
import {
  type ColorSpace,
  DefaultLoadingManager,
  LinearFilter,
  LoaderUtils,
  type MagnificationTextureFilter,
  type MinificationTextureFilter,
  NearestFilter,
  type Object3D,
  SRGBColorSpace,
  Texture,
  TextureLoader,
} from 'three'
import { GLTFLoader } from 'three/addons/loaders/GLTFLoader.js'
import { pedir } from './comun/archivo'
import { mensajeDe, registrarError } from './comun/registro'

/** An address that never leaves the page, and holds nothing. */
const NADA = 'data:,'

/**
 * A pack only brings data. Its models may name pictures and bytes on other hosts, and whoever keeps those would learn
 * who plays, and when: only what lies in the model or in the pack is loaded.
 */
export function soloDelPaquete(url: string, pagina = document.baseURI): string {
  const { protocol, href } = new URL(url, pagina)
  if (protocol === 'data:' || protocol === 'blob:' || href.startsWith(new URL('assets/', pagina).href))
    return url
  registrarError('carga', `a model asks for ${href}, which is not in the pack`)
  return NADA
}
DefaultLoadingManager.setURLModifier(url => soloDelPaquete(url))

/** Gives a fresh copy of a model; `url` is relative to `assets/`. */
export type Cargador = (url: string) => Promise<Object3D>

let cargador: Cargador | null = null

export const registrarCargador = (c: Cargador): void => {
  cargador = c
}
export const cargadorCompartido = (): Cargador | null => cargador

/** Whoever reads a model does it in here: one that is damaged or missing stays away, and the log names its file. */
export async function leyendoModelo<T>(url: string, leer: () => Promise<T>): Promise<T> {
  try {
    return await leer()
  } catch (e) {
    registrarError('carga', `no cargó el modelo ${url}: ${mensajeDe(e)}`)
    throw e
  }
}

/** Makes a model of a file's bytes, or fetches them. The loader's own download tells of a progress that nobody shows. */
export async function abrirModelo(url: string, gltf: GLTFLoader, bytes?: ArrayBuffer): Promise<Object3D> {
  const datos = bytes ?? (await pedir(url, r => r.arrayBuffer()))
  return (await gltf.parseAsync(datos, LoaderUtils.extractUrlBase(url))).scene
}

/** A model as its file has it, for whoever does without the page's loader. */
export const leerModelo = (url: string): Promise<Object3D> =>
  leyendoModelo(url, () => abrirModelo(url, new GLTFLoader()))

export interface OpcionesTextura {
  colorSpace?: ColorSpace
  mag?: MagnificationTextureFilter
  min?: MinificationTextureFilter
}

const texturas = new Map<string, Texture>()

/**
 * The one texture for an address and its filters, at once; `userData.listo` completes when the image is
 * there or has failed (then it has no image, and a later request tries again).
 */
export function texturaCompartida(url: string, op: OpcionesTextura = {}): Texture {
  const { colorSpace = SRGBColorSpace, mag = NearestFilter, min = LinearFilter } = op
  const clave = `${url}|${colorSpace}|${mag}|${min}`
  const hay = texturas.get(clave)
  if (hay) return hay
  const t = new Texture()
  t.colorSpace = colorSpace
  t.magFilter = mag
  t.minFilter = min
  t.generateMipmaps = false
  t.userData.listo = new TextureLoader().loadAsync(url).then(
    leida => {
      t.image = leida.image
      t.needsUpdate = true
      return t
    },
    () => {
      texturas.delete(clave)
      return t
    },
  )
  texturas.set(clave, t)
  return t
}
