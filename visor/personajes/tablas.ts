// The words and bits that scripted characters share with the level script and with one another.
import { PALABRA } from '../comun/palabras'
import { ESTADO, H } from '../guion_vivo'

/** First values of script messages. */
export const HASH = {
  /** A trap zone was entered, or left; `LEAVE2` is the second form that scripts send. */
  ENTER: H.ENTRAR,
  LEAVE: H.SALIR,
  LEAVE2: PALABRA.LEAVE,
  KILL: H.KILL,
  OFF: PALABRA.OFF,
  ON: PALABRA.ON,
  START: PALABRA.START,
  STOP: PALABRA.STOP,
  MOTION: PALABRA.MOTION,
  MOVE: PALABRA.MOVE,
  VOICE: PALABRA.VOICE,
  TURN: PALABRA.TURN,
  MODE: PALABRA.MODE,
  OPERATION: PALABRA.OPERATION,
  MAP: H.MAPA,
  /** Run to a point. */
  RUN_MOVE: PALABRA.RUN_MOVE,
  STANCE: PALABRA.STANCE,
  END: PALABRA.END,
} as const

/** The player's state as characters see it. */
export const PLAYER = {
  WATCH: ESTADO.WATCH,
  INTRUDE: ESTADO.INTRUDE,
  NORMAL_WATCH: ESTADO.NORMAL_WATCH,
  MOVE: ESTADO.MOVE,
  SQUAT: ESTADO.SQUAT,
  GROUND: ESTADO.GROUND,
  CB_BOX: ESTADO.CB_BOX,
  CAUTION: ESTADO.CAUTION,
  CHECK_WALL: ESTADO.CHECK_WALL,
} as const

/** Bits of the game's state. The framework acts on `PADRELEASE` alone: the player has no control. */
export const STATE = {
  STUN: 0x2,
  CUT_IN: 0x40,
  PAUSE_ONLY: 0x4a2000,
  PADRELEASE: 0x10000000,
} as const

/** Destinations that the system answers for itself: the player, and the fades. */
export const NOMBRE = { orvek: H.ORVEK, fundidos: PALABRA.FUNDIDOS } as const

/** Types of which a stage's entry removes whom the script's main did not ask for. Characters add theirs. */
export const TIPOS_SOBRANTES = new Set<string>()

/** Types that the script may create on a stage's entry, though the level record has nobody for them. Likewise. */
export const TIPOS_DELEGADOS = new Set<string>()
