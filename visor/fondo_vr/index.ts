// The moving picture behind the challenge rooms and their menus.
export { COLORES, SECUENCIA, TINTE } from './animacion'
export { FondoVR, type OpcionesFondo } from './fondo_vr'
