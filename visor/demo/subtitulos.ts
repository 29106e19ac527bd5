// The line that is being spoken: plain text, or text in the pack's own letters.
import type { RGB } from '../letras'
import { Lienzos } from '../subtitulos'
import type { Capa } from './capa'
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

export const GRISES = new Lienzos(GRIS, bordear)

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

export function mostrarSubtitulo(demo: Demo, ui: Capa, t: number): void {
  const { subtitulo } = demo
  if (demo._salida) subtitulo.callar()
  else subtitulo.mostrar(demo.subtitulos, t)
  const { linea, lienzo, texto, version } = subtitulo
  const puesta = ui.sub.style.display !== 'none'
  // A new layout hides the box: then the same line is placed anew.
  if (version === ui.dicho && (puesta || !linea)) return
  ui.dicho = version
  if (!linea) {
    ui.sub.style.display = 'none'
    return
  }
  if (demo.subJa) demo._subNormal()
  ui.sub.style.display = 'flex'
  if (lienzo) {
    ui.sub.replaceChildren(lienzo)
    colocar(demo, ui, lienzo)
  } else ui.sub.textContent = texto
}
