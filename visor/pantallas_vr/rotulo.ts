// Labels that open from their middle line and close into it.
import { modular } from './modular'
import type { Color, Contexto, Imagen } from './tipos'

export interface Rect {
  x: number
  y: number
  w: number
  h: number
}

/** What a label is doing. */
export const ROTULO = {
  visto: 0,
  abreLinea: 1,
  abreAlto: 2,
  cierraAlto: 3,
  cierraLinea: 4,
  oculto: 5,
} as const

export interface Rotulo extends Rect {
  /** See `ROTULO`. */
  estado: number
  /** Ticks in it. */
  cnt: number
  /** Where it is drawn now; null while it is hidden. */
  r: Rect | null
}

/** Ticks of each part of the way. */
const PASOS = 5

const SIGUIENTE: Record<number, number> = {
  [ROTULO.abreLinea]: ROTULO.abreAlto,
  [ROTULO.abreAlto]: ROTULO.visto,
  [ROTULO.cierraAlto]: ROTULO.cierraLinea,
}

export const TINTE: Color = [74, 118, 100]

/** One tick; `r` shows where the label stood when it began. */
export function pasoItem(it: Rotulo): void {
  const { estado, cnt, x, y, w, h } = it
  if (estado === ROTULO.oculto) {
    it.r = null
    return
  }
  const r = (it.r ??= { x, y, w, h })
  const enLinea = estado === ROTULO.abreLinea || estado === ROTULO.cierraLinea
  r.w = w
  r.h = enLinea ? 1 : h
  if (estado === ROTULO.abreLinea) r.w = Math.floor((w * cnt) / PASOS)
  else if (estado === ROTULO.abreAlto) r.h = Math.floor((h * cnt) / 4)
  else if (estado === ROTULO.cierraAlto) r.h = Math.floor((h * (4 - cnt)) / 4)
  else if (estado === ROTULO.cierraLinea) r.w = Math.floor((w * (4 - cnt)) / 4)
  r.x = x + Math.floor((w - r.w) / 2)
  r.y = y + Math.floor((enLinea ? h : h - r.h) / 2)
  if (estado === ROTULO.visto) return

  it.cnt++
  if (it.cnt < PASOS) return
  const sigue = SIGUIENTE[estado]
  it.estado = sigue ?? ROTULO.oculto
  if (sigue !== undefined) it.cnt = 0
}

/**
 * The whole picture, squeezed into `r`. Neither has its last row and column drawn, so that a label one pixel high shows
 * nothing. `u0`: first column that is taken. `luz`: as light, for a canvas that the page adds to the world.
 */
export function dibujarRotulo(
  c: Contexto,
  img: Imagen | null | undefined,
  r: Readonly<Rect> | null | undefined,
  color: Color = TINTE,
  aditivo = true,
  u0 = 0,
  luz = false,
): void {
  if (!img || !r || r.w <= 1 || r.h <= 1) return
  const copia = modular(img, color, luz)
  if (!copia) return
  if (aditivo) c.globalCompositeOperation = 'lighter'
  const [w, h] = [Math.max(1, copia.width - 1 - u0), Math.max(1, copia.height - 1)]
  c.drawImage(copia, u0, 0, w, h, r.x, r.y, r.w - 1, r.h - 1)
  c.globalCompositeOperation = 'source-over'
}
