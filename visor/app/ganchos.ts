// Calls upwards: lower rooms of the page call these, higher ones set them when they start.
import type { Vector3 } from 'three'
import type { Entrada } from '../comun/tipos_nivel'

export const ganchos = {
  /** Asks for a stage by its id. */
  cargarEscenario: null as ((st: string, entrada?: Entrada) => Promise<void>) | null,
  /** Plays an effect of the resident bank; without a point it is heard everywhere. */
  seEn: null as ((id: number, pos?: Vector3 | null, vol?: number, modo?: string) => void) | null,
  /** Plays one of the rules' named sounds ("pegar", "toc", …). */
  sonido: null as ((clave: string, pos?: Vector3 | null) => void) | null,
  /** Sends a code word to the sound driver. */
  codigoSonido: null as ((codigo: number) => void) | null,
  /** Fires from the view, as every fire input does. */
  disparar: null as (() => void) | null,
  /** Toggles between console and modern light. */
  alternarLuz: null as (() => void) | null,
  /** Vibrates phone and headset, in units of 33 ms. */
  vibrar: null as ((n: number) => void) | null,
  /** Runs a procedure of the stage script now. */
  correrProc: null as ((id: number, args?: number[]) => void) | null,
  /** The player died: shows why and offers to go on. */
  gameOver: null as ((motivo?: string) => void) | null,
}
