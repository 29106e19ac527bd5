// Numbers of the room menu: its states, its effects, and the items that it gives a meaning of their own. A pack's menu
// file is made to fit them.

/** What the menu is doing. */
export const MENU = { quieto: 0, pasaPagina: 1, elegido: 2, entregado: 4 } as const

export const SE = {
  CURSOR: 31,
  GUARDA: 32,
  SALE: 33,
  ELIGE: 102,
  PAGINA: 177,
  VUELVE: 179,
  APARECE: 191,
} as const

export const ITEMS_MIN = 120

/** Digits of the best times: three rows of eight cells, which belong to no page. */
export const CIFRAS = { desde: 95, hasta: 118, fila: 8, filas: 3 } as const
/** Strip of the digits, the colon after them; each picture fills the left upper part of its cell. */
export const TIRA = { tex: '957b', celda: 8, lado: 7, dosPuntos: 10 } as const

/** Leads out of the mode from the top page. */
export const SALIDA = 8
/** After this one is chosen the digits are gone at once. */
export const SIN_CIERRE = 93

/** Labels that stay when something on their page is chosen. */
export const CABECERAS: readonly (readonly number[])[] = [
  [],
  [9, 10, 11, 12, 13, 34, 35],
  [36, 37, 38, 39, 40, 61, 62],
  [65, 66, 67, 68, 69, 90, 91],
]

/** With everything unlocked one page needs more room: these stand lower on it. */
export const BLOQUE = { pagina: 3, arriba: 2, suelto: 91, desde: 94, hasta: 118, baja: 8 } as const
export const PROGRESO_TOTAL = 32

export const VOLVER = '6555'
export const AMARILLAS: readonly string[] = ['93d8', '7fe5']

/** Where an item's three times begin in the list of records; −1 when it has none. */
export function baseRecord(pagina: number, item: number): number {
  if (pagina === 2) return (item - 51) * 3
  if (pagina === 3) return item >= 91 && item <= 93 ? 60 : (item - 80) * 3 + 30
  return -1
}
