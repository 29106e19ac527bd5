// Whether all that a geometry draws lies in one plane and faces the same way.
import { type BufferAttribute, type BufferGeometry, InterleavedBufferAttribute, Vector3 } from 'three'

/** A shorter normal is that of a triangle without an area, which draws nothing. */
const NADA = 1e-12
/**
 * Cosine of the largest angle allowed between two normals, about 0.08 degrees.
 */
const PARALELA = 1 - 1e-6
/** Distance from the plane, as a part of the largest coordinate. */
const HOLGURA = 1e-5

type Atributo = BufferAttribute | InterleavedBufferAttribute
/**
 * Interleaved attributes share one buffer, and the version that counts changes is kept there.
 */
const versionDe = (t: Atributo): number =>
  t instanceof InterleavedBufferAttribute ? t.data.version : t.version

const a = new Vector3()
const b = new Vector3()
const c = new Vector3()
const ab = new Vector3()
const normal = new Vector3()
const primera = new Vector3()

/**
 * The first triangle that has an area sets the plane, `primera` and `d`; each later one must face
 * the same way and lie in it. Without such a triangle the answer is true.
 */
function medir(pos: Atributo, indice: BufferAttribute | null): boolean {
  let escala = 0
  for (let i = 0; i < pos.count; i++)
    escala = Math.max(escala, Math.abs(pos.getX(i)), Math.abs(pos.getY(i)), Math.abs(pos.getZ(i)))
  const lejos = Math.max(1e-6, escala * HOLGURA)
  let d: number | null = null
  // Written as a negated `<=` so that a NaN coordinate counts as outside.
  const fuera = (p: Vector3): boolean => !(Math.abs(primera.dot(p) - (d ?? 0)) <= lejos)
  const n = indice?.count ?? pos.count
  for (let i = 0; i + 2 < n; i += 3) {
    a.fromBufferAttribute(pos, indice ? indice.getX(i) : i)
    b.fromBufferAttribute(pos, indice ? indice.getX(i + 1) : i + 1)
    c.fromBufferAttribute(pos, indice ? indice.getX(i + 2) : i + 2)
    // The length of this product is twice the triangle's area. Its sign doesn't matter, as normals
    // are compared with one another alone.
    normal.subVectors(c, b).cross(ab.subVectors(b, a))
    const largo = normal.length()
    if (largo < NADA) continue
    normal.divideScalar(largo)
    if (d === null) {
      primera.copy(normal)
      d = primera.dot(a)
    } else if (!(normal.dot(primera) >= PARALELA) || fuera(a) || fuera(b) || fuera(c)) return false
  }
  return true
}

interface Medida {
  pos: Atributo
  indice: BufferAttribute | null
  versionPos: number
  versionIndice: number
  plana: boolean
}
/**
 * Weak keys let a discarded geometry go together with its measurement.
 */
const medidas = new WeakMap<BufferGeometry, Medida>()

/**
 * Measures again when the attribute, the index or one of their versions differs from the last
 * call; writing to the array without `needsUpdate` goes unnoticed. Morph targets count as not
 * flat.
 */
export function esPlana(g: BufferGeometry): boolean {
  const pos: Atributo | undefined = g.attributes.position
  if (!pos || pos.itemSize < 3) return false
  const { index: indice } = g
  const versionPos = versionDe(pos)
  const versionIndice = indice?.version ?? 0
  let m = medidas.get(g)
  if (
    m?.pos !== pos ||
    m.indice !== indice ||
    m.versionPos !== versionPos ||
    m.versionIndice !== versionIndice
  ) {
    m = {
      pos,
      indice,
      versionPos,
      versionIndice,
      plana: !Object.keys(g.morphAttributes).length && medir(pos, indice),
    }
    medidas.set(g, m)
  }
  return m.plana
}
