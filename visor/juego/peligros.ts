// Hazards that a stage places: air, water, breath in the cold, the truck ride; and their messages.
import type { Sprite, Vector3 } from 'three'
import type { Actor, ValoresMensaje } from '../comun/tipos_nivel'
import type { Juego } from './juego'

/** Runs a procedure of the stage script; may throw. */
export type CorrerProc = (id: number, args?: number[]) => unknown

export interface AreaO2 {
  nombre: number
  /** Damage and air in 4096ths a step. */
  gasto: number
  dañoSinAire: number
  h: number
  m: number
  r: number
  proc: number
  on: boolean
  dañoOn: boolean
  /** Fractions carried over: drain, damage, recovery; and the warning's counter. */
  restoGasto: number
  restoDaño: number
  restoR: number
  avisos: number
}

export interface AreaAgua {
  nombre: number
  /** Smaller corner, then larger; mm. */
  b: number[]
  proc: number
  cuerpo: boolean
  cabeza: boolean
  ojo: boolean
  dos: boolean
  sinRuido: boolean
  salpica: boolean
}

export interface Aliento {
  nombre: number
  t: number
  visible: boolean
}

export interface CamionCaja {
  nombre: number
  t: number
  procs: number[]
  adentro: boolean
  item: number
  cuenta: number
  pos: Vector3 | null
}

export interface Vaho {
  s: Sprite
  edad: number
}

export function actoresJuego(
  _juego: Juego,
  _actores: readonly Actor[],
  _op: { proc?: CorrerProc | null },
): void {}

export function mensaje(_juego: Juego, _destino: number, _valores: ValoresMensaje): boolean {
  return false
}

export function cuadroAgua(_juego: Juego): void {}

export function cuadroO2(_juego: Juego): void {}

export function cuadroCamion(_juego: Juego): void {}

export function cuadroAliento(_juego: Juego): void {}

export function o2Hud(_juego: Juego): number | null {
  return null
}

export function quitarAlientos(_juego: Juego): void {}
