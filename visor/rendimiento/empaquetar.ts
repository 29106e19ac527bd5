// Places rectangles on shelves, the tallest first.
import { BORDE } from './borde'
import type { Tamaño } from './textura'

export interface Lugar<T> {
  pieza: T
  /** First texel, borders excluded. */
  x: number
  y: number
}

export interface Plan<T> {
  lugares: Lugar<T>[]
  /** Height in use, borders included. */
  alto: number
}

/** Null when they don't fit. */
export function empaquetar<T extends Tamaño>(
  lista: readonly T[],
  ancho: number,
  altoMax: number,
): Plan<T> | null {
  const lugares: Lugar<T>[] = []
  let x = 0
  let y = 0
  let fila = 0
  for (const pieza of [...lista].sort((a, b) => b.height - a.height || b.width - a.width)) {
    const w = pieza.width + 2 * BORDE
    const h = pieza.height + 2 * BORDE
    if (w > ancho) return null
    if (x + w > ancho) {
      y += fila
      x = 0
      fila = 0
    }
    if (y + h > altoMax) return null
    lugares.push({ pieza, x: x + BORDE, y: y + BORDE })
    x += w
    fila = Math.max(fila, h)
  }
  return { lugares, alto: y + fila }
}
