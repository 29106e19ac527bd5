// The devices' arithmetic: whole angles in 4096ths of a turn, lengths in mm, dice, boxes. Rotations have the
// pitch in x (positive looks down), the heading in y, the roll in z. Results go into vectors that the caller keeps.
import { Euler, type Vector3 } from 'three'
import { ANG, ratan2 } from '../comun/unidades'

export { randS, randU } from '../comun/azar'
export { ratan2, rsin } from '../comun/unidades'
export { difAbs } from '../juego'

/** 0..4095, also for negative angles. */
export const and12 = (a: number): number => a & 4095

/** Signed turn from `a` to `b`, −2047..2048. */
export function difS(a: number, b: number): number {
  const d = and12(b - a)
  return d > 2048 ? d - 4096 : d
}

const euler = new Euler(0, 0, 0, 'YXZ')

/** The rotation in radians, as the scene composes it: roll, pitch, heading. */
export const eulerDe = ({ x, y, z }: Vector3): Euler => euler.set(x * ANG, y * ANG, z * ANG, 'YXZ')

/** Turns `v` itself. */
export const rotYXZ = (rot: Vector3, v: Vector3): Vector3 => v.applyEuler(eulerDe(rot))

/** The rotation that looks from `de` to `a`. Unless `envolver`, a pitch upwards stays negative. */
export function dirHacia(de: Vector3, a: Vector3, r: Vector3, envolver = true): Vector3 {
  const dx = a.x - de.x
  const dz = a.z - de.z
  const x = and12(ratan2(Math.round(Math.hypot(dx, dz)), a.y - de.y)) - 1024
  return r.set(envolver ? and12(x) : x, and12(ratan2(dx, dz)), 0)
}

/** `a` brought to within ±`x` of `casa`. */
export function dentroDe(casa: number, a: number, x: number): number {
  const d = difS(casa, a)
  return d > x ? and12(casa + x) : d < -x ? and12(casa - x) : a
}

/** `a` one step of 8 nearer to `casa`; there when nearer than 10. */
export function volverA(casa: number, a: number): number {
  const d = difS(casa, a)
  return d < -10 ? and12(a + 8) : d < 10 ? casa : and12(a - 8)
}

/** Boxes by their centres and half sizes. */
export const choca = (c1: Vector3, s1: Vector3, c2: Vector3, s2: Vector3): boolean =>
  Math.abs(c1.x - c2.x) <= s1.x + s2.x &&
  Math.abs(c1.y - c2.y) <= s1.y + s2.y &&
  Math.abs(c1.z - c2.z) <= s1.z + s2.z

const EJES = ['x', 'y', 'z'] as const

/** Part of the way from `a` to `b` after which it enters the box; −1 when it misses. 0 when `a` lies inside. */
export function segmentoCaja(a: Vector3, b: Vector3, c: Vector3, s: Vector3): number {
  let t0 = 0
  let t1 = 1
  for (const e of EJES) {
    const d = b[e] - a[e]
    const lejos = c[e] - a[e]
    if (Math.abs(d) < 1e-9) {
      if (Math.abs(lejos) > s[e]) return -1
      continue
    }
    const u = (lejos - s[e]) / d
    const v = (lejos + s[e]) / d
    t0 = Math.max(t0, Math.min(u, v))
    t1 = Math.min(t1, Math.max(u, v))
    if (t0 > t1) return -1
  }
  return t0
}

/** What a turn that began with so many steps covers in each: a half, a third … of the rest. */
const TIME_INV = [0, 2048, 1365, 1024, 819, 682, 585, 512, 455, 409, 372, 341, 315, 292, 273, 256]

export interface Girador {
  rot: Vector3
  turn: Vector3
  /** Steps left of a slow turn; 0 goes a quarter of the way in each. */
  interp: number
}

/** One step of the rotation towards its target. */
export function girar(g: Girador): void {
  const { rot, turn } = g
  const k = g.interp > 0 ? TIME_INV[Math.min(15, g.interp)] : 0
  for (let i = 0; i < EJES.length; i++) {
    const e = EJES[i]
    const d = difS(rot[e], turn[e])
    // Written near the target, so that the step never goes the long way round.
    const cerca = turn[e] - d
    if (k) rot[e] = cerca + Math.trunc((d * k) / 4096)
    else rot[e] = Math.abs(d) < 4 ? turn[e] : cerca + Math.trunc(d / 4)
  }
  if (k) g.interp--
  rot.x = and12(rot.x)
  rot.y = and12(rot.y)
}
