// The moving parts of a stage: doors, lifts, electric current, warning lamps, sky and ripples. Owns the manager of
// the props.
export type { Ascensor } from './ascensores'
export type { Vida } from './corriente'
export { Dinamicos, SONORAS_DINAMICOS, TIPOS_DINAMICOS, type TipoDinamico } from './dinamicos'
export { cajaPropia, numero, numeros, procDe } from './opciones'
export type { BotonMenu, MenuAscensor } from './panel_ascensor'
export type { Puerta } from './puertas'
export type { Imagen, LineaTelop } from './telop'
export type * from './tipos'
