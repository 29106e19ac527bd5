// Page menus without a mouse: a focus that pads and arrow keys move, and the side menu's help.
export { type OpcionesAyuda, textoAyuda } from './ayuda'
export { type Direccion, type Flanco, FlancosMando, NavMando } from './foco'
