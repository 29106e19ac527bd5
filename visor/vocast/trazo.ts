// Pixel strokes of the radio's screen, in the current fill colour, and its colours.

/** Size of the screen. */
export const W = 320
export const H = 224
/** Row where the message box begins. */
export const Y_CAJA = 132

export const BASE = 'rgb(46 71 61)'
export const PANEL = 'rgb(19 31 26)'
export const PANEL2 = 'rgb(32 48 41)'
/** Of the small letters. */
export const LETRA = 'rgb(68 105 90)'
export const GRIS = 'rgb(128 128 128)'
export const ELEGIDA = 'rgb(120 200 170)'

/** No line is longer. */
const PUNTOS = 2000

export function linea(x: CanvasRenderingContext2D, x0: number, y0: number, x1: number, y1: number): void {
  let [px, py, fx, fy] = [Math.trunc(x0), Math.trunc(y0), Math.trunc(x1), Math.trunc(y1)]
  const dx = Math.abs(fx - px)
  const dy = -Math.abs(fy - py)
  // Straight ones in one piece.
  if (dx === 0 || dy === 0) {
    const largo = Math.min(PUNTOS, dx - dy + 1)
    if (dy) x.fillRect(px, py < fy ? py : py - largo + 1, 1, largo)
    else x.fillRect(px < fx ? px : px - largo + 1, py, largo, 1)
    return
  }
  const sx = px < fx ? 1 : -1
  const sy = py < fy ? 1 : -1
  let resto = dx + dy
  for (let n = 0; n < PUNTOS; n++) {
    x.fillRect(px, py, 1, 1)
    if (px === fx && py === fy) return
    const doble = 2 * resto
    if (doble >= dy) {
      resto += dy
      px += sx
    }
    if (doble <= dx) {
      resto += dx
      py += sy
    }
  }
}

/** Joins the points x, y, x, y, …; the figure stays open. */
export function polilinea(x: CanvasRenderingContext2D, pts: readonly number[]): void {
  for (let i = 0; i + 3 < pts.length; i += 2)
    linea(x, pts[i] ?? 0, pts[i + 1] ?? 0, pts[i + 2] ?? 0, pts[i + 3] ?? 0)
}

/** A filled triangle through the middles of three pixels. */
export function triangulo(x: CanvasRenderingContext2D, pts: readonly number[]): void {
  const [ax = 0, ay = 0, bx = 0, by = 0, cx = 0, cy = 0] = pts
  x.beginPath()
  x.moveTo(ax + 0.5, ay + 0.5)
  x.lineTo(bx + 0.5, by + 0.5)
  x.lineTo(cx + 0.5, cy + 0.5)
  x.fill()
}
