// The view from above: the roof is open to it.
import type { Aporte } from '../aporte'

export const vistas: Aporte = {
  nombre: 'vistas',
  mundo: e => {
    e.vista({ inclinacion: 640, distancia: 10.5 })
  },
}
