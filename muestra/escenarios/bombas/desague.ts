// Where the drain of the salt works ends.
import type { Bloque } from '../../mundo/bloques'
import type { Escenario } from '../../mundo/escenario'
import { puerta } from '../../mundo/mecanismos'
import { cano, foco } from '../../mundo/utileria'
import type { Aporte } from '../aporte'
import { LLEGADAS } from '../llegadas'
import { BOMBAS, FOSO } from './nombres'

/**
 * Builds the room between pit and drain: a door to the pit, a basin, a duct whose far end leads to
 * `salina`, and a second duct towards the gas room.
 */
export const desague: Aporte = {
  nombre: 'desague',
  mundo,
}

function mundo(e: Escenario): void {
  e.hueco(-17, -11, FOSO, -0.9, 2, 7, 'foso')
  e.hueco(-11, -10, FOSO, FOSO + 2.1, 4, 5.2)
  puerta(e, BOMBAS.puertas.sumidero, [-10.5, FOSO, 4.6], {
    eje: 'z',
    textura: 'puerta_azul',
    luz: 'sodio',
    muro: 1,
  })
  // Cut 0.4 into the floor; with the surface 0.12 below the edge, the water is 0.28 deep.
  e.hueco(-16.6, -13.4, FOSO - 0.4, FOSO, 4.8, 6.8, 'salmuera')
  e.superficie('agua', -16.6, -13.4, FOSO - 0.12, 4.8, 6.8)
  const boca = [FOSO, FOSO + 0.7, 3, 3.95] as const
  e.hueco(-19.6, -17, ...boca, 'ducto')
  e.ducto(-19.6, -17, ...boca)
  // Covers just the outer 1.2 of a duct 2.6 long, so one crawls 1.4 before leaving.
  e.salida(BOMBAS.zonas.alDesague, -19.6, -18.4, ...boca, 'salina', LLEGADAS.salinaDesague)
  foco(e, [-17, FOSO + 1.4, 3.5], 'este', 'verde', { fuerza: 1.1, alcance: 5, tam: 0.2 })
  foco(e, [-14.4, FOSO + 2.3, 2], 'sur', 'frio', { fuerza: 1.2, alcance: 5.5, tam: 0.24 })
  cano(e, { r: 0.2, tex: 'cano_verde' }, [-17, FOSO + 2.45, 2.25], [-11.2, FOSO + 2.45, 2.25])
  // A low way into the gas room, for whoever found a mask.
  const paso: Bloque = [-13.2, -12.3, FOSO, FOSO + 0.7, -2, 2]
  // Runs from this room's edge at z = 2 to the gas room's at z = -2; move either and the way is
  // cut.
  e.hueco(...paso, 'ducto')
  e.ducto(...paso)
}
