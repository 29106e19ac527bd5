// Names that the scripts know by their hash. The numbers are data of the packs.
import { PALABRA } from '../comun/palabras'

export const HASH = {
  /** Trap events: came into the zone, left it. */
  ENTRAR: PALABRA.ENTRAR,
  SALIR: PALABRA.SALIR,
  /** Any zone, anybody, any event; kept as 0. */
  TODO: PALABRA.TODO,
  /** The player. */
  ORVEK: PALABRA.ORVEK,
} as const

/** `TODO` counts as 0, which matches everything. */
export const oTodo = (hash: number): number => {
  const h = hash & 0xffff
  return h === HASH.TODO ? 0 : h
}
