// Where the museum's people stand: in rows that look south, at whoever comes in there. Metres, about the hall's origin.
import type { Punto3 } from '../../comun/tipos_nivel'
import { aMm } from '../../comun/unidades'

/** From one to the next in a row, and from row to row. */
const PASO = { x: 2.1, z: 2.3 } as const
/** No row is this much wider than the first. */
const ABRE = 1.8
/** People in a row while they are few; many stand in a square. */
const FILA = 4
/** The visitor comes in this far before the first row. */
const ENTRADA = 3.8
/** Nobody gets nearer to the middle of a figure; half the side of the box round it. */
const CUERPO = 0.26
/** Free floor round all of them, where the museum has no hall of its own. */
const MARGEN = 3.5
const ALTO = 2.4

export interface Lugar {
  x: number
  z: number
}

/** Every second row has one fewer and stands in the gaps of the one before it: nobody hides anybody. */
export function lugares(n: number): Lugar[] {
  const fila = Math.max(FILA, Math.ceil(Math.sqrt(n)))
  const todos: Lugar[] = []
  for (let f = 0; todos.length < n; f++) {
    const cuantos = Math.min(fila - (f % 2), n - todos.length)
    // Further apart further back: seen from the door the gaps are as wide as in the first row.
    const paso = PASO.x * Math.min(ABRE, 1 + (f * PASO.z) / ENTRADA)
    for (let i = 0; i < cuantos; i++) todos.push({ x: (i - (cuantos - 1) / 2) * paso, z: -f * PASO.z })
  }
  return todos
}

export const ENTRADA_MUSEO: Readonly<Lugar> = { x: 0, z: ENTRADA }

/** South-west and north-east corner of the floor that they need. */
export function suelo(todos: readonly Lugar[]): [Lugar, Lugar] {
  const ancho = Math.max(0, ...todos.map(l => Math.abs(l.x))) + MARGEN
  const fondo = Math.min(0, ...todos.map(l => l.z)) - MARGEN
  return [
    { x: -ancho, z: ENTRADA + 1.5 },
    { x: ancho, z: fondo },
  ]
}

interface Pared {
  a: Punto3
  b: Punto3
  alto: number
}

/** Four walls between two corners. */
export function cerco(p: Lugar, q: Lugar): Pared[] {
  const esquinas: Punto3[] = [
    [aMm(p.x), 0, aMm(p.z)],
    [aMm(q.x), 0, aMm(p.z)],
    [aMm(q.x), 0, aMm(q.z)],
    [aMm(p.x), 0, aMm(q.z)],
  ]
  return esquinas.map((a, i) => ({ a, b: esquinas[(i + 1) % 4] ?? a, alto: aMm(ALTO) }))
}

/** What keeps the visitor from walking through somebody. */
export const alrededor = ({ x, z }: Lugar): Pared[] =>
  cerco({ x: x - CUERPO, z: z + CUERPO }, { x: x + CUERPO, z: z - CUERPO })
