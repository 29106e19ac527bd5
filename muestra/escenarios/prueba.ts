// A plain stage with exact measures for tests and benchmarks. Players never meet it.
//
// A yard of 24 × 24 m whose middle is 0, 0; north is −z, floor height 0, walls 3 m.
//   north:      a wall at z −6 with a sliding door at x 0, and a duct through it at x −9
//   north-east: a lift at 10, −10 up to a deck of 3 m
//   east:       steps of 0.2 m at x 6..8 going north to a landing of 1 m; two crates of 1 m beside them
//   west:       a ledge 0.9 m above the floor; a corridor 1.2 m wide; a pool 1.2 m deep with steps
import { Escenario, RUMBO } from '../mundo/escenario'
import { ascensor, bulto, puerta } from '../mundo/mecanismos'

/** Names and places that tests use. Places are the feet, in metres. */
export const PRUEBA = {
  inicio: [0, 0, 8],
  guardia: 'PRUEBA_GUARDIA',
  /** His round: west to east along the north wall and back. */
  ronda: [
    [-6, 0, -10],
    [6, 0, -10],
  ],
  puerta: 'PRUEBA_PUERTA',
  lugarPuerta: [0, 0, -6.2],
  ascensor: 'PRUEBA_ASCENSOR',
  lugarAscensor: [10, 0, -10],
  /** A loose crate on the lift. */
  bulto: 'PRUEBA_BULTO',
  ducto: [-9, 0, -6.2],
  escalera: [7, 0, 1],
  cajones: [10.5, 0, -1],
  cornisa: [-7.5, 0, -1],
  pasillo: [-9.4, 0, 3.4],
  agua: 'PRUEBA_AGUA',
  lugarAgua: [-8, -1.2, 8],
  /** Trap box at the middle of the yard. */
  zona: 'prueba_zona',
  salida: 'a_prueba',
  lugarSalida: [11, 0, 11],
} as const

export function prueba(): Escenario {
  const e = new Escenario('prueba', {
    cielo: {
      luna: [-0.35, -0.87, -0.35],
      colorLuna: [0.5, 0.55, 0.65],
      abierto: [0.22, 0.24, 0.28],
      cerrado: [0.1, 0.1, 0.11],
    },
    fondo: [20, 24, 32],
    ambiente: [90, 92, 100],
  })
  e.solido(
    [
      [-12.4, 12.4],
      [-1.6, 0],
      [-12.4, 12.4],
    ],
    'hormigon',
  )
  for (const t of [
    [-12.4, -12],
    [12, 12.4],
  ] as const) {
    e.solido([t, [0, 3], [-12.4, 12.4]], 'hormigon')
    e.solido([[-12.4, 12.4], [0, 3], t], 'hormigon')
  }

  // The wall with the door and the duct.
  e.solido(
    [
      [-12, 12],
      [0, 3],
      [-6.4, -6],
    ],
    'hormigon',
  )
  e.hueco([
    [-0.6, 0.6],
    [0, 2.1],
    [-6.4, -6],
  ])
  puerta(e, PRUEBA.puerta, [0, 0, -6.2], { eje: 'x' })
  e.solido(
    [
      [-10, -8],
      [0, 1.2],
      [-6, -4.5],
    ],
    'chapa',
  )
  e.hueco([
    [-9.45, -8.55],
    [0, 0.7],
    [-6.4, -4.5],
  ])
  e.ducto([
    [-9.45, -8.55],
    [0, 0.7],
    [-6.4, -4.5],
  ])

  // The lift and its deck.
  e.hueco([
    [9, 11],
    [-0.15, 0],
    [-11, -9],
  ])
  ascensor(e, PRUEBA.ascensor, [10, 0, -10], { ancho: 2, fondo: 2, sube: 3, botones: true })
  bulto(e, PRUEBA.bulto, [9.5, 0, -10.5], 0.5, 'cajon')
  e.solido(
    [
      [8.9, 12],
      [2.8, 3],
      [-9, -6.4],
    ],
    'chapa',
  )

  e.escalera(
    [
      [6, 8],
      [-1.5, 0],
    ],
    0,
    1,
    'z',
    -1,
    'hormigon',
  )
  e.solido(
    [
      [6, 8],
      [0, 1],
      [-3.5, -1.5],
    ],
    'hormigon',
  )
  e.solido(
    [
      [10, 11],
      [0, 1],
      [-1.5, -0.5],
    ],
    'cajon',
  )
  e.solido(
    [
      [10, 11],
      [0, 1],
      [0.5, 1.5],
    ],
    'cajon',
  )

  e.solido(
    [
      [-9, -6],
      [0.9, 1.5],
      [-2, 0],
    ],
    'hormigon',
  )
  e.solido(
    [
      [-9.9, -8.8],
      [0, 3],
      [1.5, 2.8],
    ],
    'hormigon',
  )
  e.solido(
    [
      [-9.9, -8.8],
      [0, 3],
      [4, 5],
    ],
    'hormigon',
  )

  e.hueco([
    [-10, -6],
    [-1.2, 0],
    [6, 10],
  ])
  e.escalera(
    [
      [-7.8, -6],
      [6, 7.2],
    ],
    -1.2,
    0,
    'x',
    1,
    'hormigon',
  )
  e.agua(PRUEBA.agua, [
    [-10, -6],
    [-1.2, -0.05],
    [6, 10],
  ])

  e.vista({ inclinacion: 640, distancia: 10 })
  e.trampa(PRUEBA.zona, [
    [-1, 1],
    [0, 2],
    [-1, 1],
  ])
  e.salida(
    PRUEBA.salida,
    [
      [10.4, 12],
      [0, 2],
      [10.4, 12],
    ],
    'prueba',
    { p: [0, 0, 8], rumbo: RUMBO.norte },
  )
  e.inicio(PRUEBA.inicio, RUMBO.norte)
  e.ronda(PRUEBA.guardia, PRUEBA.ronda)
  e.lampara({ p: [0, 2.8, -9], color: [1, 0.62, 0.25], fuerza: 1.6, alcance: 8 })
  e.actor('ASIOTOKUN', 'PRUEBA_PASOS', [0, 0, 0], { opts: { f: [169, 168, 169, 168, 169, 168, 169, 168] } })
  return e
}
