// The menu of the challenge rooms.
export { glifosRecord } from './cifras'
export type { DatosItem, DatosMenu, Pagina, Vecinos } from './datos'
export { ITEM, type Item } from './items'
export { MenuVR, type OpcionesMenu } from './menu_vr'
export { MENU } from './plano'
