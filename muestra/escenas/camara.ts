// The camera of a scene. A shot says from where it looks at what; with a second place it travels there.
import type { V3 } from '../mundo/horno'
import { Actor } from './actor'
import { entre, media, suave } from './espacio'

/** Near to somebody: metres to his left, up from his eyes, and before his face. He may walk. */
export interface Junto {
  de: Actor
  izq?: number
  arriba?: number
  delante?: number
}

export interface Lugar {
  ojo: V3 | Junto
  mira: V3 | Actor | Junto
  /** 320 sees 42 degrees from top to bottom; more is nearer. */
  lente?: number
}

export interface Plano {
  t0: number
  dura: number
  de: Lugar
  a: Lugar
  /** The travel begins and ends softly; else it is even, for what begins and ends in mid-movement. */
  parejo: boolean
}

const LENTE = 320
const HZ = 30

/** Follows somebody with a steady hand: his own small movements don't shake the picture. */
function rostro(a: Actor, f: number, desde: number, hasta: number): V3 {
  const caras: V3[] = []
  for (let k = Math.max(desde, f - 12); k <= Math.min(hasta - 1, f + 12); k++) caras.push(a.ojos(k))
  return media(caras)
}

function punto(p: V3 | Actor | Junto, f: number, desde: number, hasta: number): V3 {
  if (p instanceof Actor) return rostro(p, f, desde, hasta)
  if (!('de' in p)) return p
  const [x, y, z] = rostro(p.de, f, desde, hasta)
  const yaw = p.de.rumbo(desde)
  const { izq = 0, arriba = 0, delante = 0 } = p
  const [s, c] = [Math.sin(yaw), Math.cos(yaw)]
  return [x + delante * s + izq * c, y + arriba, z + delante * c - izq * s]
}

/** A face that is looked at stands in the upper third: so many rows of the frame over the camera's axis. */
const FILAS_ARRIBA = 34

/** Eye, target and lens at a frame. */
export function encuadre(p: Plano, f: number): { ojo: V3; mira: V3; lente: number } {
  const desde = Math.round(p.t0 * HZ)
  const hasta = Math.round((p.t0 + p.dura) * HZ)
  const u = (f - desde) / Math.max(1, hasta - desde - 1)
  const k = p.parejo ? u : suave(u)
  const en = ({ ojo, mira, lente = LENTE }: Lugar) => {
    const o = punto(ojo, f, desde, hasta)
    const [x, y, z] = punto(mira, f, desde, hasta)
    const lejos = Math.hypot(x - o[0], y - o[1], z - o[2])
    const baja = mira instanceof Actor ? (lejos * FILAS_ARRIBA) / lente : 0
    return { ojo: o, mira: [x, y - baja, z] as const, lente }
  }
  const de = en(p.de)
  const a = en(p.a)
  return {
    ojo: entre(de.ojo, a.ojo, k),
    mira: entre(de.mira, a.mira, k),
    lente: Math.round(de.lente + (a.lente - de.lente) * k),
  }
}
