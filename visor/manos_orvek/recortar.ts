// Cuts the triangles of some bones out of a skinned mesh, as a plain mesh in the rest pose.
import { BufferAttribute, BufferGeometry, type SkinnedMesh, type Vector3 } from 'three'

/** What a vertex keeps, and how many of its numbers. */
const ATRIBUTOS = { position: 3, uv: 2, color: 3 } as const

/**
 * The triangles of which at least `minimo` corners hang on one of `huesos`, with `origen` as their new origin; null
 * when there is none. A corner belongs to the first of its bones, whatever that one's weight.
 */
export function recortar(
  { geometry }: SkinnedMesh,
  huesos: readonly number[],
  origen: Vector3,
  minimo: 2 | 3,
): BufferGeometry | null {
  const { index } = geometry
  // A model from outside may have neither.
  if (!geometry.hasAttribute('position') || !geometry.hasAttribute('skinIndex')) return null
  const de = geometry.getAttribute('skinIndex')
  const n = index ? index.count : de.count
  const quedan: number[] = []
  for (let i = 0; i + 2 < n; i += 3) {
    let suyos = 0
    for (let k = i; k < i + 3; k++) if (huesos.includes(de.getX(index ? index.getX(k) : k))) suyos++
    if (suyos >= minimo) for (let k = i; k < i + 3; k++) quedan.push(index ? index.getX(k) : k)
  }
  if (!quedan.length) return null

  const geo = new BufferGeometry()
  for (const [nombre, largo] of Object.entries(ATRIBUTOS)) {
    if (!geometry.hasAttribute(nombre)) continue
    const viejo = geometry.getAttribute(nombre)
    const nuevo = new Float32Array(quedan.length * largo)
    for (let i = 0; i < quedan.length; i++)
      for (let k = 0; k < largo; k++) nuevo[i * largo + k] = viejo.getComponent(quedan[i], k)
    geo.setAttribute(nombre, new BufferAttribute(nuevo, largo))
  }
  geo.translate(-origen.x, -origen.y, -origen.z)
  geo.computeVertexNormals()
  return geo
}
