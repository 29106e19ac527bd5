// The great panes that close short ways. Three shots make a way of one, and a noise that somebody comes to look
// after.
import { type Escenario, parada } from '../../mundo/escenario'
import { vidrio } from '../../mundo/vivos'
import type { Aporte } from '../aporte'
import { VIDRIOS, VIVERO } from './nombres'

const PANOS = {
  porche: 'VIVERO_VIDRIO_S',
  rayos: 'VIVERO_VIDRIO_E',
  jardinera: 'VIVERO_VIDRIO_N',
} as const

const AL_PORCHE = 'VIVERO_OYE_PORCHE'
const A_LOS_RAYOS = 'VIVERO_OYE_RAYOS'

export const vidrios: Aporte = {
  nombre: 'vidrios',
  mundo: e => {
    for (const cual of ['porche', 'rayos', 'jardinera'] as const) {
      const { a, b, alto } = VIDRIOS[cual]
      vidrio(e, PANOS[cual], a, b, alto)
    }
    rondas(e)
  },
  guion: l => {
    const { este } = VIVERO.guardias
    l.alRomper(PANOS.porche, () => l.ronda(este, AL_PORCHE))
    for (const p of [PANOS.rayos, PANOS.jardinera]) l.alRomper(p, () => l.ronda(este, A_LOS_RAYOS))
  },
}

/** The eastern round, and from then on past the broken pane. */
function rondas(e: Escenario): void {
  const este = [
    [10.1, 0, -2.6, parada(30, 'sur')],
    [10.1, 0, 11.4, parada(60, 'oeste', 'izquierda')],
  ] as const
  const vuelve = [
    [3.6, 0, 4.2],
    [10, 0, 4.2, parada(60, 'este', 'abajo')],
  ] as const
  e.camino(AL_PORCHE, [
    ...este,
    [3.6, 0, 11.4],
    [1.6, 0, 10.4, parada(90, 'sur', 'abajo')],
    [3.6, 0, 11.4],
    ...vuelve,
  ])
  e.camino(A_LOS_RAYOS, [...este, [10.1, 0, 4.2], ...vuelve])
}
