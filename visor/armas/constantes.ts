// Tables of the weapons that more than one of their files, or another component, reads.
import { WP } from '../comun/equipo'

/** Sound effects. */
export const SE_ARMA = {
  TERVIK: 1,
  /** Trigger pulled on nothing. */
  VACIO: 4,
  /** Raised, ready to fire. */
  LISTO: 9,
  LATIDO: 10,
  /** No room for one more. */
  LLENO: 11,
  TOMAR: 22,
  OSTRID: 27,
  EXPLOSION: 41,
  REBOTE: 43,
  /** Pin of a grenade. */
  SEGURO: 44,
  RECARGA: 47,
  BRANNOC: 48,
  PLAXET_PONER: 49,
  PLAXET_BOTON: 50,
  CHAFF: 58,
  CHAFF_EXPL: 66,
  MISIL: 76,
  MISIL_TURBO: 77,
  FIJADO: 79,
  TERVIK_SIL: 82,
  /** The silent rifle of the lowest difficulty. */
  VELK: 101,
} as const

/** Model files, below `assets/`. */
export const MODELOS = {
  TERVIK: 'armas/tervik.glb',
  /** With its suppressor. */
  tervik2: 'armas/tervik2.glb',
  BRANNOC: 'armas/brannoc.glb',
  GRENADE: 'armas/grenade.glb',
  STUN: 'armas/can_gren.glb',
  CHAFF: 'armas/can_gren.glb',
  PLAXET: 'armas/plaxet_bomb.glb',
  FENNICK: 'armas/fennick.glb',
  WENDREL: 'armas/wendrel.glb',
  /** The guided missile itself. */
  misil: 'armas/wendrel_mis.glb',
  HARPOOL: 'armas/harpool.glb',
  OSTRID: 'armas/rifle.glb',
  caja: 'armas/cb_box.glb',
} as const
export type ClaveModelo = keyof typeof MODELOS

/** Key of a weapon's model, by its id. */
export const CLAVE: Readonly<Record<number, ClaveModelo | undefined>> = {
  [WP.TERVIK]: 'TERVIK',
  [WP.BRANNOC]: 'BRANNOC',
  [WP.GRENADE]: 'GRENADE',
  [WP.WENDREL]: 'WENDREL',
  [WP.HARPOOL]: 'HARPOOL',
  [WP.FENNICK]: 'FENNICK',
  [WP.PLAXET]: 'PLAXET',
  [WP.STUN]: 'STUN',
  [WP.CHAFF]: 'CHAFF',
  [WP.OSTRID]: 'OSTRID',
}

type PorArma = Readonly<Record<number, number | undefined>>

/** Rounds of a magazine. Weapons that aren't here have none. */
export const CARGADOR: PorArma = { [WP.TERVIK]: 12, [WP.BRANNOC]: 25, [WP.OSTRID]: 5 }
/** Steps of a reload, and of weapons that aren't here. */
export const RECARGA_ARMA: PorArma = { [WP.TERVIK]: 19, [WP.BRANNOC]: 21 }
export const RECARGA = 36
/** How hard a shot kicks the weapon in view. */
export const RETROCESO: PorArma = {
  [WP.TERVIK]: 9,
  [WP.BRANNOC]: 4,
  [WP.OSTRID]: 16,
  [WP.WENDREL]: 6,
  [WP.HARPOOL]: 12,
}

/** Bullets by type: range in metres. Type 0 flies so far a step (`vel`), the others hit at once. */
export const BALA = {
  0: { alcance: 10, vel: 0.75 },
  1: { alcance: 10 },
  2: { alcance: 100 },
} as const
/** Damage of one blast box. */
export const BLAST = { normal: 128, bomba: 512 } as const

export const GRANADAS: ReadonlySet<number> = new Set([WP.GRENADE, WP.STUN, WP.CHAFF])

/** Height of the player's body by stance: standing, crouched, prone; metres. */
export const ALTURA = [1.1, 0.5, 0.14] as const
