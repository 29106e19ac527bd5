// Every pass of a frame works out the bones of whom it draws. They are sent to the graphics card only when they have
// moved since the last time.
import { type DataTexture, Matrix4, Skeleton } from 'three'
import { CASCO, CUENTA } from './interruptores'

interface Subida {
  /** Bones of this pass. */
  nuevas: Float32Array
  /** What was sent last, and its version then: others may mark it, too. */
  textura: DataTexture | null
  version: number
}
const subidas = new WeakMap<Skeleton, Subida>()
const SIN_HUESO = new Matrix4()
const m = new Matrix4()

function iguales(a: Float32Array, b: Float32Array, n: number): boolean {
  for (let i = 0; i < n; i++) if (a[i] !== b[i]) return false
  return true
}

function actualizar(e: Skeleton, textura: DataTexture): void {
  const { bones, boneInverses } = e
  const n = bones.length * 16
  let s = subidas.get(e)
  if (!s || s.nuevas.length < n) {
    s = { nuevas: new Float32Array(n), textura: null, version: 0 }
    subidas.set(e, s)
  }
  for (let i = 0; i < bones.length; i++)
    m.multiplyMatrices(bones[i]?.matrixWorld ?? SIN_HUESO, boneInverses[i]).toArray(s.nuevas, i * 16)
  const puestas = e.boneMatrices
  if (!puestas) return
  if (s.textura === textura && s.version === textura.version && iguales(s.nuevas, puestas, n)) {
    CUENTA.huesosIguales++
    return
  }
  puestas.set(s.nuevas.length > n ? s.nuevas.subarray(0, n) : s.nuevas)
  textura.needsUpdate = true
  s.textura = textura
  s.version = textura.version
  CUENTA.huesosSubidos++
}

/** Skeletons with an `update` of their own stay as they are. */
export function engancharEsqueletos(): void {
  const antes = Skeleton.prototype.update
  Skeleton.prototype.update = function () {
    const { boneTexture } = this
    if (boneTexture && CASCO.huesos) {
      actualizar(this, boneTexture)
      return
    }
    const s = subidas.get(this)
    if (s) s.textura = null
    antes.call(this)
  }
}
