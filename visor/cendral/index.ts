// Challenge rooms: the mode's runner.
export { Cendral } from './cendral'
export type { ContenidoSalas } from './contenido'
export type { ContextoCendral, Sucesos, Toma } from './tipos'
