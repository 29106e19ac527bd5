// Joins geometries end to end, and moves their texture coordinates into an atlas.
import {
  BufferAttribute,
  BufferGeometry,
  type InterleavedBufferAttribute,
  Sphere,
  type TypedArray,
} from 'three'
import type { EnAtlas } from './atlas'

type Atributo = BufferAttribute | InterleavedBufferAttribute

const intercalado = (a: Atributo): a is InterleavedBufferAttribute => 'isInterleavedBufferAttribute' in a

/** What two geometries must have in common to be joined. */
export function firmaGeo(g: BufferGeometry): string {
  const atributos = Object.keys(g.attributes)
    .sort()
    .map(nombre => {
      const a = g.attributes[nombre]
      const partes = [nombre, a.itemSize, a.array.constructor.name, a.normalized ? 1 : 0]
      return (intercalado(a) ? [...partes, 'i'] : partes).join(':')
    })
  const morph = Object.keys(g.morphAttributes).length ? ':morph' : ''
  return `${atributos.join(',')}${g.index ? ':idx' : ':sin'}${morph}`
}

const CLASES = [Float32Array, Uint8Array, Uint16Array, Int8Array, Int16Array, Uint32Array]

function claseDe(a: TypedArray) {
  const clase = CLASES.find(c => a instanceof c)
  if (!clase) throw new Error(`attribute of ${a.constructor.name}`)
  return clase
}

function copiar(a: Atributo, destino: TypedArray, en: number): void {
  if (!intercalado(a)) {
    destino.set(a.array, en)
    return
  }
  const { array, stride } = a.data
  for (let i = 0, k = en; i < a.count; i++)
    for (let c = 0; c < a.itemSize; c++) destino[k++] = array[i * stride + a.offset + c]
}

/** One member of a joined geometry. */
export interface Miembro {
  geo: BufferGeometry
  lugar?: EnAtlas
}

/** Part of the joined index that draws one member. */
export interface Tramo {
  start: number
  count: number
}

/** The numbers of all members as one array, where they stand end to end already. */
function seguidos(miembros: readonly Miembro[], nombre: string, largo: number): TypedArray | null {
  const primero = miembros[0].geo.getAttribute(nombre)
  if (intercalado(primero)) return null
  const { buffer, byteOffset } = primero.array
  if (!(buffer instanceof ArrayBuffer)) return null
  let fin = byteOffset
  for (const { geo } of miembros) {
    const a = geo.getAttribute(nombre)
    if (!a || intercalado(a) || a.array.buffer !== buffer || a.array.byteOffset !== fin) return null
    fin += a.array.byteLength
  }
  return new (claseDe(primero.array))(buffer, byteOffset, largo)
}

const vertices = (g: BufferGeometry): number => g.getAttribute('position').count

function unirAtributo(miembros: readonly Miembro[], nombre: string, total: number): BufferAttribute {
  const primero = miembros[0].geo.getAttribute(nombre)
  const n = primero.itemSize
  for (const { geo } of miembros) {
    const a = geo.getAttribute(nombre)
    if (!a || a.itemSize !== n || a.array.constructor !== primero.array.constructor)
      throw new Error(`attribute ${nombre} differs`)
  }
  const juntos = seguidos(miembros, nombre, total * n)
  if (juntos) return new BufferAttribute(juntos, n, primero.normalized)
  const datos = new (claseDe(primero.array))(total * n)
  let en = 0
  for (const { geo } of miembros) {
    const a = geo.getAttribute(nombre)
    copiar(a, datos, en)
    en += a.count * n
  }
  return new BufferAttribute(datos, n, primero.normalized)
}

/** Texture coordinates within the atlas, and each vertex's own rectangle in it. */
function aAtlas(geo: BufferGeometry, miembros: readonly Miembro[], total: number): void {
  const uvs = new Float32Array(total * 2)
  const rects = new Uint16Array(total * 4)
  let i = 0
  for (const { geo: g, lugar } of miembros) {
    if (!lugar) throw new Error('a member without a place in the atlas')
    const { W, H, x, y, w, h } = lugar
    const uv = g.getAttribute('uv')
    for (let k = 0; k < uv.count; k++, i++) {
      uvs[i * 2] = (x + uv.getX(k) * w) / W
      uvs[i * 2 + 1] = (y + uv.getY(k) * h) / H
      rects[i * 4] = x
      rects[i * 4 + 1] = y
      rects[i * 4 + 2] = w
      rects[i * 4 + 3] = h
    }
  }
  geo.setAttribute('uv', new BufferAttribute(uvs, 2))
  geo.setAttribute('atlasRect', new BufferAttribute(rects, 4))
}

/** A sphere round the members' own; theirs stand in the files, so no vertex is read. */
function limites(geo: BufferGeometry, miembros: readonly Miembro[]): void {
  const s = new Sphere().makeEmpty()
  for (const { geo: g } of miembros) {
    if (!g.boundingSphere) g.computeBoundingSphere()
    if (g.boundingSphere) s.union(g.boundingSphere)
  }
  geo.boundingSphere = s
}

/**
 * Joins the named attributes of all members in their order. With `conIndice` every member gets its part of an
 * index, as `tramos` tells; without it, only when the first one has an index.
 */
export function unirGeos(
  miembros: readonly Miembro[],
  nombres: readonly string[],
  conIndice: boolean,
): { geo: BufferGeometry; tramos: Tramo[] } {
  const total = miembros.reduce((n, m) => n + vertices(m.geo), 0)
  const geo = new BufferGeometry()
  const enAtlas = miembros[0].lugar !== undefined
  for (const n of nombres) if (!(enAtlas && n === 'uv')) geo.setAttribute(n, unirAtributo(miembros, n, total))
  if (enAtlas) aAtlas(geo, miembros, total)
  limites(geo, miembros)

  const tramos: Tramo[] = []
  if (!conIndice && !miembros[0].geo.index) return { geo, tramos }
  const largo = miembros.reduce((n, { geo: g }) => n + (g.index?.count ?? vertices(g)), 0)
  const indice = total > 65535 ? new Uint32Array(largo) : new Uint16Array(largo)
  let start = 0
  let base = 0
  for (const { geo: g } of miembros) {
    const propio = g.index?.array
    const count = propio?.length ?? vertices(g)
    for (let i = 0; i < count; i++) indice[start + i] = base + (propio ? propio[i] : i)
    tramos.push({ start, count })
    start += count
    base += vertices(g)
  }
  geo.setIndex(new BufferAttribute(indice, 1))
  return { geo, tramos }
}
