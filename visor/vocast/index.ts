// The radio. Its text board draws every text that the pack writes in its own fonts.
export { type FuenteVocast, fuenteDe } from './fuente'
export { type Glifos, lienzoArea, lienzoTexto, textoEnLienzo } from './lienzo'
export { COLORES_TEXTO, clutColor, type Paleta, type RGB, Tablero } from './tablero'
