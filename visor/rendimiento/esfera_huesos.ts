// Bounds that follow a character's pose. Every vertex hangs on one bone, so a sphere round the bones, widened by how
// far their vertices reach, always holds the mesh.
import { type BufferGeometry, Matrix4, type Object3D, type SkinnedMesh, Sphere, Vector3 } from 'three'
import { posturaDe } from './esqueleto'

interface Hueso {
  indice: number
  reposo: Vector3
  /** Farthest vertex from the bone's rest position, metres. */
  margen: number
}

const datos = new WeakMap<object, Hueso[] | null>()
const v = new Vector3()
const m = new Matrix4()
const ancla = new Vector3()

/** The one bone that moves a vertex, or −1. */
function unico(pesos: BufferGeometry['attributes'][string], indices: typeof pesos, i: number): number {
  let hueso = -1
  for (let c = 0; c < pesos.itemSize; c++) {
    const w = pesos.getComponent(i, c)
    if (w > 0.999 && hueso < 0) hueso = indices.getComponent(i, c)
    else if (w > 0.001) return -1
  }
  return hueso
}

function medir(malla: SkinnedMesh): Hueso[] | null {
  const { geometry: g, skeleton, bindMatrix } = malla
  const { position, skinIndex, skinWeight } = g.attributes
  if (!position || !skinIndex || !skinWeight || !skeleton || Object.keys(g.morphAttributes).length)
    return null
  const huesos = new Map<number, Hueso>()
  for (let i = 0; i < position.count; i++) {
    const indice = unico(skinWeight, skinIndex, i)
    const inversa = skeleton.boneInverses[indice]
    if (!inversa) return null
    let h = huesos.get(indice)
    if (!h) {
      const reposo = new Vector3().setFromMatrixPosition(m.copy(inversa).invert())
      h = { indice, reposo, margen: 0 }
      huesos.set(indice, h)
    }
    const d = v.fromBufferAttribute(position, i).applyMatrix4(bindMatrix).distanceTo(h.reposo)
    if (d > h.margen) h.margen = d
  }
  return [...huesos.values()]
}

/** Null when a vertex hangs on several bones. Copies of a character share their vertices, and so this. */
export function datosHuesos(malla: SkinnedMesh): Hueso[] | null {
  const { position } = malla.geometry.attributes
  if (!position) return null
  let d = datos.get(position)
  if (d === undefined) datos.set(position, (d = medir(malla)))
  return d
}

/**
 * From the first bone to the farthest vertex, however the bones turn, in the space in which that bone stands. Without
 * end when they don't all hang on it.
 */
export function alcanceDe(malla: SkinnedMesh): number {
  const { bones, boneInverses } = malla.skeleton
  const [primero] = bones
  const reposo = new Map<Object3D | null, Vector3>(
    bones.map((h, i) => [h, new Vector3().setFromMatrixPosition(m.copy(boneInverses[i]).invert())]),
  )
  let lejos = 0
  for (const { indice, margen } of datosHuesos(malla) ?? []) {
    let d = margen
    for (let h: Object3D = bones[indice]; h !== primero; ) {
      const base = h.parent && reposo.get(h.parent)
      if (!h.parent || !base) return Number.POSITIVE_INFINITY
      d += reposo.get(h)?.distanceTo(base) ?? 0
      h = h.parent
    }
    lejos = Math.max(lejos, d)
  }
  primero.updateMatrix()
  return lejos * m.multiplyMatrices(primero.matrix, boneInverses[0]).getMaxScaleOnAxis()
}

const min = new Vector3()
const max = new Vector3()

/** In its mesh's own space; worked out anew whenever its centre is read, which goes before its radius. */
export class EsferaHuesos extends Sphere {
  private readonly centro = new Vector3()
  private readonly anclas: Vector3[]
  private readonly margenes: Float64Array
  // The base class has a plain member of this name, which it sets when it is made.
  static {
    Object.defineProperty(EsferaHuesos.prototype, 'center', {
      get(this: EsferaHuesos) {
        return this.calcular()
      },
      set() {},
    })
  }

  /** For which pose and place it was worked out. */
  private postura = 0
  private readonly lugar = new Matrix4()

  constructor(private readonly malla: SkinnedMesh) {
    super()
    const n = datosHuesos(malla)?.length ?? 0
    this.anclas = Array.from({ length: n }, () => new Vector3())
    this.margenes = new Float64Array(n)
  }

  private sinFin(): Vector3 {
    this.radius = Number.POSITIVE_INFINITY
    return this.centro.set(0, 0, 0)
  }

  private calcular(): Vector3 {
    const { malla, anclas, margenes, centro } = this
    const postura = malla.skeleton ? posturaDe(malla.skeleton) : 0
    if (postura && postura === this.postura && malla.bindMatrixInverse.equals(this.lugar)) return centro
    this.postura = postura
    this.lugar.copy(malla.bindMatrixInverse)
    const huesos = datosHuesos(malla)
    const { bones, boneInverses, boneMatrices } = malla.skeleton ?? {}
    if (!huesos?.length || !bones) return this.sinFin()
    min.setScalar(Number.POSITIVE_INFINITY)
    max.setScalar(Number.NEGATIVE_INFINITY)
    for (let i = 0; i < huesos.length; i++) {
      const { indice, reposo, margen } = huesos[i]
      const hueso = bones[indice]
      if (!hueso) return this.sinFin()
      // Followed skeletons have them worked out already.
      if (postura && boneMatrices) m.fromArray(boneMatrices, indice * 16)
      else m.multiplyMatrices(hueso.matrixWorld, boneInverses[indice])
      m.premultiply(malla.bindMatrixInverse)
      margenes[i] = margen * m.getMaxScaleOnAxis()
      anclas[i].copy(reposo).applyMatrix4(m)
      min.min(anclas[i])
      max.max(anclas[i])
    }
    centro.addVectors(min, max).multiplyScalar(0.5)
    let r = 0
    for (let i = 0; i < huesos.length; i++)
      r = Math.max(r, ancla.subVectors(anclas[i], centro).length() + margenes[i])
    this.radius = Number.isFinite(r) ? r * 1.02 + 0.02 : Number.POSITIVE_INFINITY
    return centro
  }

  /** A copied mesh is never left out by a sphere that isn't its own. */
  override clone(): this {
    return new Sphere(new Vector3(), Number.POSITIVE_INFINITY) as this
  }
}
