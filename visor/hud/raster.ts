// A software rasteriser for pictures that add to, darken or tint what lies below them. For each pixel it
// keeps how much of the background still shows and what colour comes on top; the output is an ordinary
// transparent picture that looks the same when the browser lays it over the game.
import type { Indices, Tinte } from './atlas'
import { teñir5 } from './atlas'

/** How a colour meets what is there. */
export const MEZCLA = { opaca: -1, media: 0, suma: 1, resta: 2 } as const

/** Background taken for a mid grey when subtracting reaches below the colour on top. */
const GRIS_FONDO = 110
const MAX_LINEA = 401
/** Marks a colour table entry that is drawn in the sprite's blend mode. */
export const SEMI = 0x8000

/** 5 bits each of red, green and blue, then the blend mark. */
export const c15 = (r: number, g: number, b: number): number => r | (g << 5) | (b << 10) | SEMI

export class Raster {
  /** Part of the background that still shows. */
  readonly a: Float32Array
  /** Colour on top, three values a pixel; may exceed 255 while drawing. */
  readonly c: Float32Array
  private img: ImageData | null = null

  constructor(
    readonly w: number,
    readonly h: number,
  ) {
    this.a = new Float32Array(w * h).fill(1)
    this.c = new Float32Array(w * h * 3)
  }

  limpiar(): void {
    this.a.fill(1)
    this.c.fill(0)
  }

  /** Starts from another picture of the same size. */
  copiar(de: Raster): void {
    this.a.set(de.a)
    this.c.set(de.c)
  }

  pix(x: number, y: number, r: number, g: number, b: number, modo: number): void {
    if (x < 0 || y < 0 || x >= this.w || y >= this.h) return
    const { a, c } = this
    const n = y * this.w + x
    const m = n * 3
    const r0 = c[m]
    const g0 = c[m + 1]
    const b0 = c[m + 2]
    if (modo === MEZCLA.opaca) {
      a[n] = 0
      c[m] = r
      c[m + 1] = g
      c[m + 2] = b
    } else if (modo === MEZCLA.media) {
      a[n] *= 0.5
      c[m] = (r0 + r) * 0.5
      c[m + 1] = (g0 + g) * 0.5
      c[m + 2] = (b0 + b) * 0.5
    } else if (modo === MEZCLA.resta) {
      const falta = Math.max(0, r - r0) + Math.max(0, g - g0) + Math.max(0, b - b0)
      c[m] = Math.max(0, r0 - r)
      c[m + 1] = Math.max(0, g0 - g)
      c[m + 2] = Math.max(0, b0 - b)
      a[n] = Math.max(0, a[n] - falta / 3 / GRIS_FONDO)
    } else {
      const k = modo === MEZCLA.suma ? 1 : 0.25
      c[m] = r0 + r * k
      c[m + 1] = g0 + g * k
      c[m + 2] = b0 + b * k
    }
  }

  rect(x: number, y: number, w: number, h: number, color: Tinte, modo: number): void {
    const r = color[0]
    const g = color[1]
    const b = color[2]
    const x0 = Math.max(0, Math.trunc(x))
    const y0 = Math.max(0, Math.trunc(y))
    const x1 = Math.min(this.w, Math.trunc(x + w))
    const y1 = Math.min(this.h, Math.trunc(y + h))
    for (let j = y0; j < y1; j++) for (let i = x0; i < x1; i++) this.pix(i, j, r, g, b, modo)
  }

  /** Both ends included. */
  linea(xa: number, ya: number, xb: number, yb: number, [r, g, b]: Tinte, modo: number = MEZCLA.opaca): void {
    let x = Math.trunc(xa)
    let y = Math.trunc(ya)
    const x1 = Math.trunc(xb)
    const y1 = Math.trunc(yb)
    if (Math.max(x, x1) < 0 || Math.min(x, x1) >= this.w) return
    if (Math.max(y, y1) < 0 || Math.min(y, y1) >= this.h) return
    const dx = Math.abs(x1 - x)
    const dy = -Math.abs(y1 - y)
    const sx = x < x1 ? 1 : -1
    const sy = y < y1 ? 1 : -1
    let error = dx + dy
    for (let n = 0; n < MAX_LINEA; n++) {
      this.pix(x, y, r, g, b, modo)
      if (x === x1 && y === y1) return
      const e2 = error * 2
      if (e2 >= dy) {
        error += dy
        x += sx
      }
      if (e2 <= dx) {
        error += dx
        y += sy
      }
    }
  }

  /**
   * Adds a view cone: the quadrilateral of its origin and the corners at `largo` pixels along
   * `r` + `mitad`, `r` and `r` − `mitad`, fading from the centre colour to the edge colour.
   */
  cono(x: number, y: number, r: number, mitad: number, largo: number, centro: Tinte, borde: Tinte): void {
    if (largo <= 0) return
    const ox = x + 0.5
    const oy = y + 0.5
    const fx = Math.sin(r) * largo
    const fy = Math.cos(r) * largo
    const ix = Math.sin(r + mitad) * largo
    const iy = Math.cos(r + mitad) * largo
    const dx = Math.sin(r - mitad) * largo
    const dy = Math.cos(r - mitad) * largo
    const x0 = Math.max(0, Math.floor(ox + Math.min(0, fx, ix, dx)))
    const x1 = Math.min(this.w - 1, Math.ceil(ox + Math.max(0, fx, ix, dx)))
    const y0 = Math.max(0, Math.floor(oy + Math.min(0, fy, iy, dy)))
    const y1 = Math.min(this.h - 1, Math.ceil(oy + Math.max(0, fy, iy, dy)))
    for (let j = y0; j <= y1; j++)
      for (let i = x0; i <= x1; i++) {
        const px = i + 0.5 - ox
        const py = j + 0.5 - oy
        const u = Math.max(origenEn(px, py, ix, iy, fx, fy), origenEn(px, py, fx, fy, dx, dy))
        if (u < 0) continue
        const v = 1 - u
        this.pix(
          i,
          j,
          centro[0] * u + borde[0] * v,
          centro[1] * u + borde[1] * v,
          centro[2] * u + borde[2] * v,
          MEZCLA.suma,
        )
      }
  }

  /** Copies a piece of an index image through a colour table of 16 entries; 0 is transparent. */
  sprite(
    T: Indices,
    sx: number,
    sy: number,
    w: number,
    h: number,
    X: number,
    Y: number,
    clut: Uint16Array,
    tinte: Tinte,
    semi: number,
  ): void {
    for (let j = 0; j < h; j++)
      for (let i = 0; i < w; i++) {
        const v = clut[T.i[(sy + j) * T.w + sx + i] ?? 0] ?? 0
        if (!v) continue
        this.pix(
          X + i,
          Y + j,
          teñir5(v & 31, tinte[0]),
          teñir5((v >> 5) & 31, tinte[1]),
          teñir5((v >> 10) & 31, tinte[2]),
          v & SEMI ? semi : MEZCLA.opaca,
        )
      }
  }

  /** The picture as ordinary transparent pixels. */
  pintarEn(d: Uint8ClampedArray): void {
    for (let n = 0, m = 0, o = 0; n < this.a.length; n++, m += 3, o += 4) {
      const r = this.c[m] ?? 0
      const g = this.c[m + 1] ?? 0
      const b = this.c[m + 2] ?? 0
      let A = 1 - (this.a[n] ?? 0)
      if (A < 0.004) {
        const max = Math.max(r, g, b)
        A = max > 0.5 ? Math.min(1, max / 255) : 0
      }
      const k = A ? 1 / A : 0
      d[o] = r * k
      d[o + 1] = g * k
      d[o + 2] = b * k
      d[o + 3] = A * 255
    }
  }

  /** Writes the picture into a canvas of the same size. */
  volcar(x: CanvasRenderingContext2D): void {
    this.img ??= x.createImageData(this.w, this.h)
    this.pintarEn(this.img.data)
    x.putImageData(this.img, 0, 0)
  }
}

/** Weight of the corner (0, 0) at a point of the triangle (0, 0), a, b; −1 outside it or without area. */
function origenEn(px: number, py: number, ax: number, ay: number, bx: number, by: number): number {
  const area = ax * by - ay * bx
  if (Math.abs(area) < 1e-9) return -1
  const wa = (px * by - py * bx) / area
  const wb = (ax * py - ay * px) / area
  const u = 1 - wa - wb
  return wa < -1e-6 || wb < -1e-6 || u < -1e-6 ? -1 : Math.max(0, u)
}
