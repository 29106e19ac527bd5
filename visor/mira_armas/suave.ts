// Edges that fade into the picture, and what merely darkens it.
import type { Tinte } from '../hud'
import { type Hoja, lineaClara, type Primitiva, poligono, puestos, rgb } from '../mira_scope'

export const NEGRO: Tinte = [0, 0, 0]
/** The box is made of it. */
export const CARTON: Tinte = [52, 38, 22]
const BANDAS = 16
const RESTA = 2

const esquinas = [0, 0, 0, 0, 0, 0, 0, 0]

/** The point `k` of the way from corner `a` to corner `b`, into place `n`. */
function entre(n: number, a: number, b: number, k: number): void {
  for (const e of [0, 1])
    esquinas[2 * n + e] = puestos[2 * a + e] + (puestos[2 * b + e] - puestos[2 * a + e]) * k
}

/** Corners 0 and 1 above 2 and 3. It fades across from the first pair of corners that differ in red. */
function borde({ x }: Hoja, [v0, v1 = v0, v2 = v0]: Primitiva['colores'], tinta: Tinte): void {
  const aLoAncho = v0[0] !== v1[0]
  const [b, c] = aLoAncho ? [1, 2] : [2, 1]
  const a0 = v0[0] / 255
  const a1 = (aLoAncho ? v1 : v2)[0] / 255
  for (let k = 0; k < BANDAS; k++) {
    entre(0, 0, b, k / BANDAS)
    entre(1, 0, b, (k + 1) / BANDAS)
    entre(2, c, 3, k / BANDAS)
    entre(3, c, 3, (k + 1) / BANDAS)
    x.fillStyle = rgb(tinta, a0 + ((a1 - a0) * (k + 0.5)) / BANDAS)
    poligono(x, esquinas)
  }
}

/** Paints what takes light away; false for everything else. */
export function oscurecer(h: Hoja, p: Primitiva, tinta: Tinte): boolean {
  if (p.abr !== RESTA) return false
  if (p.gouraud && p.tipo === 'poly' && p.v.length === 8) borde(h, p.colores, tinta)
  else if (p.semi && !p.gouraud) {
    h.x.fillStyle = rgb(tinta, p.colores[0][0] / 255)
    if (p.tipo === 'poly') poligono(h.x, puestos)
    else lineaClara(h.x, puestos)
  } else return false
  return true
}
