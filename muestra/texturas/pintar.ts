// Paints small textures with few colours: every texel picks a ramp of colours and a level on it, and an
// ordered dither chooses between the two nearest colours.
import { hex4, strcode } from '../../visor/comun/hash'
import type { TexturaGlb } from '../glb'
import { png } from '../png'

export type Color = [r: number, g: number, b: number]

export interface Textura extends TexturaGlb {
  /** The name by which the pack's program knows it. */
  clave: string
  /** Four hex digits: its name in the pack. */
  id: string
  /** Metres that one repetition covers. */
  metros: number
  /** Light that it gives off by itself, added to what falls on it. */
  brillo: number
  pixeles: Uint8Array
  ancho: number
  alto: number
}

/** What a texel is: level 0..1 on the first ramp, or a ramp and a level, or nothing (a hole). */
export type Texel = number | [rampa: number, nivel: number] | null

export interface Receta {
  /** Texels a side: 32, 64 or 128. */
  lado?: number
  alto?: number
  metros?: number
  /** Each ramp goes from dark to light. */
  rampas: Color[][]
  /** `x` and `y` in texels, first row on top. */
  pintar: (x: number, y: number, pincel: Pincel) => Texel
  transparencia?: TexturaGlb['transparencia']
  /** Opacity of the whole texture, 0..1: for water and glass. */
  opacidad?: number
  brillo?: number
}

const BAYER = [0, 8, 2, 10, 12, 4, 14, 6, 3, 11, 1, 9, 15, 7, 13, 5].map(v => (v + 0.5) / 16 - 0.5)

/** A repeatable number 0..1 for a whole position. */
export function azar(x: number, y: number, semilla = 0): number {
  let h = (x * 374761393 + y * 668265263 + semilla * 2147483647) | 0
  h = Math.imul(h ^ (h >>> 13), 1274126177)
  h = Math.imul(h ^ (h >>> 16), 2246822519)
  return ((h ^ (h >>> 15)) >>> 0) / 4294967296
}

/** Tools for the painting functions; all patterns repeat with the texture. */
export class Pincel {
  constructor(
    readonly ancho: number,
    readonly alto: number,
    private readonly semilla: number,
  ) {}

  /** Smooth spots of about `tam` texels; 0..1. */
  ruido(x: number, y: number, tam: number, capa = 0): number {
    const nx = Math.max(1, Math.round(this.ancho / tam))
    const ny = Math.max(1, Math.round(this.alto / tam))
    const fx = (((x / this.ancho) % 1) + 1) * nx
    const fy = (((y / this.alto) % 1) + 1) * ny
    const x0 = Math.floor(fx)
    const y0 = Math.floor(fy)
    const s = (t: number) => t * t * (3 - 2 * t)
    const u = s(fx - x0)
    const v = s(fy - y0)
    const p = (i: number, j: number) => azar((x0 + i) % nx, (y0 + j) % ny, this.semilla + capa * 97 + tam)
    return (p(0, 0) * (1 - u) + p(1, 0) * u) * (1 - v) + (p(0, 1) * (1 - u) + p(1, 1) * u) * v
  }

  /** Spots of several sizes, centred on 0.5. */
  mancha(x: number, y: number, tam: number, capa = 0): number {
    return (
      this.ruido(x, y, tam, capa) * 0.55 +
      this.ruido(x, y, tam / 2, capa + 1) * 0.3 +
      this.ruido(x, y, Math.max(1, tam / 4), capa + 2) * 0.15
    )
  }

  /** One texel's own number, 0..1. */
  grano(x: number, y: number, capa = 0): number {
    return azar(x, y, this.semilla + capa * 31)
  }

  /** Cells like dried mud: distance to the nearest border in texels, and the cell's own number. */
  celdas(x: number, y: number, tam: number): { borde: number; celda: number } {
    const nx = Math.max(1, Math.round(this.ancho / tam))
    const ny = Math.max(1, Math.round(this.alto / tam))
    const w = this.ancho / nx
    const h = this.alto / ny
    const cx = Math.floor(x / w)
    const cy = Math.floor(y / h)
    let a = 1e9
    let b = 1e9
    let celda = 0
    for (let j = -2; j <= 2; j++)
      for (let i = -2; i <= 2; i++) {
        const mx = (((cx + i) % nx) + nx) % nx
        const my = (((cy + j) % ny) + ny) % ny
        const px = (cx + i + 0.15 + 0.7 * azar(mx, my, this.semilla + 5)) * w
        const py = (cy + j + 0.15 + 0.7 * azar(mx, my, this.semilla + 6)) * h
        const d = Math.hypot(px - x - 0.5, py - y - 0.5)
        if (d < a) {
          b = a
          a = d
          celda = azar(mx, my, this.semilla + 7)
        } else if (d < b) b = d
      }
    return { borde: (b - a) / 2, celda }
  }
}

export function pintarTextura(clave: string, r: Receta): Textura {
  const ancho = r.lado ?? 64
  const alto = r.alto ?? ancho
  const pixeles = new Uint8Array(ancho * alto * 4)
  const pincel = new Pincel(ancho, alto, strcode(clave))
  const a = Math.round((r.opacidad ?? 1) * 255)
  for (let y = 0; y < alto; y++)
    for (let x = 0; x < ancho; x++) {
      const t = r.pintar(x, y, pincel)
      const i = (y * ancho + x) * 4
      // A hole keeps a colour of its own, so that smoothed edges don't turn black.
      const [rampa, nivel] = t === null ? [0, 0.3] : typeof t === 'number' ? [0, t] : t
      const colores = r.rampas[rampa]!
      const lugar = Math.min(1, Math.max(0, nivel)) * (colores.length - 1)
      const n = Math.min(
        colores.length - 1,
        Math.max(0, Math.round(lugar + BAYER[(y & 3) * 4 + (x & 3)]! * 0.8)),
      )
      const c = colores[n]!
      pixeles.set([c[0], c[1], c[2], t === null ? 0 : a], i)
    }
  const id = hex4(strcode(`tex_${clave}`))
  return {
    clave,
    id,
    nombre: `${id}.pcx`,
    png: png(ancho, alto, pixeles),
    metros: r.metros ?? 2,
    brillo: r.brillo ?? 0,
    pixeles,
    ancho,
    alto,
    ...(r.transparencia ? { transparencia: r.transparencia } : {}),
  }
}

/** A ramp of `n` colours from `a` to `b`. */
export function rampa(a: Color, b: Color, n = 5): Color[] {
  return Array.from({ length: n }, (_, i) => {
    const t = n === 1 ? 0 : i / (n - 1)
    return [0, 1, 2].map(k => Math.round(a[k]! + (b[k]! - a[k]!) * t)) as Color
  })
}
