// The radio's large menu letters: the display's own, widened to heavy strokes.
import { pngMascara } from '../hud/dibujos'
import { MENUDA } from '../hud/letras'
import { dibujo, en, type Mapa, nuevo, pegar } from '../hud/mapa'

/** Any ink but the display's dark edge. */
const TINTA = 15
/** Cell of a letter. */
const ANCHO = 8
const ALTO = 6
/** Which column and which row of the small letter each one repeats: upright strokes become twice as wide. */
const COLUMNAS = [0, 0, 1, 2, 2, 3, 4, 4]
const FILAS = [0, 1, 1, 2, 3, 4]

/** In the order of the sheet; those that the display lacks stay empty. */
const SIGNOS = '.@:_!?+-/*{}<>,'
/** Twice as wide the display's own would be a full stop. */
const COMA = dibujo(['.##', '##.'])

function poner(hoja: Mapa, c: string, X: number, Y: number): void {
  if (c === ',') {
    pegar(hoja, COMA, X, Y + ALTO - COMA.h, TINTA)
    return
  }
  const m = MENUDA.get(c)
  if (!m) return
  // Narrow signs keep their width, but for a lone stroke.
  const columnas = m.w === 5 ? COLUMNAS : m.w === 1 ? [0, 0] : Array.from({ length: m.w }, (_, x) => x)
  FILAS.forEach((fila, y) => {
    columnas.forEach((columna, x) => {
      hoja.px[(Y + y) * hoja.w + X + x] = en(m, columna, fila) && TINTA
    })
  })
}

/** Letters above; digits and signs below. */
export function hojaGrande(): Mapa {
  const hoja = nuevo(26 * ANCHO, 2 * ALTO)
  for (let n = 0; n < 26; n++) poner(hoja, String.fromCharCode(97 + n), n * ANCHO, 0)
  for (let n = 0; n < 10; n++) poner(hoja, String(n), n * ANCHO, ALTO)
  ;[...SIGNOS].forEach((c, n) => {
    poner(hoja, c, 80 + n * ANCHO, ALTO)
  })
  return hoja
}

export const letrasGrandes = (): Uint8Array => pngMascara(hojaGrande())
