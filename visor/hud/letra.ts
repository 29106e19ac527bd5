// The small menu font: cells of 6 × 5 in the number atlas, drawn in the context's own units.
import { atlasNum, SIN_TINTE, type Tinte } from './atlas'

/** Sign: its place in the atlas and its width. */
export const SIGNOS: Record<string, readonly [x: number, avance: number]> = {
  '.': [60, 3],
  ',': [66, 3],
  ':': [72, 3],
  '-': [78, 5],
  '!': [84, 3],
  '?': [90, 6],
  '+': [96, 6],
  _: [102, 6],
  '=': [108, 6],
  '%': [114, 6],
  '(': [120, 4],
  ')': [126, 4],
  '[': [120, 4],
  ']': [126, 4],
}
const ANCHO = 6
const ALTO = 5

/** Cells of the last text laid out: atlas x, atlas y, pen x, three numbers for each glyph. */
export const glifos: number[] = []

/** Lays a text out into `glifos` and answers its width. Characters without a glyph take no room. */
export function glifosMenu(s: string, signos = SIGNOS): number {
  glifos.length = 0
  let x = 0
  for (let n = 0; n < s.length; n++) {
    const c = s.charCodeAt(n)
    const letra = (c | 32) - 97
    const signo = signos[s[n] ?? '']
    if (c >= 48 && c <= 57) {
      glifos.push((c - 48) * ANCHO, 0, x)
      x += ANCHO
    } else if (letra === 8) {
      glifos.push(letra * ANCHO, ALTO, x + 1)
      x += 4
    } else if (letra >= 0 && letra < 26) {
      glifos.push(letra * ANCHO, ALTO, x)
      x += ANCHO
    } else if (c === 32) x += 4
    else if (c === 35) x += ANCHO
    else if (signo) {
      glifos.push(signo[0], 0, x)
      x += signo[1]
    }
  }
  return x
}

export const anchoTextoMenu = (s: string): number => glifosMenu(s)

/** Draws one line of text and answers where it ends. */
export function textoMenu(
  x: CanvasRenderingContext2D,
  X: number,
  Y: number,
  s: string,
  mod: Tinte = SIN_TINTE,
): number {
  const ancho = glifosMenu(s)
  const atlas = atlasNum(mod)
  if (atlas)
    for (let n = 0; n < glifos.length; n += 3)
      x.drawImage(
        atlas,
        glifos[n] ?? 0,
        glifos[n + 1] ?? 0,
        ANCHO,
        ALTO,
        X + (glifos[n + 2] ?? 0),
        Y,
        ANCHO,
        ALTO,
      )
  return X + ancho
}
