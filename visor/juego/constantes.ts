// Numbers of the rules that more than one subject, or another component, reads.
export { ALT_ORVEK } from '../comun/posturas'
export { ANG, FPS, MM } from '../comun/unidades'

/** Attack radius by closeness rank, mm. */
export const RADIOS = [2500, 3500, 4000, 5000, 5500, 5600, 5700, 5800] as const
/** The player's lower control heights that ducts, hollows and the radar go by; m. */
export const ALT_CONTROL = [0.75, 0.25, 0.25] as const

/** A grenade whose bounce is slower comes to rest, m a step. */
export const GRANADA_QUIETA = 0.005

/** Damage of a guard's bullet by difficulty. */
export const DAÑO_BALA = [64, 64, 96, 128, 128] as const

/** Attack modes: who is hurt, and how he falls, follows from them. */
export const MODO = { bala: 1, derribo: 2, puño: 3, patada: 4, leve: 8 } as const
/** Modes that only make the player flinch. */
export const LEVE: readonly number[] = [MODO.bala, MODO.puño, MODO.leve]

/** Vibration: pairs of strength 0..255 and duration in steps. */
export type Patron = readonly (readonly [fuerza: number, pasos: number])[]
export const VIB = {
  leve: [
    [225, 1],
    [255, 2],
  ],
  derribo: [
    [225, 1],
    [255, 4],
    [225, 2],
    [75, 8],
  ],
  muerte: [[155, 3]],
  estornudo: [
    [0, 2],
    [140, 4],
    [80, 6],
  ],
  cuello: [
    [60, 2],
    [200, 4],
    [40, 2],
  ],
  aviso: [[255, 10]],
  forcejeo: [[255, 4]],
} as const satisfies Record<string, Patron>

/** Steps of the player's damage reactions. */
export const DUR_DAÑO = { sacudon: 13, sacudonTierra: 28, derribo: 45, levanta: 25 } as const
export type FamiliaArma = 'ninguna' | 'tervik' | 'brannoc'
/**
 * Motions of the player's set by weapon family: flinch 1 and 2, knockdown 1 and 2, lying 1 and 2,
 * getting up 1 and 2, prone flinch.
 */
export const ANIM_DAÑO: Record<FamiliaArma, readonly number[]> = {
  ninguna: [63, 65, 67, 68, 69, 70, 71, 72, 66],
  tervik: [61, 64, 67, 68, 69, 70, 71, 72, 66],
  brannoc: [62, 83, 67, 68, 69, 70, 71, 72, 66],
}
/** By weapon id. */
export const DAÑO_DE_ARMA: readonly FamiliaArma[] = [
  'tervik',
  'brannoc',
  'ninguna',
  'brannoc',
  'brannoc',
  'ninguna',
  'ninguna',
  'ninguna',
  'ninguna',
  'ninguna',
]
/** Motions of the player's set while he grabs. */
export const ANIM_AGARRE = { tiroDer: 36, tiroIzq: 37, apretar: 38, cuello: 39, arrastre: 13 } as const

/** Slots of the footprint ring. */
export const HUELLAS = 48
/** Steps that a footprint lives. */
export const VIDA_HUELLA = 390
/** Way between two footprints, m. */
export const PASO_HUELLA = 0.98

/** Full air. */
export const O2_MAX = 1024
