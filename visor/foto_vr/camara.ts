// The set's own camera: near and low in the middle, ever higher and further back towards the edge.
import type { Object3D } from 'three'
import type { Punto3 } from '../comun/tipos_nivel'
import { ANG, limitar } from '../comun/unidades'

export interface VistaSet {
  ojo: Punto3
  mira: Punto3
}

/** Its middle never trails the player by more. */
const DETRAS = 0x200

export type CamaraSet = () => VistaSet

/** Follows the player from where he is at its first call on. */
export function camaraSet(jugador: Object3D): CamaraSet {
  const vista: VistaSet = { ojo: [0, 0, 0], mira: [0, 0, 0] }
  let centro: { x: number; z: number } | null = null
  return () => {
    const x = jugador.position.x * 1000
    const z = jugador.position.z * 1000
    centro ??= { x, z }
    centro.x = limitar(centro.x, x - DETRAS, x + DETRAS)
    centro.z = limitar(centro.z, z - DETRAS, z + DETRAS)
    const s = 4096 - Math.round(4096 * Math.cos((Math.hypot(centro.x, centro.z) / 32) * ANG))
    const { ojo, mira } = vista
    ojo[0] = mira[0] = centro.x
    ojo[1] = s * 7 + 3000
    ojo[2] = centro.z + s + 4000
    mira[1] = 1500
    mira[2] = centro.z
    return vista
  }
}
