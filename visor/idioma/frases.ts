// What the page itself tells the player, in the language in which he reads the game.
import { idioma } from './idioma'

export interface Frase {
  readonly en: string
  readonly es: string
}

/** The sentence as it reads now: asked whenever it is shown, never kept. */
export const decir = (f: Frase): string => (idioma.texto === 'es' ? f.es : f.en)
