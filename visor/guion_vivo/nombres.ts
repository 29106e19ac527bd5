// Hashes, bits and actor types that scripts and the engine share. The numbers are data of the packs.
import { PAD as BITS } from '../comun/equipo'
import type { Actor, Nivel } from '../comun/tipos_nivel'
import { ANG } from '../comun/unidades'
import { HASH } from '../vocast_zsl'

/** Message and destination names. */
export const H = {
  ...HASH,
  /** Ends or removes whatever bears the name. */
  KILL: 0x3223,
  CAMARA: 0xc356,
  MAPA: 0xf9ad,
  ON2: 0xd182,
  OFF2: 0x006b,
  /** To guards: take another route, fade out, come back. */
  RUTA: 0x430f,
  DESAPARECE: 0xf1bd,
  APARECE: 0x1dc4,
  /** To lifts: go to the end or the start point; the `_CON` forms carry the actor named next. */
  SUBIR: 0xacdc,
  BAJAR: 0x085b,
  SUBIR_CON: 0x804b,
  BAJAR_CON: 0xdbc9,
  /** To screen layers: clear a fade, fade the bars away, remove at once. */
  FUNDIDO_ENTRA: 0x71f1,
  CINE_FIN: 0xd420,
  CINE_BORRA: 0x745d,
} as const

/** What a lift tells its script: leaves towards an end, has arrived there. */
export const ASCENSOR = { sube: 0x361e, arriba: 0xadbf, baja: 0xf624, abajo: 0xedb8 } as const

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

/** Security devices. */
export const TIPOS_SENSOR: ReadonlySet<string> = new Set([
  'CAMERA',
  'CAMERA2',
  'CAMERAGUN',
  'FENNICK',
  'CENSOR',
  'SEARCHLIGHT',
  'DANGERZONE',
])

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
