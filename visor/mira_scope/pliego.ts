// The sheet on which a sight is painted: plain pixels in memory, which then go over the picture in one piece.
// Thousands of small rectangles would each cost a canvas far more.
import { atlasNum, glifos, glifosMenu, type Tinte } from '../hud'

interface Tinta {
  /** 0..255, opacity 0..1. */
  r: number
  g: number
  b: number
  a: number
  /** All four as one word of the picture. */
  palabra: number
}

/** Colours by the text that names them. */
const tintas = new Map<string, Tinta>()

function leerTinta(css: string): Tinta {
  let t = tintas.get(css)
  if (!t) {
    const [r = 0, g = 0, b = 0, a = 1] = (css.match(/[\d.]+(e-\d+)?/g) ?? []).map(Number)
    t = { r, g, b, a, palabra: ((255 << 24) | (b << 16) | (g << 8) | r) >>> 0 }
    tintas.set(css, t)
  }
  return t
}

/** A letter's cell in the menu font. */
const LETRA = { w: 6, h: 5 } as const

/** The menu font's pixels in each colour. */
const letras = new WeakMap<HTMLCanvasElement, ImageData>()

function letrasDe(color: Tinte): ImageData | null {
  const atlas = atlasNum(color)
  const x = atlas?.getContext('2d')
  if (!atlas || !x) return null
  let img = letras.get(atlas)
  if (!img) letras.set(atlas, (img = x.getImageData(0, 0, atlas.width, atlas.height)))
  return img
}

export class Pliego {
  private img = new ImageData(1, 1)
  private px = new Uint32Array(this.img.data.buffer)
  private tinta = leerTinta('rgb(0 0 0 / 1)')
  private readonly x: CanvasRenderingContext2D

  constructor() {
    const x = document.createElement('canvas').getContext('2d', { willReadFrequently: true })
    if (!x) throw new Error('no 2D canvas')
    this.x = x
  }

  /** An empty sheet. */
  empezar(w: number, h: number): this {
    if (this.img.width !== w || this.img.height !== h) {
      this.img = new ImageData(w, h)
      this.px = new Uint32Array(this.img.data.buffer)
      this.x.canvas.width = w
      this.x.canvas.height = h
    } else this.px.fill(0)
    return this
  }

  /** As `rgb` writes it. */
  set fillStyle(css: string) {
    this.tinta = leerTinta(css)
  }

  fillRect(x: number, y: number, w: number, h: number): void {
    const { width, height } = this.img
    const x0 = Math.max(0, x)
    const x1 = Math.min(width, x + w)
    const y1 = Math.min(height, y + h)
    if (x1 <= x0) return
    for (let j = Math.max(0, y); j < y1; j++) {
      if (this.tinta.a >= 1) this.px.fill(this.tinta.palabra, j * width + x0, j * width + x1)
      else this.mezclar(j * width + x0, j * width + x1)
    }
  }

  private mezclar(desde: number, hasta: number): void {
    const { r, g, b, a } = this.tinta
    const d = this.img.data
    for (let n = desde * 4; n < hasta * 4; n += 4) {
      const queda = (d[n + 3] / 255) * (1 - a)
      const todo = a + queda
      if (todo <= 0) continue
      d[n] = (r * a + d[n] * queda) / todo
      d[n + 1] = (g * a + d[n + 1] * queda) / todo
      d[n + 2] = (b * a + d[n + 2] * queda) / todo
      d[n + 3] = todo * 255
    }
  }

  /** A line in the menu font. */
  texto(x: number, y: number, texto: string, color: Tinte): void {
    const de = letrasDe(color)
    if (!de) return
    const px = new Uint32Array(de.data.buffer)
    glifosMenu(texto)
    for (let n = 0; n < glifos.length; n += 3)
      this.letra(px, glifos[n + 1] * de.width + glifos[n], de.width, x + glifos[n + 2], y)
  }

  private letra(px: Uint32Array, desde: number, paso: number, x: number, y: number): void {
    const { width, height } = this.img
    for (let j = 0; j < LETRA.h; j++)
      for (let i = 0; i < LETRA.w; i++) {
        const p = px[desde + j * paso + i]
        const [X, Y] = [x + i, y + j]
        if (p && X >= 0 && X < width && Y >= 0 && Y < height) this.px[Y * width + X] = p
      }
  }

  /** Lays the sheet over a canvas. */
  volcar(x: CanvasRenderingContext2D): void {
    this.x.putImageData(this.img, 0, 0)
    x.drawImage(this.x.canvas, 0, 0)
  }
}

let comun: Pliego | null = null

/** One sheet serves all sights, one after the other. */
export const nuevoPliego = (w: number, h: number): Pliego => {
  comun ??= new Pliego()
  return comun.empezar(w, h)
}
