// The little geometry that people and cameras of scenes share. Metres.
import type { V3 } from '../mundo/horno'

export const entre = (a: V3, b: V3, t: number): V3 => [
  a[0] + (b[0] - a[0]) * t,
  a[1] + (b[1] - a[1]) * t,
  a[2] + (b[2] - a[2]) * t,
]

export function media(puntos: readonly V3[]): V3 {
  const suma = (i: 0 | 1 | 2) => puntos.reduce((s, p) => s + p[i], 0) / puntos.length
  return [suma(0), suma(1), suma(2)]
}

/** Begins and ends softly, within 0..1. */
export function suave(t: number): number {
  const k = Math.min(1, Math.max(0, t))
  return k * k * (3 - 2 * k)
}
