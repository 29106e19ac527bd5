// The language of the texts and the language of the voices.
export { conSiNo, decir, decirRotulo, enIngles, type Frase, type Rotulo } from './frases'
export { alCambiarIdioma, Idioma, idioma, type Lengua, type Papel } from './idioma'
export type { DondeVoz } from './voces'
