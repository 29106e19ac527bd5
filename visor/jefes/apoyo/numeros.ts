// Fixed-point mathematics of encounters, and the hashes of the messages that they send and hear.
import { PALABRA } from '../../comun/palabras'
import { ANG } from '../../comun/unidades'

export { strcode } from '../../comun/hash'
export { rsin } from '../../comun/unidades'

export const HASH = {
  KILL: PALABRA.KILL,
  BULLET_ON: PALABRA.BULLET_ON,
  BULLET_OFF: PALABRA.BULLET_OFF,
  DESTROY: PALABRA.DESTROY,
  CRASH: PALABRA.CRASH,
  /** "Break", in Japanese. */
  ROMPER: PALABRA.ROMPER,
} as const

/** Cosine of 4096ths of a turn; 4096 is 1. */
export const rcos = (a: number): number => Math.round(Math.cos(a * ANG) * 4096)
export const isqrt = (v: number): number => Math.floor(Math.sqrt(Math.max(0, v)))
/** Quotient without its fraction. */
export const idiv = (a: number, b: number): number => Math.trunc(a / b)
