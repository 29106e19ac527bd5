// The game camera's arithmetic: whole millimetres, 4096ths of a turn, one step a tick, every division
// truncated. Where a value snaps and how far it moves in a tick follows from these exact roundings.
import { ANG } from '../comun/unidades'

/** Millimetres; or a rotation in 4096ths: `x` pitch, positive looks down, `y` yaw, 0 along +Z, `z` unused. */
export interface Vec {
  x: number
  y: number
  z: number
}

/** Something with a rotation and the distance from camera to target. */
export interface Giro {
  rot: Vec
  track: number
}

// Adding 0 turns −0 into 0.
const trunc = (v: number) => Math.trunc(v) + 0
const redondo = (v: number) => Math.round(v) + 0

export const vec = (x = 0, y = 0, z = 0): Vec => ({ x, y, z })

export function poner(v: Vec, x: number, y: number, z: number): void {
  v.x = x
  v.y = y
  v.z = z
}
export const copiar = (v: Vec, de: Readonly<Vec>): void => poner(v, de.x, de.y, de.z)

export const and12 = (a: number): number => a & 4095
export const s16 = (v: number): number => ((v & 0xffff) ^ 0x8000) - 0x8000
export const sat = (v: number): number => Math.min(Math.max(v, -32768), 32767)
/** In −2048..2048. */
export const ratan2 = (y: number, x: number): number => redondo(Math.atan2(y, x) / ANG)
/** Yaw of a horizontal vector. */
export const vecDir2 = (x: number, z: number): number => and12(ratan2(x, z))
/** 4096 stands for 1. */
export const rsin = (a: number): number => redondo(Math.sin(and12(a) * ANG) * 4096)
export const rcos = (a: number): number => redondo(Math.cos(and12(a) * ANG) * 4096)

/** Half of the way from `f` to `t`. */
export function nearExp2(f: number, t: number): number {
  const d = t - f
  return d > -2 && d < 2 ? t : f + trunc(d / 2)
}
/** A quarter of the way. */
export function nearExp4(f: number, t: number): number {
  const d = t - f
  return d > -4 && d < 4 ? t : f + trunc(d / 4)
}
/** The angle `f` as the number nearest to `t`, so that an approach takes the short way round. */
export function nearPhase(f: number, t: number): number {
  const d = and12(f - t)
  return t + (d > 2048 ? d - 4096 : d)
}
/** `k` 4096ths of the way; 0 arrives. */
export const nearTime = (f: number, t: number, k: number): number =>
  k === 0 ? t : f + trunc(((t - f) * k) / 4096)
/** `f` pulled along so that it never stays more than `r` behind `t`. */
export const nearRange = (f: number, t: number, r: number): number => Math.min(Math.max(f, t - r), t + r)
/** The minimum is applied first: the maximum wins where they cross. */
export const clamp = (v: number, a: number, b: number): number => Math.min(Math.max(v, a), b)

/** Part of the remaining way for each tick that is still to come: 1 / (n + 1). */
export const TIME_INV: readonly number[] = Array.from({ length: 16 }, (_, n) =>
  n ? Math.floor(4096 / (n + 1)) : 0,
)
const kDe = (n: number) => TIME_INV[clamp(n, 0, 15)]

const cada =
  (paso: (f: number, t: number, k: number) => number, angulo = false) =>
  (v: Vec, meta: Readonly<Vec>, n = 0): void => {
    const k = kDe(n)
    v.x = paso(angulo ? nearPhase(v.x, meta.x) : v.x, meta.x, k)
    v.y = paso(angulo ? nearPhase(v.y, meta.y) : v.y, meta.y, k)
    v.z = paso(angulo ? nearPhase(v.z, meta.z) : v.z, meta.z, k)
  }

/** The same for all three components, in place. Names that end in P take rotations. */
export const vecExp2 = cada(nearExp2)
export const vecExp4 = cada(nearExp4)
export const vecExp2P = cada(nearExp2, true)
export const vecExp4P = cada(nearExp4, true)
/** `n`: ticks that are left; lands at 0. */
export const vecTime = cada(nearTime)
export const vecTimeP = cada(nearTime, true)
/** The same for a plain number. */
export const timeN = (f: number, t: number, n: number): number => nearTime(f, t, kDe(n))

const rayo = vec()

/** From a camera towards its target. The answer is reused. */
export function dirVec3(rot: Readonly<Vec>, len: number): Readonly<Vec> {
  const cx = rcos(rot.x)
  rayo.x = s16(trunc((len * ((rsin(rot.y) * cx) >> 12)) / 4096))
  rayo.y = s16(trunc((len * -rsin(rot.x)) / 4096))
  rayo.z = s16(trunc((len * ((rcos(rot.y) * cx) >> 12)) / 4096))
  return rayo
}

/** Rotation and distance of a camera at `c` that looks at `t`. */
export function makeRotate(c: Readonly<Vec>, t: Readonly<Vec>, out: Giro): void {
  const x = s16(t.x - c.x)
  const y = s16(t.y - c.y)
  const z = s16(t.z - c.z)
  out.track = Math.floor(Math.sqrt(x * x + y * y + z * z))
  poner(out.rot, ratan2(-y, Math.floor(Math.sqrt(x * x + z * z))), vecDir2(x, z), 0)
}

/** Puts the target where a camera at `c` looks. */
export function makeTarget(c: Readonly<Vec>, t: Vec, rot: Readonly<Vec>, len: number): void {
  const d = dirVec3(rot, len)
  poner(t, sat(c.x + d.x), sat(c.y + d.y), sat(c.z + d.z))
}

/** Puts the camera where it sees `t` from `len` away. */
export function makeCamera(c: Vec, t: Readonly<Vec>, rot: Readonly<Vec>, len: number): void {
  const d = dirVec3(rot, len)
  poner(c, sat(t.x - d.x), sat(t.y - d.y), sat(t.z - d.z))
}
