// What the stage's story and Odrel tell each other.

/** Script messages to him. */
export const MENSAJE_ODREL = {
  /** The fight begins. */
  empieza: 0x4aa7,
  /** A wheel was turned: its number follows. */
  gira: 0x0dd2,
  /** The player has something to say to him. */
  oye: 0x418b,
  /** He has been beaten before: he isn't here any more. */
  vete: 0x3223,
} as const

/** First argument of his procedure; a number follows. */
export const SUCESO = { empieza: 1, abreCompuerta: 2, cierraCompuerta: 3, vencido: 4, hablado: 5 } as const
