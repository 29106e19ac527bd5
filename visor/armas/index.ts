// What the player fires, throws, places and launches in a stage.
export { Armas } from './armas'
export * from './constantes'
export type * from './tipos'
