// The dial: bars, digits and labels. Each part is there twice, dark on the screen and, when it is lit, once more
// on a layer of light that is added with a glow.

import { pincelDe } from '../letras'
import { BASE, H, PANEL, PANEL2, polilinea, triangulo, W } from './trazo'
import type { Vocast } from './vocast'

/** Segments lit by each digit. Bits: top, upper left, upper right, middle, lower left, lower right, bottom. */
const CIFRAS = [0x77, 0x24, 0x5d, 0x6d, 0x2e, 0x6b, 0x7b, 0x25, 0x7f, 0x6f]
type Barra = readonly [x: number, y: number, largo: number, bisel: number]
/** Where each segment begins and how long it is. It is two pixels thick; `bisel` tells which side is shorter: the
 * first 0 or the second 1. */
const SEGMENTOS: Record<'grande' | 'chica', readonly Barra[]> = {
  grande: [
    [1, 0, 7, 1],
    [0, 1, 7, 1],
    [7, 1, 7, 0],
    [1, 7, 7, 0],
    [0, 9, 7, 1],
    [7, 9, 7, 0],
    [1, 15, 7, 0],
  ],
  chica: [
    [1, 0, 5, 1],
    [0, 1, 6, 1],
    [5, 1, 6, 0],
    [1, 6, 5, 0],
    [0, 8, 6, 1],
    [5, 8, 6, 0],
    [1, 13, 5, 0],
  ],
}
const ACOSTADO = 0b1001001

const CELDA = { w: 10, h: 18 } as const
const hechas = new Map<number, HTMLCanvasElement>()

/** The picture of a digit, drawn once. */
function digito(d: number, grande: boolean): HTMLCanvasElement {
  const clave = grande ? d + 10 : d
  const hecha = hechas.get(clave)
  if (hecha) return hecha
  const x = pincelDe(CELDA.w, CELDA.h)
  x.fillStyle = BASE
  SEGMENTOS[grande ? 'grande' : 'chica'].forEach(([X, Y, largo, bisel], n) => {
    if (!((CIFRAS[d] ?? 0) & (1 << n))) return
    for (const lado of [0, 1]) {
      const corto = lado === bisel ? 1 : 0
      if (ACOSTADO & (1 << n)) x.fillRect(X + corto, Y + lado, largo - 2 * corto, 1)
      else x.fillRect(X + lado, Y + corto, 1, largo - 2 * corto)
    }
  })
  hechas.set(clave, x.canvas)
  return x.canvas
}

/** Place of each of the five digits; the first two are small. */
const LUGARES = [0, 10, 20, 35, 47]
const OCHOS = 88888

export function frecuencia(x: CanvasRenderingContext2D, X: number, Y: number, valor: number): void {
  let resto = valor
  for (let n = 4; n >= 0; n--) {
    const grande = n > 1
    x.drawImage(digito(resto % 10, grande), X + (LUGARES[n] ?? 0), Y - (grande ? 2 : 0))
    resto = Math.trunc(resto / 10)
  }
  x.fillStyle = BASE
  x.fillRect(X + 31, Y + 13, 2, 2)
}

/** Signal bars, wide above and slender below; `p` 0 to 9 lights them from below, −1 draws all. */
export function barras(x: CanvasRenderingContext2D, X: number, Y: number, p: number): void {
  x.fillStyle = BASE
  for (let i = 1; i < 44; i++)
    if (i % 5 && (p < 0 || 5 * p > 44 - i)) x.fillRect(X, Y + i, Math.min(76, Math.floor(300 / i) + 3), 1)
}

/** Labels and arrows: bits as in `accion`; −1 draws all. */
export function resaltes(v: Vocast, x: CanvasRenderingContext2D, flags: number): void {
  if (flags & 1) v.textoGrande(x, 144, 32, 'P#3T#3T')
  if (flags & 2) v.textoGrande(x, 134, 111, 'MEMORY')
  x.fillStyle = BASE
  if (flags & 4) flecha(x, DERECHA)
  if (flags & 8) flecha(x, IZQUIERDA)
}

const DERECHA = [222, 73, 214, 69, 214, 77, 222, 73]
const IZQUIERDA = [98, 73, 106, 69, 106, 77, 98, 73]
function flecha(x: CanvasRenderingContext2D, pts: readonly number[]): void {
  triangulo(x, pts)
  polilinea(x, pts)
}

/** The part of the screen that glows, and how strongly each neighbour does. */
const LUZ = { x: 90, y: 30, w: 140, h: 89 } as const
const HALO = [-1, 0, 1].flatMap(dy =>
  [-1, 0, 1].map(dx => ({ dx, dy, luz: 0.5 ** (Math.abs(dx) + Math.abs(dy)) })),
)

/** What the dial is drawn from. */
export interface Dial {
  /** Plate and dark parts, once the fonts are there. */
  fijo: HTMLCanvasElement | null
  luz: CanvasRenderingContext2D
  /** The light with its glow, and what it shows. */
  halo: CanvasRenderingContext2D
  señal: number
  freq: number
  accion: number
}
export const dialNuevo = (): Dial => ({
  fijo: null,
  luz: pincelDe(W, H),
  halo: pincelDe(LUZ.w, LUZ.h),
  señal: -1,
  freq: -1,
  accion: -1,
})

function dibujarFijo(v: Vocast): HTMLCanvasElement {
  const x = pincelDe(W, H)
  chapa(x)
  barras(x, 122, 51, -1)
  frecuencia(x, 141, 80, OCHOS)
  resaltes(v, x, -1)
  return x.canvas
}

/** Anew only when something else is lit. */
function encender(v: Vocast, d: Dial): void {
  if (d.señal === v.señal && d.freq === v.freq && d.accion === v.accion) return
  d.señal = v.señal
  d.freq = v.freq
  d.accion = v.accion
  const { luz, halo } = d
  luz.clearRect(0, 0, W, H)
  barras(luz, 122, 51, v.señal)
  frecuencia(luz, 141, 80, v.freq)
  resaltes(v, luz, v.accion)
  const { w, h } = LUZ
  halo.clearRect(0, 0, w, h)
  halo.globalCompositeOperation = 'lighter'
  for (const p of HALO) {
    halo.globalAlpha = p.luz
    halo.drawImage(luz.canvas, LUZ.x - p.dx, LUZ.y - p.dy, w, h, 0, 0, w, h)
  }
}

export function panel(v: Vocast, x: CanvasRenderingContext2D, d: Dial): void {
  d.fijo ??= dibujarFijo(v)
  encender(v, d)
  x.drawImage(d.fijo, 0, 0)
  x.globalCompositeOperation = 'lighter'
  x.drawImage(d.halo.canvas, LUZ.x, LUZ.y)
  x.globalCompositeOperation = 'source-over'
}

/** The plate in which the dial sits: two rails, a window for the digits, and a scale that nobody reads. */
function chapa(x: CanvasRenderingContext2D): void {
  x.fillStyle = PANEL
  x.fillRect(138, 75, 64, 23)
  for (const X of [92, 227]) x.fillRect(X, 34, 1, 81)
  for (let X = 120; X <= 200; X += 4) x.fillRect(X, X % 20 ? 102 : 100, 1, X % 20 ? 2 : 4)
  x.fillStyle = PANEL2
  for (const Y of [43, 105]) x.fillRect(94, Y, 132, 1)
  // Corners of the plate, and the screws of the window.
  for (const [X, Y] of ESQUINAS) {
    x.fillRect(X < 160 ? X : X - 5, Y, 6, 1)
    x.fillRect(X, Y < 70 ? Y : Y - 5, 1, 6)
  }
  for (const X of [139, 200]) for (const Y of [76, 96]) x.fillRect(X, Y, 1, 1)
}
const ESQUINAS = [
  [92, 30],
  [227, 30],
  [92, 118],
  [227, 118],
] as const
