// Keys and pad of the session's menus. The key listener stands before those of all other screens: it is there as
// soon as this module is loaded, and asks who is open.
import { B, mando } from '../controles'
import type { Accion } from './menu'

const TECLAS: Readonly<Record<string, Accion>> = {
  ...{ ArrowUp: 'arriba', KeyW: 'arriba', ArrowDown: 'abajo', KeyS: 'abajo' },
  ...{ ArrowLeft: 'izq', KeyA: 'izq', ArrowRight: 'der', KeyD: 'der' },
  ...{ Enter: 'ok', NumpadEnter: 'ok', Space: 'ok', KeyZ: 'ok', KeyE: 'ok' },
  ...{ Escape: 'atras', KeyX: 'atras', Backspace: 'atras', KeyQ: 'atras' },
}

type Oyente = (a: Accion, repetida: boolean) => void
let dueño: Oyente | null = null
/** Keys that went down in a menu: nobody else hears them come up. */
const propias = new Set<string>()

/** Gives the keyboard to a menu; null gives it back. */
export const tomarTeclado = (f: Oyente | null): void => {
  dueño = f
}

function alApretar(e: KeyboardEvent): void {
  if (!dueño) return
  e.stopImmediatePropagation()
  // One that repeats may have gone down before.
  if (!e.repeat) propias.add(e.code)
  const a = TECLAS[e.code]
  if (!a) return
  e.preventDefault()
  dueño(a, e.repeat)
}

function alSoltar(e: KeyboardEvent): void {
  // One that was held before the menu came belongs to whoever saw it go down.
  if (propias.delete(e.code)) e.stopImmediatePropagation()
}

if (typeof addEventListener === 'function' && typeof document !== 'undefined') {
  addEventListener('keydown', alApretar, true)
  addEventListener('keyup', alSoltar, true)
}

// ---------------------------------------------------------------- pad

const EJE = 0.5
/** Frames after which a held direction repeats, and between repeats. */
const REPITE = { desde: 12, cada: 4 } as const
const ACCIONES: readonly Accion[] = ['arriba', 'abajo', 'izq', 'der', 'ok', 'atras']
const BOTONES: Readonly<Record<Accion, readonly number[]>> = {
  arriba: [B.ARRIBA],
  abajo: [B.ABAJO],
  izq: [B.IZQ],
  der: [B.DER],
  ok: [B.CIRCULO, B.START],
  atras: [B.CRUZ],
}
/** Axis of the left stick and its sign. */
const PALANCA: Partial<Readonly<Record<Accion, readonly [eje: number, signo: number]>>> = {
  arriba: [1, -1],
  abajo: [1, 1],
  izq: [0, -1],
  der: [0, 1],
}

export class PadMenus {
  /** Frames for which each action has been held. */
  private readonly cuadros: Record<Accion, number> = { arriba: 0, abajo: 0, izq: 0, der: 0, ok: 0, atras: 0 }
  private nuevo = true

  /** What is held now was pressed for somebody else. */
  empezar(): void {
    this.nuevo = true
  }

  /** Once a display frame. */
  leer(hacer: (a: Accion) => void): void {
    const pad = mando()
    const { nuevo } = this
    this.nuevo = false
    for (const a of ACCIONES) {
      const [eje, signo] = PALANCA[a] ?? [0, 0]
      const si = pad && (BOTONES[a].some(b => pad.buttons[b]?.pressed) || (pad.axes[eje] ?? 0) * signo > EJE)
      if (!si) {
        this.cuadros[a] = 0
        continue
      }
      const n = ++this.cuadros[a]
      if (nuevo) continue
      const repite = a !== 'ok' && a !== 'atras' && n > REPITE.desde && n % REPITE.cada === 0
      if (n === 1 || repite) hacer(a)
    }
  }
}
