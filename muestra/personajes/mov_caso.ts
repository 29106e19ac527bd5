// Motions of the night shift under suspicion. They follow the soldiers' own, whose set has 49.
import type { ConjuntoAnim } from '../../visor/anim'
import { DE_PIE, SENAL, UNA_MANO } from './mov_guardia'
import { hacerClip, type Movimiento } from './movimiento'
import type { Pose } from './postura'
import * as V from './vocabulario'

const PRIMERO = 49

/** On one leg, the wet boot before him. */
const alza = (lado: number, punta: number): Pose =>
  V.sobre(UNA_MANO, {
    alto: 0.95,
    cadera: [-4, 0, -4],
    torso: [14, 4 * lado, 3],
    cabeza: [22, -8, 0],
    brazoI: { alza: 46, hacia: 80, codo: 30 },
    pieD: { x: 0.1 + 0.07 * lado, z: 0.44, y: 0.3, punta },
    pieI: { x: 0.06, z: -0.02, giro: 16 },
  })

const sacude = [8, 13, 18, 23, 28, 33].map((f, i): [number, Pose, 'golpe'] => [
  f,
  alza(i % 2 ? 1 : -1, i % 2 ? -24 : 14),
  'golpe',
])

const MOVIMIENTOS: Movimiento[] = [
  // Up again after he has pointed.
  V.una([
    [0, SENAL],
    [
      18,
      V.sobre(DE_PIE, {
        alto: 0.5,
        cadera: [10, 0, 0],
        torso: [26, 0, 0],
        pieD: { x: 0.14, z: 0.26 },
        pieI: { x: 0.12, z: -0.16, punta: 50, y: 0.03 },
      }),
    ],
    [40, DE_PIE],
  ]),
  // Shakes the water out of his boot, twice.
  V.una([
    [0, DE_PIE],
    ...sacude,
    [42, DE_PIE],
    [50, DE_PIE],
    ...sacude.map(([f, ...mas]): [number, Pose, 'golpe'] => [f + 50, ...mas]),
    [92, DE_PIE],
  ]),
]

export const animsCaso = (): ConjuntoAnim => ({
  fps: 30,
  huesos: 16,
  clips: Object.fromEntries(MOVIMIENTOS.map((m, n) => [`anim ${PRIMERO + n}`, hacerClip(n, m)])),
})
