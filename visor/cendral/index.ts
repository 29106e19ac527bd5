// Challenge rooms: the mode's runner.
export { Cendral } from './cendral'
export type { ContextoCendral, Sucesos, Toma } from './tipos'
