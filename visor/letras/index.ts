// The pack's own fonts: the board that every text in them is drawn on, and texts as pictures of their own.
export { armarFuente, type FuenteVocast, fuenteDe } from './fuente'
export { tablaZen } from './glifos'
export { type Glifos, lienzoArea, lienzoTexto, textoEnLienzo } from './lienzo'
export { pincelDe } from './pincel'
export { COLORES_TEXTO, clutColor, type Paleta, type RGB, type TablaZen, Tablero } from './tablero'
