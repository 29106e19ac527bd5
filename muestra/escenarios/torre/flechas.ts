// The way down for whoever runs from the water: arrows of light on the floor, from each flight of the stairs to the
// next and out by the trucks' gate.
import { dosCifras } from '../../../visor/comun/cifras'
import type { Libreto } from '../../guion/libreto'
import type { Escenario } from '../../mundo/escenario'
import type { V3 } from '../../mundo/horno'
import { encender, lamparaDePiso } from '../../mundo/vivos'
import { ARCHIVO, GALERIA } from './nombres'

/** Storey by storey, as he comes down. */
const CAMINO: readonly (readonly V3[])[] = [
  [
    [-7.2, ARCHIVO, 0.6],
    [-6.4, ARCHIVO, 3],
    [6.8, ARCHIVO, 3.4],
    [7.2, ARCHIVO, 3.8],
    [7.2, ARCHIVO, 2.9],
  ],
  [
    [7.2, GALERIA, -6.8],
    [5.7, GALERIA, -6.2],
    [5.7, GALERIA, -2.5],
    [-5.2, GALERIA, -2.5],
    [-5.6, GALERIA, 3.4],
    [-6.8, GALERIA, 3.5],
    [-7.2, GALERIA, 3.8],
    [-7.2, GALERIA, 2.9],
  ],
  [
    [-7.2, 0, -6.8],
    [-5.8, 0, -6],
    [3.3, 0, -5.2],
    [3.3, 0, 3.4],
    [4.6, 0, 5],
    [4.6, 0, 8],
  ],
]
/** Metres between two arrows. */
const CADA = 1.5
/** Ticks: so long one shines, so much later the next one follows, and so often light runs along them anew. */
const FLECHA = { prende: 14, sigue: 4, vuelta: 48 } as const

const flecha = (piso: number, i: number) => `TORRE_FLECHA_${piso}${dosCifras(i)}`
/** Where the arrows of a storey lie, and where each points. */
const puestas = (camino: readonly V3[]): [p: V3, a: V3][] =>
  camino.slice(1).flatMap((b, i) => {
    const a = camino[i]!
    const largo = Math.hypot(b[0] - a[0], b[2] - a[2])
    // None at a corner.
    const n = Math.round(largo / CADA)
    return Array.from({ length: n }, (_, k): [V3, V3] => {
      const t = (k + 0.5) / n
      return [[a[0] + (b[0] - a[0]) * t, a[1], a[2] + (b[2] - a[2]) * t], b]
    })
  })

export function flechas(e: Escenario): void {
  CAMINO.forEach((camino, piso) => {
    puestas(camino).forEach(([p, a], i) => {
      const antes = (i * FLECHA.sigue) % FLECHA.vuelta
      lamparaDePiso(e, flecha(piso, i), p, a, {
        ancho: 0.9,
        color: [176, 176, 176],
        programas: {
          a: [
            ['flecha_debil', antes],
            ['flecha', FLECHA.prende],
            ['flecha_debil', FLECHA.vuelta - antes],
          ],
        },
      })
    })
  })
}

/** One after the other they light up, for ever. */
export function encenderFlechas(l: Libreto): void {
  CAMINO.forEach((camino, piso) => {
    puestas(camino).forEach((_, i) => {
      encender(l, flecha(piso, i), { programa: 'a' })
    })
  })
}
