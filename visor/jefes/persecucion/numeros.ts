// Whole-number mathematics of a chase. Its vectors are plain records in chase millimetres, of which each covers two
// of a model's: the world of a chase is drawn at half its size. Angles are 4096ths of a turn.
import { Vector3 } from 'three'
import { ANG, MM } from '../../comun/unidades'
import { long3, ratan2 } from '../numeros'

export { randU as randRango } from '../../comun/azar'
export { rcos, rsin } from '../apoyo/numeros'
export { fase, nearExp, nearSpeed, ratan2 } from '../numeros'

/** Metres of the scene in a chase millimetre. */
export const MJ = 2 * MM

export interface V {
  x: number
  y: number
  z: number
}

/** Towards zero, which is never −0. */
export const trunc = (n: number): number => Math.trunc(n) + 0

export const V3 = (x = 0, y = 0, z = 0): V => ({ x, y, z })
export const copiar = ({ x, y, z }: V): V => ({ x, y, z })
export const sumar = (a: V, b: V): V => ({ x: a.x + b.x, y: a.y + b.y, z: a.z + b.z })
export const restar = (a: V, b: V): V => ({ x: a.x - b.x, y: a.y - b.y, z: a.z - b.z })

/** The same in place, for what runs in every step. */
export function poner(en: V, { x, y, z }: V): V {
  en.x = x
  en.y = y
  en.z = z
  return en
}
export function mover(en: V, { x, y, z }: V): V {
  en.x += x
  en.y += y
  en.z += z
  return en
}

export const largo3 = long3
/** 0 is +z, 1024 is +x. */
export const dir2 = ({ x, z }: V): number => ratan2(x, z) & 0xfff

export const aVisor = ({ x, y, z }: V, en = new Vector3()): Vector3 => en.set(x * MJ, y * MJ, z * MJ)

/** (0, 0, 1) pitched about x, then turned about y: a positive pitch looks down. */
export function dirAng(pitch: number, yaw: number, largo = 1): V {
  const llano = Math.cos(pitch * ANG) * largo
  return V3(Math.sin(yaw * ANG) * llano, -Math.sin(pitch * ANG) * largo, Math.cos(yaw * ANG) * llano)
}

/** Turned about z, then x, then y. */
export function rotar(rot: V, { x, y, z }: V): V {
  const [sx, cx] = [Math.sin(rot.x * ANG), Math.cos(rot.x * ANG)]
  const [sy, cy] = [Math.sin(rot.y * ANG), Math.cos(rot.y * ANG)]
  const [sz, cz] = [Math.sin(rot.z * ANG), Math.cos(rot.z * ANG)]
  const x1 = x * cz - y * sz
  const y1 = x * sz + y * cz
  const y2 = y1 * cx - z * sx
  const z2 = y1 * sx + z * cx
  return V3(x1 * cy + z2 * sy, y2, z2 * cy - x1 * sy)
}

/** Part n of a way that takes n + 1 such steps; 15 at most, 0 gets there at once. */
export function nearTime(desde: number, hasta: number, n: number): number {
  const pasos = Math.min(15, Math.max(0, n))
  if (pasos === 0) return hasta
  return desde + trunc(((hasta - desde) * trunc(4096 / (pasos + 1))) / 4096)
}
