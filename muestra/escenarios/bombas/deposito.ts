// The store, and what is kept behind its lockers.
import type { Libreto } from '../../guion/libreto'
import type { Escenario } from '../../mundo/escenario'
import { armarios, colgante } from '../../mundo/utileria'
import { SONIDO } from '../../sonido/nombres'
import type { Aporte } from '../aporte'
import { BOMBAS } from './nombres'

/**
 * Builds the store with its lockers and crates, and marks a zone at its east end; the script
 * answers the first entry there with a sound.
 */
export const deposito: Aporte = {
  nombre: 'deposito',
  mundo,
  guion,
}

function mundo(e: Escenario): void {
  e.hueco(10.4, 17, 0, 2.8, 1.6, 7, 'oficina')
  e.hueco(10, 10.4, 0, 2.1, 3.4, 4.6)
  armarios(e, [13.4, 0, 1.6], 'sur', 6)
  e.solido(15.8, 16.8, 0, 1, 5.8, 6.8, 'cajon')
  e.solido(14.8, 15.8, 0, 1, 5.8, 6.8, 'cajon')
  // Rests on the two crates, across their joint at x = 15.8.
  e.solido(15.4, 16.4, 1, 2, 5.8, 6.8, 'cajon_verde')
  colgante(e, [13, 2.8, 4.6], 0.25, 'sodio', { fuerza: 1.2, alcance: 5.5 })
  e.trampa(BOMBAS.zonas.secreto, 14.4, 17, 0, 2, 2, 5.6)
}

function guion(l: Libreto): void {
  // Entering can happen again and again; `unaVez` keeps the sound to the first time.
  l.alEntrar(BOMBAS.zonas.secreto, () => l.unaVez('secreto', () => l.sonar(SONIDO.hallazgo)))
}
