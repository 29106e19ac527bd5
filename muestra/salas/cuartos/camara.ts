// A camera's blind side: from crate to crate while it looks elsewhere, and home at its feet.
import { cajones, flecha, lampara, vigia } from '../desvan'
import type { Cuarto } from './cuarto'

export const camara: Cuarto = {
  dice: {
    en: ['CRATES HIDE YOU WHILE IT TURNS.', 'IT NEVER LOOKS AT ITS OWN FEET.'],
    es: ['Los cajones te tapan mientras gira.', 'Nunca se mira los pies.'],
  },
  consejo: {
    en: '{mover}: go while the camera looks away',
    es: '{mover}: avanzar cuando la cámara mira a otro lado',
  },
  x: [-5, 5],
  z: [-6, 6],
  inicio: [0, 0, 5],
  meta: [0, 0, -5.1],
  llega: [
    [1.8, 1.4, -2.6],
    [0, 0.9, -5],
  ],
  mundo(e) {
    // Screens the start at z 5, which the camera would otherwise reach: 11 m from its joint at z
    // -5.6 come to z 5.4.
    cajones(e, -1.6, 1.6, 2.6, 3.6)
    cajones(e, -4, -2.4, 0, 1)
    cajones(e, 2.4, 4, -0.6, 0.4)
    cajones(e, -1.2, 0.2, -2.2, -1.2)
    // 560 of 4096 is about 49 degrees to each side. The goal lies 0.9 m from this wall, inside the
    // blind arc of 1.3 m.
    vigia(e, 'VR04_A', [0, -6], { barrido: 560, alcance: 11 })
    flecha(e, [-3.2, 3.4])
    lampara(e, 0, -1)
    lampara(e, 0, -5, 'verde')
    lampara(e, 3.6, 5, 'frio')
  },
}
