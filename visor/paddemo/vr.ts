// The movie player's frame on one canvas: what its page layer shows, for the headset's screen and the recorder.
import { BANDA, COLUMNAS, FILAS, HUMANISTA } from './capa'
import type { Movie } from './movie'

/**
 * Paints from back to front: black, video, credits, fade, subtitle. The black comes before the
 * check for a film, so that the last picture doesn't stay on the canvas once it is over.
 */
export function dibujarVR(m: Movie, cv: HTMLCanvasElement): void {
  const x = cv.getContext('2d')
  if (!x) return
  x.fillStyle = '#000'
  x.fillRect(0, 0, cv.width, cv.height)
  if (!m.activo || !m.capa) return
  const s = cv.width / COLUMNAS
  const y = m.completo ? 0 : BANDA.desde * s
  const h = (m.completo ? FILAS : BANDA.hasta - BANDA.desde) * s
  const { media, lienzo, capa } = m
  if (media instanceof HTMLVideoElement && media.readyState >= 2 && media.videoWidth) {
    x.imageSmoothingEnabled = true
    // `drawImage` takes the video's own pixels without the page's CSS filter, so the dimming is
    // done again here.
    if (m.clase) x.filter = 'brightness(0.625)'
    x.drawImage(media, 0, y, cv.width, h)
    x.filter = 'none'
  }
  x.imageSmoothingEnabled = false
  if (lienzo) x.drawImage(lienzo, 0, y, cv.width, h)
  if (capa.negro > 0) {
    x.fillStyle = `rgba(0,0,0,${Math.min(1, capa.negro)})`
    x.fillRect(0, y, cv.width, h)
  }
  // After the fade, which would otherwise darken the words too.
  escribir(m, cv, x, s)
}

function escribir(m: Movie, cv: HTMLCanvasElement, x: CanvasRenderingContext2D, s: number): void {
  const { texto, lienzo } = m.subtitulo
  if (lienzo) {
    const k = Math.max(1, Math.floor(Math.min((cv.width - 8) / lienzo.width, (30 * s) / lienzo.height)))
    x.drawImage(lienzo, (cv.width - lienzo.width * k) / 2, 188 * s, lienzo.width * k, lienzo.height * k)
    return
  }
  if (!texto) return
  x.font = `${Math.round(10.5 * s)}px ${HUMANISTA}`
  x.textAlign = 'center'
  x.textBaseline = 'top'
  x.lineJoin = 'round'
  x.lineWidth = Math.max(2, 1.5 * s)
  x.strokeStyle = '#000'
  x.fillStyle = '#e8e8e8'
  texto.split('\n').forEach((linea, i) => {
    const y = (186 + 12 * i) * s
    x.strokeText(linea, cv.width / 2, y)
    x.fillText(linea, cv.width / 2, y)
  })
}
