// The catalogue's title: the loft's blackboard at night under one swinging lamp. Sabel has chalked the theme on it, and
// what all the practice is for.
import { Lienzo, lim, mezcla, por, type RGB, ruido, suave } from '../../titulo/lienzo'
import { pizarra, type Segmento, type Tiza, trazar } from '../letras'

const W = 320
const H = 224
/** The slate within its frame. */
const TABLA = { x0: 26, x1: 294, y0: 18, y1: 196 } as const
const MARCO = 5

const NEGRO: RGB = [3, 3, 5]
const PARED: RGB = [25, 17, 13]
const MADERA: RGB = [52, 33, 20]
const LAJA: RGB = [13, 23, 24]
const POLVO: RGB = [30, 38, 38]
const BLANCA: RGB = [150, 158, 154]

const LETRA: Tiza = { w: 13, h: 19, paso: 18, pluma: 1.3 }
const AIRE = 2

/** The heading, which the language changes. */
export const encabezado = (texto: string): Lienzo => {
  const l = pizarra(trazar(texto, LETRA, AIRE, AIRE), LETRA.pluma, 150, LETRA.h + 2 * AIRE + 2, false)
  return new Lienzo(l.w, l.h).pintar((x, y) => (l.hay(x, y) ? por(l.leer(x, y), 0.72) : null))
}

// ---------------------------------------------------------------- what is drawn on it

const linea = (...p: readonly (readonly [number, number])[]): Segmento[] =>
  p.slice(1).map((b, i) => [...(p[i] ?? b), ...b] as const)

/** A closed line round a middle; `n` corners. */
const aro = (x: number, y: number, rx: number, ry: number, n = 10): Segmento[] =>
  linea(
    ...Array.from({ length: n + 1 }, (_, i) => {
      const a = (i / n) * Math.PI * 2
      return [x + rx * Math.cos(a), y + ry * Math.sin(a)] as const
    }),
  )

/** Five lines, and on them D F E A G: how far each note lies above the lowest line, in steps. */
const PENTAGRAMA = { x: 6, y: 40, ancho: 98, entre: 6, notas: [-1, 1, 0, 3, 2] } as const

function musica(): Segmento[] {
  const { x, y, ancho, entre, notas } = PENTAGRAMA
  const rayas = Array.from({ length: 5 }, (_, i) => [x, y - i * entre, x + ancho, y - i * entre] as const)
  const cabezas = notas.flatMap((n, i) => {
    const [nx, ny] = [x + 16 + i * 18, y - (n * entre) / 2]
    return [
      ...aro(nx, ny, 2.6, 1.8, 7),
      [nx - 2, ny, nx + 2, ny] as const,
      [nx + 3, ny, nx + 3, ny - 17] as const,
    ]
  })
  return [...rayas, ...cabezas]
}

/** One of the eight hundred jars, with what sleeps in it. */
function frasco(): Segmento[] {
  const [x, y] = [60, 62]
  return [
    ...linea([x - 12, y], [x + 12, y], [x + 12, y + 5], [x - 12, y + 5], [x - 12, y]),
    ...linea([x - 10, y + 5], [x - 17, y + 12], [x - 17, y + 55], [x - 13, y + 59], [x + 13, y + 59]),
    ...linea([x + 13, y + 59], [x + 17, y + 55], [x + 17, y + 12], [x + 10, y + 5]),
    // Seeds, and the first leaf.
    ...[-10, -4, 2, 8].flatMap((dx, i) => aro(x + dx, y + 52 - (i % 2) * 5, 2.4, 1.6, 6)),
    ...linea([x, y + 46], [x - 1, y + 36], [x + 1, y + 26]),
    ...linea([x + 1, y + 27], [x + 8, y + 18], [x + 11, y + 22], [x + 1, y + 27]),
    ...linea([x, y + 33], [x - 8, y + 25], [x - 10, y + 30], [x, y + 33]),
  ]
}

const DIBUJO = { x: 178, y: 34, w: 114, h: 140 } as const

/** Wall, frame and slate, with the lines that stay. Its sides are lost in the dark. */
export function tablero(): Lienzo {
  const dibujo = pizarra([...musica(), ...frasco()], 0.72, DIBUJO.w, DIBUJO.h, false)
  const { x0, x1, y0, y1 } = TABLA
  return new Lienzo(W, H).pintar((x, y) => {
    const fuera = Math.max(x0 - x, x - x1, y0 - y, y - y1)
    const lado = suave(0, 24, Math.min(x, W - 1 - x)) * suave(-8, 18, Math.min(y, H - 1 - y))
    if (fuera > MARCO) {
      const tabla = (y + 7) % 22
      const veta = 0.6 + 0.5 * ruido(x / 26, y / 3, 3)
      return mezcla(NEGRO, por(PARED, tabla < 1 ? 0.3 : veta), lado)
    }
    if (fuera > 0) {
      const canto = fuera > MARCO - 1 || fuera <= 1 ? 0.55 : 1
      return mezcla(NEGRO, por(MADERA, canto * (0.7 + 0.5 * ruido(x / 9, y / 9, 4))), lado)
    }
    // What was wiped off leaves its clouds.
    const nube = lim(ruido(x / 38 + 0.3 * ruido(x / 9, y / 9, 8), y / 17, 6) * 1.5 - 0.5)
    const base = mezcla(LAJA, POLVO, 0.75 * nube + 0.12 * ruido(x / 1.4, y / 6, 7))
    const [u, v] = [x - DIBUJO.x, y - DIBUJO.y]
    if (!dibujo.hay(u, v)) return mezcla(NEGRO, base, 0.4 + 0.6 * lado)
    return mezcla(base, BLANCA, (dibujo.leer(u, v)[0] ?? 0) / 290)
  })
}

// ---------------------------------------------------------------- the lamp

/** What it throws on the board: warm, and brightest a little below it. */
export const luz = (): Lienzo => {
  const [w, h] = [250, 190]
  return new Lienzo(w, h).pintar((x, y) => {
    const d = Math.hypot((x - w / 2) / (w / 2), (y - h * 0.42) / (h * 0.56))
    const k = lim(1 - d) ** 1.5
    return k > 0.04 ? [84 * k, 56 * k, 26 * k] : null
  })
}

export const LAMPARA = { w: 46, h: 44 } as const

/** Cord, shade, and the bulb that looks out below it. */
export const lampara = (): Lienzo => {
  const { w, h } = LAMPARA
  const medio = w / 2
  return new Lienzo(w, h).pintar((x, y) => {
    const dx = Math.abs(x + 0.5 - medio)
    if (y < 22) return dx < 1 ? [34, 26, 22] : null
    const ancho = y < 26 ? 4 : 4 + (y - 26) * 1.35
    if (y < 38 && dx < ancho) {
      const brillo = 0.5 + 0.5 * suave(medio * 0.9, 0, Math.abs(x - medio + 5))
      return y === 37 ? [238, 168, 84] : por([40, 62, 52], brillo)
    }
    const foco = Math.hypot(dx, (y - 38) * 1.1)
    return y >= 38 && foco < 5.2 ? mezcla([255, 246, 206], [255, 196, 104], foco / 5.2) : null
  })
}

/** A stroke under the chosen row, and the arrow before it. */
export const raya = (): Lienzo => pizarra([[1, 1.6, 148, 1.2]], 0.8, 150, 4, false)
export const flecha = (): Lienzo =>
  pizarra(
    [
      [1, 4.5, 11, 4.5],
      [7, 1, 11, 4.5],
      [7, 8, 11, 4.5],
    ],
    0.8,
    13,
    10,
    false,
  )
