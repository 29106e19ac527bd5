// Behind the pumps, where nobody looks, somebody has scratched strokes into the wall over the sump: one a winter.
import type { Escenario } from '../../mundo/escenario'
import { mirador as mirada } from '../../mundo/mirada'
import { foco } from '../../mundo/utileria'
import type { Aporte } from '../aporte'
import { FOSO } from './nombres'

const INVIERNOS = 11
/** Middle of the strokes. */
const X = 1.6
const Y = FOSO + 1.5
const Z = -7

export const mirador: Aporte = mirada(
  {
    nombre: 'bom_rayas',
    desde: [-4.6, 5, FOSO - 0.2, FOSO + 2, -5, -2.3],
    que: [X, Y, Z],
    voz: 9202,
    dice: {
      en: 'Eleven marks, one a winter. I hid something for the twelfth.',
      es: 'Once rayas, una por invierno. Para la doce escondí algo.',
    },
    halla: { cosa: 'chaff', en: [-4.2, FOSO, -3.4] },
  },
  dibujar,
)

function dibujar(e: Escenario): void {
  for (let i = 0; i < INVIERNOS; i++) {
    // In fives, the fifth across the four.
    const [grupo, cual] = [Math.floor(i / 5), i % 5]
    const x = X - 0.75 + grupo * 0.62 + Math.min(cual, 3) * 0.11
    const [dx, alto] = cual === 4 ? [-0.38, 0.26] : [0.02, 0.34]
    const y = Y - 0.17
    e.malla.tubo('sal', [x, y, Z + 0.012], [x + dx, y + alto, Z + 0.012], 0.016, { lados: 4 })
  }
  foco(e, [X, Y + 0.75, Z], 'sur', 'verde', { fuerza: 0.7, alcance: 3, tam: 0.1 })
}
