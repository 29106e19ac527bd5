// Whole-number motion: angles in 4096ths of a turn, lengths in mm, one step each 1/30 s. Everything that an
// encounter turns, approaches or rolls for goes through these.
import { Vector3 } from 'three'
import { ANG, ratan2 } from '../comun/unidades'

export { randS, randU } from '../comun/azar'
export { ANG, FPS, MM, ratan2 } from '../comun/unidades'

/** Angles about x, y and z in 4096ths of a turn. */
export type Giro = [x: number, y: number, z: number]

/** The yaw that looks along (dx, dz), 0..4095: 0 is +z, 1024 is +x. */
export const dir4096 = (dx: number, dz: number): number => ratan2(dx, dz) & 0xfff

/** a − b the shorter way, −2047..2048. */
export function difS(a: number, b: number): number {
  const d = (((a - b) % 4096) + 4096) % 4096
  return d > 2048 ? d - 4096 : d
}

/** `desde`, told within half a turn of `hasta`. */
export function fase(desde: number, hasta: number): number {
  const d = (desde - hasta) & 0xfff
  return hasta + (d > 2048 ? d - 4096 : d)
}

/** A k-th of the way, and the rest at once when it is short. */
export function nearExp(desde: number, hasta: number, k: number): number {
  const d = hasta - desde
  return d > -k && d < k ? hasta : desde + Math.trunc(d / k)
}
export const nearExp2 = (desde: number, hasta: number): number => nearExp(desde, hasta, 2)
export const nearExp4 = (desde: number, hasta: number): number => nearExp(desde, hasta, 4)
export const nearExp8 = (desde: number, hasta: number): number => nearExp(desde, hasta, 8)
/** Angles, a quarter of the shorter way. The answer may lie outside 0..4095. */
export const nearExp4P = (desde: number, hasta: number): number => nearExp(fase(desde, hasta), hasta, 4)

export const nearSpeed = (desde: number, hasta: number, v: number): number =>
  desde < hasta ? Math.min(desde + v, hasta) : Math.max(desde - v, hasta)

/** Angles: there in `interp` more steps of this kind, each with one less. The answer may lie outside 0..4095. */
export function nearTimeP(desde: number, hasta: number, interp: number): number {
  if (interp === 0) return hasta
  const f = fase(desde, hasta)
  const k = Math.trunc(4096 / (Math.min(15, interp) + 1))
  return Math.trunc(((hasta - f) * k) / 4096) + f
}

interface XZ {
  x: number
  z: number
}
interface XYZ extends XZ {
  y: number
}

export const longXZ = ({ x, z }: XZ): number => Math.round(Math.sqrt(x * x + z * z))
export const long3 = ({ x, y, z }: XYZ): number => Math.round(Math.sqrt(x * x + y * y + z * z))

/** The vector turned about the vertical axis: (0, 0, 1) becomes (sin, 0, cos). `en` takes the answer. */
export function rotY(ang: number, { x, y, z }: XYZ, en = new Vector3()): Vector3 {
  const sen = Math.sin(ang * ANG)
  const cos = Math.cos(ang * ANG)
  return en.set(x * cos + z * sen, y, z * cos - x * sen)
}
