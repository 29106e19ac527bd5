// The two canvases over the window: the mode's picture, and below it light that is added to the world.
import type { Cendral } from './cendral'

const CAPA = 7

function crear(mezcla: string): [HTMLCanvasElement, CanvasRenderingContext2D] {
  const cv = document.createElement('canvas')
  cv.className = 'salas'
  cv.hidden = true
  Object.assign(cv.style, {
    position: 'fixed',
    inset: '0',
    width: '100%',
    height: '100%',
    zIndex: String(CAPA),
    pointerEvents: 'none',
    imageRendering: 'pixelated',
    mixBlendMode: mezcla,
  })
  const g = cv.getContext('2d')
  if (!g) throw new Error('no 2D canvas')
  return [cv, g]
}

export function crearLienzos(c: Cendral) {
  const [cvSuma, gs] = crear('plus-lighter')
  const [cv, g] = crear('normal')
  cv.id = 'vrcv'
  ;(c.ctx.contenedor ?? document.body).append(cvSuma, cv)
  cv.addEventListener('click', e => c.clic(e.clientX, e.clientY))
  // The menus repeat what is held: they must hear of it wherever it is let go.
  addEventListener('keyup', e => c.soltar(e.code))
  addEventListener('blur', () => c.menuVR?.botones.soltar())
  return { cv, g, cvSuma, gs }
}

/** Written only on change: it clears the canvas. */
export function ajustar(cv: HTMLCanvasElement): void {
  const { innerWidth: w, innerHeight: h } = window
  if (cv.width === w && cv.height === h) return
  cv.width = w
  cv.height = h
}
