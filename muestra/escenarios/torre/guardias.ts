// Who walks the ground floor. Squads hold the storeys above.
import { parada } from '../../mundo/escenario'
import { pasos } from '../../mundo/vivos'
import type { Aporte } from '../aporte'
import { TORRE } from './nombres'

/**
 * Sets up the ground floor's patrol: one round of four stops, in which [3.2, 0, 3.4] comes twice
 * because the way back from the west leads through it again.
 */
export const guardias: Aporte = {
  nombre: 'guardias',
  mundo: e => {
    e.mando(
      [9, 6, 6],
      [
        [0, 0, 10],
        [7.2, 0, 5.6],
      ],
    )
    const g = TORRE.guardias
    e.ronda(g.valvulas, [
      [3.2, 0, -2.4, parada(30, 'norte')],
      [3.2, 0, 3.4],
      [-2, 0, 4.6, parada(60, 'oeste', 'abajo')],
      [3.2, 0, 3.4],
    ])
    pasos(e, TORRE.pasos)
  },
}
