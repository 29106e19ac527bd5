// How guards are hurt, fall, faint, die and come back.
import type { Juego } from './juego'
import type { Guardia } from './tipos'

/**
 * With an empty body, a hit takes nothing from the guard: his vital and faint points and his
 * action stay as they were.
 */
export function dañar(_juego: Juego, _g: Guardia, _cuanto: number, _modo: number): void {}

/**
 * False tells the caller that the guard was not blinded.
 */
export function aturdir(_juego: Juego, _g: Guardia, _normal: boolean): boolean {
  return false
}

export function morir(_juego: Juego, _g: Guardia): void {}

export function refuerzos(_juego: Juego): void {}

export function reaparecer(_juego: Juego, _g: Guardia): void {}

export function estrellas(_juego: Juego, _g: Guardia): void {}

export function quitarEstrellas(_juego: Juego): void {}
