// The view from above for the ground floor; further up the tower has a camera of its own. It stays within the walls
// and below the ceiling: the next storey lies over it.
import type { Aporte } from '../aporte'

export const vistas: Aporte = {
  nombre: 'vistas',
  mundo: e => {
    const y = [-1, 5.2] as const
    e.vista({
      inclinacion: 430,
      distancia: 6.4,
      ojo: { x: [-8.6, 8.6], y, z: [-8.6, 8.6] },
    })
    e.vista({ inclinacion: 430, distancia: 5.6, ojo: { y, z: [8.9, 14.3] }, cambio: 'rapido' }, 'entrada', [
      [-1.2, 1.2],
      [0, 2],
      [8.2, 13.8],
    ])
    e.vista(
      { inclinacion: 620, distancia: 7, ojo: { x: [-13, -8.9], z: [-6.3, 8.9] }, cambio: 'corte' },
      'patio',
      [
        [-13, -8.8],
        [0, 2],
        [-6.4, 9],
      ],
    )
  },
}
