// What the player presses on the title's screens: keys, pad, pointer and headset, as one queue of logical buttons
// and taps.
import { B, mando } from '../controles'
import type { Boton, Punto } from './tipos'

export const TECLAS: Readonly<Record<string, Boton>> = {
  ...{ ArrowUp: 'arriba', KeyW: 'arriba', ArrowDown: 'abajo', KeyS: 'abajo' },
  ...{ ArrowLeft: 'izq', KeyA: 'izq', ArrowRight: 'der', KeyD: 'der' },
  ...{ Enter: 'start', NumpadEnter: 'start', Space: 'o', KeyZ: 'o', KeyE: 'o' },
  ...{ Escape: 'x', KeyX: 'x', Backspace: 'x', KeyQ: 'x' },
}

const EJE = 0.55
type Direccion = 'arriba' | 'abajo' | 'izq' | 'der'
const DIRECCIONES: readonly Direccion[] = ['arriba', 'abajo', 'izq', 'der']
/** Each button's place on the pad, and the axis of the left stick that does the same. */
const PAD: readonly (readonly [Boton, boton: number, eje?: number, signo?: number])[] = [
  ['start', B.START],
  ['o', B.CIRCULO],
  ['x', B.CRUZ],
  ['arriba', B.ARRIBA, 1, -1],
  ['abajo', B.ABAJO, 1, 1],
  ['izq', B.IZQ, 0, -1],
  ['der', B.DER, 0, 1],
]
/** Ticks until a held direction repeats, and between repeats. */
const REPITE = { desde: 12, cada: 4 } as const

export const esToque = (p: Boton | Punto): p is Punto => typeof p !== 'string'

export class Entrada {
  readonly pulsadas: (Boton | Punto)[] = []
  private readonly teclas = new Set<Boton>()
  private readonly pad = new Set<Boton>()
  private readonly sostenida: Record<Direccion, number> = { arriba: 0, abajo: 0, izq: 0, der: 0 }
  private punto: Punto | null = null
  private nuevo = false
  /** What is shown follows the finger: it makes no steps. */
  sigueDedo = false
  private apoyado = false
  private arrastre = 0

  /** `alEmpezar` hears every press of the player: the first one unlocks the sound. */
  constructor(private readonly alEmpezar: () => void) {}

  /** Nothing is held, but what the pad holds now was pressed for somebody else. */
  reiniciar(): void {
    this.pulsadas.length = 0
    this.teclas.clear()
    this.punto = null
    this.nuevo = this.apoyado = false
    this.arrastre = 0
    for (const d of DIRECCIONES) this.sostenida[d] = 0
    this.pad.clear()
    this.leerPad(false)
  }

  /** A key or a controller's button goes down or up. */
  tecla(b: Boton, abajo: boolean, repetida = false): void {
    if (!abajo) {
      this.teclas.delete(b)
      return
    }
    this.alEmpezar()
    if (repetida || this.teclas.has(b)) return
    this.teclas.add(b)
    this.pulsadas.push(b)
  }

  soltarTodo(): void {
    this.teclas.clear()
  }

  apuntar(p: Punto): void {
    this.punto = p
    this.nuevo = true
  }

  hover(): Punto | null {
    if (!this.nuevo) return null
    this.nuevo = false
    return this.punto
  }

  /** A finger comes down on the screen or leaves it. */
  apoyar(si: boolean): void {
    this.apoyado = si
  }
  /** It has moved so many rows of the frame. */
  arrastrar(filas: number): void {
    this.arrastre += filas
  }
  tomarArrastre(): number | null {
    const { arrastre, apoyado } = this
    this.arrastre = 0
    return apoyado || arrastre ? arrastre : null
  }

  sostenido(b: Boton): boolean {
    return this.teclas.has(b) || this.pad.has(b)
  }

  hayDireccion(): boolean {
    return DIRECCIONES.some(d => this.sostenido(d))
  }

  /** Once a tick. */
  leerPad(cuenta = true): void {
    const g = mando()
    for (const [b, boton, eje, signo = 0] of PAD) {
      const si = g && (g.buttons[boton]?.pressed || (eje !== undefined && (g.axes[eje] ?? 0) * signo > EJE))
      if (!si) this.pad.delete(b)
      else if (!this.pad.has(b)) {
        this.pad.add(b)
        if (!cuenta) continue
        this.pulsadas.push(b)
        this.alEmpezar()
      }
    }
  }

  /** Once a tick on screens where a held direction goes on. */
  repetir(): void {
    for (const d of DIRECCIONES) {
      const n = this.sostenido(d) ? this.sostenida[d] + 1 : 0
      this.sostenida[d] = n
      if (n >= REPITE.desde && (n - REPITE.desde) % REPITE.cada === 0) this.pulsadas.push(d)
    }
  }

  /** Takes the first queued press among these. */
  pulsado(...botones: Boton[]): Boton | null {
    const i = this.pulsadas.findIndex(p => !esToque(p) && botones.includes(p))
    const b = i < 0 ? undefined : this.pulsadas.splice(i, 1)[0]
    return b === undefined || esToque(b) ? null : b
  }

  tomarToque(): Punto | null {
    const i = this.pulsadas.findIndex(esToque)
    const p = i < 0 ? undefined : this.pulsadas.splice(i, 1)[0]
    return p !== undefined && esToque(p) ? p : null
  }
}
