// Two extras of the title, each a list to choose from: every scene of the pack, and every song.
export { cancionesSgq } from './canciones'
export { Galeria, type OpcionesGaleria } from './galeria'
export { type DefLista, type Fila, PantallaLista } from './lista'
export type { Pieza } from './piezas'
export { Reproductor, type SonidoReproductor } from './reproductor'
