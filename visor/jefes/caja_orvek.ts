// Where the player can be hit: a box about his control point. Every kind of bullet that encounters fire asks here.
import { Box3, Ray, type Vector3 } from 'three'
import { MM } from '../comun/unidades'
import { ALT_ORVEK, type Juego } from '../juego'

/** Half its sides, and half its height by stance; m. */
const LADO = 0.3
const ALTO = [0.7, 0.5, 0.5] as const

const caja = new Box3()
const rayo = new Ray()

/**
 * Writes to `punto` where a bullet at `desde` meets the box within `largo` metres along the unit direction `dir`:
 * where it enters, or where it leaves when it is inside already. `margen` widens the box on every side.
 */
export function alcanzaOrvek(
  juego: Juego,
  desde: Vector3,
  dir: Vector3,
  largo: number,
  punto: Vector3,
  margen = 0,
): boolean {
  const { x, y, z } = juego.ctx.rig.position
  const postura = juego.postura()
  const medio = y + (ALT_ORVEK[postura] ?? ALT_ORVEK[0]) * MM
  const lado = LADO + margen
  const alto = (ALTO[postura] ?? ALTO[0]) + margen
  caja.min.set(x - lado, medio - alto, z - lado)
  caja.max.set(x + lado, medio + alto, z + lado)
  rayo.set(desde, dir)
  return rayo.intersectBox(caja, punto) !== null && punto.distanceTo(desde) <= largo
}
