// A campaign: its memory, its saves, and its way from stage to stage.
export {
  BASE,
  FORMATO,
  G_BYTES,
  HISTORIAL,
  IT_TIMERBOMB,
  L_BYTES,
  L_RESTAURA,
  LV,
  RANURA_AUTO,
  RANURAS,
  type Ranura,
  SIGLAS_NIVEL,
  VAR,
  VERSION,
} from './constantes'
export { ENGANCHE, engancharVocast } from './enganches'
export { Ensayo } from './ensayo'
export { ENLACE } from './inventario'
export { claveActor, claveItem } from './items'
export { type OpcionesPartida, Partida, strcode } from './partida'
export { type Edicion, plenar } from './plenar'
export type { Rango } from './rango'
export { ALMACEN, claveRanura } from './ranuras'
export type { Extra, Guardada, Resumen } from './registro'
export { leerSesion } from './sesion'
export { AREAS, cargarTablas, leerTablas, RANGOS, VARS_BRIEFING } from './tablas'
