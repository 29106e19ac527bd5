// Harm of an electrified floor: a shock that takes a little life in every tick. What one sees of the current
// is the business of the stage's props.
import { PALABRA } from '../comun/palabras'
import type { Actor } from '../comun/tipos_nivel'
import type { Dinamicos } from './dinamicos'
import { numero, procDe } from './opciones'

/** Defaults of `-s`, 256ths of a life point a tick, and `-c`, ticks. */
const DAÑO = 256
const DURACION = 30
const SONIDO = 0xb7
const MENSAJE = { empieza: PALABRA.ON2, para: PALABRA.OFF2 } as const
/** What its procedure is told at the end. */
const FIN = { muerto: PALABRA.MUERTO, vivo: PALABRA.VIVO } as const

/** The player's life points. */
export interface Vida {
  leer(): number
  poner(v: number): void
}

export interface Descarga {
  actor: Actor
  vida: Vida
  /** Ticks left. */
  quedan: number
  resto: number
}

export const crearDescarga = (actor: Actor, vida: Vida): Descarga => ({ actor, vida, quedan: 0, resto: 0 })

export function mensajeDescarga(din: Dinamicos, d: Descarga, m: number): boolean {
  if (m === MENSAJE.empieza) {
    d.resto = 0
    d.quedan = numero(d.actor, 'c', DURACION)
    din.sonido?.(SONIDO)
  }
  return m === MENSAJE.empieza || m === MENSAJE.para
}

export function ticDescarga(din: Dinamicos, d: Descarga): void {
  if (d.quedan <= 0) return
  const suma = d.resto + numero(d.actor, 's', DAÑO)
  d.resto = suma & 255
  const vida = Math.max(0, d.vida.leer() - (suma >> 8))
  d.vida.poner(vida)
  if (--d.quedan > 0) return
  const proc = procDe(d.actor, 'e')
  if (proc !== null) din.correrProc?.(proc, [vida === 0 ? FIN.muerto : FIN.vivo])
}
