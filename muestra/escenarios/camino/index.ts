// The truck road, at dawn: the last truck, with all eight hundred jars on its bed, drives home by itself, and the
// company's other trucks come after it. The truck stands still, and the road moves: see `visor/jefes/caravana`.
//
// x grows to the east, z to the south, where it drives; the bed's floor is at height 0.
import { etapa } from '../aporte'
import { SOL } from '../valle/alba'
import { camion } from './camion'
import { caravana } from './caravana'
import { paisaje } from './paisaje'
import { radio } from './radio'
import { via } from './via'

export const camino = etapa(
  'camino',
  {
    cielo: {
      luna: [-Math.sin(SOL) * 0.92, -0.38, -Math.cos(SOL) * 0.92],
      colorLuna: [1.3, 0.9, 0.58],
      abierto: [0.56, 0.53, 0.62],
      cerrado: [0.2, 0.19, 0.22],
    },
    fondo: [200, 176, 176],
    ambiente: [160, 146, 150],
    pasoLuz: 0.6,
    interior: true,
  },
  [camion, paisaje, via, caravana, radio],
)
