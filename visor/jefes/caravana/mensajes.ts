// What the stage's story and the chase on the truck road tell each other.
import { PALABRA } from '../../comun/palabras'

/** Script messages to the encounter. */
export const MENSAJE_CARAVANA = {
  /** The chase begins. */
  empieza: PALABRA.EMPIEZA,
  /** A sack goes over the tailgate: number of the heap, from west to east, follows. */
  echa: PALABRA.ENTRAR,
} as const

/** First argument of its procedure; a number follows. */
export const SUCESO = {
  /** A truck comes up; the last one floats, or has given up. */
  llega: 1,
  fin: 2,
  /** Something has hit the player's truck. */
  choque: 3,
  /** Another truck swims: how many do. */
  flota: 4,
} as const
