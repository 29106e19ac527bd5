// Keys and pointer while the lift's panel is before the player's eyes: nobody else gets them.
import { mouseTomado } from '../comun/mouse'

export const BOTON = { arriba: 1, abajo: 2, izq: 4, der: 8, ok: 16, cancela: 32 } as const

export const TECLAS_EL: Readonly<Record<string, number | undefined>> = {
  ArrowUp: BOTON.arriba,
  KeyW: BOTON.arriba,
  ArrowDown: BOTON.abajo,
  KeyS: BOTON.abajo,
  ArrowLeft: BOTON.izq,
  KeyA: BOTON.izq,
  ArrowRight: BOTON.der,
  KeyD: BOTON.der,
  Enter: BOTON.ok,
  NumpadEnter: BOTON.ok,
  Space: BOTON.ok,
  KeyE: BOTON.ok,
  KeyG: BOTON.ok,
  Escape: BOTON.cancela,
  Backspace: BOTON.cancela,
  KeyC: BOTON.cancela,
  KeyX: BOTON.cancela,
}
/** Tab and the function keys stay the browser's and the page's. */
const AJENAS = /^(Tab|KeyO|F\d+)$/

/** Way of a captured mouse from one button to the next, pixels. */
const TIRON = 40

/** What happened since the last step. */
export interface Pulsos {
  apretados: number
  sueltos: number
}

export class Mandos {
  /** Held now. */
  get tenidos(): number {
    return this.teclas | this.ajenos
  }
  private teclas = 0
  private ajenos = 0
  private tiron = 0
  private readonly pulsos: Pulsos = { apretados: 0, sueltos: 0 }
  private readonly leidos: Pulsos = { apretados: 0, sueltos: 0 }
  private fin: AbortController | null = null

  /**
   * `tocar`: the pointer was pressed; true when it met a button of the panel. `otros`: what pads, fingers and the
   * headset's hands hold. `libre`: nothing lies over the game that wants its keys back, such as a radio call.
   */
  constructor(
    private readonly tocar: (e: PointerEvent) => boolean,
    private readonly otros: () => number,
    private readonly libre: () => boolean,
  ) {}

  escuchar(si: boolean): void {
    if (si === (this.fin !== null)) return
    this.teclas = this.ajenos = this.tiron = 0
    this.pulsos.apretados = this.pulsos.sueltos = 0
    this.fin?.abort()
    this.fin = null
    if (!si) return
    this.fin = new AbortController()
    if (typeof window === 'undefined') return
    const op = { capture: true, signal: this.fin.signal }
    window.addEventListener('keydown', e => this.tecla(e, true), op)
    window.addEventListener('keyup', e => this.tecla(e, false), op)
    window.addEventListener('pointerdown', e => this.puntero(e), op)
    window.addEventListener('mousemove', e => this.mover(e), op)
    // What the captured mouse would fire.
    window.addEventListener('mousedown', e => mouseTomado() && e.stopImmediatePropagation(), op)
  }

  private tecla(e: KeyboardEvent, abajo: boolean): void {
    if (AJENAS.test(e.code) || !this.libre()) return
    e.preventDefault()
    e.stopImmediatePropagation()
    const b = TECLAS_EL[e.code]
    if (!b || e.repeat) return
    if (abajo) {
      this.teclas |= b
      this.pulsos.apretados |= b
    } else {
      this.teclas &= ~b
      this.pulsos.sueltos |= b
    }
  }

  private puntero(e: PointerEvent): void {
    // The page's own buttons still work: the menu's, and those for fingers.
    if (!this.libre() || (e.target instanceof Element && e.target.closest('button, #panel, #tactil'))) return
    e.preventDefault()
    e.stopImmediatePropagation()
    // A captured mouse points nowhere: it chooses by moving.
    const acierta = mouseTomado() ? e.button === 0 : this.tocar(e)
    this.pulsar(acierta ? BOTON.ok : BOTON.cancela)
  }

  private mover(e: MouseEvent): void {
    if (!mouseTomado() || !this.libre()) return
    e.stopImmediatePropagation()
    this.tiron += e.movementY
    if (Math.abs(this.tiron) < TIRON) return
    this.pulsar(this.tiron < 0 ? BOTON.arriba : BOTON.abajo)
    this.tiron = 0
  }

  private pulsar(b: number): void {
    this.pulsos.apretados |= b
    this.pulsos.sueltos |= b
  }

  /** Once a step: what was pressed and let go since the last one. The answer is reused. */
  tomar(): Readonly<Pulsos> {
    const { pulsos, leidos } = this
    if (this.fin) {
      const ahora = this.otros()
      pulsos.apretados |= ahora & ~this.ajenos
      pulsos.sueltos |= this.ajenos & ~ahora
      this.ajenos = ahora
    }
    Object.assign(leidos, pulsos)
    pulsos.apretados = pulsos.sueltos = 0
    return leidos
  }
}
