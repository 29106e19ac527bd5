// The game's name: letters of a broad pen, cut out of rock salt, whose lower edges crumble.
import { azar } from '../texturas/pintar'
import { Lienzo, lim, mezcla, por, type RGB, ruido, suave } from './lienzo'

type Trazo = readonly (readonly [x: number, y: number])[]

/** Half width of the pen to the side, and up and down: upright strokes are heavy, level ones thin. */
const PLUMA = { x: 3.1, y: 1.15 }
const ALTO = 36
/** Room around a letter for its edge and its crumbs. */
const AIRE = { x: 6, arriba: 3, abajo: 16 }

/** Points on a bent line: a curve through the given ones. */
function curva(...p: Trazo): Trazo {
  const r: [number, number][] = []
  const en = (i: number) => p[Math.min(p.length - 1, Math.max(0, i))] ?? [0, 0]
  for (let i = 0; i < p.length - 1; i++)
    for (let t = 0; t < 1; t += 0.125) {
      const [a, b, c, d] = [en(i - 1), en(i), en(i + 1), en(i + 2)]
      const eje = (k: 0 | 1) =>
        0.5 *
        (2 * b[k] +
          (c[k] - a[k]) * t +
          (2 * a[k] - 5 * b[k] + 4 * c[k] - d[k]) * t * t +
          (3 * b[k] - a[k] - 3 * c[k] + d[k]) * t * t * t)
      r.push([eje(0), eje(1)])
    }
  return [...r, en(p.length - 1)]
}

/** A short level stroke that ends an upright one. */
const pie = (x: number, y: number, w = 4.5): Trazo => [
  [x - w, y],
  [x + w, y],
]

const H = ALTO - 1.5
/** Width and strokes of each letter. */
const LETRAS: Record<string, { w: number; trazos: readonly Trazo[] }> = {
  S: {
    w: 22,
    trazos: [
      curva(
        [20, 8],
        [18, 2.6],
        [11, 1.4],
        [4, 4.4],
        [3, 11],
        [9, 16.4],
        [16, 20.4],
        [19, 27],
        [15, 33.4],
        [9, 34.6],
        [3, 33],
        [1.6, 27],
      ),
    ],
  },
  A: {
    w: 27,
    trazos: [
      [
        [13.5, 1],
        [4, H],
      ],
      [
        [13.5, 1],
        [22.6, H],
      ],
      [
        [7.6, 23.5],
        [19.6, 23.5],
      ],
      pie(3.6, H, 3.6),
      pie(23, H, 4),
    ],
  },
  L: {
    w: 21,
    trazos: [
      [
        [6, 1.4],
        [6, H],
      ],
      pie(6, 1.4),
      curva([1.5, H], [12, H], [18, H - 0.6], [20, 27]),
    ],
  },
  I: {
    w: 11,
    trazos: [
      [
        [5.5, 1.4],
        [5.5, H],
      ],
      pie(5.5, 1.4),
      pie(5.5, H),
    ],
  },
  T: {
    w: 25,
    trazos: [
      [
        [12.5, 1.4],
        [12.5, H],
      ],
      pie(12.5, H),
      curva([1.4, 8.5], [3, 2.2], [9, 1.4], [16, 1.4], [22, 2.2], [23.6, 8.5]),
    ],
  },
  R: {
    w: 25,
    trazos: [
      [
        [6, 1.4],
        [6, H],
      ],
      pie(6, H),
      curva([1.5, 1.4], [11, 1.4], [18, 3], [20, 9], [17.4, 15.4], [11, 17.4], [6, 17.4]),
      curva([11.5, 17.4], [16, 24], [20, 31], [24.5, H]),
    ],
  },
  E: {
    w: 22,
    trazos: [
      [
        [6, 1.4],
        [6, H],
      ],
      curva([1.5, 1.4], [12, 1.4], [17.5, 1.8], [19.6, 7.5]),
      [
        [6, 17],
        [15, 17],
      ],
      [
        [15, 13.6],
        [15, 20.4],
      ],
      curva([1.5, H], [12, H], [18.4, H - 0.6], [20.6, 27]),
    ],
  },
}

/** Distance from a point to a letter's edge as the pen sees it: below 1 is ink. */
function tinta(trazos: readonly Trazo[], x: number, y: number): number {
  let mejor = 9
  for (const t of trazos)
    for (let i = 1; i < t.length; i++) {
      const [a, b] = [t[i - 1]!, t[i]!]
      const [ux, uy] = [(b[0] - a[0]) / PLUMA.x, (b[1] - a[1]) / PLUMA.y]
      const [px, py] = [(x - a[0]) / PLUMA.x, (y - a[1]) / PLUMA.y]
      const k = lim((px * ux + py * uy) / (ux * ux + uy * uy || 1))
      mejor = Math.min(mejor, Math.hypot(px - ux * k, py - uy * k))
    }
  return mejor
}

const ALBA: RGB = [252, 254, 248]
const FONDO: RGB = [104, 150, 170]
const SOMBRA: RGB = [5, 9, 18]

function letra(nombre: string, semilla: number): Lienzo {
  const { w, trazos } = LETRAS[nombre]!
  const l = new Lienzo(w + 2 * AIRE.x, ALTO + AIRE.arriba + AIRE.abajo, AIRE.x, AIRE.arriba)
  const mella = (x: number, y: number) => 0.3 * suave(16, ALTO, y) * (ruido(x / 1.7, y / 1.7, semilla) - 0.25)
  const es = (x: number, y: number) => tinta(trazos, x + 0.5, y + 0.5) + mella(x, y) < 1
  const cara = new Set<number>()
  const clave = (x: number, y: number) => (y + 8) * 64 + x + 8
  for (let y = 0; y < ALTO; y++) for (let x = -4; x < w + 4; x++) if (es(x, y)) cara.add(clave(x, y))
  const hay = (x: number, y: number) => cara.has(clave(x, y))
  l.pintar((x, y) => {
    if (hay(x, y)) {
      let c = mezcla(ALBA, FONDO, suave(4, ALTO + 2, y) * 0.9)
      // Crystals catch the light each in its own way.
      const grano = azar(Math.floor((x + y * 0.5) / 2), Math.floor(y / 2), semilla + 1)
      c = por(c, 0.84 + 0.2 * grano)
      if (!hay(x - 1, y) || !hay(x, y - 1)) c = mezcla(c, [255, 255, 255], 0.6)
      else if (!hay(x + 1, y) || !hay(x, y + 1)) c = por(c, 0.66)
      return c
    }
    for (let j = -1; j <= 2; j++) for (let i = -1; i <= 1; i++) if (hay(x - i, y - j)) return SOMBRA
    return null
  })
  // Grains that have come loose.
  for (let x = 0; x < w; x++)
    for (let y = ALTO - 2; y < ALTO + AIRE.abajo - 2; y++) {
      const cae = y - ALTO + 2
      const encima = [0, 1, 2, 3, 4].some(j => hay(x, ALTO - 1 - j))
      if (encima && azar(x, y, semilla + 3) < 0.2 * Math.exp(-cae / 4.6))
        l.poner(x, y, por([206, 226, 230], 0.95 - cae * 0.05))
    }
  return l
}

export interface Pieza {
  nombre: string
  lienzo: Lienzo
  x: number
  y: number
}

/** The word's letters, each a picture of its own, centred on `x`. */
export function letrero(palabra: string, x: number, y: number, aire = 5): Pieza[] {
  const anchos = [...palabra].map(c => LETRAS[c]!.w)
  let en = Math.round(x - (anchos.reduce((a, b) => a + b, 0) + aire * (palabra.length - 1)) / 2)
  return [...palabra].map((c, i) => {
    const pieza = { nombre: `letra_${i}`, lienzo: letra(c, 200 + i * 11), x: en - AIRE.x, y: y - AIRE.arriba }
    en += (anchos[i] ?? 0) + aire
    return pieza
  })
}
