// Hashes, bits and actor types that scripts and the engine share. The numbers are data of the packs.
import { PAD as BITS } from '../comun/equipo'
import { PALABRA } from '../comun/palabras'
import type { Actor, Nivel } from '../comun/tipos_nivel'
import { ANG } from '../comun/unidades'
import { HASH } from '../vocast_zsl'

/** Message and destination names. */
export const H = {
  ...HASH,
  /** Ends or removes whatever bears the name. */
  KILL: PALABRA.KILL,
  CAMARA: PALABRA.CAMARA,
  MAPA: PALABRA.MAPA,
  ON2: PALABRA.ON2,
  OFF2: PALABRA.OFF2,
  /** To guards: take another route, fade out, come back. */
  RUTA: PALABRA.RUTA,
  DESAPARECE: PALABRA.DESAPARECE,
  APARECE: PALABRA.APARECE,
  /** To lifts: go to the end or the start point; the `_CON` forms carry the actor named next. */
  SUBIR: PALABRA.SUBIR,
  BAJAR: PALABRA.BAJAR,
  SUBIR_CON: PALABRA.SUBIR_CON,
  BAJAR_CON: PALABRA.BAJAR_CON,
  /** To screen layers: clear a fade, fade the bars away, remove at once. */
  FUNDIDO_ENTRA: PALABRA.FUNDIDO_ENTRA,
  CINE_FIN: PALABRA.CINE_FIN,
  CINE_BORRA: PALABRA.CINE_BORRA,
} as const

/** What a lift tells its script: leaves towards an end, has arrived there. */
export const ASCENSOR = {
  sube: PALABRA.SALE_ARRIBA,
  arriba: PALABRA.LLEGA_ARRIBA,
  baja: PALABRA.SALE_ABAJO,
  abajo: PALABRA.LLEGA_ABAJO,
} as const

/** Bits of the player's state. */
export const ESTADO = {
  WATCH: 0x1,
  INTRUDE: 0x2,
  NORMAL_WATCH: 0x8,
  MOVE: 0x10,
  SQUAT: 0x20,
  GROUND: 0x40,
  NOT_PLAYABLE: 0x80,
  ATTACK: 0x800,
  CB_BOX: 0x1000,
  CAUTION: 0x10000,
  CHECK_WALL: 0x20000,
} as const

/** Face buttons as scripts name them. */
export const PAD = { TRIANGULO: BITS.TRI, CIRCULO: BITS.CIR, CRUZ: BITS.CRU, CUADRADO: BITS.CUA } as const

/** What a trap asks of whoever is in its zone: a heading, a posture, a button held. */
export const CONDICION = { RUMBO: 0x1, POSTURA: 0x2, BOTON: 0x4 } as const

/** What `ntrap -s` asks for, by its value: one of these bits; 0 stands for standing free. */
export const ESTADO_S = [0, 0x20, 0x40, 0x8, 0x800, 0x10000, 0x20000, 0x1000, 0x4, 0x1]
export const BOTON_B = [PAD.CIRCULO, PAD.CUADRADO, PAD.CRUZ, PAD.TRIANGULO]

/** Types that the page builds with its own code. */
export const TIPOS_VISOR: ReadonlySet<string> = new Set([
  'WATCHER',
  'ITEM',
  'SPHERE',
  'SPHERE2',
  'SNOW',
  'SNOWAREA',
  'TELOP',
  'RIPPLES',
  'PATOLAMP',
  'RSURFACE',
  'PUT_OBJECT',
  'DOOR',
  'ELEVATOR',
  'DYNWALL',
])

const SENSORES = ['CAMERA', 'CAMERA2', 'CAMERAGUN', 'FENNICK', 'CENSOR', 'SEARCHLIGHT', 'DANGERZONE'] as const
export type TipoSensor = (typeof SENSORES)[number]
/** Security devices. */
export const TIPOS_SENSOR: ReadonlySet<string> = new Set(SENSORES)

/** Effects without an object of their own: sent every time that their statement runs. */
export const TIPOS_EFECTO: ReadonlySet<string> = new Set([
  'FADEIO',
  'PADVIBRATE',
  'CAMERASHAKE',
  'CINEMA',
  'CAT_IN',
  'BLUR',
])

/** Guard commanders; squads add theirs through the option `tiposComandante`. */
export const COMANDANTES: ReadonlySet<string> = new Set(['COMMANDER', 'ZAKOCOM'])

/** Played by the script alone, never part of a level record; scenes add theirs through `tiposEscena`. */
export const TIPOS_ESCENA: ReadonlySet<string> = new Set(['MOVIE', 'ED_TELOP', 'ENDINGROLL'])

/** The page's heading in radians as a direction of the data, 0..4095. */
export const dirDesdeYaw = (yaw: number): number => ((Math.round((yaw - Math.PI) / ANG) % 4096) + 4096) % 4096

/** A timed lift that brings a guard of the level: the script makes it, not the clock of the level. */
export const ascensorConGuardia = (a: Actor, nivel: Nivel | null | undefined): boolean =>
  a.tipo === 'ELEVATOR' &&
  (a.t ?? 0) > 0 &&
  !!a.espera &&
  !!nivel?.actores.some(g => g.tipo === 'WATCHER' && g.nombre === a.espera)
