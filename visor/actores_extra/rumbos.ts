// Where creatures look and how they go there: angles in 4096ths of a turn, places in whatever unit the caller has.
import { Quaternion, Vector3 } from 'three'
import type { Punto3 } from '../comun/tipos_nivel'
import { ANG } from '../comun/unidades'
import { eulerYXZ } from './opciones'

const vuelta = (radianes: number) => Math.round(radianes / ANG) & 4095

/** Turns `r` (pitch, yaw, roll) from one place towards another. Level is a pitch of 0, and up is negative. */
export function mirarA(r: Punto3, de: Vector3, a: Vector3): void {
  const [x, y, z] = [a.x - de.x, a.y - de.y, a.z - de.z]
  r[0] = vuelta(Math.atan2(Math.hypot(x, z), y)) - 1024
  r[1] = vuelta(Math.atan2(x, z))
  r[2] = 0
}

const giro = new Quaternion()
const v = new Vector3()

/** Moves a place straight ahead. */
export function avanzar(p: Vector3, r: Punto3, paso: number): void {
  p.add(v.set(0, 0, paso).applyQuaternion(eulerYXZ(r[0], r[1], 0, giro)))
}
