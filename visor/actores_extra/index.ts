// The props of a stage that come alive: what breaks, blinks, burns, flies. Their manager, and what a new kind
// of prop is built from.
export { ActoresExtra } from './actores_extra'
export * from './animes'
export { CLASES, sumarClases, TIPOS_EXTRA, type TipoExtra } from './clases'
export * from './consola'
export * from './constantes'
export { cambiarModelo, modelo } from './modelo'
export { mallaInvisible } from './muros'
export * from './opciones'
export { modeloDeNivel } from './rompible'
export type * from './tipos'
export { extrasVivos, golpeBalaExtras, golpeCajaExtras, homingExtras } from './vivos'
