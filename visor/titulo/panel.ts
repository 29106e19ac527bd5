// How the title's panels open and close: the header slides in from both sides, is framed and rises, the background
// lights up below it, and the items unfold from their centres.
import { blit, type Color, OPACO, type Textura } from './cuadro'
import type { Anfitrion } from './tipos'

/** Colours of all menus. */
export const COLOR = {
  item: [100, 160, 135],
  cabeza: [70, 100, 90],
  elegido: [180, 244, 172],
  aviso: [150, 214, 160],
  apagado: [44, 72, 54],
  rueda: [128, 192, 128],
} as const satisfies Record<string, Color>

/** Ticks until a panel stands open; ticks that it takes to close. */
export const ABRE = 48
export const CIERRA = 17

/** How far a panel is open: `f` 0..48 ticks, `k` 1..0 while it closes. */
export interface Apertura {
  f: number
  k: number
}

/** Items can be seen from this tick on, the selection from that one. */
const ITEMS = 37
const ITEMS_ENTEROS = 43
const SELECCION = 45

export const haySeleccion = (a: Apertura): boolean => a.f >= SELECCION
export const cerrando = (a: Apertura): boolean => a.k < 1

/** Part of its width that an item shows. */
const despliegue = (f: number) => (f < ITEMS ? 0 : f >= ITEMS_ENTEROS ? 1 : (f - ITEMS + 1) / 6)

function luzFondo(f: number): number {
  if (f < 33) return 0
  if (f <= 36) return Math.round(12.75 * (f - 32))
  return f <= 42 ? Math.round(64 + 12.8 * (f - 37)) : 128
}

/** Both halves of the panels' background. */
export function dibujarFondo(fb: Textura, t: Anfitrion, gris: number): void {
  if (gris <= 0) return
  blit(fb, t.R.tex.get('sp_back_l'), 0, 0, 160, 224, gris, gris, gris, OPACO)
  blit(fb, t.R.tex.get('sp_back_r'), 160, 0, 160, 224, gris, gris, gris, OPACO)
}

/** Background and header of a panel. */
export function dibujarPanel(fb: Textura, t: Anfitrion, cabeza: Textura | undefined, a: Apertura): void {
  const { f, k } = a
  dibujarFondo(fb, t, luzFondo(f) * k)
  if (!cabeza) return
  const { w, h } = cabeza
  const [r, g, b] = COLOR.cabeza
  const x = 160 - w / 2
  const poner = (px: number, py: number) => blit(fb, cabeza, px, py, w, h, r * k, g * k, b * k, OPACO)
  if (f < 8) {
    poner(x + 240 - 30 * f, 99)
    poner(x - 240 + 30 * f, 99)
  } else poner(x, f <= 28 ? 99 : Math.max(19, 99 - 20 * (f - 28)))
  if (f > 12 && f <= 28) {
    const brillo = f <= 16 ? 64 * (f - 12) - 1 : f <= 24 ? 255 : 255 - 64 * (f - 24)
    t.cursor(fb, x, 99, w, 13, brillo * k, 0)
  }
}

/** An item of a panel, unfolding from its centre. */
export function dibujarItem(
  fb: Textura,
  tex: Textura | null | undefined,
  x: number,
  y: number,
  w: number,
  h: number,
  color: Color,
  { f, k }: Apertura,
): void {
  const parte = despliegue(f)
  if (!tex || parte <= 0) return
  const ancho = Math.max(1, w * parte)
  blit(fb, tex, x + (w - ancho) / 2, y, ancho, h, color[0] * k, color[1] * k, color[2] * k, OPACO)
}
