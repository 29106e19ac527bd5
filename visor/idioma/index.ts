// The language of the texts and the language of the voices.
export { decir, type Frase } from './frases'
export { alCambiarIdioma, Idioma, idioma, type Lengua, type Papel } from './idioma'
export type { DondeVoz } from './voces'
