// Set pieces of a stage that belong to its squads, such as soldiers who come down on ropes. Each is content of its own.
import type { Actor, ValoresMensaje } from '../comun/tipos_nivel'
import type { Zakos } from './zakos'

export interface Pieza {
  /** One of its actors has come; false when it couldn't be built. */
  crear(a: Actor): boolean
  cuadro(): void
  /** True when the message was for it. */
  mensaje?(destino: number, v: ValoresMensaje): boolean
  destruir(): void
}

/** By the type of their actors. */
export const PIEZAS = new Map<string, (mgr: Zakos) => Pieza>()
