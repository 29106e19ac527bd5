// The drawing of 2D screens that are made of pieces, on the page and in the headset.
export { Compositor } from './compositor'
export { blitPieza, type Pieza, pieza, recortar, type TexturaPieza, VELO, velo } from './piezas'
export { type OpcionesTituloDisco, TituloDisco } from './titulo_disco'
