// The line that is being spoken: plain text, or text in the pack's own letters.
import { caption } from '../caption'
import { lienzoTexto, type RGB } from '../vocast'
import type { Capa } from './capa'
import type { Subtitulo } from './datos'
import type { Demo } from './demo'
import { COLUMNAS } from './encuadre'

const GRIS: RGB = [206, 206, 206]
/** Where a line in the pack's letters is centred: within the lower bar. */
const FILA = 204
/** Rows of its letters. */
const LETRA = 12

/** Grey letters with a black border, which read over any picture. */
function bordear(texto: HTMLCanvasElement): HTMLCanvasElement {
  const crear = () => {
    const cv = document.createElement('canvas')
    cv.width = texto.width + 2
    cv.height = texto.height + 2
    return cv
  }
  const silueta = crear()
  const s = silueta.getContext('2d')
  const cv = crear()
  const x = cv.getContext('2d')
  if (!s || !x) return texto
  s.drawImage(texto, 0, 0)
  s.globalCompositeOperation = 'source-in'
  s.fillRect(0, 0, silueta.width, silueta.height)
  for (const [dx, dy] of [
    [-1, 0],
    [1, 0],
    [0, 1],
    [0, -1],
  ])
    x.drawImage(silueta, 1 + dx, 1 + dy)
  x.drawImage(texto, 1, 1)
  cv.style.imageRendering = 'pixelated'
  return cv
}

/** The picture of a line in the pack's letters; null while it is made, and `listo` is told when it is there. */
export function lienzoSubtitulo(
  l: Subtitulo,
  listo?: (cv: HTMLCanvasElement) => void,
): HTMLCanvasElement | null {
  if (!l.tj || !l.fuente) return null
  if (l._lienzo) return l._lienzo
  l._pedido ??= lienzoTexto(l.tj, l.fuente, { 3: l.glifos }, GRIS).then(cv => {
    if (cv) l._lienzo = bordear(cv)
    return l._lienzo ?? null
  })
  if (listo) void l._pedido.then(cv => cv && listo(cv))
  return null
}

/** Puts the box back to the bottom, over the whole width. */
export function subNormal(demo: Demo): void {
  const ui = demo._ui
  if (!ui) return
  const { style } = ui.sub
  style.left = style.right = '4%'
  style.top = ''
  style.width = ''
  style.bottom = `${ui.caja.pie}px`
  style.minHeight = `${ui.caja.minimo}px`
  demo.subJa = false
}

/** In the frame, pixel for pixel; on a cinema screen at the bottom, as large as other lines. */
function colocar(demo: Demo, ui: Capa, cv: HTMLCanvasElement): void {
  const { cine, letra, gx, tx, oy, sy } = ui.caja
  const w = cine ? Math.round((cv.width * letra) / LETRA) : cv.width * tx
  const h = cine ? Math.round((cv.height * letra) / LETRA) : cv.height * sy
  cv.style.width = `${w}px`
  cv.style.height = `${h}px`
  if (cine) return
  const { style } = ui.sub
  style.left = `${Math.round(gx + (COLUMNAS * tx - w) / 2)}px`
  style.top = `${Math.round(oy + FILA * sy - h / 2)}px`
  style.right = style.bottom = ''
  style.minHeight = '0'
  demo.subJa = true
}

/** The line that is heard at second `t`. */
function lineaEn(demo: Demo, t: number): Subtitulo | null {
  if (demo._salida || !caption.on) return null
  for (const l of demo.subtitulos) if (t >= l.t && t < l.t + l.d) return l
  return null
}

export function mostrarSubtitulo(demo: Demo, ui: Capa, t: number): void {
  const l = lineaEn(demo, t)
  const puesta = ui.sub.style.display !== 'none'
  // A new layout hides the box: then the same line is placed anew.
  if (l === demo.subLinea && (puesta || !l)) return
  demo.subLinea = l
  if (!l) {
    ui.sub.style.display = 'none'
    return
  }
  if (demo.subJa) demo._subNormal()
  ui.sub.style.display = 'flex'
  if (!l.tj) {
    ui.sub.textContent = l.texto ?? ''
    return
  }
  const poner = (cv: HTMLCanvasElement) => {
    if (demo.subLinea !== l) return
    ui.sub.replaceChildren(cv)
    colocar(demo, ui, cv)
  }
  ui.sub.replaceChildren()
  const cv = demo.lienzoSubtitulo(l, poner)
  if (cv) poner(cv)
}
