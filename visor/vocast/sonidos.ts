// What the radio sounds like: effects of the resident bank, and what it tells the music.
import { CODIGO } from '../comun/codigos_sonido'

export const SE = {
  CALL: 16,
  CURSOR: 31,
  /** Not played by the radio itself. */
  FACECHG: 74,
  CONNECT: 84,
  SELECT: 85,
  SEND: 86,
  DISCONNECT: 87,
  TUNING: 103,
  CANCEL: 104,
  RCURSOR: 105,
  STATIC: 108,
} as const

export const SE_GUARDADO = 32
export const SE_SIN_GUARDAR = 35

/** Music code words: it steps back while the radio is open. */
export const MUSICA = { baja: CODIGO.primeraPersona, vuelve: CODIGO.terceraPersona } as const
