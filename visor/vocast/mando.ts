// The radio's own input: every source ends in one latch of ten buttons, which each tick reads once.
import { B } from '../controles'
import { type LecturaPad, P } from './botones'
import type { Vocast } from './vocast'

export interface EstadoPad {
  /** Held now; pressed and released since the last tick. */
  estado: number
  latchP: number
  latchR: number
  /** What the pads and the headset's controllers held when they were last read. */
  mandos: number
  casco: number
}
export const padNuevo = (): EstadoPad => ({ estado: 0, latchP: 0, latchR: 0, mandos: 0, casco: 0 })

export interface FuenteXR {
  gamepad?: { axes: readonly number[]; buttons: readonly { pressed: boolean }[] } | null
}

export function tecla({ pad }: Vocast, bit: number, abajo: boolean): void {
  if (Boolean(pad.estado & bit) === abajo) return
  if (abajo) pad.latchP |= bit
  else pad.latchR |= bit
  pad.estado ^= bit
}

const lectura: LecturaPad = { press: 0, release: 0, status: 0 }

export function leerPad({ pad }: Vocast): LecturaPad {
  lectura.press = pad.latchP
  lectura.release = pad.latchR
  lectura.status = pad.estado | pad.latchP
  pad.latchP = pad.latchR = 0
  return lectura
}

// ---- Keyboard

const TECLAS = new Map<string, number>([
  ['ArrowUp', P.UP],
  ['KeyW', P.UP],
  ['ArrowDown', P.DOWN],
  ['KeyS', P.DOWN],
  ['ArrowLeft', P.LEFT],
  ['KeyA', P.LEFT],
  ['ArrowRight', P.RIGHT],
  ['KeyD', P.RIGHT],
  ['Enter', P.CIRCLE],
  ['Space', P.CIRCLE],
  ['KeyE', P.CIRCLE],
  ['Escape', P.CROSS],
  ['KeyX', P.CROSS],
  ['KeyQ', P.CROSS],
  ['Backspace', P.SELECT],
  ['KeyT', P.SELECT],
  ['Tab', P.SELECT],
  ['KeyZ', P.TRIANGLE],
  ['KeyC', P.SQUARE],
])

/** Before any other listener: while the radio is open no key reaches the game. */
export function conectarTeclado(v: Vocast): void {
  /** The key that closed the radio: its repeats must not open it again. */
  let suya = ''
  const alTeclear = (e: KeyboardEvent): void => {
    const abajo = e.type === 'keydown'
    const bit = TECLAS.get(e.code)
    const deAntes = abajo && e.repeat && e.code === suya
    if (!abajo && e.code === suya) suya = ''
    if (bit && !abajo) v.tecla(bit, false)
    if (!v.abierto && !deAntes) return
    e.stopImmediatePropagation()
    if (!bit) return
    e.preventDefault()
    if (!abajo || e.repeat) return
    v.tecla(bit, true)
    suya = e.code
  }
  addEventListener('keydown', alTeclear, true)
  addEventListener('keyup', alTeclear, true)
  // Whoever lets go of a key elsewhere isn't heard; held for ever, it would let no line pass.
  addEventListener('blur', () => {
    v.pad.estado = 0
  })
}

// ---- Pads

/** How far a stick counts as a direction. */
const PALANCA = 0.6
const rumbo = (x = 0, y = 0): number =>
  (y < -PALANCA ? P.UP : 0) |
  (y > PALANCA ? P.DOWN : 0) |
  (x < -PALANCA ? P.LEFT : 0) |
  (x > PALANCA ? P.RIGHT : 0)

const BOTONES_MANDO: readonly [boton: number, bit: number][] = [
  [B.ARRIBA, P.UP],
  [B.ABAJO, P.DOWN],
  [B.IZQ, P.LEFT],
  [B.DER, P.RIGHT],
  [B.CIRCULO, P.CIRCLE],
  [B.CRUZ, P.CROSS],
  [B.CUADRADO, P.SQUARE],
  [B.TRIANGULO, P.TRIANGLE],
  [B.SELECT, P.SELECT],
  [B.START, P.START],
]
const BOTONES_CASCO: readonly [boton: number, bit: number][] = [
  [0, P.CIRCLE],
  [4, P.CIRCLE],
  [5, P.CROSS],
  [3, P.SELECT],
]

type Aparato = NonNullable<FuenteXR['gamepad']>
function apretados({ buttons }: Aparato, tabla: readonly [boton: number, bit: number][]): number {
  let bits = 0
  for (const [boton, bit] of tabla) if (buttons[boton]?.pressed) bits |= bit
  return bits
}

/** What differs from the last reading is pressed or let go. */
function pasar(v: Vocast, de: 'mandos' | 'casco', bits: number): void {
  const cambian = bits ^ v.pad[de]
  v.pad[de] = bits
  for (let bit = 1; bit <= cambian; bit <<= 1) if (cambian & bit) v.tecla(bit, (bits & bit) !== 0)
}

export function leerGamepad(v: Vocast): void {
  let bits = 0
  for (const g of navigator.getGamepads?.() ?? [])
    if (g?.connected) bits |= rumbo(g.axes[0], g.axes[1]) | apretados(g, BOTONES_MANDO)
  pasar(v, 'mandos', bits)
}

/** The page prepares the headset's sources: the trigger is button 0, select 3, circle 4 and cross 5. */
export function leerXR(v: Vocast, fuentes: Iterable<FuenteXR>): void {
  let bits = 0
  for (const { gamepad: g } of fuentes) {
    if (!g) continue
    const desde = g.axes.length >= 4 ? 2 : 0
    bits |= rumbo(g.axes[desde], g.axes[desde + 1]) | apretados(g, BOTONES_CASCO)
  }
  pasar(v, 'casco', bits)
}

// ---- By name

const BOTONES = new Map<string, number>([
  ['arriba', P.UP],
  ['abajo', P.DOWN],
  ['izq', P.LEFT],
  ['der', P.RIGHT],
  ['circulo', P.CIRCLE],
  ['cruz', P.CROSS],
  ['triangulo', P.TRIANGLE],
  ['cuadrado', P.SQUARE],
  ['select', P.SELECT],
])

export function boton(v: Vocast, nombre: string, abajo: boolean): void {
  const bit = BOTONES.get(nombre)
  if (bit) v.tecla(bit, abajo)
}
