// Encounters: fights and set pieces that take part in a stage's rules, and what characters share with them.
export { Apoyo, apoyo, apoyoActual, enCasco, type Grande, type OpcionesBala } from './apoyo'
export { crearBlanco, esBlanco } from './blanco'
export { aplicarPose, cargarAnim, cargarModelo, texturaChispa } from './cuerpo'
export { crearJefesEntrada } from './entrada'
export { forzarJefes, type OpcionesForzar } from './forzar'
export type { Daño, Golpe } from './golpes'
export { Jefe } from './jefe'
export { Jefes, jefesDe } from './jefes'
export type { Choque } from './mallas'
export type { TipoJefe } from './modulos'
export { type Capa, Motor } from './motor'
export * from './numeros'
export {
  type ClaseJefe,
  claseJefe,
  crearJefe,
  esJefe,
  type ModuloJefes,
  type Receta,
  TIPOS_JEFE,
} from './registro'
export type * from './tipos'
export * from './voces'
