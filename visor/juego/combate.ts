// The player's unarmed attacks: punches and a kick, the grab, the throw.
import type { Vector3 } from 'three'
import type { Juego } from './juego'
import type { Guardia } from './tipos'

/** Loads the player's motions to learn how fast he drags somebody. */
export function medirArrastre(_juego: Juego): void {}

export function golpear(_juego: Juego, _pos: Vector3, _frente: Vector3): boolean {
  return false
}

/** The nearest guard in a box ahead; `salvo` is left out. */
export function guardiaGolpe(
  _juego: Juego,
  _o: Vector3,
  _f: Vector3,
  _cerca: number,
  _lejos: number,
  _lado: number,
  _salvo?: Guardia | null,
): Guardia | null {
  return null
}

export function cuadroCombo(_juego: Juego): void {}

export function botonAgarre(juego: Juego, apretado: boolean): void {
  juego.ov.cuadrado = apretado
}

export function agarrar(_juego: Juego): boolean {
  return false
}

export function apretar(_juego: Juego): void {}

export function tirarGuardia(_juego: Juego): boolean {
  return false
}

export function cuadroTiroVR(_juego: Juego, _g: Guardia): void {}

export function soltar(_juego: Juego): void {}

/** m/s while somebody is held, else null. */
export function velAgarre(_juego: Juego): number | null {
  return null
}
