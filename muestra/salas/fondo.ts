// The backdrop of the practice rooms: the salt ponds from high above, by moonlight. Two pictures that fit together in
// any order, because the same canal runs along all their edges; they also repeat downwards, where the engine joins rows
// that lie so far apart.
import { azar } from '../texturas/pintar'
import { type RGB, ruido, suave } from '../titulo/lienzo'
import { cincoBits } from './luces'

const ANCHO = 160
const ALTO = 224
/** Rows that the right picture has above the left one. */
const EXTRA = 22
/** Just below the middle, the nearer layer reads the right picture from its top again. */
const VUELTA = ALTO / 2 + EXTRA

interface Balsa {
  x0: number
  x1: number
  y0: number
  y1: number
  /** Place in its dyke's order: water dries from pond to pond. */
  seca: number
  n: number
}

/** Cuts a field into ponds, always across its longer side. */
function cortar(x0: number, x1: number, y0: number, y1: number, semilla: number, hondo: number): Balsa[] {
  const [w, h] = [x1 - x0, y1 - y0]
  const a = azar(semilla, hondo, 41)
  if (hondo > 4 || Math.max(w, h) < 40 || (w * h < 2600 && a < 0.7))
    return [{ x0, x1, y0, y1, seca: azar(semilla, hondo, 7), n: semilla }]
  const k = 0.34 + 0.32 * azar(semilla, hondo, 3)
  const otra = semilla * 2
  if (w > h) {
    const x = Math.round(x0 + w * k)
    return [...cortar(x0, x, y0, y1, otra, hondo + 1), ...cortar(x, x1, y0, y1, otra + 1, hondo + 1)]
  }
  const y = Math.round(y0 + h * k)
  return [...cortar(x0, x1, y0, y, otra, hondo + 1), ...cortar(x0, x1, y, y1, otra + 1, hondo + 1)]
}

const CANAL = 5
/** From brine to crust. */
const TONOS: readonly RGB[] = [
  [0.1, 0.2, 0.3],
  [0.16, 0.32, 0.4],
  [0.3, 0.42, 0.44],
  [0.52, 0.4, 0.44],
  [0.62, 0.6, 0.58],
  [0.86, 0.86, 0.84],
]
const DIQUE: RGB = [0.42, 0.4, 0.36]
const AGUA: RGB = [0.06, 0.13, 0.2]
const claro = (c: RGB, k: number): RGB => [c[0] * k, c[1] * k, c[2] * k]

function balsa(b: Balsa, x: number, y: number, canto: number): RGB {
  const tono = TONOS[Math.floor(b.seca * TONOS.length)] ?? DIQUE
  const costra = b.seca > 0.6
  const mancha = ruido(x / 7, y / 7, b.n) * 0.6 + ruido(x / 3, y / 3, b.n + 1) * 0.4
  // Heaps raked together along the middle of a dry pond, each with its shadow.
  const largo = b.x1 - b.x0 > b.y1 - b.y0
  const [u, v] = largo ? [x - b.x0, y - (b.y0 + b.y1) / 2] : [y - b.y0, x - (b.x0 + b.x1) / 2]
  if (b.seca > 0.8 && canto > 5) {
    const d = Math.hypot((u % 9) - 4.5, v)
    if (d < 2.6) return (u % 9) - 4.5 + v < 0 ? [1, 1, 0.97] : [0.4, 0.44, 0.52]
  }
  const raya = costra && Math.floor(largo ? y : x) % 4 === 0 ? 0.86 : 1
  // Salt gathers at the rim first.
  const orilla = costra ? 1 : 1 + 1.1 * suave(5, 1, canto) * mancha
  return claro(tono, (0.72 + 0.5 * mancha) * raya * orilla)
}

function vista(semilla: number, x: number, fila: number, balsas: readonly Balsa[]): RGB {
  const y = ((fila % VUELTA) + VUELTA) % VUELTA
  const meandro = 1.6 * Math.sin((y / VUELTA) * 2 * Math.PI) + 0.9 * Math.sin((y / VUELTA) * 6 * Math.PI)
  const borde = Math.min(x + 0.5 - meandro, ANCHO - x - 0.5 + meandro)
  // The canal's water glitters; its dykes are the lightest lines of the picture.
  if (borde < CANAL - 2)
    return azar(x, y, semilla) > 0.97 ? [0.7, 0.8, 0.9] : claro(AGUA, 1 + 0.8 * ruido(0, y / 4, 3))
  if (borde < CANAL) return claro(DIQUE, 1.35)
  const b = balsas.find(q => x >= q.x0 && x < q.x1 && y >= q.y0 && y < q.y1)
  if (!b) return DIQUE
  const canto = Math.min(x - b.x0, b.x1 - 1 - x, y - b.y0, b.y1 - 1 - y)
  if (canto < 1) return claro(DIQUE, x === b.x0 || y === b.y0 ? 1.3 : 0.7)
  return balsa(b, x, y, canto)
}

/** Letters stand before it: it keeps to the dark half. */
const LUZ = 0.52

/** Each texel has a low bit, which lets it add light. */
function cuadro(semilla: number, extra: number): Uint8Array {
  const balsas = cortar(0, ANCHO, 0, VUELTA, semilla, 0)
  return cincoBits(ANCHO, ALTO + extra, (_u, _v, x, y) => claro(vista(semilla, x, y - extra, balsas), LUZ), 1)
}

export const fondoIzq = () => cuadro(3, 0)
export const fondoDer = () => cuadro(5, EXTRA)
