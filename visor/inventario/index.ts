// Weapons and items that the player carries, the two rotating menus to choose them, and their boxes on screen.
export { IT, PAD, WP } from '../comun/equipo'
export { FILTRO_ANTIPARRAS } from './aparatos'
export { ASPECTOS, MAXIMOS, NOMBRE_ARMA, NOMBRE_ITEM, POR_NOMBRE } from './datos'
export { Inventario } from './inventario'
export { CLASE, SE, TIPO_ARMA, TIPO_ITEM } from './tablas'
export type * from './tipos'
export { ESTADO_MENU, LADO, MODO_ITEM } from './tipos'
