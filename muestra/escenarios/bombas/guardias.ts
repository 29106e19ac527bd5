// Who watches the pump house, with what eyes, and where he walks.
import { type Escenario, parada } from '../../mundo/escenario'
import { pasos } from '../../mundo/vivos'
import type { Aporte } from '../aporte'
import { BOMBAS, FOSO } from './nombres'

export const guardias: Aporte = {
  nombre: 'guardias',
  mundo,
}

function mundo(e: Escenario): void {
  e.mando(
    [7.5, 6, 5.5],
    [
      [0, 0, 9],
      [15, 0, -4],
      [-14, FOSO, 4],
    ],
    // The pumps drown what happens further away: also the click of a switch.
    5,
  )
  const g = BOMBAS.guardias
  // Here, too, each holds a place in an alarm (mm), where one sees him from afar; nobody comes after him.
  const puesto = (x: number, y: number, z: number) => ({ n: [x, y * 1000, z] })
  // To and fro round the west, past the entrance and up to the red door: the way to the lift is never his.
  e.ronda(
    g.galeria,
    [
      [2.6, 0, 5.7, parada(30, 'sur')],
      [-8, 0, 5.7],
      [-8, 0, -5.7],
      [-2, 0, -5.7, parada(60, 'sur', 'abajo')],
      [-8, 0, -5.7],
      [-8, 0, 5.7],
    ],
    puesto(-8000, 0, 0),
  )
  e.ronda(
    g.foso,
    [
      [-8.7, FOSO, 5.2],
      [8.6, FOSO, 5.2, parada(60, 'norte')],
      [2, FOSO, 5.2, parada(30, 'norte', 'derecha')],
      [-8.7, FOSO, 5.2],
      [-8.7, FOSO, -3.6, parada(60, 'sur', 'radio')],
    ],
    puesto(8600, FOSO, 5200),
  )
  // Now and then he leaves his gauges and leans on the railing: from the entrance one sees him do it. There he stays
  // twice as long as somebody needs who comes upon him, steals in behind his back and looks for the switch.
  e.ronda(
    g.control,
    [
      [15.6, 0, -4.7, parada(450, 'norte', 'abajo')],
      [11.6, 0, -2.5],
      [8.6, 0, -2.6],
      [8, 0, -3.9, parada(90, 'oeste', 'abajo')],
      [8.6, 0, -2.6],
      [11.6, 0, -2.5],
    ],
    { t: [15, 30, 60, 900], ...puesto(13700, 0, -5000) },
  )
  e.ronda(
    g.deposito,
    [
      // He reports, then counts his boxes, with his back to the lockers.
      [13, 0, 4.4, parada(60, 'oeste', 'radio')],
      [15.2, 0, 4.7, parada(450, 'sur', 'abajo')],
    ],
    puesto(13000, 0, 4400),
  )
  e.camino(BOMBAS.aLaLlave, [
    [13, 0, 4.4],
    [11, 0, 4],
    [9.3, 0, 4],
    [9.3, 0, -2.5],
    [11.6, 0, -2.5],
    [13.7, 0, -5, parada('siempre', 'norte')],
  ])
  e.camino(BOMBAS.deLaLlave, [
    [11.6, 0, -2.5],
    [9.3, 0, -2.5],
    [9.3, 0, 4],
    [11, 0, 4],
    [13, 0, 4.4],
    [15.2, 0, 4.7, parada('siempre', 'sur', 'abajo')],
  ])
  e.camino(BOMBAS.alApagon, [
    [11.6, 0, -2.5],
    [8.6, 0, -2.6],
    [8, 0, -3.9, parada('siempre', 'oeste', 'abajo')],
  ])
  // The pumps fall silent: everybody goes to see why, and stays there. Who comes along the south stops before he could
  // see the lift: it is on its way up just then.
  const { alSilencio } = BOMBAS
  e.camino(alSilencio.galeria, [
    [-2, 0, -5.7],
    [-8, 0, -5.7],
    [-8, 0, 5.7],
    [-2.6, 0, 5, parada('siempre', 'norte', 'abajo')],
  ])
  e.camino(alSilencio.foso, [
    [-8.7, FOSO, -3.6],
    [-8.7, FOSO, 5.2],
    [-4.4, FOSO, 5.2],
    [-1.4, FOSO, 3.2, parada('siempre', 'norte')],
  ])
  e.camino(alSilencio.control, [
    [8.6, 0, -2.6],
    [11.6, 0, -2.5],
    [15.2, 0, -5, parada('siempre', 'norte')],
  ])
  pasos(e, BOMBAS.pasos, { i: [5, 6, 5, 6] })
}
