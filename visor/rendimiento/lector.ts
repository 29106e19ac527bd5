// Reads the bytes of pictures through a 2D canvas: at once, and exactly as they were painted, where nothing of them is
// transparent.
import type { Tamaño } from './textura'

type Contexto = CanvasRenderingContext2D | OffscreenCanvasRenderingContext2D

/** Some browsers falsify what pages read from a canvas. */
function honesto(c: Contexto): boolean {
  const muestra = c.createImageData(16, 1)
  for (let i = 0; i < muestra.data.length; i++) muestra.data[i] = i % 4 === 3 ? 255 : (i * 37) & 255
  c.putImageData(muestra, 0, 0)
  return c.getImageData(0, 0, 16, 1).data.every((v, i) => v === muestra.data[i])
}

export class Lector {
  private lienzo: Contexto | null

  constructor(lienzo: Contexto | null) {
    if (lienzo) lienzo.globalCompositeOperation = 'copy'
    this.lienzo = lienzo && honesto(lienzo) ? lienzo : null
  }

  /** Null when the picture has transparent texels, whose colour a canvas loses, or when the canvas can't be trusted. */
  leer(imagen: CanvasImageSource, { width, height }: Tamaño): Uint8Array<ArrayBuffer> | null {
    const { lienzo } = this
    if (!lienzo) return null
    const { canvas } = lienzo
    if (canvas.width < width || canvas.height < height) {
      canvas.width = Math.max(canvas.width, width)
      canvas.height = Math.max(canvas.height, height)
      lienzo.globalCompositeOperation = 'copy'
    }
    lienzo.drawImage(imagen, 0, 0)
    const { data } = lienzo.getImageData(0, 0, width, height)
    for (let i = 3; i < data.length; i += 4) if (data[i] !== 255) return null
    return new Uint8Array(data.buffer)
  }
}
