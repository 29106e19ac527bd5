// The way that a motion of the player takes through the stage: forward by the motion's own steps, at the
// height of one floor, and on to another one when it ends. Ladders, jumps, doors. Keeps no state.
import { ALT_ORVEK } from '../comun/posturas'
import { ANG, FPS, limitar, MM } from '../comun/unidades'

/** Height of the player's control point above his feet, metres: standing, crouched, prone, in a duct. */
export const ALTO_CONTROL = [ALT_ORVEK[0] * MM, ALT_ORVEK[1] * MM, ALT_ORVEK[2] * MM, 0] as const

/** Hip height of somebody who stands, where a motion gives none; mm. */
const CADERA = ALT_ORVEK[0]
/** A motion whose hip rises or sinks by more is a ladder. */
const ESCALERA = 1.2
/** A motion that starts lower than this and sinks by `baja` climbs down from a low place. */
const HUNDE = { desde: 0.6, baja: 0.3 } as const
/** Flag of a motion: its reference floor comes along. */
const CON_ALTURA = 4

interface Punto {
  x: number
  y: number
  z: number
}

/** First floor below a point within so many metres, or null. */
export type PisoBajo = (x: number, y: number, z: number, alcance: number) => number | null

export interface DatosMotion {
  clip: { cuadros: number; altura: readonly number[]; paso?: readonly number[] }
  /** Direction of the motion, 4096ths; 0 walks along +Z. */
  dir: number
  /** Feet. */
  pos: Readonly<Punto>
  /** Height of the control point, when a placement has just set it. */
  ctlY?: number | null
  /** Posture 0..3 now, and after the motion; any other: as now. */
  postura: number
  posturaFin: number
  flags: number
  /** Height of the control point over the reference floor, mm. */
  y6?: number
  piso: PisoBajo
}

/** Metres. */
export interface CaminoMotion {
  /** Frames. */
  n: number
  x0: number
  z0: number
  /** Way of the root since the start, after each frame. */
  cx: Float32Array
  cz: Float32Array
  /** Hip over the reference floor, by frame. */
  cadera: Float32Array
  /** The reference floor: the feet stay on it while the motion plays. */
  ref: number
  posturaFin: number
  escalera: boolean
}

/** A step of the body as a way in the stage. */
export function rotarPaso(px: number, pz: number, dir: number): [x: number, z: number] {
  const a = dir * ANG
  return [px * Math.cos(a) + pz * Math.sin(a), -px * Math.sin(a) + pz * Math.cos(a)]
}

export function iniciarMotion(o: DatosMotion): CaminoMotion {
  const { clip, pos, piso } = o
  const n = Math.max(1, clip.cuadros)
  const cx = new Float32Array(n)
  const cz = new Float32Array(n)
  const cadera = new Float32Array(n)
  const primera = clip.altura[0] ?? CADERA
  let x = 0
  let z = 0
  for (let f = 0; f < n; f++) {
    const [dx, dz] = rotarPaso(clip.paso?.[f * 2] ?? 0, clip.paso?.[f * 2 + 1] ?? 0, o.dir)
    cx[f] = x += dx * MM
    cz[f] = z += dz * MM
    cadera[f] = (clip.altura[f] ?? primera) * MM
  }
  const postura = limitar(o.postura, 0, 3)
  const posturaFin = o.posturaFin >= 0 && o.posturaFin <= 3 ? o.posturaFin : postura
  const a0 = cadera[0]
  const aN = cadera[n - 1]

  const control = o.ctlY ?? pos.y + ALTO_CONTROL[postura]
  let ref: number
  if (o.flags & CON_ALTURA && o.y6 !== undefined) ref = control - o.y6 * MM
  else if (a0 < HUNDE.desde && aN < a0 - HUNDE.baja) {
    // His last pose stands on the floor below.
    const abajo = piso(pos.x + cx[n - 1], control + aN + 0.4, pos.z + cz[n - 1], 3)
    ref = abajo === null ? control : abajo + ALTO_CONTROL[Math.min(posturaFin, 2)] - aN
  } else ref = piso(pos.x, control + 0.05, pos.z, ALTO_CONTROL[postura] + 1.5) ?? pos.y

  return {
    n,
    x0: pos.x,
    z0: pos.z,
    cx,
    cz,
    cadera,
    ref,
    posturaFin,
    escalera: cadera.some(h => Math.abs(h - a0) > ESCALERA),
  }
}

const cuadroEn = (m: CaminoMotion, t: number) => limitar(Math.floor(t * FPS), 0, m.n - 1)

/** Hip over the reference floor after `t` seconds. */
export const caderaEn = (m: CaminoMotion, t: number): number => m.cadera[cuadroEn(m, t)]

/** Puts the feet where the motion has them after `t` seconds. */
export function cuadroMotion(m: CaminoMotion, t: number, pos: Punto): void {
  const f = cuadroEn(m, t)
  pos.x = m.x0 + m.cx[f]
  pos.y = m.ref
  pos.z = m.z0 + m.cz[f]
}

/** Moves the whole way so that it passes through a point now. */
export function moverMotion(m: CaminoMotion, t: number, x: number, z: number): void {
  const f = cuadroEn(m, t)
  m.x0 = x - m.cx[f]
  m.z0 = z - m.cz[f]
}

/** Puts the feet on the floor that the last pose stands on. */
export function finMotion(m: CaminoMotion, pos: Punto, piso: PisoBajo): void {
  cuadroMotion(m, m.n / FPS, pos)
  const alto = m.ref + m.cadera[m.n - 1]
  pos.y = piso(pos.x, alto + 0.3, pos.z, 2.5) ?? alto - ALTO_CONTROL[m.posturaFin]
}
