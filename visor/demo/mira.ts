// The binoculars' overlay and the lines of the goggles, counted in pixels of the game.
import { histogramaProfundidad } from '../mira_scope'
import type { Capa } from './capa'
import type { Demo } from './demo'

/** Every second row of the frame is a line. */
const LINEAS = 112

/**
 * Draws again only when `firma` changes, so whatever alters the drawing must be part of it.
 */
export function dibujarMira(demo: Demo, ui: Capa): void {
  const mira = demo.miraHud
  const gafas = demo.filtroAntiparras
  const { lienzoM } = ui
  if (!mira && !gafas) {
    if (!ui.firmaM) return
    lienzoM.style.display = 'none'
    ui.firmaM = ''
    return
  }
  // The depth is measured on every second call; the count stands still without binoculars or
  // scene.
  if (mira && demo.escena && demo._cuentaMira++ % 2 === 0)
    histogramaProfundidad(demo.escena, demo.camara, mira.barras)
  const { caja, gx, oy, tx, sy } = ui.caja
  const w = Math.ceil(caja.w / tx)
  const h = Math.ceil(caja.h / sy)
  const ox = gx / tx
  const oyU = oy / sy
  const firma = `${w} ${h} ${ox} ${oyU} ${mira?.firma ?? ''} ${gafas}`
  if (firma === ui.firmaM) return
  ui.firmaM = firma
  const x = lienzoM.getContext('2d')
  if (!x) return
  // A new size wipes the canvas and resets its context, so smoothing is turned off after it.
  if (lienzoM.width !== w || lienzoM.height !== h) {
    lienzoM.width = w
    lienzoM.height = h
  }
  x.clearRect(0, 0, w, h)
  x.imageSmoothingEnabled = false
  mira?.pintar(x, ox, oyU, w, h)
  if (gafas) {
    x.fillStyle = 'rgba(0, 0, 0, 0.25)'
    // With `oyU` at -24 the first twelve lines lie above the canvas and are skipped; the next
    // falls on row 0.
    for (let i = 0, y = Math.round(oyU); i < LINEAS; i++, y += 2) if (y >= 0 && y < h) x.fillRect(0, y, w, 1)
  }
  lienzoM.style.display = 'block'
}
