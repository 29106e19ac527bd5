// What the page itself tells the player, in the language in which he reads the game.
import { idioma } from './idioma'

export interface Frase {
  readonly en: string
  readonly es: string
}

/** Languages without a side of their own read the English one. */
export const enIngles = (): boolean => idioma.texto !== 'es'

/** The sentence as it reads now: asked whenever it is shown, never kept. */
export const decir = (f: Frase): string => (enIngles() ? f.en : f.es)

/** A row of a table whose own text is the Spanish side. */
export interface Rotulo {
  readonly texto: string
  readonly en: string
}
export const decirRotulo = (r: Rotulo): string => (enIngles() ? r.en : r.texto)

const SI = { en: 'on', es: 'sí' }
const NO = { en: 'off', es: 'no' }

/** An option that is on or off, as its button says it. */
export const conSiNo = (f: Frase, si: boolean): string => `${decir(f)}: ${decir(si ? SI : NO)}`
