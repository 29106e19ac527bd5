// The low way: a guard looks at the gap in the wall, and nobody looks at the hole beside it.
import { parada } from '../../mundo/escenario'
import { cajones, flecha, lampara, raya, tabique } from '../desvan'
import type { Cuarto } from './cuarto'

/** The crawl space through the stack of crates. */
const HUECO = [-4.45, -3.55, 0, 0.7, -2.8, 0.6] as const

export const bajo: Cuarto = {
  dice: {
    en: ["THE GAP IS WATCHED. THE HOLE ISN'T.", 'DOWN ON YOUR BELLY, AND THROUGH.'],
    es: ['El paso está vigilado; el hueco, no.', 'Cuerpo a tierra, y adentro.'],
  },
  consejo: {
    en: '{tenderse}: crawl through the hole',
    es: '{tenderse}: pasar por el hueco',
  },
  x: [-5.5, 5.5],
  z: [-5.5, 5.5],
  inicio: [-1.8, 0, 4.6],
  meta: [4, 0, -4.6],
  llega: [
    [1.4, 1.5, -3.1],
    [4, 0.9, -4.6],
  ],
  mundo(e) {
    tabique(e, [-5.5, 5.5], [0.2, 0.6], [0.6, 2])
    cajones(e, -5.5, -2.4, -2.8, 0.2, 1.2)
    e.hueco(...HUECO, 'desvan')
    e.ducto(...HUECO)
    cajones(e, -2.4, 2.6, -3.2, -2.4)
    flecha(e, [-4, 1.6])
    // What he sees through the gap.
    raya(e, [0.6, 0.8], [-0.4, 3.6])
    raya(e, [2, 0.8], [3, 3.6])
    lampara(e, 1.3, -0.6)
    lampara(e, 4, -4.4, 'verde')
    lampara(e, -1.4, 4, 'frio')
    e.mando([6, 6, 6], [[5, 0, -1]], 9)
    e.ronda('VR05_A', [
      [1.3, 0, -1.5, parada(90, 'sur')],
      [1.2, 0, -1.5, parada(90, 'sur', 'cuello')],
    ])
  },
}
