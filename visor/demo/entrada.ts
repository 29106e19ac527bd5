// What the viewer can do: cut the scene by key, pad or button, and look away.
import { aparato, B, mando, nombreDe } from '../controles'
import { decir } from '../idioma'
import type { Demo } from './demo'

const TECLAS: readonly string[] = ['Enter', 'NumpadEnter', 'Escape', 'Space']
const BOTONES = [B.CRUZ, B.SELECT, B.START]
/** Milliseconds that the button and the hint stay. */
const BOTON = 3500
const AYUDA = 3000

function alTeclear(demo: Demo, e: KeyboardEvent): void {
  if (!demo.activa || demo.pausada || !TECLAS.includes(e.code)) return
  // The game below sees none of them.
  e.preventDefault()
  e.stopImmediatePropagation()
  if (!e.repeat) demo.saltear()
}

/** The scene waits for a viewer who looks at another page. Whoever else has paused it lets it go on himself. */
export function alMirar(demo: Demo): void {
  if (demo.oculta) {
    if (!demo.activa || demo.pausada) return
    demo.pausar(true)
    demo._pausaPagina = true
  } else if (demo._pausaPagina) {
    demo._pausaPagina = false
    demo.pausar(false)
  }
}

export function engancharEntrada(demo: Demo, si: boolean): void {
  const ui = demo._ui
  demo._entrada?.abort()
  demo._entrada = null
  demo._pausaPagina = false
  if (!ui) return
  clearTimeout(demo._tBoton)
  ui.boton.style.display = 'none'
  ui.raiz.style.pointerEvents = si ? 'auto' : 'none'
  if (!si) return
  const { signal } = (demo._entrada = new AbortController())
  addEventListener('keydown', e => alTeclear(demo, e), { capture: true, signal })
  document.addEventListener('visibilitychange', () => alMirar(demo), { signal })
  ui.raiz.addEventListener(
    'pointerdown',
    e => {
      if (!demo.activa || e.target === ui.boton) return
      ui.boton.textContent = decir({ en: 'SKIP ▶▶', es: 'SALTEAR ▶▶' })
      ui.boton.style.display = 'block'
      // Its place is the button's.
      ui.ayuda.style.opacity = '0'
      clearTimeout(demo._tBoton)
      demo._tBoton = window.setTimeout(() => {
        ui.boton.style.display = 'none'
      }, BOTON)
    },
    { signal },
  )
  ui.boton.addEventListener(
    'click',
    e => {
      e.stopPropagation()
      demo.saltear()
      ui.boton.style.display = 'none'
    },
    { signal },
  )
}

const CON_DEDO = { en: 'tap the screen to skip', es: 'tocá la pantalla para saltear' }

function ayuda(): string {
  const a = aparato()
  if (a === 'tactil') return decir(CON_DEDO)
  const n = nombreDe(a === 'mando' ? 'start' : 'ok')
  return decir({ en: `${n}: skip`, es: `${n}: saltear` })
}

export function mostrarAyuda(demo: Demo): void {
  const ui = demo._ui
  if (!ui) return
  ui.ayuda.textContent = ayuda()
  ui.ayuda.style.opacity = '0.85'
  clearTimeout(demo._tAyuda)
  demo._tAyuda = window.setTimeout(() => {
    ui.ayuda.style.opacity = '0'
  }, AYUDA)
}

/** A button that is held from one scene into the next cuts only the first. */
export function leerPad(demo: Demo): void {
  const botones = mando()?.buttons
  const apretado = botones !== undefined && BOTONES.some(b => botones[b]?.pressed)
  const antes = demo._pad
  demo._pad = apretado
  if (apretado && !antes && !demo.pausada) demo.saltear()
}
