// Challenge rooms: the mode's runner.
export { type ActorSala, leerActorSala, numerosDe, opcionN } from './actor_sala'
export { enMetros, girar, sinColision } from './actores'
export { Cendral } from './cendral'
export type { ContenidoSalas } from './contenido'
export type { ContextoCendral, Sucesos, Toma } from './tipos'
