// From poses to motions: keys with easing, smoothing, and the record that an animation set holds.
import { Euler, MathUtils, type Quaternion } from 'three'
import type { Clip } from '../../visor/anim'
import type { V3 } from './esqueleto'
import { esqueletoDe, mezclar, type Pose, type Postura, resolver } from './postura'

/** The pose at a frame; frames may be fractions. */
export type Curva = (f: number) => Postura

/** How a key is reached: evenly, softly, with a jerk that comes to rest, falling. */
const PASOS = {
  parejo: (t: number) => t,
  suave: (t: number) => t * t * (3 - 2 * t),
  golpe: (t: number) => 1 - (1 - t) ** 2,
  caida: (t: number) => t * t,
}
export type Clave = [cuadro: number, pose: Pose, llega?: keyof typeof PASOS]

/** Poses at given frames. A cycle ends with its first pose. */
export function claves(lista: Clave[]): Curva {
  const puntos = lista.map(([f, pose, llega = 'suave']) => ({ f, p: resolver(pose), paso: PASOS[llega] }))
  return f => {
    const i = puntos.findIndex(k => k.f > f)
    if (i < 0) return puntos.at(-1)!.p
    if (i === 0) return puntos[0].p
    const a = puntos[i - 1]
    const b = puntos[i]
    return mezclar(a.p, b.p, b.paso((f - a.f) / (b.f - a.f)))
  }
}

/** A pose worked out for each frame. */
export const formula =
  (pose: (f: number) => Pose): Curva =>
  f =>
    resolver(pose(f))

export interface Movimiento {
  cuadros: number
  ciclo?: boolean
  curva: Curva
  /** Whole advance of the root, x and z in mm, even over the clip. */
  avance?: [number, number]
  /** Advance up to the end of a frame, mm; in place of `avance`. */
  camino?: (f: number) => [number, number]
  /** Times that neighbouring frames are averaged: takes the corners off keyed motions. */
  suavizar?: number
}

/** Angles of a bone as data files carry them. */
export const entero = (q: Quaternion): V3 => {
  const e = new Euler().setFromQuaternion(q, 'ZYX')
  return [e.x, e.y, e.z].map(a => Math.round(MathUtils.radToDeg(a) * (4096 / 360))) as V3
}

export function hacerClip(n: number, m: Movimiento): Clip {
  const { cuadros, ciclo = false, avance = [0, 0] } = m
  let marcos = Array.from({ length: cuadros }, (_, f) => m.curva(f))
  for (let k = 0; k < (m.suavizar ?? 0); k++) {
    const otro = (i: number) => marcos[ciclo ? (i + cuadros) % cuadros : MathUtils.clamp(i, 0, cuadros - 1)]
    marcos = marcos.map((p, i) => {
      // The ends of a motion that plays once stay: others join there.
      if (!ciclo && (i === 0 || i === cuadros - 1)) return p
      return mezclar(p, mezclar(otro(i - 1), otro(i + 1), 0.5), 0.5)
    })
  }
  const camino = m.camino ?? ((f: number) => [(avance[0] * f) / cuadros, (avance[1] * f) / cuadros])
  const paso: number[] = []
  let antes = [0, 0]
  for (let f = 1; f <= cuadros; f++) {
    const ahora = camino(f).map(Math.round)
    paso.push(ahora[0] - antes[0], ahora[1] - antes[1])
    antes = ahora
  }
  return {
    n,
    cuadros,
    rot: marcos.flatMap(p => esqueletoDe(p).flatMap(entero)),
    altura: marcos.map(p => Math.round(p.alto * 1000)),
    paso,
    ciclo,
  }
}
