// Where the frame of 320 × 224 stands in the window, and what covers all of it.
import type { Contexto } from './tipos'

export const ANCHO = 320
export const ALTO = 224

/** Width of the shown frame to its height: its pixels are a little taller than wide. */
export const PROPORCION = 0.5 / (112 / (ANCHO * (58 / 64)))

export interface Marco {
  /** Device pixels of one pixel of the frame. */
  sx: number
  sy: number
  /** The frame's corner, in device pixels. */
  ox: number
  oy: number
  /** What the window shows beside and above the frame, in pixels of the frame. */
  margenX: number
  margenY: number
}

/** As large as the window allows, in its middle. */
export function marcoConsola(iw: number, ih: number): Marco {
  let sy = ih / ALTO
  let sx = (sy * ALTO * PROPORCION) / ANCHO
  if (ANCHO * sx > iw) {
    sx = iw / ANCHO
    sy = (sx * ANCHO) / (ALTO * PROPORCION)
  }
  const ox = (iw - ANCHO * sx) / 2
  const oy = (ih - ALTO * sy) / 2
  return { sx, sy, ox, oy, margenX: ox / sx, margenY: oy / sy }
}

/** Darkens the whole window, also what it shows above and below the frame. `v`: 0..1, and more is black. */
export function velar(c: Contexto, v: number): void {
  if (v <= 0) return
  c.save()
  c.setTransform(1, 0, 0, 1, 0, 0)
  c.fillStyle = `rgb(0 0 0 / ${Math.min(1, v)})`
  c.fillRect(0, 0, c.canvas.width, c.canvas.height)
  c.restore()
}
