// The stick on the screen. It writes the page's stick record as a pad would, one finger at a time.

import { limitar } from '../comun/unidades'
import { tactil } from '../controles'

/** Per axis. */
const MUERTA = 0.12
/** How far the knob goes, in radii of the stick. */
const RECORRIDO = 0.62

export interface RegistroPalanca {
  /** Right and forward, −1..1. */
  x: number
  y: number
  correr: boolean
  /** The pointer that holds the stick. */
  joy: number | null
}

export class PalancaTactil {
  private readonly perilla: HTMLElement | null

  constructor(
    private readonly el: HTMLElement,
    private readonly tac: RegistroPalanca,
    alTocar: () => void,
  ) {
    this.perilla = el.querySelector('.perilla')
    el.addEventListener('pointerdown', e => {
      e.preventDefault()
      if (tac.joy !== null) return
      capturar(el, e.pointerId)
      tac.joy = e.pointerId
      alTocar()
      this.mover(e)
    })
    el.addEventListener('pointermove', e => this.mover(e))
    const soltar = (e: PointerEvent) => {
      if (e.pointerId === tac.joy) this.soltar()
    }
    for (const tipo of ['pointerup', 'pointercancel', 'lostpointercapture'] as const) {
      el.addEventListener(tipo, soltar)
    }
    el.addEventListener('contextmenu', e => e.preventDefault())
  }

  private mover(e: PointerEvent): void {
    const { tac, el } = this
    if (e.pointerId !== tac.joy) return
    const caja = el.getBoundingClientRect()
    const r = caja.width / 2 || 1
    const k = limitar(tactil.sensPalanca, 0.3, 3) / r
    let dx = (e.clientX - caja.left - r) * k
    let dy = (e.clientY - caja.top - r) * k
    const largo = Math.hypot(dx, dy)
    if (largo > 1) {
      dx /= largo
      dy /= largo
    }
    tac.x = Math.abs(dx) > MUERTA ? dx : 0
    tac.y = Math.abs(dy) > MUERTA ? -dy : 0
    // The stick gives the direction only: the player always runs.
    tac.correr = false
    el.classList.toggle('corre', largo > MUERTA)
    this.dibujar(dx * r * RECORRIDO, dy * r * RECORRIDO)
  }

  soltar(): void {
    const { tac, el } = this
    if (tac.joy === null) return
    tac.joy = null
    tac.x = 0
    tac.y = 0
    tac.correr = false
    el.classList.remove('corre')
    this.dibujar(0, 0)
  }

  private dibujar(x: number, y: number): void {
    if (this.perilla) this.perilla.style.transform = `translate(${x.toFixed(1)}px, ${y.toFixed(1)}px)`
  }
}

/** Keeps a finger with the element where it began, also when it slides off. */
export function capturar(el: Element, puntero: number): void {
  try {
    el.setPointerCapture(puntero)
  } catch {
    // The finger is already gone; its release arrives all the same.
  }
}
