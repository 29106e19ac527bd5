// Takes the place of the page's gamepad list: every reader gets logical pads, in which button i is what the
// player gave to button i. Recorded pads, dialogs that keep the game's pad still and a preferred pad work
// through the same list. The real pads stay within reach through `mandosCrudos`.
import { PAD } from '../comun/equipo'
import { B } from './acciones'
import { BOTONES, permutacion } from './configuracion'

/** A pad as readers see it: the platform's own, or a snapshot that lasts for the frame in which it was asked for. */
export interface Mando extends Omit<Gamepad, 'vibrationActuator' | 'hapticActuators'> {
  readonly vibrationActuator?: GamepadHapticActuator | null
  readonly hapticActuators?: readonly unknown[]
  /** The pad behind a snapshot. */
  readonly _fisico?: Mando
}

type Lista = readonly (Mando | null)[]
type Consulta = () => Lista

const SUELTO: GamepadButton = Object.freeze({ pressed: false, touched: false, value: 0 })
const APRETADO: GamepadButton = Object.freeze({ pressed: true, touched: true, value: 1 })

/** Bits of a recorded pad word. SELECT and START have none: a demonstration never presses them. */
const BIT_BOTON: readonly (readonly [bit: number, boton: number])[] = [
  [PAD.CRU, B.CRUZ],
  [PAD.CIR, B.CIRCULO],
  [PAD.CUA, B.CUADRADO],
  [PAD.TRI, B.TRIANGULO],
  [PAD.L1, B.L1],
  [PAD.R1, B.R1],
  [PAD.L2, B.L2],
  [PAD.R2, B.R2],
  [PAD.ARRIBA, B.ARRIBA],
  [PAD.ABAJO, B.ABAJO],
  [PAD.IZQ, B.IZQ],
  [PAD.DER, B.DER],
]

let nativa: Consulta | null = null
/** Most players have none, and asking the platform in every frame takes longer than all else that is done for it. */
let hayAlguno = true
let sustituta: Consulta | null = null
let demo: (() => number | null) | null = null
let preferido: number | null = null
let bloqueado = false
let esperandoSuelta = false

function crudos(): Lista {
  try {
    return (sustituta ?? (hayAlguno ? nativa : null))?.() ?? []
  } catch {
    return []
  }
}

function palabraDemo(): number | null {
  try {
    return demo?.() ?? null
  } catch {
    return null
  }
}

function mandoGrabado(palabra: number): Mando {
  const buttons = Array.from({ length: BOTONES }, () => SUELTO)
  for (const [bit, boton] of BIT_BOTON) if (palabra & bit) buttons[boton] = APRETADO
  return {
    id: 'PADDEMO (demo de mando)',
    index: 0,
    connected: true,
    mapping: 'standard',
    timestamp: performance.now(),
    axes: [0, 0, 0, 0],
    buttons,
    vibrationActuator: null,
    hapticActuators: [],
  }
}

function botonesLogicos(g: Mando, neutro: boolean): readonly GamepadButton[] {
  const crudo = g.buttons
  if (neutro) return crudo.map(() => SUELTO)
  if (!permutacion) return crudo
  return [...permutacion.map(i => crudo[i] ?? SUELTO), ...crudo.slice(BOTONES)]
}

function logico(g: Mando, neutro: boolean): Mando {
  return {
    id: g.id,
    index: g.index,
    connected: g.connected,
    mapping: g.mapping,
    timestamp: g.timestamp,
    axes: neutro ? g.axes.map(() => 0) : g.axes,
    buttons: botonesLogicos(g, neutro),
    vibrationActuator: g.vibrationActuator,
    hapticActuators: g.hapticActuators,
    _fisico: g,
  }
}

const algunoApretado = (lista: Lista) => lista.some(g => g?.buttons.some(b => b.pressed))

function logicos(): Lista {
  const palabra = palabraDemo()
  if (palabra !== null) return [mandoGrabado(palabra | 0)]
  let lista = crudos()
  const primero = preferido === null ? null : lista[preferido]
  if (primero?.connected) lista = [primero, ...lista.filter((_, i) => i !== preferido)]
  if (esperandoSuelta && !algunoApretado(lista)) esperandoSuelta = false
  const neutro = bloqueado || esperandoSuelta
  if (!neutro && !permutacion) return lista
  return Array.from(lista, g => g && logico(g, neutro))
}

/** The first connected logical pad. */
export function mando(): Mando | null {
  try {
    return logicos().find(g => g?.connected) ?? null
  } catch {
    return null
  }
}

export const mandosCrudos = (): (Mando | null)[] => Array.from(crudos())

/** The first connected pad as the platform gives it. */
export const mandoConectado = (): Mando | null => crudos().find(g => g?.connected) ?? null

/** Whether logical button i is down on a raw pad, for dialogs that keep the logical pads still. */
export function apretadoCrudo(g: Mando | null | undefined, i: number | null | undefined): boolean {
  if (!g || i == null || i < 0) return false
  return g.buttons[permutacion?.[i] ?? i]?.pressed ?? false
}

/** True: every reader sees released pads. False: they come back once all buttons have been let go. */
export function bloquearMando(si: boolean): void {
  if (bloqueado && !si) esperandoSuelta = true
  bloqueado = si
}

/** Puts the pad at this raw position first while it is connected; null: the platform's order. */
export function preferirMando(i: number | null): void {
  preferido = i
}

/** `fn` gives the pad word of a recorded demonstration, or null while none runs. */
export function mandoDemo(fn: (() => number | null) | null): void {
  demo = typeof fn === 'function' ? fn : null
}

export const hayMandoDemo = (): boolean => palabraDemo() !== null

/** Makes the page believe in other pads than the platform's. */
export function simular(fn: Consulta | null): void {
  sustituta = fn
}

export interface Palanca {
  x: number
  y: number
  /** How far it is pushed, 0..1. */
  m: number
}

/** A stick without its round dead zone. Pass `en` to fill a record of your own in every frame. */
export function palanca(x = 0, y = 0, muerta = 0.2, en: Palanca = { x: 0, y: 0, m: 0 }): Palanca {
  const m = Math.hypot(x, y)
  const k = m === 0 || m <= muerta ? 0 : Math.min(1, (m - muerta) / (1 - muerta))
  en.x = k === 0 ? 0 : (x / m) * k
  en.y = k === 0 ? 0 : (y / m) * k
  en.m = k
  return en
}

/** Replaces the page's list. Where the platform refuses, readers keep the raw pads. */
export function instalarMandos(): void {
  if (typeof navigator === 'undefined' || typeof navigator.getGamepads !== 'function') return
  const original = navigator.getGamepads
  nativa = () => original.call(navigator)
  if ('ongamepadconnected' in window) {
    hayAlguno = crudos().some(Boolean)
    addEventListener('gamepadconnected', () => {
      hayAlguno = true
    })
  }
  try {
    Object.defineProperty(navigator, 'getGamepads', { configurable: true, writable: true, value: logicos })
  } catch {
    // The platform's own list stays.
  }
}
