// A buffer with a canvas that shows it.
import { type Textura, texVacia } from './cuadro'

/** All pixels of a texture as numbers of 32 bits, for copying. */
export const enteros = (t: Textura): Uint32Array => new Uint32Array(t.d.buffer)

export class Plancha {
  readonly t: Textura
  readonly px: Uint32Array
  readonly lienzo = document.createElement('canvas')
  private readonly x: CanvasRenderingContext2D | null
  private readonly datos: ImageData

  /** The canvas may be higher than the buffer: it stays black there. */
  constructor(w: number, h: number, alto = h) {
    this.t = texVacia(w, h)
    this.px = enteros(this.t)
    this.datos = new ImageData(this.t.d, w, h)
    this.lienzo.width = w
    this.lienzo.height = alto
    this.x = this.lienzo.getContext('2d')
    if (!this.x || alto === h) return
    this.x.fillStyle = '#000'
    this.x.fillRect(0, 0, w, alto)
  }

  mostrar(): void {
    this.x?.putImageData(this.datos, 0, 0)
  }
}
