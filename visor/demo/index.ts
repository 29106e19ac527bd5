// Scripted scenes: the player, its files, and chains of them.
export type * from './datos'
export { BLOQUE, CAMARA, VERSION } from './datos'
export { Demo } from './demo'
export type * from './tipos'
