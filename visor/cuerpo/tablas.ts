// Which motions the player's body plays: by the weapon in hand, by posture, and how fast each one walks.
import { WP } from '../comun/equipo'

/** Places in a row of `STILL`. */
export const QUIETO = {
  parado: 0,
  alerta: 1,
  agachado: 2,
  tierra: 3,
  pared: 4,
  paredAgachado: 5,
  tocaD: 6,
  tocaI: 7,
} as const

// Columns: standing, standing on guard, crouching, prone, at a wall, crouched at a wall, knocking right, left.
const STILL = {
  ninguna: [2, 6, 16, 22, 26, 129, 88, 89],
  tervik: [0, 0, 15, 22, 25, 31, 40, 41],
  brannoc: [1, 5, 15, 22, 25, 31, 40, 41],
  granada: [3, 3, 16, 22, 26, 129, 88, 89],
  plaxet: [90, 90, 16, 22, 43, 53, 88, 89],
  wendrel: [76, 76, 78, 85, 25, 87, 40, 41],
  fennick: [95, 95, 99, 100, 26, 102, 88, 89],
} as const

/** Places in a row of `MOVE`. */
export const ANDA = {
  correr: 0,
  arrancar: 1,
  agachado: 2,
  reptar: 3,
  reptarAtras: 4,
  paredD: 5,
  paredI: 6,
  alerta: 7,
} as const

// Columns: run, run start, crouched, crawl, crawl backwards, along a wall to the right, left, alert run.
const MOVE = {
  ninguna: [12, 82, 19, 23, 24, 29, 30, 12],
  tervik: [10, 8, 17, 23, 24, 27, 28, 80],
  brannoc: [11, 9, 18, 23, 24, 27, 28, 73],
  wendrel: [75, 77, 79, 23, 24, 27, 28, 75],
  plaxet: [92, 91, 93, 23, 24, 29, 30, 92],
  fennick: [97, 96, 98, 101, 24, 29, 30, 97],
  granada: [104, 103, 19, 23, 24, 29, 30, 104],
} as const

/** Places in a row of `ATTACK`. */
export const ATACA = { apunta: 0, recarga: 1, golpe: 2, dispara: 4 } as const

// Columns: aim, reload, punch, ready, fire (throw, place). 136 and 0 stand for "the weapon can't".
const ATTACK = {
  ninguna: [136, 136, 35, 136, 36],
  tervik: [42, 51, 35, 45, 47],
  brannoc: [5, 52, 34, 46, 48],
  harpool: [74, 136, 136, 136, 105],
  wendrel: [74, 136, 34, 46, 81],
  plaxet: [43, 136, 35, 136, 53],
  fennick: [57, 136, 35, 136, 58],
  granada: [60, 136, 35, 136, 50],
  ostrid: [44, 136, 136, 136, 136],
} as const

export const sirve = (n: number): boolean => n !== 0 && n !== 136

/** Motions that no weapon changes. */
export const MOV = {
  alSuelo: 20,
  levantarse: 84,
  muere: 128,
  muereTierra: 125,
  /** The plastic charge: pressed on a wall or the floor; stuck on a guard. */
  poneCarga: 56,
  pegaCarga: 49,
} as const

type Fila = readonly number[]
export type NombreAtaque = keyof typeof ATTACK

export interface Pack {
  still: Fila
  move: Fila
  attack: Fila
  /** Name of the attack row. */
  ataque: NombreAtaque
}

const pack = (still: keyof typeof STILL, move: keyof typeof MOVE, ataque: NombreAtaque): Pack => ({
  still: STILL[still],
  move: MOVE[move],
  attack: ATTACK[ataque],
  ataque,
})

const SIN_ARMA = pack('ninguna', 'ninguna', 'ninguna')
const GRANADA = pack('granada', 'granada', 'granada')

const PACK: Record<number, Pack | undefined> = {
  [WP.TERVIK]: pack('tervik', 'tervik', 'tervik'),
  [WP.BRANNOC]: pack('brannoc', 'brannoc', 'brannoc'),
  [WP.GRENADE]: GRANADA,
  [WP.STUN]: GRANADA,
  [WP.CHAFF]: GRANADA,
  [WP.WENDREL]: pack('wendrel', 'wendrel', 'wendrel'),
  [WP.HARPOOL]: pack('brannoc', 'brannoc', 'harpool'),
  [WP.FENNICK]: pack('fennick', 'fennick', 'fennick'),
  [WP.PLAXET]: pack('plaxet', 'plaxet', 'plaxet'),
  [WP.OSTRID]: pack('ninguna', 'ninguna', 'ostrid'),
}

/** The motions of somebody who carries this weapon. */
export const packOrvek = (arma: number): Pack => PACK[arma] ?? SIN_ARMA

/** With these in hand the fire button is a gesture, not a shot. */
export const CON_GESTO: ReadonlySet<NombreAtaque> = new Set([
  'granada',
  'plaxet',
  'fennick',
  'wendrel',
  'harpool',
])

/** Speed of the root in each moving motion, m/s. */
export const AVANCE: Readonly<Record<number, number | undefined>> = {
  12: 3.25,
  82: 0.78,
  10: 3.45,
  8: 0.72,
  11: 3.45,
  9: 0.72,
  73: 3.45,
  80: 3.45,
  75: 3.45,
  77: 0.67,
  92: 3.45,
  91: 0.52,
  97: 3.45,
  96: 0.72,
  104: 3.45,
  103: 0.62,
  17: 2.74,
  18: 2.74,
  19: 2.74,
  79: 2.74,
  93: 2.74,
  98: 2.74,
  23: 0.78,
  24: 0.78,
  101: 0.78,
  27: 0.68,
  28: 0.68,
  29: 0.75,
  30: 0.75,
}
const AVANCE_COMUN = 3.45

const esAndar = (k: string): k is keyof typeof ANDA => Object.hasOwn(ANDA, k)

/** How fast the player moves in this way with this weapon, m/s: as fast as his motion steps. */
export const velOrvek = (arma: number, k: string): number =>
  AVANCE[packOrvek(arma).move[esAndar(k) ? ANDA[k] : 0]] ?? AVANCE_COMUN
