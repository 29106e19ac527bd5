// Floors that things bring with them: unseen, and walkable through the mark on the group that holds them.
import type { Mesh } from 'three'
import { mallaInvisible } from '../actores_extra'

/** A corner in metres. */
export type Esquina = readonly [x: number, y: number, z: number]

/** A flat quad from its corners in turn. */
export function sueloInvisible([a, b, c, d]: readonly [Esquina, Esquina, Esquina, Esquina]): Mesh {
  const m = mallaInvisible(new Float32Array([a, b, c, a, c, d].flat()))
  // One stands on it.
  m.userData.sinColision = false
  return m
}

/** `de`, brought towards `a` by at most `vel`. */
export const acercar = (de: number, a: number, vel: number): number =>
  Math.abs(a - de) <= vel ? a : de + Math.sign(a - de) * vel
