// How the loft came to be, one thing after the other. Each state is a model of its own with its own light: where a lamp
// is hung, it grows bright.
import { Escenario } from '../../mundo/escenario'
import type { V3 } from '../../mundo/horno'
import { barriles, bolsas, tanque } from '../../mundo/utileria'
import { arco, cajones, desvan, flecha, lampara, raya, sal, tabique } from '../desvan'

type Paso = (e: Escenario) => void

const LADO = 6
const caja =
  (x: number, z: number, alto = 1): Paso =>
  e =>
    cajones(e, x, x + 1, z, z + 1, alto)

/** In the order in which Sabel thought of them. */
export const OBRA: readonly Paso[] = [
  e => lampara(e, 0, 1, 'frio'),
  e => bolsas(e, -5.2, 5.2, 0, 2),
  caja(-2, 2),
  caja(-1, 2),
  caja(0, 2),
  caja(1, 2),
  caja(-1, 2, 1.5),
  caja(0, 2, 1.5),
  e => flecha(e, [-3.2, 3.4]),
  e => lampara(e, -3.6, -1),
  e => sal(e, -6, -1, -0.4, 1),
  e => sal(e, -1, 2, -0.4, 1),
  e => raya(e, [-5.6, 1.4], [1.8, 1.4]),
  e => lampara(e, 3.6, -1),
  e => tabique(e, [-6, -3.4], [-2.4, -2]),
  e => tabique(e, [-2.2, 1.4], [-2.4, -2]),
  e => tabique(e, [2.6, 6], [-2.4, -2]),
  e => flecha(e, [-2.8, -1.2]),
  caja(4.4, 0),
  caja(4.4, 1),
  caja(4.4, 0, 1.5),
  e => barriles(e, 0, [3, 4.8], [3.7, 4.8]),
  e => barriles(e, 0, [3.35, 4.2]),
  caja(-5.4, -5.4),
  caja(-4.4, -5.4),
  caja(-5.4, -4.4),
  e => tanque(e, 4.8, -4.8, 0.7, 1.9),
  e => arco(e, [0.4, -5.6], 2.2, -1024, 1024),
  e => arco(e, [0.4, -5.6], 1.2, -1024, 1024),
  e => lampara(e, 0.4, -4.8, 'verde'),
  e => flecha(e, [2, -3.4]),
  e => lampara(e, -4.4, 4.4),
  e => lampara(e, 4.4, 3.6),
]

/** The loft after so many steps. */
export function estado(n: number): Uint8Array {
  const e = new Escenario(`altillo_${n}`, {
    cielo: {
      luna: [-0.35, -0.87, -0.35],
      colorLuna: [0.34, 0.42, 0.62],
      abierto: [0.1, 0.11, 0.16],
      cerrado: [0.05, 0.05, 0.06],
    },
    fondo: [0, 0, 0],
    ambiente: [104, 98, 92],
    interior: true,
    pasoLuz: 0.5,
  })
  desvan(e, [-LADO, LADO], [-LADO, LADO])
  for (const paso of OBRA.slice(0, n)) paso(e)
  return e.enUno()
}

/** A slow way of the camera: from and to where, and what it looks at. */
export interface Toma {
  ojo: readonly [V3, V3]
  mira: readonly [V3, V3]
}

/** As long as each other. */
export const TOMAS: readonly Toma[] = [
  {
    ojo: [
      [3.6, 8.2, 8],
      [1.2, 6.6, 6.8],
    ],
    mira: [
      [0, 0, 1],
      [0, 0.4, 1.4],
    ],
  },
  {
    ojo: [
      [-5.2, 1.5, 5],
      [-5.2, 1.7, 2.6],
    ],
    mira: [
      [0.4, 0.6, 0],
      [0.8, 0.7, -0.8],
    ],
  },
  {
    ojo: [
      [-2.4, 7.4, 6.6],
      [2.6, 7, 6],
    ],
    mira: [
      [-0.2, 0, -0.6],
      [0.4, 0, -0.8],
    ],
  },
  {
    ojo: [
      [-2.6, 1.9, -2.7],
      [-1.6, 1.7, -2.7],
    ],
    mira: [
      [1.4, 0.3, -5],
      [3, 0.4, -5.2],
    ],
  },
  {
    ojo: [
      [0.4, 3, 3],
      [0.6, 12, 9.6],
    ],
    mira: [
      [0.4, 0.2, -4.6],
      [0, 0, -0.2],
    ],
  },
]
