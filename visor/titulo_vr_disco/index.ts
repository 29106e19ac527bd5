// The title of the catalogue of missions, and the drawing of 2D screens made of pieces: on the page, in the headset.
export { Compositor } from './compositor'
export { blitPieza, type Pieza, pieza, recortar, type TexturaPieza, VELO, velo } from './piezas'
export { type OpcionesTituloDisco, TituloDisco } from './titulo_disco'
