// What weapons and items are to the rules, and the sounds of the inventory.

/** Flags by weapon id. */
export const TIPO_ARMA: readonly number[] = [
  0x9042, 0x9043, 0x414c, 0x20c0, 0x2220, 0x4110, 0x4110, 0x414c, 0x414c, 0x9220,
]
/** Flags by item id. */
export const TIPO_ITEM: readonly number[] = [
  0x8000, 0x8003, 0x8001, 0x8001, 0x8001, 0x8000, 0x8000, 0x8000, 0x8000, 0x8000, 0x8000, 0x8000, 0x8003,
  0x2000, 0x2000, 0x2000, 0, 0, 0, 0, 0, 0, 0, 0,
]
/** Flag of `TIPO_ARMA`: fired through the player's own eyes. */
export const ARMA_OJOS = 0x200
/** Flags of `TIPO_ITEM`: used through the player's own eyes; used up, with a maximum. */
export const ITEM_OJOS = 0x1
export const ITEM_CONSUMO = 0x2000

/** Sound effects. */
export const SE = {
  /** Refused: full, or no weapon for it. */
  LLENO: 11,
  RECUPERA: 12,
  APARECE: 13,
  FOTO: 17,
  EQUIPAR: 20,
  ABRIR: 21,
  TOMAR: 22,
  ELEGIR: 23,
  MEDICINA: 34,
  /** A ration refused at full life. */
  ZUMBADOR: 35,
  /** What he carries became unusable. */
  CURSOR: 54,
  CONGELADA: 115,
  BOMBA_TIC: 117,
  DESCONGELA: 119,
} as const

/** Kinds of things that lie in a stage. Others are plain items. */
export const CLASE = { arma: 0, item: 1, municion: 2, misiles: 3, racion: 4 } as const
/** Id of the pickup that gives the equipment back. */
export const EQUIPO = 255
