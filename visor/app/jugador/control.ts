// The player's control point: stage data and scripts place him by a point above his feet.
import { Vector3 } from 'three'
import { ALTO_CONTROL } from '../../escaleras'
import { rig } from '../escena_base'
import { E, postura } from '../estado'
import { golpe } from '../nivel/rayos'
import { olvidarUmbral } from './umbral'

export { ALTO_CONTROL }

export const ABAJO = new Vector3(0, -1, 0)
export const ARRIBA = new Vector3(0, 1, 0)

const desde = new Vector3()

/** Height of the first floor below a point, or null. */
export function pisoBajo(x: number, y: number, z: number, alcance = 2): number | null {
  const pisos = E.colPisos.length ? E.colPisos : E.colisiones
  return golpe(desde.set(x, y, z), ABAJO, alcance, pisos)?.punto.y ?? null
}

/** Puts the control point at a place in metres; the feet go to the floor below it. */
export function moverControl(x: number, y: number, z: number): void {
  rig.position.set(x, pisoBajo(x, y + 0.05, z, 1.7) ?? y - ALTO_CONTROL[postura()], z)
  E.vy = 0
  E.orvekScript.ctl = new Vector3(x, y, z)
}

/** The same, and turns the player to the heading `ang`. */
export function ubicarControl(p: { x: number; y: number; z: number }, ang: number): void {
  E.yaw = ang
  E.rumbo = ang
  E.pitch = 0
  olvidarUmbral()
  rig.rotation.set(0, ang, 0)
  moverControl(p.x, p.y, p.z)
}
