// A tool room beside the entrance, behind the first door that asks for a card; the card, and a mask before the gas.

import { cosa } from '../../mundo/cosas'
import type { Escenario } from '../../mundo/escenario'
import { puerta } from '../../mundo/mecanismos'
import { armarios, colgante, enPared, foco } from '../../mundo/utileria'
import type { Aporte } from '../aporte'
import { BOMBAS, FOSO } from './nombres'

export const equipo: Aporte = {
  nombre: 'equipo',
  mundo,
}

function mundo(e: Escenario): void {
  // On the storekeeper's boxes.
  cosa(e, 'tarjeta', [14.4, 0, 3.2], 1)
  // Where one crawls in from the drain, and into the gas.
  cosa(e, 'mascara', [-14.4, FOSO, 2.8])

  e.hueco(-6.8, -2.8, 0, 2.6, 10.6, 13.2, 'oficina')
  e.hueco(-2.8, -2.4, 0, 2.1, 11.2, 12.4)
  puerta(e, BOMBAS.puertas.taller, [-2.6, 0, 11.8], {
    eje: 'z',
    nivel: 1,
    textura: 'puerta_azul',
  })
  enPared(e, 'cartel_pase', [-2.4, 2.25, 11.8], 'este', 0.6, 0.3)
  enPared(e, 'tablero', [-2.4, 1.1, 12.75], 'este', 0.3, 0.4, { grueso: 0.06 })
  foco(e, [-2.4, 1.65, 12.75], 'este', 'rojo', { fuerza: 0.5, alcance: 2.5, tam: 0.1 })
  armarios(e, [-4.8, 0, 10.6], 'sur', 5)
  colgante(e, [-4.8, 2.6, 12], 0.25, 'verde', { fuerza: 0.95, alcance: 5 })
  cosa(e, 'silenciador', [-6.1, 0, 12.5])
  cosa(e, 'stun', [-4.9, 0, 12.1])
  cosa(e, 'balas', [-3.6, 0, 12.6])
}
