// Names that the scripts know by their hash. The numbers are data of the packs.

export const HASH = {
  /** Trap events: came into the zone, left it. */
  ENTRAR: 0x0dd2,
  SALIR: 0xd5cc,
  /** Any zone, anybody, any event; kept as 0. */
  TODO: 0x14c9,
  /** The player. */
  ORVEK: 0x21ca,
} as const

/** `TODO` counts as 0, which matches everything. */
export const oTodo = (hash: number): number => {
  const h = hash & 0xffff
  return h === HASH.TODO ? 0 : h
}
