// Which textures can move into an atlas without anybody seeing it.
import { type BufferGeometry, ClampToEdgeWrapping, type Material, type Texture } from 'three'
import { hex4, strcode } from '../comun/hash'
import { BORDE } from './borde'

/** The id of a texture by its name: the file's own when it is one, else the hash of the file's name. */
export function hashTextura(nombre: string): string | null {
  const base = nombre
    .split(/[\\/]/)
    .findLast(parte => /\.pcx$/i.test(parte))
    ?.slice(0, -4)
  if (base === undefined) return null
  return /^[0-9a-f]{4}$/.test(base) ? base : hex4(strcode(base))
}

let corren: ReadonlySet<string> = new Set()

/** Textures that the stage's actors will move, by id: they keep objects of their own. */
export function texturasQueCorren(ids: Iterable<string> = []): void {
  corren = new Set(ids)
}

export function corre(t: Texture): boolean {
  if (!corren.size) return false
  const id = hashTextura(t.name)
  return id !== null && corren.has(id)
}

export interface Tamaño {
  width: number
  height: number
}

export function tamañoDe({ image }: Texture): Tamaño | null {
  if (typeof image !== 'object' || image === null || !('width' in image && 'height' in image)) return null
  const { width, height } = image
  return typeof width === 'number' && typeof height === 'number' && width > 0 && height > 0
    ? { width, height }
    : null
}

export const mapaDe = (m: Material): Texture | null =>
  'map' in m ? ((m.map as Texture | null) ?? null) : null

/** Names of semi-transparent materials end like this. */
export const esTranslucido = (m: Material): boolean => m.transparent || /_t\d$/.test(m.name)

/** Shown as it is: not moved, repeated, turned or flipped. */
export const neutra = (t: Texture): boolean =>
  t.repeat.x === 1 &&
  t.repeat.y === 1 &&
  t.offset.x === 0 &&
  t.offset.y === 0 &&
  t.rotation === 0 &&
  t.matrixAutoUpdate &&
  !t.flipY

/** Every vertex shows a place within the texture, or within the border that it will have. */
export function uvCabe(g: BufferGeometry, t: Texture): boolean {
  const uv = g.getAttribute('uv')
  const tam = tamañoDe(t)
  if (!uv || 'isInterleavedBufferAttribute' in uv || !tam || !neutra(t)) return false
  let [u0, u1, v0, v1] = [Infinity, -Infinity, Infinity, -Infinity]
  for (let i = 0; i < uv.count; i++) {
    const u = uv.getX(i)
    const v = uv.getY(i)
    if (u < u0) u0 = u
    if (u > u1) u1 = u
    if (v < v0) v0 = v
    if (v > v1) v1 = v
  }
  const sujeta = t.wrapS === ClampToEdgeWrapping && t.wrapT === ClampToEdgeWrapping
  const mU = sujeta ? BORDE / tam.width : 0
  const mV = sujeta ? BORDE / tam.height : 0
  return u0 >= -mU && v0 >= -mV && u1 < 1 + mU && v1 < 1 + mV
}

/** Textures of one class can share an atlas. */
export const claseDe = (t: Texture): string =>
  [t.colorSpace, t.magFilter, t.minFilter, t.anisotropy].join('|')
