// The camera of a scene. A shot says from where it looks at what; with a second place it travels there.
import type { V3 } from '../mundo/horno'
import { Actor } from './actor'
import { entre, media, suave } from './espacio'

export interface Lugar {
  ojo: V3
  /** A place, or somebody to follow. */
  mira: V3 | Actor
  /** 320 sees 42 degrees from top to bottom; more is nearer. */
  lente?: number
}

export interface Plano {
  t0: number
  dura: number
  de: Lugar
  a: Lugar
}

const LENTE = 320
const HZ = 30

/** Follows somebody with a steady hand: his own small movements don't shake the picture. */
function rostro(a: Actor, f: number, desde: number, hasta: number): V3 {
  const caras: V3[] = []
  for (let k = Math.max(desde, f - 12); k <= Math.min(hasta - 1, f + 12); k++) caras.push(a.ojos(k))
  return media(caras)
}

/** A face that is looked at stands in the upper third: so many rows of the frame over the camera's axis. */
const FILAS_ARRIBA = 34

/** Eye, target and lens at a frame. */
export function encuadre(p: Plano, f: number): { ojo: V3; mira: V3; lente: number } {
  const desde = Math.round(p.t0 * HZ)
  const hasta = Math.round((p.t0 + p.dura) * HZ)
  const u = (f - desde) / Math.max(1, hasta - desde - 1)
  const k = suave(u)
  const en = ({ ojo, mira, lente = LENTE }: Lugar) => {
    const [x, y, z] = mira instanceof Actor ? rostro(mira, f, desde, hasta) : mira
    const lejos = Math.hypot(x - ojo[0], y - ojo[1], z - ojo[2])
    const baja = mira instanceof Actor ? (lejos * FILAS_ARRIBA) / lente : 0
    return { ojo, mira: [x, y - baja, z] as const, lente }
  }
  const de = en(p.de)
  const a = en(p.a)
  return {
    ojo: entre(de.ojo, a.ojo, k),
    mira: entre(de.mira, a.mira, k),
    lente: Math.round(de.lente + (a.lente - de.lente) * k),
  }
}
