// All of it: salt behind a guard, a crawl space, a searchlight, and a camera over the goal.
import { parada } from '../../mundo/escenario'
import { cajones, flecha, foco, lampara, sal, tabique, vigia } from '../desvan'
import type { Cuarto } from './cuarto'

/** Through the wall between the two halves. */
const HUECO = [-0.9, 1.3, 0, 0.7, -0.1, 0.8] as const

export const todo: Cuarto = {
  dice: {
    en: ['SALT, HOLE, LIGHT, EYE.', 'YOU KNOW ALL FOUR. TAKE YOUR TIME.'],
    es: ['Sal, hueco, luz, ojo.', 'Ya conoces los cuatro. Sin apuro.'],
  },
  consejo: {
    en: '{tenderse}: creep over the salt, and through the hole',
    es: '{tenderse}: reptar sobre la sal y por el hueco',
  },
  x: [-6.5, 6.5],
  z: [-7, 7],
  tiro: {
    solo: 'VR06_B',
    muestra: [
      [-5.4, 1.9, 1],
      [-3.6, 1.1, -1],
    ],
  },
  inicio: [4.4, 0, 5.8],
  meta: [3.4, 0, -6.1],
  llega: [
    [5.2, 1.4, -3.6],
    [3.4, 0.9, -6],
  ],
  mundo(e) {
    // Splits the room into a west and an east half, joined only south of z 3. The next wall shuts
    // the east half off from the start, so the way leads west, over the salt and back through the
    // hole.
    tabique(e, [-0.2, 0.4], [-7, 3])
    tabique(e, [0.4, 6.5], [2.6, 3])
    // Crates on both sides of the wall, which is 0.6 m thick, lengthen the hole to 2.2 m, from x
    // -0.9 to 1.3. They must stand before `hueco` cuts through them and the wall in one go.
    cajones(e, -0.9, -0.2, -0.5, 1.2, 1.2)
    cajones(e, 0.4, 1.3, -0.5, 1.2, 1.2)
    e.hueco(...HUECO, 'desvan')
    e.ducto(...HUECO)
    // Fills the west half from wall to wall, so there is no way round it.
    sal(e, -6.5, -0.2, 1.4, 3)
    cajones(e, -6.5, -5.3, -3, -1.8)
    flecha(e, [-1.6, 4.2])
    flecha(e, [-2.1, 0.35], [1, 0])
    e.mando([6, 6, 6], [[-5, 0, -6]], 9)
    e.ronda('VR06_A', [
      [-3.6, 0, -1, parada(90, 'norte')],
      [-3.7, 0, -1, parada(90, 'oeste', 'cuello')],
    ])
    foco(e, 'VR06_L', [3.4, -4.2], { barrido: 440, vel: 8, lejos: 3.2, ancho: 1.9 })
    cajones(e, 1.1, 2.5, -3.4, -2.6)
    cajones(e, 4.4, 5.8, -3.4, -2.6)
    // Its reach ends near z -1.2, just behind the middle of the searchlight's arc at z -1.
    vigia(e, 'VR06_C', [3.4, -7], { barrido: 420, alcance: 5.4 })
    lampara(e, -3.2, -1.2)
    lampara(e, 3.4, -6, 'verde')
    lampara(e, 2, 5.4, 'frio')
    lampara(e, -3.2, 5, 'frio')
    e.ronda('VR06_B', [
      [-5.8, 0, -6, parada(60, 'este')],
      [-1.2, 0, -6, parada(60, 'oeste')],
    ])
  },
}
