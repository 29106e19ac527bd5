// The logical frame of the 2D screens and the one way of drawing into it.

export const ANCHO = 320
export const ALTO = 224

/** Pixels R, G, B, A in rows from the top: a frame, or a picture to draw into one. */
export interface Textura {
  readonly d: Uint8ClampedArray<ArrayBuffer>
  readonly w: number
  readonly h: number
  /** What is written on it. */
  readonly dice?: string
}

export type Color = readonly [r: number, g: number, b: number]
/** Tint at the top edge, then at the bottom edge. */
export type Degradado = readonly [r: number, g: number, b: number, r2: number, g2: number, b2: number]

/** How a pixel meets what is there: in place of it, added, taken away, half of each. */
export const OPACO = 0
export const ADD = 1
export const RESTA = 2
export const MITAD = 3

/** From here on a texel is seen. */
export const ALFA_TINTA = 128

export const texVacia = (w: number, h: number): Textura => ({ d: new Uint8ClampedArray(w * h * 4), w, h })

export function texDeImagen(img: HTMLImageElement): Textura {
  const { naturalWidth: w, naturalHeight: h } = img
  const lienzo = document.createElement('canvas')
  lienzo.width = w
  lienzo.height = h
  const x = lienzo.getContext('2d', { willReadFrequently: true })
  if (!x || !w || !h) return texVacia(w, h)
  x.drawImage(img, 0, 0)
  return { d: new Uint8ClampedArray(x.getImageData(0, 0, w, h).data), w, h }
}

/** Opaque black all over. */
export function limpiar({ d }: Textura): void {
  d.fill(0)
  for (let i = 3; i < d.length; i += 4) d[i] = 255
}

/** Where each column of the running `blit` reads, as an offset within its row. */
let columnas = new Int32Array(ANCHO)

const texel = (i: number, desde: number, parte: number, total: number, fin: number) =>
  Math.min(fin - 1, Math.max(0, Math.floor(desde) + Math.floor((i * parte) / total)))

/**
 * Draws a part of `src` over a rectangle of `dst`, stretched to fill it. A tint of 128 leaves colours as they are,
 * 255 nearly doubles them; `degradado` takes its place. Rectangles may hang over the edges.
 */
export function blit(
  dst: Textura,
  src: Textura | null | undefined,
  x: number,
  y: number,
  w: number,
  h: number,
  r: number,
  g: number,
  b: number,
  modo: number = OPACO,
  sx = 0,
  sy = 0,
  sw = src?.w ?? 0,
  sh = src?.h ?? 0,
  degradado: Degradado | null = null,
): void {
  if (!src?.w || !src.h || !(sw > 0 && sh > 0)) return
  // Both edges are rounded alike, so that a text keeps its width wherever it stands.
  const izq = Math.round(x)
  const arriba = Math.round(y)
  const ancho = Math.round(x + w) - izq
  const alto = Math.round(y + h) - arriba
  const x0 = Math.max(0, izq)
  const x1 = Math.min(dst.w, izq + ancho)
  const y0 = Math.max(0, arriba)
  const y1 = Math.min(dst.h, arriba + alto)
  if (!(x0 < x1 && y0 < y1)) return

  if (columnas.length < x1) columnas = new Int32Array(x1)
  for (let px = x0; px < x1; px++) columnas[px] = texel(px - izq, sx, sw, ancho, src.w) * 4

  const D = dst.d
  const S = src.d
  let kr = r / 128
  let kg = g / 128
  let kb = b / 128
  for (let py = y0; py < y1; py++) {
    if (degradado) {
      const v = (py - arriba) / alto
      kr = (degradado[0] + (degradado[3] - degradado[0]) * v) / 128
      kg = (degradado[1] + (degradado[4] - degradado[1]) * v) / 128
      kb = (degradado[2] + (degradado[5] - degradado[2]) * v) / 128
    }
    const fila = texel(py - arriba, sy, sh, alto, src.h) * src.w * 4
    let i = (py * dst.w + x0) * 4
    // The array itself keeps each sum within 0..255.
    for (let px = x0; px < x1; px++, i += 4) {
      const j = fila + columnas[px]
      if (S[j + 3] < ALFA_TINTA) continue
      const cr = S[j] * kr
      const cg = S[j + 1] * kg
      const cb = S[j + 2] * kb
      if (modo === OPACO) {
        D[i] = cr
        D[i + 1] = cg
        D[i + 2] = cb
      } else if (modo === ADD) {
        D[i] += cr
        D[i + 1] += cg
        D[i + 2] += cb
      } else if (modo === RESTA) {
        D[i] -= cr
        D[i + 1] -= cg
        D[i + 2] -= cb
      } else {
        D[i] = (D[i] + Math.min(255, cr)) / 2
        D[i + 1] = (D[i + 1] + Math.min(255, cg)) / 2
        D[i + 2] = (D[i + 2] + Math.min(255, cb)) / 2
      }
      D[i + 3] = 255
    }
  }
}

/** Darkens a whole frame; 1 leaves it alone. */
export function fundir({ d }: Textura, k: number): void {
  if (k >= 1) return
  for (let i = 0; i < d.length; i += 4) {
    d[i] *= k
    d[i + 1] *= k
    d[i + 2] *= k
  }
}

/** The colour that lies at `k` (0..1) between two. */
export const mezclar = (a: Color, b: Color, k: number): Color => [
  a[0] + (b[0] - a[0]) * k,
  a[1] + (b[1] - a[1]) * k,
  a[2] + (b[2] - a[2]) * k,
]

export const escalar = (c: Color, k: number): Color => [c[0] * k, c[1] * k, c[2] * k]
