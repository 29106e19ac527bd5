// Messages, lamp words and sounds that several kinds of props share. The numbers are data of the packs.
import { strcode } from '../comun/hash'
import { PALABRA } from '../comun/palabras'

export const MSG = {
  ON2: PALABRA.ON2,
  OFF2: PALABRA.OFF2,
  KILL: PALABRA.KILL,
  EMPIEZA: PALABRA.EMPIEZA,
  PARA: PALABRA.PARA,
  ABRE: PALABRA.ABRE,
  CIERRA: PALABRA.CIERRA,
  OPEN: PALABRA.OPEN,
  CLOSE: PALABRA.CLOSE,
  ROMPE: PALABRA.ROMPE,
  BURBUJA_REVIENTA: PALABRA.BURBUJA_REVIENTA,
  ENV_PARA: PALABRA.LUGAR_CALLA,
  ENV_EMPIEZA: PALABRA.LUGAR_SUENA,
  /** Takes any prop away without a sound, also the kinds that hear nothing: what was broken on an earlier visit. */
  RETIRA: strcode('retira'),
} as const

/** Words of a lamp's program, and the messages that lamps take. `ON` and `OFF` also show and hide other props. */
export const LAMP = {
  TEX: PALABRA.TEX,
  LOOP: PALABRA.LOOP,
  SALTO: PALABRA.CHANGE,
  ON: PALABRA.ON,
  OFF: PALABRA.OFF,
  PROGRAMA: PALABRA.PLAY,
} as const

/** To scrolling textures. */
export const SCROLL_TODOS = PALABRA.TEXTURAS
export const SCROLL_SIGUE = PALABRA.SCROLL_SIGUE
export const SCROLL_PARA = PALABRA.SCROLL_PARA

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
