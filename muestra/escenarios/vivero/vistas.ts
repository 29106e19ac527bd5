// The view from above: the roof is open to it, the corridors lie between walls.
import type { Aporte } from '../aporte'

export const vistas: Aporte = {
  nombre: 'vistas',
  mundo: e => {
    e.vista({ inclinacion: 760, distancia: 9.5 })
    // Rooms lie south of the corridor: it stands in their wall and looks down past it.
    e.vista(
      { inclinacion: 880, distancia: 8.5, ojo: { z: [-20, -9.75] }, cambio: 'rapido' },
      'fondo',
      [-18.6, 13.6, 0, 2, -12.4, -10],
    )
  },
}
