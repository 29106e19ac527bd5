// Scripted scenes: the player, its files, and chains of them.
export { cargarCadenas, leerPaso, type OpcionesPasos, reproducirPasos } from './cadenas'
export type * from './datos'
export { BLOQUE, CAMARA, VERSION } from './datos'
export { Demo } from './demo'
export type * from './tipos'
