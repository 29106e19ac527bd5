// The bar behind the chosen row, with its glow, and how it runs after the choice.
import { modular } from './modular'
import type { Caja, Color, Contexto, Imagen } from './tipos'

/** Twice as bright. */
const BRILLO: Color = [255, 255, 255]
const BARRA = 'rgb(82 164 114)'
/** Corners of the glow's picture; between them lie the row and the column that are stretched. */
const E = 9

/** Where a cursor begins that grows out of the middle of the frame. */
export const CENTRO: Readonly<Caja> = [160, 112, 0, 0]

/**
 * `suma`: a canvas whose light the page adds to what lies beneath, the world included; without it the glow only
 * brightens what this canvas holds.
 */
export function dibujarCursor(
  c: Contexto,
  marco: Imagen | null | undefined,
  cx: number,
  cy: number,
  cw: number,
  ch: number,
  suma?: Contexto | null,
): void {
  if (cw <= 0 && ch <= 0) return
  const img = cw >= 7 ? modular(marco, BRILLO, !!suma) : null
  if (img) {
    const [X, Y, W, H] = [cx + 3, cy + 3, cw - 7, ch - 7]
    const d = suma ?? c
    if (!suma) c.globalCompositeOperation = 'lighter'
    d.drawImage(img, 0, 0, E, E, X - E, Y - E, E, E)
    d.drawImage(img, E + 1, 0, E, E, X + W, Y - E, E, E)
    d.drawImage(img, 0, E + 1, E, E, X - E, Y + H, E, E)
    d.drawImage(img, E + 1, E + 1, E, E, X + W, Y + H, E, E)
    if (W > 0) {
      d.drawImage(img, E, 0, 1, E, X, Y - E, W, E)
      d.drawImage(img, E, E + 1, 1, E, X, Y + H, W, E)
    }
    if (H > 0) {
      d.drawImage(img, 0, E, E, 1, X - E, Y, E, H)
      d.drawImage(img, E + 1, E, E, 1, X + W, Y, E, H)
    }
    if (!suma) c.globalCompositeOperation = 'source-over'
  }
  c.fillStyle = BARRA
  c.fillRect(cx, cy, cw, ch)
}

/** One tick of the way to `d`: half of it, until it is there. */
export function seguir(c: Caja, d: Readonly<Caja>): void {
  for (const i of [0, 1, 2, 3] as const) {
    const mitad = Math.trunc((c[i] + d[i]) / 2)
    // Halves are cut off, which alone would never reach a target above.
    c[i] = c[i] === d[i] - 1 ? mitad + 1 : mitad
  }
}
