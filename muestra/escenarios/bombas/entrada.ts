// From the gate of the salt works.
import type { Bloque } from '../../mundo/bloques'
import type { Escenario } from '../../mundo/escenario'
import { marcarPaso, puerta } from '../../mundo/mecanismos'
import { armarios, bolsas, colgante, enPared } from '../../mundo/utileria'
import type { Aporte } from '../aporte'
import { LLEGADAS } from '../llegadas'
import { BOMBAS } from './nombres'

export const entrada: Aporte = {
  nombre: 'entrada',
  mundo,
}

function mundo(e: Escenario): void {
  e.inicio(LLEGADAS.bombasPorton.p, LLEGADAS.bombasPorton.rumbo)
  e.hueco(-2.4, 2.4, 0, 3, 7.4, 14.6, 'oficina')
  e.hueco(-0.7, 0.7, 0, 2.1, 7, 7.4)
  // It stands open: whoever arrives sees the rounds on the gallery.
  puerta(e, BOMBAS.puertas.entrada, [0, 0, 7.2], { eje: 'x', ancho: 1.4, opts: { a: [1] } })
  colgante(e, [0, 3, 10.4], 0.35, 'sodio', { fuerza: 1.9, alcance: 7 })
  enPared(e, 'cartel_bombas', [0, 2.3, 7.4], 'sur', 1.6, 0.4)
  enPared(e, 'persiana', [0, 0, 14.6], 'norte', 3.2, 2.8, { grueso: 0.06 })
  enPared(e, 'cartel_salina', [0, 2.85, 14.54], 'norte', 0.6, 0.14, { grueso: 0.03 })
  armarios(e, [-2.4, 0, 9.6], 'este', 3)
  e.solido(1.4, 2.4, 0, 1, 11, 12, 'cajon')
  bolsas(e, 1.9, 7.9, 0, 3)
  e.trampa(BOMBAS.zonas.entrada, -2.4, 2.4, 0, 3, 7.4, 12.4)
  e.salida(BOMBAS.zonas.alPorton, -2.4, 2.4, 0, 2.8, 13.4, 14.6, 'salina', LLEGADAS.salinaPorton)
  marcarPaso(e, [2.4, 0, 9.85], -1, 0.9)
  // A grate behind the lockers: along the wall and down into the store.
  const ducto: Bloque[] = [
    [2.4, 12, 0, 0.7, 9.4, 10.3],
    [11.1, 12, 0, 0.7, 7, 9.4],
  ]
  for (const b of ducto) {
    e.hueco(...b, 'ducto')
    e.ducto(...b)
  }
}
