// Guards' bullets and grenades: their flight, whom they hit, and the player's hit box.
import { Group, type Object3D, type Vector3 } from 'three'
import type { Juego } from './juego'
import type { Guardia } from './tipos'

export interface Bala {
  p: Vector3
  d: Vector3
  /** m a step. */
  v: number
  recorrido: number
  alcance: number
  daño: number
  /** Walls stop it. */
  pared: boolean
  mesh: Object3D | null
}

export interface GranadaE {
  p: Vector3
  /** m a step. */
  paso: Vector3
  espoleta: number
  rebotes: number
  obj: Object3D
  guardia: Guardia
}

export function bala(_juego: Juego, _g: Guardia): void {}

export function balasCuadro(_juego: Juego, _pies: Vector3): void {}

const alturas = { cadera: 0, cabeza: 0 }
const CADERA = [1.016, 0.55, 0.136]
const CABEZA = [1.62, 1, 0.3]

/** The answer is reused: read it at once. */
export function alturasOrvek(juego: Juego): { cadera: number; cabeza: number } {
  const k = juego.postura()
  alturas.cadera = CADERA[k] ?? CADERA[0]
  alturas.cabeza = juego.ctx.rig.position.y + (CABEZA[k] ?? CABEZA[0])
  return alturas
}

export function nuevaGranadaMano(_juego: Juego, _g: Guardia): void {}

export function objGranada(_juego: Juego): Object3D {
  return new Group()
}

export function soltarGranadaMano(_juego: Juego, _g: Guardia): void {}

export function manoGuardia(g: Guardia, p: Vector3): Vector3 {
  p.copy(g.o.position)
  p.y += 1.3
  return p
}

export function cuadroGranadaMano(_juego: Juego, _g: Guardia, _gatillo: number): void {}

export function cuadroGranadas(_juego: Juego): void {}

export function explosionGranada(_juego: Juego, _p: Vector3, _todos: boolean): void {}

/** Bullets, flying grenades and those in hand leave the stage. */
export function quitarBalas(juego: Juego): void {
  juego.balas.length = 0
  juego.granadasE.length = 0
}
