// The frame of light around whatever is selected: four corners, four edges and a centre, stretched to fit.
import { ADD, blit, type Textura } from './cuadro'

/** Mode 1 lies around items, mode 0 frames a rectangle from outside, mode 2 stands beside items in close rows. */
export function dibujarCursor(
  fb: Textura,
  tex: ReadonlyMap<string, Textura>,
  x: number,
  y: number,
  w: number,
  h: number,
  brillo = 255,
  modo = 1,
): void {
  if (brillo <= 0) return
  const m = modo ? 6 : 8
  const i = modo ? 2 : 0
  const poner = (nombre: string, px: number, py: number, ancho: number, alto: number) =>
    blit(fb, tex.get(nombre), px, py, ancho, alto, brillo, brillo, brillo, ADD)
  const dx = x + w - i
  const dy = y + h - i
  const ancho = w - 2 * i
  const alto = h - 2 * i
  if (modo === 2) {
    poner('cur_l', x - m, y, 8, h)
    poner('cur_r', dx, y, 8, h)
    poner('cur_c', x + i, y, ancho, h)
    return
  }
  poner('cur_lu', x - m, y - m, 8, 8)
  poner('cur_ru', dx, y - m, 8, 8)
  poner('cur_ld', x - m, dy, 8, 8)
  poner('cur_rd', dx, dy, 8, 8)
  poner('cur_u', x + i, y - m, ancho, 8)
  poner('cur_d', x + i, dy, ancho, 8)
  poner('cur_l', x - m, y + i, 8, alto)
  poner('cur_r', dx, y + i, 8, alto)
  poner('cur_c', x + i, y + i, ancho, alto)
}
