// A row of the headset's menu, and what it says.
import { idioma } from '../idioma'
import { nombrarFallo } from './fallos'

/** A text as it stands, or read anew in every frame. */
type Rotulo = string | (() => string)

export interface EntradaMenu {
  /** Spanish; without `en` it is said in both languages. */
  texto: Rotulo
  en?: Rotulo
  /** On circle. What it starts may go on later. */
  accion?(): unknown
  /** On left and right: the row shows arrows. */
  izq?(): unknown
  der?(): unknown
  /** False: the menu stays open after `accion`. */
  cierra?: boolean
  /** Cross runs this row. */
  volver?: boolean
}

/** Rows that don't apply may be left out where they stand. */
export type Entradas = readonly (EntradaMenu | null | undefined | false)[]

export const presentes = (l: Entradas): EntradaMenu[] => l.filter(e => !!e)

export function rotuloDe({ texto, en = texto }: EntradaMenu): string {
  const r = idioma.texto === 'es' ? texto : en
  try {
    return typeof r === 'string' ? r : r()
  } catch (e) {
    nombrarFallo('menu', e)
    return '?'
  }
}
