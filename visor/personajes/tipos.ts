// The records that the character system keeps, and what it asks of the page.
import type { Nivel, ValoresMensaje } from '../comun/tipos_nivel'
import type { InfoMensaje } from '../guion_vivo'
import type { Disposicion } from '../hud'
import type { ContextoJefes } from '../jefes'

/** One object for encounters and characters: what either brings, both see. */
export interface ContextoPersonajes extends ContextoJefes {
  /** The record of the stage. The script serves the same one, or another stage. */
  nivel?: Nivel
  /** Runs a procedure of the stage script. */
  proc?(pid: number, args: readonly number[]): void
  /** Hands a message on to whoever on the page hears script messages; false when nobody took it. */
  mensaje?(destino: number, v: ValoresMensaje): boolean
  /** The player's state: bits of `PLAYER`. */
  estadoOrvek?(): number
  /** Cinema bars on or off. */
  cine?(si: boolean): void
  /** What the game is drawn on: taps on it count as a button. */
  lienzo?(): EventTarget | null
  /** Where the player's own view looks, radians: ahead is (−sin, −cos), up is positive. */
  mirada?(): { readonly rumbo: number; readonly pitch: number }
  ponerMirada?(rumbo: number, pitch: number): void
}

/** How a message came. Those of the script carry all that it tells of them. */
export interface InfoRecibido extends Partial<InfoMensaje> {
  /** From another character, not from the script. */
  interno?: boolean
}

/** Who hears messages under a name. */
export interface Receptor {
  /** Name hash. */
  readonly nombre: number
  readonly vivo: boolean
  /** True when the message was for him. */
  recibir(v: ValoresMensaje, info: InfoRecibido): boolean
  /** The script has begun anew, and the player's control is his own again. */
  alReiniciar?(): void
}

/** Whoever may have come with the level record, or through the script. */
export interface DelNivel {
  readonly vivo: boolean
  readonly actor?: { readonly tipo: string }
  destruir?(): void
  /** In place of `destruir`, when the script does without him. */
  quitar?(): void
}

export interface Fundido {
  /** Bit 0: from black; else to black. */
  modo: number
  /** Its length, and where it is, in ticks. */
  shade: number
  t: number
  /** Darkness of the last tick, 0..255. */
  valor: number
}

/** Where the player is made to run: x and z in mm, mm a tick. */
export interface Carrera {
  x: number
  z: number
  vel: number
}

export interface Suceso {
  /** The manager's frame. */
  f: number
  t: string
  [dato: string]: unknown
}

/** Draws on the encounters' layer in units of a 320 × 240 screen. */
export type DibujoExtra = (x: CanvasRenderingContext2D, d: Disposicion) => void
