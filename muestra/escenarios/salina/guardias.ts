// Who watches the salt works, where he walks, and what he hears underfoot.
import { type Escenario, parada } from '../../mundo/escenario'
import { pasos } from '../../mundo/vivos'
import type { Aporte } from '../aporte'
import { SALINA } from './nombres'

export const guardias: Aporte = {
  nombre: 'guardias',
  mundo,
}

function mundo(e: Escenario): void {
  const g = SALINA.guardias
  // Hunting they see no further than calm: who runs and turns a corner is rid of them.
  e.mando(
    [9, 6, 6],
    [
      [3.5, 0, -16.6],
      [-17, 0, -13],
      [27, 0, -13],
    ],
  )
  /** These follow footprints in the salt. */
  const rastreador = { c: [1] }
  /** In an alarm these hold a place (mm) instead of joining the hunt. */
  const puesto = (x: number, z: number) => ({ n: [x, 0, z] })
  e.ronda(
    g.dique,
    [
      // He turns before the steps: whoever comes down them may look round in peace.
      [-7, 0, 12, parada(60, 'oeste', 'derecha')],
      [-7, 0, 6],
      [-7, 0, -8.4, parada(60, 'este', 'izquierda')],
      [-7, 0, 6],
    ],
    rastreador,
  )
  e.ronda(
    g.cruce,
    [
      [-20, 0, 5.6, parada(60, 'oeste')],
      [6.6, 0, 5.6, parada(30, 'norte', 'derecha')],
    ],
    rastreador,
  )
  e.ronda(
    g.camino,
    [
      [-18, 0, -12.6, parada(30, 'sur')],
      [20, 0, -12.6, parada(60, 'sur', 'izquierda')],
    ],
    puesto(12000, -12600),
  )
  e.ronda(g.patio, [
    [11.5, 0, 18.4],
    [24.8, 0, 18.4, parada(30, 'oeste')],
    [24.8, 0, -9.4, parada(60, 'norte', 'cuello')],
    [11.5, 0, -9.4],
  ])
  e.ronda(
    g.porton,
    [
      // At both ends he turns his back to the gate.
      [7.4, 0, -15.4, parada(450, 'este', 'estirarse')],
      [7.6, 0, -15.4, parada(60, 'este')],
      [-0.4, 0, -15.4, parada(90, 'oeste', 'radio')],
      [-0.6, 0, -15.4, parada(60, 'oeste')],
    ],
    puesto(3500, -15400),
  )
  e.ronda(
    g.orilla,
    [
      [-23, 0, 17, parada(30, 'este')],
      [-23, 0, -16.4, parada(60, 'sur', 'derecha')],
    ],
    rastreador,
  )
  e.actor('ASIATOKUN', SALINA.huellas, [0, 0, 0])
  pasos(e, SALINA.pasos)
}
