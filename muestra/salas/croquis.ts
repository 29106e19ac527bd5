// What Sabel has drawn beside the menu: how one gets past a lamp.
import type { Lienzo } from '../titulo/lienzo'
import { pizarra, type Segmento } from './letras'

const W = 116
const H = 118
const PLUMA = 0.75

/** A polygon line through points. */
const linea = (...p: readonly (readonly [number, number])[]): Segmento[] =>
  p.slice(1).map((b, i) => {
    const [a = b] = p.slice(i)
    return [...a, ...b]
  })

/** A line of short strokes. */
function trazos(
  [ax, ay]: readonly [number, number],
  [bx, by]: readonly [number, number],
  n: number,
): Segmento[] {
  const en = (t: number) => [ax + (bx - ax) * t, ay + (by - ay) * t] as const
  return Array.from({ length: n }, (_, i) => [...en(i / n), ...en((i + 0.55) / n)] as const)
}

const LUZ = { x: 50, y: 92, rx: 40, ry: 8 } as const
const enLuz = (a: number) => [LUZ.x + LUZ.rx * Math.cos(a), LUZ.y + LUZ.ry * Math.sin(a)] as const

/** Prints that keep to the dark: in front of the light, and round it to the crate. */
function huellas(): Segmento[] {
  const camino = [
    [4, 112],
    [18, 109],
    [32, 112],
    [46, 109],
    [60, 112],
    [74, 109],
    [87, 109],
    [97, 102],
  ] as const
  return camino.map(([x, y]) => [x, y, x + 5, y - 1] as const)
}

export const croquis = (): Lienzo =>
  pizarra(
    [
      // The lamp swings on its cord.
      ...linea([56, 0], [49, 20]),
      ...linea([43, 20], [55, 22], [61, 31], [35, 27], [43, 20]),
      ...trazos([34, 31], [LUZ.x - LUZ.rx, LUZ.y], 7),
      ...trazos([61, 35], [LUZ.x + LUZ.rx, LUZ.y], 7),
      ...Array.from({ length: 16 }, (_, i) => {
        const a = (i * Math.PI) / 8
        return [...enLuz(a), ...enLuz(a + 0.25)] as const
      }),
      // The crate behind which one waits.
      ...linea([95, 72], [113, 72], [113, 96], [95, 96], [95, 72], [113, 96]),
      ...linea([113, 72], [95, 96]),
      ...huellas(),
    ],
    PLUMA,
    W,
    H,
    false,
  )
