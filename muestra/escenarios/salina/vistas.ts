// The view from above. Sheds hide who stands north of them, so there the camera finds other places.
import type { Tramo } from '../../mundo/bloques'
import type { Escenario } from '../../mundo/escenario'
import type { Aporte } from '../aporte'

export const vistas: Aporte = {
  nombre: 'vistas',
  mundo,
}

function mundo(e: Escenario): void {
  e.vista({ inclinacion: 450, distancia: 11, mira: { x: [-27, 27], z: [-32, 23.2] } })
  const frente: Tramo = [12.3, 22.7]
  // It looks out through the northern shed, and straight down past the roof of the southern one.
  e.vista({ inclinacion: 190, distancia: 5.4, cambio: 'corte' }, 'norte', [...frente, 0, 2, -10.4, -7])
  e.vista({ inclinacion: 880, distancia: 10, ojo: { z: [0, 8.45] } }, 'alero', [...frente, 0, 2, 5.4, 9])
  // It stands under the roof's edge, as far south as it can, and tilts after him: so the middle of the room is always
  // in the picture.
  e.vista(
    {
      inclinacion: 400,
      distancia: 8,
      ojo: { x: [14.5, 20.3], y: [0, 3.55], z: [14.95, 14.96] },
      mira: { y: [0, 1.3], z: [10.2, 12.9] },
      cambio: 'corte',
    },
    'galpon',
    [13, 22, 1.7, 4, 9, 15],
    [16.6, 18.4, 1.3, 4, 7.9, 9],
  )
  // Heaps, the belt and a tower's legs.
  e.vista({ inclinacion: 850, distancia: 9.5 }, 'cinta', [25.4, 30.4, 0, 3, -6.5, 19])
  // Past the gate it stands in the masonry over the passage.
  e.vista(
    { inclinacion: 780, distancia: 6, ojo: { y: [0, 7.4], z: [-27, -18.3] }, cambio: 'corte' },
    'porton',
    [1.8, 5.2, 0, 3, -22.5, -18.8],
  )
  // From the bank one looks over his head at the lit gate: there he wants to go.
  e.vista(
    { inclinacion: 250, distancia: 10.5, mira: { z: [-32, 20.9] }, cambio: 'lento' },
    'banco',
    [-9, 7, 0.8, 3, 22.4, 26.4],
  )
}
