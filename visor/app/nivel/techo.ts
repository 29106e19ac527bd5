// What stands highest round a place: lamps rest on it.
import { Vector3 } from 'three'
import { E } from '../estado'
import { golpe } from './rayos'

const ABAJO = new Vector3(0, -1, 0)
/** Between two rays, and how far above the limit they begin; m. */
const CADA = 0.5

const desde = new Vector3()

/** The highest surface within `radio` of a place and below `alto`, in metres; null where there is none. */
export function techoCerca(x: number, z: number, radio = 4, alto = 100): Vector3 | null {
  let techo: Vector3 | null = null
  const n = Math.floor(radio / CADA)
  for (let i = -n; i <= n; i++)
    for (let j = -n; j <= n; j++) {
      if (Math.hypot(i, j) * CADA > radio) continue
      desde.set(x + i * CADA, alto + CADA, z + j * CADA)
      const p = golpe(desde, ABAJO, alto + 1, E.colisiones)?.punto
      if (p && p.y > (techo?.y ?? Number.NEGATIVE_INFINITY)) techo = (techo ?? new Vector3()).copy(p)
    }
  return techo
}
