// Directions in 4096ths of a turn: 0 points along +z, 1024 along +x. And the step-wise approaches
// by which guards turn and aim.
import { ANG } from '../comun/unidades'

export { randU as azar } from '../comun/azar'

export const direccionDe = (dx: number, dz: number): number => Math.round(Math.atan2(dx, dz) / ANG) & 4095

/** How far apart two directions are, 0..2048. */
export function difAbs(a: number, b: number): number {
  const d = (a - b) & 4095
  return d > 2048 ? 4096 - d : d
}

/** Signed way from `b` to `a`, −2047..2048. */
export function difSigno(a: number, b: number): number {
  const d = (a - b) & 4095
  return d > 2048 ? d - 4096 : d
}

/** `desde` moved by whole turns to lie within half a turn of `hacia`. */
export const faseCercana = (desde: number, hacia: number): number => hacia + difSigno(desde, hacia)

/** An eighth of the way; there when nearer than 8. */
export const pasoOctavos = (desde: number, hacia: number): number =>
  Math.abs(hacia - desde) < 8 ? hacia : desde + Math.trunc((hacia - desde) / 8)

/** A quarter of the shorter way round; there when nearer than 4. */
export function pasoCuartos(desde: number, hacia: number): number {
  const f = faseCercana(desde, hacia)
  return (Math.abs(hacia - f) < 4 ? hacia : f + Math.trunc((hacia - f) / 4)) & 4095
}
