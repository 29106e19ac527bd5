// The searchlight: two spots on chalked arcs. One crosses behind each of them.
import { cajones, flecha, lampara, foco as luz } from '../desvan'
import type { Cuarto } from './cuarto'

export const foco: Cuarto = {
  dice: {
    en: ['THE LIGHT KEEPS TIME.', 'WATCH IT PASS, THEN CROSS BEHIND IT.'],
    es: ['La luz lleva el compás.', 'Déjala pasar y cruza detrás.'],
  },
  consejo: {
    en: '{mover}: cross behind the light',
    es: '{mover}: cruzar detrás de la luz',
  },
  x: [-4.5, 4.5],
  z: [-6, 6],
  inicio: [0, 0, 5.4],
  meta: [2.6, 0, -5],
  llega: [
    [1, 1.5, -2.8],
    [2.6, 0.9, -5],
  ],
  mundo(e) {
    // These two leave 7 of the room's 9 metres open between the two arcs, and give cover at either
    // side.
    cajones(e, -4.5, -3.5, 0, 1)
    cajones(e, 3.5, 4.5, 0, 1)
    luz(e, 'VR03_A', [0, -0.6], { barrido: 480, vel: 9, lejos: 3.4, ancho: 2.1 })
    // The negative `vel` starts it westwards, against the first. At 12 a tick it turns its 480 in
    // 40 ticks, where the first needs about 53, so the two drift out of step.
    luz(e, 'VR03_B', [0, -6], { barrido: 480, vel: -12, lejos: 3.4, ancho: 2.1 })
    flecha(e, [0, 4.6])
    flecha(e, [0, -0.7])
    lampara(e, 2.8, -4.6, 'verde')
  },
}
