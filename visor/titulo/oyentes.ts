// The title's listeners: while it stands the page below receives no keys.
import { type Entrada, TECLAS } from './entrada'
import type { Punto } from './tipos'

/** A longer way is a swipe, page pixels; it goes more up or down than sideways. */
const DESLIZA = { px: 28, recto: 1.2 } as const
/** Steps of the mouse wheel: shortest time between two, ms, and least turn. */
const RUEDA = { ms: 140, giro: 4 } as const

/** Something else over the title has the keyboard. */
const hayDialogo = () => document.querySelector('dialog[open]') !== null

/** A finger that drags has moved further than this; one that touches shakes a little. */
const TIEMBLA = 10

interface Dedo {
  id: number
  x: number
  y: number
  logico: Punto
  /** Row of the frame where it is now. */
  fila: number
  arrastra: boolean
}

export interface OpcionesOyentes {
  capa: HTMLElement
  entrada: Entrada
  logico(clientX: number, clientY: number): Punto
  alEmpezar(): void
}

/** Answers the function that removes them all. */
export function escuchar({ capa, entrada, logico, alEmpezar }: OpcionesOyentes): () => void {
  const fin = new AbortController()
  const op = { signal: fin.signal }
  let dedo: Dedo | null = null
  let ultimaRueda = Number.NEGATIVE_INFINITY

  const tecla = (abajo: boolean) => (e: KeyboardEvent) => {
    const b = TECLAS[e.code]
    // Whoever gets it: a key that comes up is held no longer.
    if (b && !abajo) entrada.tecla(b, false)
    if (e.altKey || e.ctrlKey || e.metaKey || /^F\d+$/.test(e.code || e.key) || hayDialogo()) return
    e.stopImmediatePropagation()
    if (b || e.code === 'Tab') e.preventDefault()
    if (b && abajo) entrada.tecla(b, true, e.repeat)
  }
  addEventListener('keydown', tecla(true), { ...op, capture: true })
  addEventListener('keyup', tecla(false), { ...op, capture: true })
  addEventListener('blur', () => entrada.soltarTodo(), op)

  capa.addEventListener(
    'pointerdown',
    e => {
      e.preventDefault()
      alEmpezar()
      if (e.button === 2) {
        entrada.pulsadas.push('x')
        return
      }
      const punto = logico(e.clientX, e.clientY)
      dedo = {
        id: e.pointerId,
        x: e.clientX,
        y: e.clientY,
        logico: punto,
        fila: punto.y,
        arrastra: false,
      }
      entrada.apoyar(true)
      try {
        capa.setPointerCapture(e.pointerId)
      } catch {
        // It has come up already.
      }
    },
    op,
  )
  capa.addEventListener(
    'pointerup',
    e => {
      if (dedo?.id !== e.pointerId) return
      const { x, y, logico: punto, arrastra } = dedo
      dedo = null
      entrada.apoyar(false)
      if (entrada.sigueDedo) {
        if (!arrastra) entrada.pulsadas.push(punto)
        return
      }
      const dx = Math.abs(e.clientX - x)
      const dy = e.clientY - y
      if (Math.abs(dy) > DESLIZA.px && Math.abs(dy) > DESLIZA.recto * dx)
        entrada.pulsadas.push(dy < 0 ? 'abajo' : 'arriba')
      else entrada.pulsadas.push(punto)
    },
    op,
  )
  capa.addEventListener(
    'pointercancel',
    e => {
      if (dedo?.id !== e.pointerId) return
      dedo = null
      entrada.apoyar(false)
    },
    op,
  )
  capa.addEventListener(
    'pointermove',
    e => {
      if (e.pointerType === 'mouse' && !dedo) entrada.apuntar(logico(e.clientX, e.clientY))
      if (dedo?.id !== e.pointerId || !entrada.sigueDedo) return
      dedo.arrastra ||= Math.hypot(e.clientX - dedo.x, e.clientY - dedo.y) > TIEMBLA
      if (!dedo.arrastra) return
      const { y } = logico(e.clientX, e.clientY)
      entrada.arrastrar(y - dedo.fila)
      dedo.fila = y
    },
    op,
  )
  capa.addEventListener(
    'wheel',
    e => {
      e.preventDefault()
      if (Math.abs(e.deltaY) < RUEDA.giro || e.timeStamp - ultimaRueda < RUEDA.ms) return
      ultimaRueda = e.timeStamp
      entrada.pulsadas.push(e.deltaY > 0 ? 'abajo' : 'arriba')
    },
    { ...op, passive: false },
  )
  capa.addEventListener('contextmenu', e => e.preventDefault(), op)
  return () => fin.abort()
}
