// The bar that LIFE, O2 and encounters share: a ramp of single columns, with the part just lost in red.
import { limitar } from '../comun/unidades'
import type { Tinte } from './atlas'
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

/** Columns' colours by bar width, worked out once for each style and width. */
const rampas = new WeakMap<EstiloBarra, (readonly string[])[]>()

/** Colours of a value that is `w` units wide: the ramp reaches the right colour at 128. */
export function rampa(conf: EstiloBarra, w: number): readonly string[] {
  let todas = rampas.get(conf)
  if (!todas) rampas.set(conf, (todas = []))
  const izq = conf.izq ?? conf.left ?? NEGRO
  const der = conf.der ?? conf.right ?? izq
  return (todas[w] ??= Array.from({ length: w }, (_, c) => {
    const canal = (n: 0 | 1 | 2) => {
      const fin = izq[n] + Math.trunc(((der[n] - izq[n]) * w) / 128)
      return Math.round(izq[n] + ((fin - izq[n]) * c) / w)
    }
    return `rgb(${canal(0)},${canal(1)},${canal(2)})`
  }))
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
  const colores = rampa(conf, w)
  for (let c = 0; c < w; c++) {
    x.fillStyle = colores[c] ?? ''
    x.fillRect(X + c, Y + 1, 1, h)
  }
  if (hasta > v) {
    x.fillStyle = 'rgb(200,0,0)'
    x.fillRect(X + Math.trunc(v / 8), Y + 1, Math.trunc((hasta - v) / 8), h)
  }
  const nombre = conf.nombre ?? conf.name ?? ''
  x.fillStyle = 'rgba(0,0,0,.5)'
  x.fillRect(X + 3, Y + 3, anchoTextoMenu(nombre) + 2, 7)
  textoMenu(x, X + 4, Y + 4, nombre, rojo ? ROJO : BLANCO)
}
