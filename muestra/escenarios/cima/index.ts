// Odrel's hall, in the bottom of the tank above the tower: one round room. He stands on his gallery in the north and
// sends steam through the grates and water down the channels; four wheels at the wall turn both against him.
//
// x grows to the east, z to the south; the floor is at height 0.
import { etapa } from '../aporte'
import { escenas } from './escenas'
import { finales } from './finales'
import { odrel } from './odrel'
import { planta } from './planta'
import { radio } from './radio'
import { sala } from './sala'
import { vistas } from './vistas'

export { CIMA, GALERIA, LUGARES, RADIO } from './nombres'

export const cima = etapa(
  'cima',
  {
    cielo: {
      luna: [0.08, -0.99, 0.06],
      colorLuna: [1.3, 1.6, 2.3],
      abierto: [0.14, 0.18, 0.28],
      cerrado: [0.05, 0.054, 0.066],
    },
    fondo: [7, 10, 22],
    ambiente: [62, 62, 74],
    pasoLuz: 0.5,
    interior: true,
  },
  [sala, planta, vistas, radio, escenas, odrel, finales],
)
