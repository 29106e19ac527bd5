// What the welding machine does with its hands. It walks and hides as Orvek does: these take the places of his blows.
import type { ConjuntoAnim } from '../../visor/anim'
import { GESTO } from '../../visor/vessik'
import { DE_PIE } from './actos_orvek'
import { hacerClip, type Movimiento } from './movimiento'
import type { Pose } from './postura'
import * as V from './vocabulario'

/** The clamp is held out of the way. */
const APARTA: Pose['brazoI'] = { alza: 34, hacia: 100, codo: 50 }

const corte = (torso: number, mano: [number, number, number], dedos: [number, number, number]): Pose =>
  V.sobre(DE_PIE, {
    alto: 0.93,
    torso: [8, torso, 0],
    cabeza: [-4, -torso * 0.7, 0],
    brazoD: { mano, dedos, codo: [-1, -0.3, -0.2] },
    brazoI: APARTA,
    pieD: { x: 0.13, z: -0.12, giro: 26 },
    pieI: { x: 0.11, z: 0.17, giro: 6 },
  })

const AFUERA = corte(-34, [-0.5, 0.42, 0], [-0.8, 0.5, -0.2])
const ADENTRO = corte(40, [0.16, 0.3, 0.36], [0.9, 0.1, 0.35])
const MEDIO = corte(4, [-0.12, 0.3, 0.46], [0, -0.05, 1])

/** From one side to the other; it lands in the sixth frame. */
const tajo = (desde: Pose, hasta: Pose): Movimiento =>
  V.una(
    [
      [0, DE_PIE],
      [3, desde, 'golpe'],
      [6, MEDIO, 'caida'],
      [9, hasta, 'golpe'],
      [12, hasta],
      [20, DE_PIE],
    ],
    0,
  )

const apunta = (z: number, torso: number): Pose =>
  V.sobre(DE_PIE, {
    alto: 0.945,
    torso: [4, torso, 0],
    cabeza: [0, -torso * 0.8, 0],
    brazoD: { mano: [-0.14, 0.33, z], dedos: [0, 0, 1], codo: [-1, -0.5, 0] },
    brazoI: APARTA,
    pieD: { x: 0.12, z: -0.1, giro: 24 },
    pieI: { x: 0.11, z: 0.13, giro: 6 },
  })

const MOVIMIENTOS: Record<number, Movimiento> = {
  // The transformer hums: it is never quite still.
  2: V.respirar({ ...DE_PIE, brazoI: { alza: 12, hacia: 60, codo: 46 } }, 24, 0.7, 14),
  [GESTO.espada]: tajo(AFUERA, ADENTRO),
  [GESTO.reves]: tajo(ADENTRO, AFUERA),
  [GESTO.rayo]: V.una(
    [
      [0, DE_PIE],
      [3, apunta(0.2, -20), 'golpe'],
      [5, apunta(0.5, 10), 'caida'],
      // The arc shakes the arm that leads it.
      ...[6, 7, 8, 9, 10, 11, 12].map(f => [f, apunta(f % 2 ? 0.5 : 0.46, 10)] as [number, Pose]),
      [15, apunta(0.48, 8)],
      [24, DE_PIE],
    ],
    0,
  ),
}

export const animsSoldadora = (): ConjuntoAnim => ({
  fps: 30,
  huesos: 16,
  clips: Object.fromEntries(
    Object.entries(MOVIMIENTOS).map(([n, m]) => [`anim ${n}`, hacerClip(Number(n), m)]),
  ),
})
