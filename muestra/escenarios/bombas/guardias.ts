// Who watches the pump house, with what eyes, and where he walks.
import { type Escenario, parada } from '../../mundo/escenario'
import type { Aporte } from '../aporte'
import { BOMBAS, FOSO } from './nombres'

export const guardias: Aporte = {
  nombre: 'guardias',
  mundo,
}

function mundo(e: Escenario): void {
  e.mando(
    [7.5, 6.5, 5.5],
    [
      [0, 0, 9],
      [15, 0, -4],
      [-14, FOSO, 4],
    ],
    // The pumps drown what happens further away: also the click of a switch.
    5,
  )
  const g = BOMBAS.guardias
  e.ronda(g.galeria, [
    [-8.7, 0, 5.7, parada(30, 'este')],
    [9.3, 0, 5.7, parada(60, 'norte', 'derecha')],
    [9.3, 0, -5.7, parada(30, 'oeste')],
    [-8.7, 0, -5.7, parada(60, 'sur', 'abajo')],
  ])
  e.ronda(g.foso, [
    [-8.7, FOSO, 5.2],
    [8.6, FOSO, 5.2, parada(60, 'norte')],
    [2, FOSO, 5.2, parada(30, 'norte', 'derecha')],
    [-8.7, FOSO, 5.2],
    [-8.7, FOSO, -3.6, parada(60, 'sur', 'radio')],
  ])
  // Now and then he leaves his gauges and leans on the railing: from the entrance one sees him do it.
  e.ronda(
    g.control,
    [
      [14.4, 0, -4.6, parada(60, 'norte', 'cuello')],
      [11.6, 0, -2.5],
      [8.6, 0, -2.6],
      [8, 0, -3.9, parada(90, 'oeste', 'abajo')],
      [8.6, 0, -2.6],
      [11.6, 0, -2.5],
    ],
    { t: [15, 30, 60, 540] },
  )
  e.ronda(g.deposito, [
    [13, 0, 4.4, parada(450, 'oeste', 'radio')],
    [15.4, 0, 4.4, parada(90, 'sur')],
  ])
  e.camino(BOMBAS.aLaLlave, [
    [13, 0, 4.4],
    [11, 0, 4],
    [9.3, 0, 4],
    [9.3, 0, -2.5],
    [11.6, 0, -2.5],
    [14, 0, -4.8, parada(90, 'norte', 'cuello')],
    [11.6, 0, -2.5],
    [9.3, 0, -2.5],
    [9.3, 0, 4],
    [11, 0, 4],
  ])
  e.actor('ASIOTOKUN', BOMBAS.pasos, [0, 0, 0], {
    opts: { f: [169, 168, 173, 172, 175, 174, 177, 176], i: [5, 6, 5, 6] },
  })
}
