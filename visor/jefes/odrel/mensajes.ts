// What the stage's story and Odrel tell each other.
import { PALABRA } from '../../comun/palabras'

/** Script messages to him. */
export const MENSAJE_ODREL = {
  /** The fight begins. */
  empieza: PALABRA.EMPIEZA,
  /** A wheel was turned: its number follows. */
  gira: PALABRA.ENTRAR,
  /** The player has something to say to him. */
  oye: PALABRA.ABRE,
  /** He has been beaten before: he isn't here any more. */
  vete: PALABRA.KILL,
} as const

/** First argument of his procedure; a number follows. */
export const SUCESO = { empieza: 1, abreCompuerta: 2, cierraCompuerta: 3, vencido: 4, hablado: 5 } as const
