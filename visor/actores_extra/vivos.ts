// All managers that live now: the stage's own, and one for each scene that builds moving parts. What flies
// through the world asks all of them.
import type { Vector3 } from 'three'
import type { ActoresExtra } from './actores_extra'
import { GOLPE } from './constantes'
import { DAÑO, type GolpeExtra } from './golpes'

export const VIVOS = new Set<ActoresExtra>()

export const extrasVivos = (): ActoresExtra[] => [...VIVOS]

/** One bullet against the props of every manager; answers the nearest hit. */
export function golpeBalaExtras(
  o: Vector3,
  dir: Vector3,
  hasta: Vector3 | null = null,
  daño: number = DAÑO.bala,
): GolpeExtra | null {
  let mejor: GolpeExtra | null = null
  for (const E of extrasVivos()) {
    const g = E.golpeBala(o, dir, hasta, daño)
    if (g && (!mejor || g.dist < mejor.dist)) mejor = g
  }
  return mejor
}

/** Hits every prop in a box; true if there was one. `medio`: half its size, m. */
export function golpeCajaExtras(
  centro: Vector3,
  medio: Vector3,
  modo: number = GOLPE.explosion,
  daño: number = DAÑO.caja,
): boolean {
  let alguno = false
  for (const E of extrasVivos()) alguno = E.golpeCaja(centro, medio, modo, daño) || alguno
  return alguno
}

/** Where homing weapons may aim. */
export const homingExtras = (): Vector3[] =>
  extrasVivos().flatMap(E => E.actores.flatMap(x => x.homing?.() ?? []))
