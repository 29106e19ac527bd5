// The bar that LIFE, O2 and encounters share: a ramp of single columns, with the part just lost in red.
import { limitar } from '../comun/unidades'
import { lienzoDe, type Tinte } from './atlas'
import { anchoTextoMenu, textoMenu } from './letra'

export interface EstiloBarra {
  nombre?: string
  /** Colours at the left end and at the end of a full bar. */
  izq?: Tinte
  der?: Tinte
  /** Makes the bar thinner by so many units. */
  alto?: number
  // The same under the names that encounter data uses.
  name?: string
  left?: Tinte
  right?: Tinte
  height?: number
}

export const BARRA_VIDA: EstiloBarra = { nombre: 'LIFE', izq: [16, 143, 127], der: [31, 223, 63], alto: 0 }
export const BARRA_O2: EstiloBarra = { nombre: 'O2', izq: [31, 63, 192], der: [31, 127, 255], alto: 1 }

const NEGRO: Tinte = [0, 0, 0]
const BLANCO: Tinte = [255, 255, 255]
const ROJO: Tinte = [255, 48, 48]

/** Ramps of a style, ready to copy: row `w` is the ramp of a value that is `w` units wide. */
const rampas = new WeakMap<EstiloBarra, HTMLCanvasElement>()

/** The ramp of a value grows towards the right colour and reaches it at 128 units. */
export function rampa(conf: EstiloBarra, w: number, c: number, n: 0 | 1 | 2): number {
  const izq = (conf.izq ?? conf.left ?? NEGRO)[n]
  const der = (conf.der ?? conf.right ?? NEGRO)[n]
  return Math.round(izq + (Math.trunc(((der - izq) * w) / 128) * c) / w)
}

function tablaRampas(conf: EstiloBarra, largo: number): HTMLCanvasElement {
  const hay = rampas.get(conf)
  if (hay && hay.width >= largo) return hay
  const w = Math.max(128, largo)
  const [cv, x] = lienzoDe(w, w + 1)
  const img = x.createImageData(w, w + 1)
  for (let f = 1; f <= w; f++)
    for (let c = 0; c < f; c++) {
      const o = (f * w + c) * 4
      for (const n of [0, 1, 2] as const) img.data[o + n] = rampa(conf, f, c, n)
      img.data[o + 3] = 255
    }
  x.putImageData(img, 0, 0)
  rampas.set(conf, cv)
  return cv
}

/**
 * Draws a bar of `max` / 8 units at (X, Y). `now` is the value, `rest` the value still shown in red
 * behind it; `rojo` turns the label red.
 */
export function barraMenu(
  x: CanvasRenderingContext2D,
  X: number,
  Y: number,
  rest: number,
  now: number,
  max: number,
  conf: EstiloBarra,
  rojo = false,
): void {
  const h = 5 - (conf.alto ?? conf.height ?? 0)
  const w0 = Math.trunc(max / 8)
  const hasta = Math.min(rest, max)
  const v = limitar(now, 0, max)
  x.fillStyle = '#000'
  x.fillRect(X - 1, Y, 1, h + 2)
  x.fillRect(X, Y, w0, 1)
  x.fillRect(X, Y + h + 1, w0, 1)
  x.fillRect(X + w0, Y, 1, h + 2)
  x.fillStyle = 'rgba(0,24,24,.5)'
  x.fillRect(X, Y + 1, w0, h)
  const w = Math.trunc((v + 7) / 8)
  if (w > 0) x.drawImage(tablaRampas(conf, w0 + 1), 0, w, w, 1, X, Y + 1, w, h)
  if (hasta > v) {
    x.fillStyle = 'rgb(200,0,0)'
    x.fillRect(X + Math.trunc(v / 8), Y + 1, Math.trunc((hasta - v) / 8), h)
  }
  const nombre = conf.nombre ?? conf.name ?? ''
  x.fillStyle = 'rgba(0,0,0,.5)'
  x.fillRect(X + 3, Y + 3, anchoTextoMenu(nombre) + 2, 7)
  textoMenu(x, X + 4, Y + 4, nombre, rojo ? ROJO : BLANCO)
}
