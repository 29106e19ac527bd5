// From the graphics card onto a canvas, and from there into a JPEG.
import type { WebGLRenderer, WebGLRenderTarget } from 'three'
import { ajustes } from '../ajustes_imagen'

/** Pixels that are carried at once. */
const PARTE = 4_000_000

export class Revelado {
  private readonly lienzo = document.createElement('canvas')
  private readonly x: CanvasRenderingContext2D
  /** Filters work on what is drawn, not on pixels that are put down. */
  private readonly cubeta = document.createElement('canvas')
  private readonly xCubeta: CanvasRenderingContext2D
  private readonly bytes: Uint8Array
  private readonly imagen: ImageData
  private readonly filas: number

  constructor(
    readonly w: number,
    readonly h: number,
    filtro = '',
  ) {
    this.filas = Math.min(h, Math.ceil(PARTE / w))
    this.lienzo.width = this.cubeta.width = w
    this.lienzo.height = h
    this.cubeta.height = this.filas
    const x = this.lienzo.getContext('2d', { alpha: false })
    const xCubeta = this.cubeta.getContext('2d', { willReadFrequently: true })
    if (!x || !xCubeta) throw new Error('no alcanza la memoria')
    this.x = x
    this.xCubeta = xCubeta
    x.filter = filtro || 'none'
    this.bytes = new Uint8Array(w * this.filas * 4)
    this.imagen = xCubeta.createImageData(w, this.filas)
  }

  /** The upper rows of a target of that height, to row `y` of the picture. Rows below its end are left out. */
  copiar(R: WebGLRenderer, lamina: WebGLRenderTarget, alto: number, y: number): void {
    const { w, h, bytes, imagen } = this
    const { data } = imagen
    const fin = Math.min(alto, h - y)
    for (let desde = 0; desde < fin; desde += this.filas) {
      const n = Math.min(this.filas, fin - desde)
      R.readRenderTargetPixels(lamina, 0, alto - desde - n, w, n, bytes)
      // The card begins with the lowest row.
      for (let f = 0; f < n; f++) data.set(bytes.subarray((n - 1 - f) * w * 4, (n - f) * w * 4), f * w * 4)
      for (let i = 3; i < data.length; i += 4) data[i] = 255
      ajustes.aplicarBytes(data)
      this.xCubeta.putImageData(imagen, 0, 0)
      this.x.drawImage(this.cubeta, 0, 0, w, n, 0, y + desde, w, n)
    }
  }

  async jpeg(calidad: number): Promise<Blob> {
    const b = await new Promise<Blob | null>(si => this.lienzo.toBlob(si, 'image/jpeg', calidad))
    if (!b) throw new Error('el navegador no generó el JPEG')
    return b
  }

  /** Canvases keep their pixels until the browser tidies up; empty ones have none. */
  soltar(): void {
    for (const l of [this.lienzo, this.cubeta]) l.width = l.height = 0
  }
}
