// Fixed-point mathematics of encounters, and the hashes of the messages that they send and hear.
import { ANG } from '../../comun/unidades'

export { strcode } from '../../comun/hash'

export const HASH = {
  KILL: 0x3223,
  BULLET_ON: 0xce9d,
  BULLET_OFF: 0xd31f,
  DESTROY: 0xa7de,
  CRASH: 0x9932,
  /** "Break", in Japanese. */
  ROMPER: 0xd573,
} as const

/** Sine and cosine of 4096ths of a turn; 4096 is 1. */
export const rsin = (a: number): number => Math.round(Math.sin(a * ANG) * 4096)
export const rcos = (a: number): number => Math.round(Math.cos(a * ANG) * 4096)
export const isqrt = (v: number): number => Math.floor(Math.sqrt(Math.max(0, v)))
/** Quotient without its fraction. */
export const idiv = (a: number, b: number): number => Math.trunc(a / b)
