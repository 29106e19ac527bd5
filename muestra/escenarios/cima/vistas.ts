// The view from above: the roof is open to it.
import type { Aporte } from '../aporte'

export const vistas: Aporte = {
  nombre: 'vistas',
  mundo: e => {
    // It keeps Odrel's gallery in the picture, and the night outside the walls out of it.
    e.vista({ inclinacion: 460, distancia: 17.5, mira: { x: [-4, 4], z: [-4, 3] } })
  },
}
