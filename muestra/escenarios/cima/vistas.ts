// The view from above: the roof is open to it.
import type { Aporte } from '../aporte'

export const vistas: Aporte = {
  nombre: 'vistas',
  mundo: e => {
    e.vista({ inclinacion: 560, distancia: 15 })
  },
}
