// The noises of the game, and how far each is heard: a new one is a line in both tables. Who comes depends on its exact
// number, and the higher one drowns the lower: of all the noises of a moment one is heard.

export const RUIDO = {
  /** A fist, a kick: nobody hears it. */
  GOLPE: 4,
  /** An empty click, a silenced shot: who stands beside it. */
  LEVE: 5,
  /** A knock, a cry, somebody falls: the one guard with the shortest way. */
  LLAMA: 100,
  /** A grenade that bounces: nobody, but it drowns the calls. */
  REBOTE: 128,
  /** A shot: everybody in earshot. */
  DISPARO: 200,
  /** Every guard, wherever he is. */
  EXPLOSION: 255,
} as const

/** Who hears a noise. */
export interface Alcance {
  /** Guards within so many mm; `oido`: as far as guards of the stage hear. */
  guardias: number | 'oido'
  /** Of these it calls only the nearest, and nobody whose way there is longer; mm. */
  camino?: number
  /** Squads within so many mm. */
  escuadras: number
}

/** How far each noise is heard. */
const ALCANCE: Readonly<Record<(typeof RUIDO)[keyof typeof RUIDO], Alcance>> = {
  [RUIDO.GOLPE]: { guardias: 0, escuadras: 0 },
  [RUIDO.LEVE]: { guardias: 1500, escuadras: 0 },
  [RUIDO.LLAMA]: { guardias: 'oido', camino: 15_000, escuadras: 9000 },
  [RUIDO.REBOTE]: { guardias: 0, escuadras: 9000 },
  [RUIDO.DISPARO]: { guardias: 'oido', escuadras: 11_000 },
  [RUIDO.EXPLOSION]: { guardias: Infinity, escuadras: 11_000 },
}
const POR_NUMERO: Readonly<Record<number, Alcance | undefined>> = ALCANCE
const NADIE: Alcance = { guardias: 0, escuadras: 0 }
export const alcanceDe = (ruido: number): Alcance => POR_NUMERO[ruido] ?? NADIE
/** `oido`: that of the stage, mm. */
export const hastaGuardias = ({ guardias }: Alcance, oido: number): number =>
  guardias === 'oido' ? oido : guardias

/** How far guards hear where the stage says nothing else, mm. */
export const OIDO = 8000

/** Steps for which an explosion is heard. */
export const DURA_EXPLOSION = 32
