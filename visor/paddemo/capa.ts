// The page layer of a video or of credits: the console's frame with its picture band, a black sheet over it,
// the subtitle line below, and the button that skips.
import { decir } from '../idioma'

/** Rows of the frame, and of the band within it. */
export const FILAS = 224
export const BANDA = { desde: 24, hasta: 184 } as const
export const COLUMNAS = 320
const COMPLETA = 240

export const HUMANISTA = '"Trebuchet MS",Verdana,Arial,sans-serif'
const BORDE = '-1px 0 #000,1px 0 #000,0 -1px #000,0 1px #000'
/** The skip button hides so long after the last touch, ms. */
const BOTON_MS = 3500

export interface Capa {
  raiz: HTMLElement
  banda: HTMLElement
  velo: HTMLElement
  sub: HTMLElement
  /** Opacity of the sheet, as it was last set. */
  negro: number
  /** Version of the subtitle that stands there. */
  dicho: number
  quitar(): void
}

const porcentaje = (filas: number) => `${(filas / FILAS) * 100}%`

/** `completa`: the picture fills a frame of 320 × 240. */
export function armarCapa(completa: boolean, negro: number): Capa {
  const crear = (padre: HTMLElement, css: string) => {
    const e = document.createElement('div')
    e.style.cssText = css
    padre.append(e)
    return e
  }
  const filas = completa ? COMPLETA : FILAS
  const anchoDe = (n: number) => `min(100vw,${(100 * COLUMNAS) / n}vh)`
  const ancho = anchoDe(filas)
  const raiz = crear(
    document.getElementById('hud')?.parentElement ?? document.body,
    'all:initial;position:fixed;inset:0;z-index:45;background:#000;user-select:none;-webkit-user-select:none;' +
      'touch-action:none;',
  )
  raiz.className = 'movie'
  const caja = crear(
    raiz,
    `position:absolute;left:50%;top:50%;transform:translate(-50%,-50%);width:${ancho};` +
      `aspect-ratio:${COLUMNAS}/${filas};`,
  )
  const [arriba, abajo] = completa ? ['0', '0'] : [porcentaje(BANDA.desde), porcentaje(FILAS - BANDA.hasta)]
  const banda = crear(
    caja,
    `position:absolute;left:0;right:0;top:${arriba};bottom:${abajo};background:#000;overflow:hidden;`,
  )
  const velo = crear(banda, `position:absolute;inset:0;background:#000;z-index:1;opacity:${negro};`)
  const letra = `calc(${anchoDe(FILAS)} * 0.034)`
  const sub = crear(
    caja,
    `position:absolute;left:4%;right:4%;top:${porcentaje(186)};text-align:center;white-space:pre-line;` +
      `color:#e8e8e8;font:${letra}/1.2 ${HUMANISTA};text-shadow:${BORDE};`,
  )
  return { raiz, banda, velo, sub, negro, dicho: -1, quitar: () => raiz.remove() }
}

export function ponerNegro(c: Capa, negro: number): void {
  const v = Number(negro.toFixed(3))
  if (v === c.negro) return
  c.negro = v
  c.velo.style.opacity = String(v)
}

/** The picture lies below the black sheet. */
export function ponerEnBanda(c: Capa, e: HTMLElement, css: string): void {
  e.style.cssText = `position:absolute;left:0;top:0;width:100%;height:100%;${css}`
  c.banda.insertBefore(e, c.velo)
}

const TECLAS = new Set(['Enter', 'Escape', 'Space', 'KeyC', 'NumpadEnter'])

/** Keys and the button that appears at a touch call `saltar`. Answers how to take them away again. */
export function ponerSalto(c: Capa, saltar: () => void): () => void {
  const boton = document.createElement('button')
  boton.textContent = decir({ en: 'SKIP ▶▶', es: 'SALTEAR ▶▶' })
  boton.hidden = true
  boton.style.cssText =
    'position:absolute;right:calc(16px + env(safe-area-inset-right));bottom:calc(16px + env(safe-area-inset-bottom));' +
    `padding:12px 18px;border:1px solid #9aa;border-radius:4px;background:#000a;color:#e8e8e8;font:14px ${HUMANISTA};`
  c.raiz.append(boton)
  let reloj = 0
  const mostrar = () => {
    boton.hidden = false
    clearTimeout(reloj)
    reloj = window.setTimeout(() => {
      boton.hidden = true
    }, BOTON_MS)
  }
  const tecla = (e: KeyboardEvent) => {
    if (!TECLAS.has(e.code)) return
    e.stopImmediatePropagation()
    e.preventDefault()
    // A key that was held already has to be let go first.
    if (!e.repeat) saltar()
  }
  c.raiz.addEventListener('pointerdown', mostrar)
  boton.addEventListener('click', e => {
    e.stopPropagation()
    saltar()
  })
  addEventListener('keydown', tecla, true)
  return () => {
    removeEventListener('keydown', tecla, true)
    clearTimeout(reloj)
  }
}
