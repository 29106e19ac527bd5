// A canvas for the title's pictures: light is summed up in floating point and dithered to few steps at the end.
import { png } from '../png'
import { azar } from '../texturas/pintar'

export type RGB = readonly [r: number, g: number, b: number]

/**
 * An 8 × 8 threshold table, row by row. The numbers 0 to 63 become offsets from about -0.49 to
 * +0.49 of one step; they add up to zero, so dithering leaves the mean brightness of an area
 * alone.
 */
const BAYER = [
  0, 32, 8, 40, 2, 34, 10, 42, 48, 16, 56, 24, 50, 18, 58, 26, 12, 44, 4, 36, 14, 46, 6, 38, 60, 28, 52, 20,
  62, 30, 54, 22, 3, 35, 11, 43, 1, 33, 9, 41, 51, 19, 59, 27, 49, 17, 57, 25, 15, 47, 7, 39, 13, 45, 5, 37,
  63, 31, 55, 23, 61, 29, 53, 21,
].map(v => (v + 0.5) / 64 - 0.5)

/** Distance between two steps of a colour channel. */
const PASO = 7

export const lim = (v: number, a = 0, b = 1) => Math.min(b, Math.max(a, v))
/**
 * The bounds may be given in falling order to fade out instead of in: suave(27, 21, v) is 1 up to
 * 21 and 0 from 27 on. Equal bounds would divide by zero.
 */
export const suave = (a: number, b: number, v: number) => {
  const t = lim((v - a) / (b - a))
  return t * t * (3 - 2 * t)
}
export const mezcla = (a: RGB, b: RGB, k: number): RGB => [
  a[0] + (b[0] - a[0]) * k,
  a[1] + (b[1] - a[1]) * k,
  a[2] + (b[2] - a[2]) * k,
]
export const por = (a: RGB, k: number): RGB => [a[0] * k, a[1] * k, a[2] * k]

/** Smooth noise, 0..1; it repeats after `vuelta` spots to the side. */
export function ruido(x: number, y: number, semilla = 0, vuelta = 0): number {
  const x0 = Math.floor(x)
  const y0 = Math.floor(y)
  const s = (t: number) => t * t * (3 - 2 * t)
  const u = s(x - x0)
  const v = s(y - y0)
  // The second remainder is for spots left of zero: with a `vuelta` of 7, -1 gives -1, then 6. The
  // last cell thus blends into cell 0 without a seam, provided `vuelta` is a whole number.
  const en = (i: number) => (vuelta ? (((x0 + i) % vuelta) + vuelta) % vuelta : x0 + i)
  const p = (i: number, j: number) => azar(en(i), y0 + j, semilla)
  return (p(0, 0) * (1 - u) + p(1, 0) * u) * (1 - v) + (p(0, 1) * (1 - u) + p(1, 1) * u) * v
}

export class Lienzo {
  private readonly rgb: Float32Array
  private readonly alfa: Uint8Array

  /** (ox, oy): the point that the drawing calls (0, 0). */
  constructor(
    readonly w: number,
    readonly h: number,
    readonly ox = 0,
    readonly oy = 0,
  ) {
    this.rgb = new Float32Array(w * h * 3)
    this.alfa = new Uint8Array(w * h)
  }

  /**
   * Gives -1 outside the canvas, which lets shapes overhang the edge. Rounding is downward, so
   * -0.5 belongs to pixel -1, not to 0.
   */
  private indice(x: number, y: number): number {
    const px = Math.floor(x) + this.ox
    const py = Math.floor(y) + this.oy
    return px < 0 || py < 0 || px >= this.w || py >= this.h ? -1 : py * this.w + px
  }

  poner(x: number, y: number, c: RGB): void {
    const i = this.indice(x, y)
    if (i < 0) return
    this.rgb.set(c, i * 3)
    this.alfa[i] = 255
  }

  /** Adds light to what is there. */
  sumar(x: number, y: number, c: RGB, k = 1): void {
    const i = this.indice(x, y)
    if (i < 0 || k <= 0) return
    // No upper limit here: sums may pass 255 and are cut only in `pixeles`.
    for (let n = 0; n < 3; n++) this.rgb[i * 3 + n] = (this.rgb[i * 3 + n] ?? 0) + (c[n] ?? 0) * k
    this.alfa[i] = 255
  }

  hay(x: number, y: number): boolean {
    const i = this.indice(x, y)
    return i >= 0 && this.alfa[i] === 255
  }

  /**
   * A place outside reads the top left pixel, and an unpainted one reads black, so ask `hay` first
   * where that matters.
   */
  leer(x: number, y: number): RGB {
    const i = Math.max(0, this.indice(x, y)) * 3
    return [this.rgb[i] ?? 0, this.rgb[i + 1] ?? 0, this.rgb[i + 2] ?? 0]
  }

  /** Asks for every pixel's colour; null leaves it alone. */
  pintar(f: (x: number, y: number) => RGB | null): this {
    for (let y = -this.oy; y < this.h - this.oy; y++)
      for (let x = -this.ox; x < this.w - this.ox; x++) {
        const c = f(x, y)
        if (c) this.poner(x, y, c)
      }
    return this
  }

  caja(x: number, y: number, w: number, h: number, c: RGB): this {
    for (let j = 0; j < h; j++) for (let i = 0; i < w; i++) this.poner(x + i, y + j, c)
    return this
  }

  linea(x0: number, y0: number, x1: number, y1: number, c: RGB): this {
    // At least one step per pixel of length leaves no gaps; the minimum of 1 keeps a line of no
    // length from dividing by zero.
    const n = Math.max(1, Math.ceil(Math.hypot(x1 - x0, y1 - y0)))
    for (let i = 0; i <= n; i++) this.poner(x0 + ((x1 - x0) * i) / n, y0 + ((y1 - y0) * i) / n, c)
    return this
  }

  /** Text rows as pixels; each sign has a colour, others are left out. */
  sello(X: number, Y: number, filas: readonly string[], colores: Record<string, RGB>): this {
    filas.forEach((fila, y) => {
      ;[...fila].forEach((s, x) => {
        const c = colores[s]
        if (c) this.poner(X + x, Y + y, c)
      })
    })
    return this
  }

  pixeles(): Uint8Array {
    const px = new Uint8Array(this.w * this.h * 4)
    for (let y = 0; y < this.h; y++)
      for (let x = 0; x < this.w; x++) {
        const i = y * this.w + x
        if (!this.alfa[i]) continue
        // A value of 10 is 1.43 steps: offsets above 0.07 round it to 2 (14), the others to 1 (7),
        // and the mix looks like 10. The top step, 37 × 7 = 259, is why the result is limited to
        // 255.
        const d = BAYER[(y & 7) * 8 + (x & 7)] ?? 0
        for (let n = 0; n < 3; n++)
          px[i * 4 + n] = lim(Math.round((this.rgb[i * 3 + n] ?? 0) / PASO + d) * PASO, 0, 255)
        px[i * 4 + 3] = 255
      }
    return px
  }

  png(): Uint8Array {
    return png(this.w, this.h, this.pixeles())
  }
}
