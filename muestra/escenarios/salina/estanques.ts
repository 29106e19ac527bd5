// White pans and brine ponds between the dykes, with raked heaps of salt for cover.
import type { Escenario } from '../../mundo/escenario'
import { bolsas, cano, farol, pila, valvula } from '../../mundo/utileria'
import type { Aporte } from '../aporte'
import { SALINA } from './nombres'

export const estanques: Aporte = {
  nombre: 'estanques',
  mundo,
}

function mundo(e: Escenario): void {
  // From the dykes between the pans guards see the prints in the salt, too.
  e.trampa('poolato', -24, 11, -0.5, 1.5, -12, 22)
  estanque(e, -21, -9.6, 8.4, 19, 'salmuera')
  estanque(e, -4.4, 8, 8.4, 19, 'salar')
  estanque(e, -21, -9.6, -9, 3.6, 'salar')
  estanque(e, -4.4, 8, -9, 3.6, 'salmuera')
  // Raked heaps: cover across the white pans.
  pila(e, 1.2, 15.6, 1.7, 1.9, -0.2)
  pila(e, 5, 12, 1.9, 2.2, -0.2)
  pila(e, -1.6, 11, 1.5, 1.6, -0.2)
  pila(e, -13, -0.6, 1.7, 1.9, -0.2)
  pila(e, -17.6, -5.4, 2, 2.3, -0.2)
  pila(e, -12.4, -6.6, 1.4, 1.5, -0.2)
  vereda(e)
  // Feed pipes on trestles, with their valves.
  cano(e, { r: 0.12, tex: 'cano_verde' }, [-21.6, 0.3, 8.2], [-21.6, 0.3, 18.6])
  valvula(e, [-21.6, 0.4, 10])
  valvula(e, [-21.6, 0.4, 16])
  // Sluice gates where the dykes cross.
  for (const [x, z] of [
    [-9.45, 8.2],
    [-4.55, 3.7],
  ] as const) {
    e.solido(x - 0.5, x + 0.5, -0.3, 0.75, z - 0.08, z + 0.08, 'madera')
    valvula(e, [x, 0.75, z])
  }
  farol(e, -4.7, 7.7, 'oeste')
  e.trampa(SALINA.zonas.cruce, -9, -5, 0, 2, 4, 8)
}

/** Between the bank and the canal: what the raking crew has left, each a corner to be gone behind. */
function vereda(e: Escenario): void {
  bolsas(e, -4.6, 17.6, 0, 4)
  pila(e, -11.3, 22.2, 1.8, 1.6)
  e.solido(-16.4, -15.4, 0, 1, 20.8, 21.8, 'cajon')
  e.solido(-16.4, -15.4, 0, 1, 21.8, 22.8, 'cajon')
  e.solido(-16.4, -15.4, 1, 2, 20.8, 21.8, 'cajon')
  e.solido(-16.4, -15.4, 1, 2, 21.8, 22.8, 'cajon_verde')
}

/** A pan or pond with a lip of planks; deeper ones hold brine. */
function estanque(
  e: Escenario,
  x0: number,
  x1: number,
  z0: number,
  z1: number,
  que: 'salmuera' | 'salar',
): void {
  const hondo = que === 'salmuera' ? 0.4 : 0.2
  e.hueco(x0, x1, -hondo, 0.05, z0, z1, que)
  const borde = 0.25
  e.solido(x0 - borde, x0, -0.3, 0.1, z0 - borde, z1 + borde, 'madera')
  e.solido(x1, x1 + borde, -0.3, 0.1, z0 - borde, z1 + borde, 'madera')
  e.solido(x0, x1, -0.3, 0.1, z0 - borde, z0, 'madera')
  e.solido(x0, x1, -0.3, 0.1, z1, z1 + borde, 'madera')
  // As high as the point by which the rules place a standing man.
  const alto = 1.2
  if (que === 'salmuera') {
    e.superficie('agua', x0, x1, -0.15, z0, z1)
    e.trampa('pool', x0, x1, -hondo, alto, z0, z1)
  } else e.trampa('asiato', x0, x1, -hondo, alto, z0, z1)
}
