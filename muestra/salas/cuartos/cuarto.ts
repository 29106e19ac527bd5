// What one of the loft's rooms says of itself. `registro.ts` makes a room of each mode from it.
import type { Tramo } from '../../mundo/bloques'
import type { Escenario } from '../../mundo/escenario'
import type { V3 } from '../../mundo/horno'

export interface Cuarto {
  /** The two lines of its briefing. */
  dice: { en: readonly [string, string]; es: readonly [string, string] }
  /** The button that it teaches. */
  boton?: 'cruz' | 'circulo'
  /** Its four walls. */
  x: Tramo
  z: Tramo
  /** All that stands in it. */
  mundo(e: Escenario): void
  /** A guard who is there only for whoever comes with six rounds. */
  soloTiro?: string
  inicio: V3
  /** Where the chalk mark lies. */
  meta: V3
  /** The picture of the goal: from where, and its middle. */
  llega: readonly [ojo: V3, centro: V3]
  /** What is to be done, where the mark comes only after that: the entry shows it in the mark's place. */
  muestra?: readonly [ojo: V3, centro: V3]
}
