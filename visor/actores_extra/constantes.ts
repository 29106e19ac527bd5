// Messages, lamp words and sounds that several kinds of props share. The numbers are data of the packs.
import { strcode } from '../comun/hash'

export const MSG = {
  ON2: 0xd182,
  OFF2: 0x006b,
  KILL: 0x3223,
  EMPIEZA: 0x4aa7,
  PARA: 0xa5b6,
  ABRE: 0x418b,
  CIERRA: 0x3a02,
  OPEN: 0x4d47,
  CLOSE: 0xd12c,
  ROMPE: 0xc39b,
  BURBUJA_REVIENTA: 0x4085,
  ENV_PARA: 0xba27,
  ENV_EMPIEZA: 0x560e,
  /** Takes any prop away without a sound, also the kinds that hear nothing: what was broken on an earlier visit. */
  RETIRA: strcode('retira'),
} as const

/** Words of a lamp's program, and the messages that lamps take. `ON` and `OFF` also show and hide other props. */
export const LAMP = {
  TEX: 0xdd19,
  LOOP: 0xca87,
  SALTO: 0x11f8,
  ON: 0x0e4e,
  OFF: 0xc927,
  PROGRAMA: 0xbcd2,
} as const

/** To scrolling textures. */
export const SCROLL_TODOS = 0x53b6
export const SCROLL_SIGUE = 0x448b
export const SCROLL_PARA = 0xa8a4

export const SE = {
  CHISPAS: 59,
  PANEL: 60,
  SILLA: 61,
  VIDRIO_RAJA: 62,
  VIDRIO_ROMPE: 63,
  PAPEL: 64,
  ELECTRICO: 179,
  DESCARGA: 180,
} as const

/** How something was hit. */
export const GOLPE = { bala: 1, explosion: 2 } as const
