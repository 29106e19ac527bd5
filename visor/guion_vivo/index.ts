// The live interpreter of a stage's script, the names that it shares with the engine, and default handlers for
// what it asks of the page.
export { strcode } from '../comun/hash'
export { resolver } from './actores'
export { elegirDispositivos, mapasVisibles, procsDeComandantes } from './dispositivos'
export { type DesenfoqueGuion, type EfectosGuion, efectosPorDefecto, type OpcionesEfectos } from './efectos'
export { ordenCamara } from './escena'
export { GuionVivo } from './guion_vivo'
export {
  type AscensorVivo,
  type ContextoMensajes,
  type GuardiaGuion,
  type ManejadorMensajes,
  manejadorMensajes,
  type PuertaGuion,
  paredDinamica,
  type SonidoGuion,
  sonidoPorDefecto,
} from './manejadores'
export {
  ASCENSOR,
  ascensorConGuardia,
  CONDICION,
  dirDesdeYaw,
  ESTADO,
  H,
  PAD,
  TIPOS_EFECTO,
  TIPOS_SENSOR,
  TIPOS_VISOR,
  type TipoSensor,
} from './nombres'
export type { PartidaGuion } from './partida'
export type * from './tipos'
export { estadoOrvek } from './trampas'
