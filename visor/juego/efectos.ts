// Small services: sight cones for the radar, the pistol of stages without weapons, blood, vibration.
import type { Points, Vector3 } from 'three'
import type { Patron } from './constantes'
import type { Juego } from './juego'
import { sonido } from './sonido'
import type { Guardia } from './tipos'

export interface ConoRadar {
  p: Vector3
  /** Radians. */
  r: number
  /** Length in metres; 0 draws no cone. */
  dis: number
  /** Half the opening, radians. */
  mitad: number
  estado: 'normal' | 'sospecha' | 'alerta' | 'evasion'
  color: 'celeste' | 'rojo'
  alerta: boolean
  /** Above the player, metres. */
  alto: number
  enAltura: boolean
  guardia: Guardia
}

export interface Sangre {
  puntos: Points
  /** x, y, z of each particle, m a step. */
  vel: Float32Array
  edad: number
}

export interface Disparo {
  impacto: Vector3
  guardia: Guardia | null
}

export function disparar(_juego: Juego, _o: Vector3, _d: Vector3): Disparo | null {
  return null
}

const PASOS_RECARGA = 36

export function recargar(juego: Juego): void {
  const { arma } = juego
  if (arma.recargando > 0 || arma.balas >= arma.cargador || arma.reserva <= 0) return
  arma.recargando = PASOS_RECARGA
  sonido('recarga')
  juego.ctx.aviso?.('RECARGANDO')
}

/** One step of a reload. */
export function cuadroRecarga({ arma }: Juego): void {
  if (arma.recargando <= 0 || --arma.recargando > 0) return
  const n = Math.min(arma.cargador - arma.balas, arma.reserva)
  arma.balas += n
  arma.reserva -= n
}

export function conosRadar(_juego: Juego): ConoRadar[] {
  return []
}

export function sangre(_juego: Juego, _p: Vector3, _modo: number): void {}

export function cuadroSangre(_juego: Juego): void {}

export function quitarSangre(juego: Juego): void {
  juego.sangres.length = 0
}

export function vibrar(_juego: Juego, _patron: Patron | null | undefined): void {}
