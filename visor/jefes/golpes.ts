// The blows of one step, made into one: a blast counts before bullets, these before a kick, and that before a punch.
import type { Vector3 } from 'three'
import { MODO } from '../juego'

export interface Golpe {
  cuanto: number
  /** `MODO` of the rules: bullet, punch, kick. */
  modo: number
  /** Middle of the blast that dealt it, m. */
  explosion: Vector3 | null
  /** The manager's step. */
  frame: number
}

export interface Daño {
  /** 1 bullet, 2 blast, 3 punch, 4 kick. */
  a_mode: 1 | 2 | 3 | 4
  daño: number
  /** Of a blast: its middle, m. */
  explosion?: Vector3
}

/** A blast deals a bullet's blow and a kick; only the first one hurts. Null when nothing counts. */
export function reducir(golpes: readonly Golpe[]): Daño | null {
  let bala = 0
  let onda = 0
  let explosion: Vector3 | null = null
  let hay = 0
  for (const g of golpes) {
    hay |= 1 << g.modo
    if (g.explosion) explosion ??= g.explosion
    if (g.modo !== MODO.bala) continue
    bala += g.cuanto
    if (g.explosion) onda += g.cuanto
  }
  if (explosion) return { a_mode: 2, daño: onda, explosion }
  if (hay & (1 << MODO.bala)) return { a_mode: 1, daño: bala }
  if (hay & (1 << MODO.patada)) return { a_mode: 4, daño: 0 }
  if (hay & (1 << MODO.puño)) return { a_mode: 3, daño: 0 }
  return null
}
