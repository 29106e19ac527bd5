// Who watches the glasshouse, and where he walks.
import { parada } from '../../mundo/escenario'
import { pasos } from '../../mundo/vivos'
import type { Aporte } from '../aporte'
import { VIVERO } from './nombres'

export const guardias: Aporte = {
  nombre: 'guardias',
  mundo: e => {
    e.mando(
      [7.5, 6, 6],
      [
        [0, 0, 15.2],
        [-15.3, 0, -11.2],
        [12.6, 0, -11.2],
      ],
    )
    const g = VIVERO.guardias
    // In an alarm each holds a place of his own (mm) instead of hunting him: see the salt works.
    const puesto = (x: number, z: number) => ({ n: [x, 0, z] })
    // Neither of these ever looks into the porch: there one stands at the panes and learns their rounds.
    // Two who meet in the middle of the beds and turn their backs to one another.
    e.ronda(
      g.oeste,
      [
        [-10.1, 0, 11.6, parada(60, 'norte')],
        [-10.1, 0, -2.8, parada(60, 'este', 'derecha')],
        [-3.2, 0, -2.2],
        [-1, 0, -2.4, parada(30, 'sur')],
        [-1, 0, 3.7],
        [-9.8, 0, 4.2, parada(60, 'oeste', 'abajo')],
      ],
      puesto(-1000, 900),
    )
    e.ronda(
      g.este,
      [
        [10.1, 0, -2.6, parada(30, 'sur')],
        [10.1, 0, 11.4, parada(60, 'oeste', 'izquierda')],
        [10.1, 0, 4.2],
        [3.6, 0, 4.2, parada(30, 'norte')],
        [10, 0, 4.2, parada(60, 'sur')],
      ],
      puesto(10100, -2600),
    )
    e.ronda(
      g.fondo,
      [
        [-16.8, 0, -11.5, parada(60, 'este')],
        [12.4, 0, -11.5, parada(60, 'norte', 'cuello')],
      ],
      puesto(12400, -11500),
    )
    e.ronda(
      g.puesto,
      [
        [-9, 0, -8.1, parada(450, 'norte', 'radio')],
        [-7, 0, -5.6, parada(90, 'sur', 'estirarse')],
      ],
      { t: [15, 30, 60, 600], ...puesto(-9000, -8100) },
    )
    e.ronda(
      g.frio,
      [
        [-15.4, 0, 1, parada(60, 'norte', 'frio')],
        [-15.4, 0, -8.4, parada(90, 'oeste', 'frio')],
        [-13, 0, -8.4, parada(30, 'sur')],
        [-15.4, 0, -8.4],
      ],
      puesto(-15400, -8400),
    )
    pasos(e, VIVERO.pasos)
  },
}
