// How guards hear. Who comes depends on the noise's exact number, and the higher one drowns the lower: of all the
// noises of a moment one is heard.

export const RUIDO = {
  /** A fist, a kick: nobody hears it. */
  GOLPE: 4,
  /** An empty click, a silenced shot: who stands within 1.5 m. */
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

/** Steps for which an explosion is heard. */
export const DURA_EXPLOSION = 32
