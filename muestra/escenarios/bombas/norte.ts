// On to the glasshouse.
import type { Escenario } from '../../mundo/escenario'
import { puerta } from '../../mundo/mecanismos'
import { colgante, enPared, foco } from '../../mundo/utileria'
import type { Aporte } from '../aporte'
import { LLEGADAS } from '../llegadas'
import { BOMBAS } from './nombres'

/**
 * Cuts the way out of the hall to the north: a doorway with the red door, a short corridor behind
 * it, its signs and lamps, and at the far end the strip that leads to the next stage.
 */
export const norte: Aporte = {
  nombre: 'norte',
  mundo,
}

function mundo(e: Escenario): void {
  e.hueco(-1.4, 1.4, 0, 2.8, -14, -7.4, 'oficina')
  // Cuts through the 0.4 m left between the hall at z -7 and the corridor at -7.4. The door hangs
  // midway, at -7.2, and is as wide as this gap: 1.4 m.
  e.hueco(-0.7, 0.7, 0, 2.1, -7.4, -7)
  puerta(e, BOMBAS.puertas.norte, [0, 0, -7.2], { eje: 'x', ancho: 1.4, nivel: null, textura: 'puerta_roja' })
  enPared(e, 'cartel_vivero', [0, 2.25, -7], 'sur', 1.6, 0.4)
  foco(e, [-1.2, 2, -7], 'sur', 'rojo', { fuerza: 1.1, alcance: 5, tam: 0.2 })
  foco(e, [1.2, 2, -7], 'sur', 'rojo', { fuerza: 1.1, alcance: 5, tam: 0.2 })
  colgante(e, [0, 2.8, -10.4], 0.25, 'verde', { fuerza: 1.05, alcance: 7 })
  // The door at the end is what one walks towards; the next stage comes before it.
  enPared(e, 'puerta_azul', [0, 0, -14], 'sur', 1.2, 2.1, { grueso: 0.06 })
  enPared(e, 'cartel_vivero', [0, 2.25, -14], 'sur', 1.2, 0.3)
  foco(e, [0.95, 2.1, -14], 'sur', 'verde', { fuerza: 0.9, alcance: 4.5, tam: 0.2 })
  e.salida(BOMBAS.zonas.norte, -1.4, 1.4, 0, 2, -14, -12.4, 'vivero', LLEGADAS.viveroSur)
}
