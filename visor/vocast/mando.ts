// The radio's own input: every source ends in one latch of ten buttons, which each tick reads once.
import { type LecturaPad, P } from './botones'
import type { Vocast } from './vocast'

export interface EstadoPad {
  /** Held now; pressed and released since the last tick. */
  estado: number
  latchP: number
  latchR: number
}
export const padNuevo = (): EstadoPad => ({ estado: 0, latchP: 0, latchR: 0 })

export interface FuenteXR {
  handedness?: string
  gamepad?: { axes: readonly number[]; buttons: readonly { pressed: boolean }[] } | null
}

export function tecla({ pad }: Vocast, bit: number, abajo: boolean): void {
  if (Boolean(pad.estado & bit) === abajo) return
  if (abajo) pad.latchP |= bit
  else pad.latchR |= bit
  pad.estado ^= bit
}

const lectura: LecturaPad = { press: 0, release: 0, status: 0 }

export function leerPad({ pad }: Vocast): LecturaPad {
  lectura.press = pad.latchP
  lectura.release = pad.latchR
  lectura.status = pad.estado | pad.latchP
  pad.latchP = pad.latchR = 0
  return lectura
}

export function leerGamepad(_v: Vocast): void {}

export function leerXR(_v: Vocast, _fuentes: Iterable<FuenteXR>): void {}

const BOTONES = new Map<string, number>([
  ['arriba', P.UP],
  ['abajo', P.DOWN],
  ['izq', P.LEFT],
  ['der', P.RIGHT],
  ['circulo', P.CIRCLE],
  ['cruz', P.CROSS],
  ['triangulo', P.TRIANGLE],
  ['cuadrado', P.SQUARE],
  ['select', P.SELECT],
])

export function boton(v: Vocast, nombre: string, abajo: boolean): void {
  const bit = BOTONES.get(nombre)
  if (bit) v.tecla(bit, abajo)
}
