// The valley at dawn, seen from the road that leads home. Nobody plays here: the night ends in it, and the credits
// roll over it.
//
// x grows to the east, z to the south; the road is at height 0, the valley's floor lies 7 m below.
import { etapa } from '../aporte'
import { SOL } from './alba'
import { casa } from './casa'
import { final } from './final'
import { paisaje } from './paisaje'

export const valle = etapa(
  'valle',
  {
    cielo: {
      luna: [-Math.sin(SOL) * 0.95, -0.31, -Math.cos(SOL) * 0.95],
      colorLuna: [1.25, 0.92, 0.6],
      abierto: [0.62, 0.58, 0.66],
      cerrado: [0.2, 0.19, 0.22],
    },
    fondo: [158, 162, 202],
    ambiente: [176, 160, 158],
    pasoLuz: 1.5,
  },
  [paisaje, casa, final],
)
