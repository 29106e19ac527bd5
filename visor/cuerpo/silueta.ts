// A character's shape for the shadow maps: all of his vertices, each with the one bone that moves it.
import { type BufferGeometry, type Matrix4, Vector3 } from 'three'

/** Numbers of a vertex: where it is at rest, and its bone. */
export const PUNTO = 4
/** Numbers of a bone's box: where the bone's matrix begins, the box's middle, half its size. */
const CAJA = 7

export interface Silueta {
  puntos: Float32Array
  /** A box round the vertices of each bone, at rest. */
  cajas: Float32Array
  /** So many bones are read. */
  huesos: number
}

/** Null when a vertex hangs on several bones. `ligar` leads from the mesh to the bones at rest. */
export function hacerSilueta({ attributes }: BufferGeometry, ligar: Matrix4): Silueta | null {
  const { position, skinIndex, skinWeight } = attributes
  const puntos = new Float32Array(position.count * PUNTO)
  const porHueso = new Map<number, { min: Vector3; max: Vector3 }>()
  const v = new Vector3()
  for (let i = 0; i < position.count; i++) {
    if (skinWeight.getX(i) < 0.999) return null
    const hueso = skinIndex.getX(i)
    v.fromBufferAttribute(position, i).applyMatrix4(ligar)
    v.toArray(puntos, i * PUNTO)
    puntos[i * PUNTO + 3] = hueso
    const c = porHueso.get(hueso)
    c?.min.min(v)
    c?.max.max(v)
    if (!c) porHueso.set(hueso, { min: v.clone(), max: v.clone() })
  }
  const cajas = [...porHueso].flatMap(([hueso, { min, max }]) => {
    const medio = min.clone().add(max).multiplyScalar(0.5)
    return [hueso * 16, ...medio, ...max.sub(medio)]
  })
  return { puntos, cajas: Float32Array.from(cajas), huesos: Math.max(...porHueso.keys()) + 1 }
}

/**
 * Writes how far a character with these bones reaches in another space, which `a` leads to from the world. False when
 * they are nowhere.
 */
export function extremosEn(
  { cajas }: Silueta,
  huesos: Float32Array,
  { elements: a }: Matrix4,
  min: Vector3,
  max: Vector3,
): boolean {
  for (let eje = 0; eje < 3; eje++) {
    const ax = a[eje]
    const ay = a[eje + 4]
    const az = a[eje + 8]
    let bajo = Number.POSITIVE_INFINITY
    let alto = Number.NEGATIVE_INFINITY
    for (let i = 0; i < cajas.length; i += CAJA) {
      const k = cajas[i]
      const x = ax * huesos[k] + ay * huesos[k + 1] + az * huesos[k + 2]
      const y = ax * huesos[k + 4] + ay * huesos[k + 5] + az * huesos[k + 6]
      const z = ax * huesos[k + 8] + ay * huesos[k + 9] + az * huesos[k + 10]
      const origen = ax * huesos[k + 12] + ay * huesos[k + 13] + az * huesos[k + 14]
      const medio = x * cajas[i + 1] + y * cajas[i + 2] + z * cajas[i + 3] + origen
      const mitad = Math.abs(x) * cajas[i + 4] + Math.abs(y) * cajas[i + 5] + Math.abs(z) * cajas[i + 6]
      bajo = Math.min(bajo, medio - mitad)
      alto = Math.max(alto, medio + mitad)
    }
    min.setComponent(eje, bajo + a[eje + 12])
    max.setComponent(eje, alto + a[eje + 12])
  }
  return Number.isFinite(min.x + min.y + min.z + max.x + max.y + max.z)
}
