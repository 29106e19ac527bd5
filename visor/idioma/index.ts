// The language of the texts and the language of the voices.
export { conSiNo, decir, decirRotulo, enIngles, type Frase, leerFrase, type Rotulo } from './frases'
export { alCambiarIdioma, Idioma, idioma, type Lengua, type Papel } from './idioma'
export { traducirPagina } from './pagina'
export type { DondeVoz } from './voces'
