// Numbers and words that the challenge rooms share.
import { PALABRA } from '../comun/palabras'

/** Effects of the mode. */
export const SE = {
  CURSOR: 31,
  ELEGIR: 32,
  /** A device has found the player. */
  SORPRESA: 83,
  BARRIDO: 94,
  LENTE: 95,
  ESCRIBE: 179,
  META: 184,
  PITIDO: 185,
  FIN_TIEMPO: 186,
  /** The bonus title opens, a branch of the catalogue too. */
  ENTRAR: 177,
  CUENTA: 180,
} as const

/** Whom a room's scripts speak to, and what they say. */
export const H = {
  ORVEKWARP: PALABRA.ORVEKWARP,
  ENTRAR: PALABRA.ENTRAR,
  SALIR: PALABRA.SALIR,
  VR: PALABRA.SALA,
  RELOJ: PALABRA.RELOJ,
  BORRAR_HUD: PALABRA.BORRAR_HUD,
  CLEAR: PALABRA.CLEAR,
  CONTINUAR: PALABRA.CONTINUE,
} as const

export type Boton = 'arriba' | 'abajo' | 'izq' | 'der' | 'ok' | 'cruz' | 'start'

const BOTONES: readonly [Boton, ...codigos: string[]][] = [
  ['arriba', 'ArrowUp', 'KeyW'],
  ['abajo', 'ArrowDown', 'KeyS'],
  ['izq', 'ArrowLeft', 'KeyA'],
  ['der', 'ArrowRight', 'KeyD'],
  ['ok', 'Enter', 'Space', 'KeyE'],
  ['cruz', 'Backspace', 'KeyQ'],
  ['start', 'Escape', 'KeyP'],
]
/** Pad buttons that the mode's screens understand, by key. */
export const PAD: ReadonlyMap<string, Boton> = new Map(
  BOTONES.flatMap(([b, ...codigos]) => codigos.map((c): [string, Boton] => [c, b])),
)

/** What the rooms are played for. */
export const MODO = {
  entrenar: 0,
  contrarreloj: 1,
  /** Against the clock through all rooms. */
  relevos: 2,
  tiro: 3,
  supervivencia: 4,
  demostracion: 5,
} as const

/** The mode's screens, in pixels of their own frame. */
export const W = 320
export const ALTO = 224
