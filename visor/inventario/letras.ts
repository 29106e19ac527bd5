// Writes on the inventory's canvas: small letters, large digits, and the pips of a magazine.

import { WP } from '../comun/equipo'
import { atlasNum, glifos, glifosMenu, SIGNOS } from '../hud'
import type { Arte } from './arte'
import type { Inventario } from './inventario'
import type { Color } from './tipos'

/** Signs that only this font has. */
const TODOS = { ...SIGNOS, '·': SIGNOS[','], '/': [256, 6], '*': [262, 6] } as const satisfies typeof SIGNOS

/** Places in the number picture: large digits and the stroke between them, pips full and empty. */
const CIFRA = { x: 156, w: 6, h: 7 }
const BARRA = 224
const BALA = { llena: 216, vacia: 220, w: 4, h: 9, paso: 3 }
/** The last rounds of the burst rifle's magazine are red. */
const ULTIMAS = 3

/** Small text: 0 left, 1 right, 2 centred. Answers where it ends, or where it starts when it ends at `px`. */
export function letra(
  arte: Arte,
  x: CanvasRenderingContext2D,
  px: number,
  py: number,
  texto: string,
  color: Color,
  alin: number,
): number {
  const ancho = glifosMenu(texto, TODOS)
  const inicio = alin === 1 ? px - ancho : alin === 2 ? px - Math.floor(ancho / 2) : px
  const img = arte.letras.get(color)
  if (img)
    for (let n = 0; n < glifos.length; n += 3)
      x.drawImage(img, glifos[n], glifos[n + 1], 6, 5, inicio + glifos[n + 2], py, 6, 5)
  return alin === 1 ? inicio : inicio + ancho
}

const cifras = (arte: Arte, color: Color): HTMLCanvasElement | undefined =>
  (arte.tema.mod?.[color] && atlasNum(arte.tema.mod[color])) || arte.letras.get(color)

export function numero(
  arte: Arte,
  x: CanvasRenderingContext2D,
  px: number,
  py: number,
  n: number,
  color: Color,
  alin: number,
): number {
  const s = String(Math.max(0, Math.trunc(n)))
  const { w, h } = CIFRA
  const inicio = alin === 1 ? px - s.length * w : px
  const img = cifras(arte, color)
  if (img)
    for (let i = 0; i < s.length; i++)
      x.drawImage(img, CIFRA.x + Number(s[i]) * w, 0, w, h, inicio + i * w, py, w, h)
  return alin === 1 ? inicio : inicio + s.length * w
}

/** How many of how many. */
export function numero2(
  arte: Arte,
  x: CanvasRenderingContext2D,
  px: number,
  py: number,
  n: number,
  total: number,
): number {
  const color = n === 0 ? 'cero' : 'num'
  const { w, h } = CIFRA
  const fin = numero(arte, x, px, py, n, color, 0)
  const img = cifras(arte, color)
  if (img) x.drawImage(img, BARRA, 0, w, h, fin, py, w, h)
  return numero(arte, x, fin + w, py, total, color, 0)
}

/** Ends at `px`; the full ones stand on the right. */
export function cargadorBalas(inv: Inventario, x: CanvasRenderingContext2D, px: number, py: number): void {
  const { cargador, cargadorMax, arte, arma } = inv
  const { w, h, paso } = BALA
  for (let i = 0; i < cargadorMax; i++) {
    const img = cifras(arte, arma === WP.BRANNOC && i < Math.min(ULTIMAS, cargador) ? 'bala' : 'texto')
    if (img) x.drawImage(img, i < cargador ? BALA.llena : BALA.vacia, 0, w, h, px - (i + 1) * paso, py, w, h)
  }
}
