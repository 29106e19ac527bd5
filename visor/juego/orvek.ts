// The player's side of the rules: damage and its reactions, the cold, his footprints.
import type { Mesh, Vector3 } from 'three'
import { HUELLAS } from './constantes'
import type { Juego } from './juego'
import type { ClipOrvek, EstadoOrvek } from './tipos'

export interface Huella {
  /** The player's feet when he laid it. */
  p: Vector3
  edad: number
  viva: boolean
  /** Guards still follow it. */
  rastro: boolean
  malla: Mesh | null
}

export interface AnilloHuellas {
  lista: (Huella | null)[]
  /** Next slot. */
  sig: number
  activas: number
  /** Wet prints left after a puddle, steps. */
  charco: number
  dist: number
  lado: 0 | 1
}

export const nuevasHuellas = (): AnilloHuellas => ({
  lista: new Array<Huella | null>(HUELLAS).fill(null),
  sig: 0,
  activas: 0,
  charco: 0,
  dist: 0,
  lado: 0,
})

export const nuevoOrvek = (): EstadoOrvek => ({
  inv: 0,
  reac: null,
  parpadeo: false,
  boton: false,
  cuadrado: false,
  tSuelto: 0,
  tSin: 0,
  combo: null,
  estornudo: 0,
  mov: false,
  vel: 0,
  prev: null,
  accion: null,
  enAgua: false,
})

export function dañable(_juego: Juego): boolean {
  return false
}

export function dañoOrvek(
  _juego: Juego,
  _cuanto: number,
  _modo: number,
  _fuerza?: { x: number; z: number } | null,
  _punto?: Vector3 | null,
): boolean {
  return false
}

export function reaccionOrvek(_juego: Juego): ClipOrvek | null {
  return null
}

export function orvekBloqueado(_juego: Juego): boolean {
  return false
}

/** A button of any game pad has just gone down. */
export function botonMando(_juego: Juego): boolean {
  return false
}

export function cuadroOrvek(_juego: Juego, _espectador: boolean): void {}

export function cuadroResfrio(_juego: Juego): void {}

export function cuadroCigarrillos(_juego: Juego): void {}

export function cuadroHuellas(_juego: Juego): void {}

export function ponerHuella(_juego: Juego, _edad: number): void {}

/** Guards stop following the prints; they stay to be seen. */
export function limpiarHuellas(_juego: Juego): void {}

export function quitarHuellas(juego: Juego): void {
  juego.huellas = nuevasHuellas()
}
