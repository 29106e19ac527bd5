// Scripted scenes: the player, its files, and chains of them.
export { cargarCadenas, leerPaso, type OpcionesPasos, reproducirPasos } from './cadenas'
export type * from './datos'
export { BLOQUE, CAMARA, VERSION } from './datos'
export { Demo } from './demo'
export { ALTO_PROY, ASPECTO } from './encuadre'
export { prepararMateriales } from './materiales'
export { SIGNO_ROLL } from './pose'
export type * from './tipos'
