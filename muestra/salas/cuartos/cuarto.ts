// What one of the loft's rooms says of itself. `registro.ts` makes a room of each mode from it.
import type { Tramo } from '../../mundo/bloques'
import type { Escenario } from '../../mundo/escenario'
import type { V3 } from '../../mundo/horno'
import type { Frase } from '../tabla'

export interface Cuarto {
  /** The two lines of its briefing. */
  dice: { en: readonly [string, string]; es: readonly [string, string] }
  /** What to do, and with what: {cruz} and its like become the device's own words, see `conTeclas`. */
  consejo: Frase
  /** Its four walls. */
  x: Tramo
  z: Tramo
  /** All that stands in it. */
  mundo(e: Escenario): void
  /** For whoever comes with six rounds: a guard who is there only then, and the picture of one whom he has to hit. */
  tiro?: { solo: string; muestra: readonly [ojo: V3, centro: V3] }
  inicio: V3
  /** Where the chalk mark lies. */
  meta: V3
  /** The picture of the goal: from where, and its middle. */
  llega: readonly [ojo: V3, centro: V3]
  /** What is to be done, where the mark comes only after that: the entry shows it in the mark's place. */
  muestra?: readonly [ojo: V3, centro: V3]
}
