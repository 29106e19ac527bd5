// Colours pictures as the mode's screens show them: five bits a channel, multiplied. Each picture is coloured once for
// each colour and then drawn as it is.
import type { Color, Contexto, Imagen } from './tipos'

/** By picture, then by colour. A picture that nobody holds any more takes its copies with it. */
const copias = new WeakMap<Imagen, Map<number, HTMLCanvasElement>>()

let mesa: Contexto | null = null

/** The picture's pixels; the canvas that they are read from is one for all, and kept in memory, not on the card. */
export function pixelesDe(img: Imagen): ImageData | null {
  const { width: w, height: h } = img
  if (!w || !h) return null
  mesa ??= document.createElement('canvas').getContext('2d', { willReadFrequently: true })
  if (!mesa) return null
  mesa.canvas.width = w
  mesa.canvas.height = h
  mesa.drawImage(img, 0, 0)
  return mesa.getImageData(0, 0, w, h)
}

export function lienzoDe(datos: ImageData): HTMLCanvasElement {
  const cv = document.createElement('canvas')
  cv.width = datos.width
  cv.height = datos.height
  cv.getContext('2d')?.putImageData(datos, 0, 0)
  return cv
}

const canal = (v: number, c: number): number => Math.round((Math.min(31, ((v >> 3) * c) >> 7) * 255) / 31)

/**
 * The picture as light: what is dark in it is clear, and full colours are as thick as they were bright. It adds the same
 * to what lies beneath, and on a page that can't add it at least leaves no black around.
 */
function aclarar(d: Uint8ClampedArray): void {
  for (let i = 0; i < d.length; i += 4) {
    const luz = Math.max(d[i] ?? 0, d[i + 1] ?? 0, d[i + 2] ?? 0)
    d[i + 3] = ((d[i + 3] ?? 0) * luz) / 255
    for (let c = i; c < i + 3 && luz > 0; c++) d[c] = ((d[c] ?? 0) * 255) / luz
  }
}

/** The picture in this colour, always the same canvas; null without a picture. `luz`: see `aclarar`. */
export function modular(img: Imagen | null | undefined, color: Color, luz = false): HTMLCanvasElement | null {
  if (!img) return null
  const [r, g, b] = color
  let suyas = copias.get(img)
  if (!suyas) copias.set(img, (suyas = new Map()))
  const clave = (luz ? -1 : 1) * (1 + r + g * 1024 + b * 1024 * 1024)
  const hay = suyas.get(clave)
  if (hay) return hay
  const datos = pixelesDe(img)
  if (!datos) return null
  const { data: d } = datos
  for (let i = 0; i < d.length; i += 4) {
    if (!d[i + 3]) continue
    d[i] = canal(d[i] ?? 0, r)
    d[i + 1] = canal(d[i + 1] ?? 0, g)
    d[i + 2] = canal(d[i + 2] ?? 0, b)
  }
  if (luz) aclarar(d)
  const copia = lienzoDe(datos)
  suyas.set(clave, copia)
  return copia
}
