// Paints polygons and lines in whole pixels, as the console did: a pixel belongs to a polygon when its corner lies
// inside, and neighbours never share one.
import type { Tinte } from '../hud'

/** What is needed of a 2D context. */
export type Papel = Pick<CanvasRenderingContext2D, 'fillRect'>

/** Points as x and y by turns. */
export type Puntos = readonly number[]

/** A quarter of the product, rounded toward zero. */
export const calc = (d: number, m: number): number => Math.trunc((d * m) / 4)

export const rgb = ([r, g, b]: Tinte, opacidad = 1): string => `rgb(${r} ${g} ${b} / ${opacidad})`

/** First whole pixel from here on; sums of fractions may lie a hair beside it. */
const desde = (v: number) => Math.ceil(v - 1e-9)

/** Where an edge crosses a row; a flat one answers its first end. */
const cruce = (xa: number, ya: number, xb: number, yb: number, y: number) =>
  ya === yb ? xa : xa + ((xb - xa) * (y - ya)) / (yb - ya)

function triangulo(x: Papel, v: Puntos, a: number, b: number, c: number): void {
  if (v[a + 1] > v[b + 1]) [a, b] = [b, a]
  if (v[b + 1] > v[c + 1]) [b, c] = [c, b]
  if (v[a + 1] > v[b + 1]) [a, b] = [b, a]
  const [ax, ay, bx, by, cx, cy] = [v[a], v[a + 1], v[b], v[b + 1], v[c], v[c + 1]]
  const fin = desde(cy)
  // Rows of the same extent are painted together.
  let x0 = 0
  let x1 = 0
  let y0 = desde(ay)
  for (let y = y0; y < fin; y++) {
    const largo = cruce(ax, ay, cx, cy, y)
    const corto = y < by ? cruce(ax, ay, bx, by, y) : cruce(bx, by, cx, cy, y)
    const i = desde(Math.min(largo, corto))
    const f = desde(Math.max(largo, corto))
    if (i === x0 && f === x1) continue
    if (x1 > x0) x.fillRect(x0, y0, x1 - x0, y - y0)
    x0 = i
    x1 = f
    y0 = y
  }
  if (x1 > x0) x.fillRect(x0, y0, x1 - x0, fin - y0)
}

/** Four corners that are those of an upright rectangle, in any order. */
function esRectangulo(v: Puntos, x0: number, y0: number, x1: number, y1: number): boolean {
  let esquinas = 0
  for (let n = 0; n < 8; n += 2) {
    const derecha = v[n] === x1
    const abajo = v[n + 1] === y1
    if ((!derecha && v[n] !== x0) || (!abajo && v[n + 1] !== y0)) return false
    esquinas |= 1 << ((derecha ? 1 : 0) + (abajo ? 2 : 0))
  }
  return esquinas === 15
}

/** Three or four corners; of four, the first three and the last three make a triangle each. */
export function poligono(x: Papel, v: Puntos): void {
  if (v.length === 8) {
    const x0 = Math.min(v[0], v[2], v[4], v[6])
    const x1 = Math.max(v[0], v[2], v[4], v[6])
    const y0 = Math.min(v[1], v[3], v[5], v[7])
    const y1 = Math.max(v[1], v[3], v[5], v[7])
    if (x0 === x1 || y0 === y1) return
    if (esRectangulo(v, x0, y0, x1, y1)) {
      const [i, j] = [desde(x0), desde(y0)]
      x.fillRect(i, j, desde(x1) - i, desde(y1) - j)
      return
    }
    triangulo(x, v, 2, 4, 6)
  }
  triangulo(x, v, 0, 2, 4)
}

/** Both ends, and all between. A painted pixel stands in the set as x × 4096 + y. */
function segmento(x: Papel, xa: number, ya: number, xb: number, yb: number, hechos?: Set<number>): void {
  if (!hechos && (xa === xb || ya === yb)) {
    x.fillRect(Math.min(xa, xb), Math.min(ya, yb), Math.abs(xb - xa) + 1, Math.abs(yb - ya) + 1)
    return
  }
  const dx = Math.abs(xb - xa)
  const dy = -Math.abs(yb - ya)
  const sx = xa < xb ? 1 : -1
  const sy = ya < yb ? 1 : -1
  let error = dx + dy
  for (;;) {
    const clave = xa * 4096 + ya
    if (!hechos?.has(clave)) x.fillRect(xa, ya, 1, 1)
    hechos?.add(clave)
    if (xa === xb && ya === yb) return
    const doble = 2 * error
    if (doble >= dy) {
      error += dy
      xa += sx
    }
    if (doble <= dx) {
      error += dx
      ya += sy
    }
  }
}

/** A line through the points. With a set of painted pixels none is painted twice: half transparent ones need it. */
export function linea(x: Papel, v: Puntos, hechos?: Set<number>): void {
  for (let n = 0; n + 3 < v.length; n += 2) {
    const [xa, ya, xb, yb] = [v[n], v[n + 1], v[n + 2], v[n + 3]]
    segmento(x, Math.round(xa), Math.round(ya), Math.round(xb), Math.round(yb), hechos)
  }
}
