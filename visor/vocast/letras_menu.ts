// The two menu fonts of the radio's pages: white masks from the display's folder, used through tinted copies.
import { pincelDe } from '../letras'
import { LETRA } from './trazo'
import type { Vocast } from './vocast'

export type Tinta = 'base' | 'blanco'
/** 0 from X on, 1 ending at X, 2 centred on X. */
export type Alinear = 0 | 1 | 2

interface Letra {
  w: number
  h: number
  /** Row of the letters, and of digits and signs; the signs begin after the ten digits. */
  letras: number
  cifras: number
  /** From one sign to the next, and for the slender i. */
  avance: number
  i: number
  /** "#3" leaves three pixels free; else "#" is as wide as a letter. */
  huecos: boolean
}
const CHICA: Letra = { w: 6, h: 5, letras: 5, cifras: 0, avance: 6, i: 3, huecos: false }
const GRANDE: Letra = { w: 8, h: 6, letras: 0, cifras: 6, avance: 9, i: 4, huecos: true }

/** Signs in the order of the sheet, with their width. */
const SIGNOS = '.@:_!?+-/*{}'
const ANCHOS = [2, 2, 2, 4, 2, 6, 6, 6, 6, 6, 3, 3]
const ESPACIO = 4
/** Slender signs have a pixel before them, the narrowest also one behind. */
const DELGADO = 3

/** Cells of the last text: sheet x, sheet y, pen x, three numbers for each. */
const celdas: number[] = []

/** Lays a text out into `celdas` and answers its width. */
function componer(f: Letra, s: string): number {
  celdas.length = 0
  let x = 0
  for (let n = 0; n < s.length; n++) {
    const c = s.charCodeAt(n)
    const letra = (c | 32) - 97
    if (letra === 8) {
      celdas.push(letra * f.w, f.letras, x + 1)
      x += f.i + 1
    } else if (letra >= 0 && letra < 26) {
      celdas.push(letra * f.w, f.letras, x)
      x += f.avance
    } else if (c >= 48 && c < 58) {
      celdas.push((c - 48) * f.w, f.cifras, x)
      x += f.avance
    } else if (c === 32) x += ESPACIO
    else if (c === 35) x += f.huecos ? Number(s[++n] ?? 0) || 0 : f.avance
    else {
      const signo = SIGNOS.indexOf(s[n] ?? ' ')
      const ancho = ANCHOS[signo]
      if (ancho === undefined) continue
      const fino = ancho < DELGADO ? 1 : 0
      celdas.push((10 + signo) * f.w, f.cifras, x + fino)
      x += ancho === CHICA.avance ? f.avance : ancho + 2 * fino
    }
  }
  return x
}

export interface Tintas {
  chica: Record<Tinta, HTMLCanvasElement>
  grande: HTMLCanvasElement
}

function teñir(mascara: HTMLImageElement, color: string): HTMLCanvasElement {
  const x = pincelDe(mascara.naturalWidth, mascara.naturalHeight)
  x.drawImage(mascara, 0, 0)
  x.globalCompositeOperation = 'source-in'
  x.fillStyle = color
  x.fillRect(0, 0, x.canvas.width, x.canvas.height)
  return x.canvas
}

/** Made once, from the pictures that the radio loaded. */
function tintas(v: Vocast): Tintas | null {
  const { img } = v
  if (img)
    v.tintas ??= {
      chica: { base: teñir(img.num, LETRA), blanco: teñir(img.num, '#fff') },
      grande: teñir(img.fuente, 'rgb(47 73 63)'),
    }
  return v.tintas
}

function escribir(
  x: CanvasRenderingContext2D,
  f: Letra,
  hoja: HTMLCanvasElement,
  X: number,
  Y: number,
  s: string,
  alinear: Alinear,
): void {
  const ancho = componer(f, s)
  const X0 = X - (alinear === 1 ? ancho : alinear === 2 ? ancho >> 1 : 0)
  for (let n = 0; n < celdas.length; n += 3)
    x.drawImage(hoja, celdas[n] ?? 0, celdas[n + 1] ?? 0, f.w, f.h, X0 + (celdas[n + 2] ?? 0), Y, f.w, f.h)
}

export function textoChico(
  v: Vocast,
  x: CanvasRenderingContext2D,
  X: number,
  Y: number,
  s: string,
  color: Tinta = 'base',
  alinear: Alinear = 0,
): void {
  const t = tintas(v)
  if (t) escribir(x, CHICA, t.chica[color], X, Y, s, alinear)
}

/** It has one colour, and no accents. */
export function textoGrande(
  v: Vocast,
  x: CanvasRenderingContext2D,
  X: number,
  Y: number,
  s: string,
  _color: Tinta = 'base',
  alinear: Alinear = 0,
): void {
  const t = tintas(v)
  if (t) escribir(x, GRANDE, t.grande, X, Y, s.normalize('NFD'), alinear)
}
