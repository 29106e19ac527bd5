// What the page itself tells the player, in the language in which he reads the game.
import { registro, texto } from '../comun/leer'
import { idioma } from './idioma'

export interface Frase {
  readonly en: string
  readonly es: string
}

/** As the pack writes it: one text for everybody, or one for each language. Null without any. */
export function leerFrase(v: unknown): Frase | null {
  if (typeof v === 'string') return v ? { en: v, es: v } : null
  const { en, es } = registro(v)
  const uno = texto(en) || texto(es)
  return uno ? { en: uno, es: texto(es) || uno } : null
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
