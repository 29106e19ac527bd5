// A plain stage with exact measures for tests and benchmarks. Players never meet it.
//
// A yard of 24 × 24 m whose middle is 0, 0; north is −z, floor height 0, walls 3 m.
//   north:      a wall at z −6 with a sliding door at x 0, and a duct through it at x −9
//   north-east: a lift at 10, −10 up to a deck of 3 m
//   east:       steps of 0.2 m at x 6..8 going north to a landing of 1 m; two crates of 1 m beside them
//   west:       a ledge 0.9 m above the floor; a corridor 1.2 m wide; a pool 1.2 m deep with steps
import { etapa } from '../aporte'
import { patio } from './patio'
import { velo } from './velo'

export { PRUEBA } from './nombres'

export const prueba = etapa(
  'prueba',
  {
    cielo: {
      luna: [-0.35, -0.87, -0.35],
      colorLuna: [0.5, 0.55, 0.65],
      abierto: [0.22, 0.24, 0.28],
      cerrado: [0.1, 0.1, 0.11],
    },
    fondo: [20, 24, 32],
    ambiente: [90, 92, 100],
  },
  [patio, velo],
)
