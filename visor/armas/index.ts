// What the player fires, throws, places and launches in a stage.
export { Armas } from './armas'
export * from './constantes'
export { LUCES } from './explosion'
export type * from './tipos'
