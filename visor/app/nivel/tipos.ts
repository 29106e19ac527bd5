// The actor types that the page knows by itself. All others stand in the tables of the components that build them.
import { type Sonoras, todas } from '../../comun/sonoras'

/** Others read these from the record itself; nothing is built. Later hazards go to the rules. */
export const SOLO_DATOS = [
  'ORVEK',
  'COMMANDER',
  'FADEIO',
  'CINEMA',
  'BLUR',
  'CAT_IN',
  'CAMERASHAKE',
  'PADVIBRATE',
  'FEWDAMAGE',
  'WT_AREA',
  'WT_AREA2',
  'ORVBREATH',
  'TRUCKTRAP',
  'FURNACE',
  'WT_VIEW',
] as const

/** Those, and what the page builds: here, or in the joint of a component. */
export const TIPOS_PAGINA = [
  ...SOLO_DATOS,
  'WATCHER',
  'ITEM',
  'WALL',
  'DYNWALL',
  'PUT_OBJECT',
  'ASIOTOKUN',
  'INTRUDECAM',
  'ELECDAMAGE',
  'SPHERE',
  'SPHERE2',
  'TORVANE',
  'TORVANE_EL',
  'VELMIRA',
  // Scenes on the stage itself.
  'PADDEMO',
  'PADCONTROL',
  'DEMOCANCEL',
  'LIFEUP',
  'WAKE',
  'MOVIE',
  'ED_TELOP',
  'ENDINGROLL',
] as const
export type TipoPagina = (typeof TIPOS_PAGINA)[number]

/** Effects that they are given in their options: here, his steps. */
export const SONORAS_PAGINA: Partial<Record<TipoPagina, Sonoras>> = {
  ASIOTOKUN: { f: todas, i: todas, s: todas },
}
