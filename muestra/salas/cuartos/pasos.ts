// Quiet feet: a guard stands with his back to two strips of salt.
import { parada } from '../../mundo/escenario'
import { cajones, flecha, lampara, sal } from '../desvan'
import type { Cuarto } from './cuarto'

export const pasos: Cuarto = {
  dice: {
    en: ['SALT CRUNCHES UNDER A BOOT.', 'LIE DOWN AND CREEP OVER IT.'],
    es: ['La sal cruje bajo la bota.', 'Al suelo, y repta sobre ella.'],
  },
  consejo: {
    en: '{tenderse}: creep over the salt',
    es: '{tenderse}: reptar sobre la sal',
  },
  x: [-5, 5],
  z: [-5.5, 5.5],
  inicio: [0, 0, 4.6],
  meta: [3.9, 0, -4.4],
  llega: [
    [2.4, 1.5, -2.2],
    [3.9, 0.9, -4.4],
  ],
  mundo(e) {
    // Who knows the room runs over the plank while nobody looks west.
    sal(e, -3.9, 5, 0.9, 2.9)
    sal(e, -5, -4.5, 0.9, 2.9)
    cajones(e, 1.4, 2.4, -5.5, -1.6)
    sal(e, 2.4, 5, -2.8, -1.6)
    cajones(e, -3.6, -2.6, -5.5, -4.5, 1)
    flecha(e, [0, 3.6])
    flecha(e, [3.7, -0.3])
    lampara(e, -1, -1.6)
    lampara(e, 3.8, -3.8, 'verde')
    lampara(e, 3.4, 4.4, 'frio')
    e.mando([6, 6, 6], [[-4, 0, -5]], 9)
    e.ronda('VR01_A', [
      [-1, 0, -1.7, parada(90, 'norte')],
      [-1.1, 0, -1.7, parada(60, 'oeste', 'cuello')],
    ])
  },
}
