// Two things guards look into: the player's footprints, and a box that he may sit in.
import type { Vector3 } from 'three'
import type { Juego } from './juego'
import type { Guardia } from './tipos'

export function huellaCercana(_juego: Juego, _g: Guardia, _punto: Vector3): number {
  return -1
}

export function siguienteHuella(_juego: Juego, _i: number, _desde: Vector3): number {
  return -1
}

export function entrarHuellas(_juego: Juego, _g: Guardia): void {}

export function thHuellas(juego: Juego, g: Guardia): void {
  juego.thinkReset2(g)
}

export function entrarCaja(_juego: Juego, _g: Guardia): void {}

export function thCaja(juego: Juego, g: Guardia): void {
  juego.thinkReset2(g)
}
