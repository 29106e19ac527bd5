// Above the pit, behind glass: the switch for the current.
import type { Escenario } from '../../mundo/escenario'
import { puerta } from '../../mundo/mecanismos'
import { armarios, colgante, enPared, foco } from '../../mundo/utileria'
import type { Aporte } from '../aporte'
import { BOMBAS } from './nombres'

/**
 * Builds the switch room and marks the zone before its board, but holds no script: `corriente`
 * listens for the press in that zone and cuts the current.
 */
export const control: Aporte = {
  nombre: 'control',
  mundo,
}

function mundo(e: Escenario): void {
  e.hueco(10.4, 17, 0, 3, -7, -1, 'oficina')
  e.hueco(10, 10.4, 0, 2.1, -3.1, -1.9)
  puerta(e, BOMBAS.puertas.control, [10.2, 0, -2.5], {
    eje: 'z',
    textura: 'puerta_azul',
    luz: 'sodio',
  })
  // The grating starts at 1.1 and is 1.2 high, so it fills this opening up to 2.3.
  e.hueco(10, 10.4, 1.1, 2.3, -6.4, -4)
  e.reja('rejilla', [10.2, 1.1, -4], [10.2, 1.1, -6.4], 1.2, { sinPared: true })
  e.solido(10.4, 11.4, 0, 0.9, -7, -4, 'maquina')
  enPared(e, 'tablero', [14, 1, -7], 'sur', 1.4, 1.4, { grueso: 0.2 })
  enPared(e, 'cartel_tension', [14, 2.5, -7], 'sur', 1.2, 0.3)
  foco(e, [13, 2.3, -7], 'sur', 'rojo', { fuerza: 0.9, alcance: 4, tam: 0.16 })
  enPared(e, 'tablero', [16.2, 1, -7], 'sur', 1, 1, { grueso: 0.2 })
  armarios(e, [17, 0, -3.2], 'oeste', 4)
  colgante(e, [13.8, 3, -3.8], 0.3, 'frio', { tubo: 'x', fuerza: 1.7, alcance: 6.5 })
  // Centred on the board at x = 14. `corriente` wants the press facing north, towards this wall.
  e.trampa(BOMBAS.zonas.llave, 13, 15, 0, 2, -7, -5.1)
}
