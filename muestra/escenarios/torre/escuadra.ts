// The hired soldiers who hold the tower: a squad on each storey, and in the archive somebody whom one hardly sees.
// They are no part of the record: their commanders call them when the stage begins.

import { no, op, procDe } from '../../guion/libreto'
import { parada } from '../../mundo/escenario'
import { soldado } from '../../personajes/guardia'
import type { Clase } from '../../revisar/clases'
import type { Aporte } from '../aporte'
import { ARCHIVO, GALERIA } from './nombres'

type Nodo = readonly [x: number, y: number, z: number, cmd?: number]

export interface Soldado {
  nombre: string
  /** He goes to the first node of his round in an alert, and stays there: the stairs are his. */
  escalera?: true
  ronda: readonly Nodo[]
}

const [G, A] = [GALERIA, ARCHIVO]

/** Each commander, the type of his soldiers, and who they are. */
export const ESCUADRAS: readonly (readonly [cabo: Clase, tipo: Clase, soldados: readonly Soldado[]])[] = [
  [
    'CABO_A',
    'RELEVO_A',
    [
      {
        nombre: 'TORRE_A1',
        escalera: true,
        ronda: [
          [-3, 0, -7.2, parada(60, 'oeste')],
          [2.4, 0, -7.2, parada(90, 'este', 'abajo')],
        ],
      },
      {
        nombre: 'TORRE_A2',
        ronda: [
          [7.2, 0, 4.6, parada(60, 'oeste')],
          [7.2, 0, -5, parada(90, 'oeste', 'izquierda')],
        ],
      },
    ],
  ],
  [
    'CABO_B',
    'RELEVO_B',
    [
      {
        nombre: 'TORRE_B1',
        escalera: true,
        ronda: [
          [5.4, G, -6, parada(60, 'sur', 'izquierda')],
          [5.4, G, 2.6, parada(60, 'oeste')],
        ],
      },
      {
        nombre: 'TORRE_B2',
        ronda: [
          [3.6, G, 4.2, parada(30, 'norte')],
          [-3.4, G, 4.2, parada(90, 'norte', 'derecha')],
        ],
      },
      {
        nombre: 'TORRE_B3',
        ronda: [
          [-5.4, G, -5.8, parada(60, 'sur')],
          [-3.4, G, -5.8],
          [-2.8, G, -6.4],
          [-0.4, G, -6.8, parada(90, 'norte', 'estirarse')],
          [-2.8, G, -6.4],
          [-3.4, G, -5.8],
        ],
      },
    ],
  ],
  [
    'CABO_C',
    'RELEVO_C',
    [
      {
        nombre: 'TORRE_C1',
        escalera: true,
        ronda: [
          [5.8, A, 3, parada(60, 'norte')],
          [5.8, A, -6, parada(90, 'oeste', 'izquierda')],
        ],
      },
      {
        nombre: 'TORRE_C2',
        ronda: [
          [-5.6, A, 5.5, parada(60, 'este')],
          [3.6, A, 5.5, parada(90, 'oeste', 'abajo')],
        ],
      },
      {
        nombre: 'TORRE_C3',
        ronda: [
          [3.6, A, 3, parada(60, 'oeste')],
          [-2.6, A, 3, parada(30, 'norte')],
          // Not to the desk itself: whoever reads there has his back to the room.
          [-2.6, A, -0.6, parada(90, 'norte', 'radio')],
          [-2.6, A, 3],
        ],
      },
    ],
  ],
  [
    'CABO_SOMBRA',
    'SOMBRA',
    [
      {
        nombre: 'TORRE_SOMBRA',
        ronda: [
          [-5.4, A, -4.8, parada(90, 'sur')],
          [-5.4, A, 3, parada(60, 'este')],
        ],
      },
    ],
  ],
]

/** "P" keeps his post. */
const PUESTO = 'P'.charCodeAt(0)

export const escuadra: Aporte = {
  nombre: 'escuadra',
  archivos: p => p.escribir('niveles/torre/soldado.glb', soldado()),
  mundo: e => {
    for (const [cabo, , soldados] of ESCUADRAS) {
      e.actor(cabo, `TORRE_${cabo}`, [0, 0, 0], {
        opts: { n: soldados.map(s => ({ proc: procDe(s.nombre) })) },
      })
      for (const s of soldados) e.camino(s.nombre, s.ronda)
    }
  },
  guion: l => {
    for (const [, tipo, soldados] of ESCUADRAS)
      for (const { nombre, escalera } of soldados)
        l.alLlamar(nombre, () =>
          // After the fight they have run.
          l.si(no(l.bandera('cima.odrel.odrelVencido')), () =>
            l.crear(tipo, nombre, op('r', l.ruta(nombre)), ...(escalera ? [op('a', PUESTO)] : [])),
          ),
        )
  },
}
