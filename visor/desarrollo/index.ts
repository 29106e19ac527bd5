// A room for whoever builds the game: from its menus one is anywhere in it at once.
export type { Nodo } from './datos'
export { type OpcionesDesarrollo, SalaDesarrollo } from './sala'
