/** Motions of Odrel's set, by their place in it. */
export const MOVIMIENTO = {
  quieto: 0,
  /** Reaches for the lever, and has pulled it. */
  tira: 1,
  baja: 2,
  /** Turns a spindle with his key. */
  gira: 3,
  arrodillado: 4,
  camina: 5,
  /** The key over his head, brought down, stuck in the floor. */
  alza: 6,
  pega: 7,
  saca: 8,
  golpeado: 9,
  /** Both hands on the key, and nothing more to fight for. */
  habla: 10,
} as const
