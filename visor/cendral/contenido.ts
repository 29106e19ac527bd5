// What else rooms may bring: several variants of one room, motions of their own, somebody who has to be found out. Each
// part may be missing; a room then runs without it.
import type { Vector3 } from 'three'
import type { Registro } from '../comun/leer'
import type { Guardia } from '../juego'
import type { ActorSala } from './actor_sala'
import type { Cendral } from './cendral'

export interface ContenidoSalas {
  /** Chooses one of a room's variants: answers the level record to be built, without changing the one it gets. */
  variante?(c: Cendral, datos: Registro, cual: string | undefined): Registro
  /** Gets the motions that missions need beyond the common ones. */
  movimientos?(c: Cendral): Promise<void>
  /** Types of actors that it makes itself: the stage loader never sees them. */
  tipos?: ReadonlySet<string>
  /** All of the room stands; `actores` are those of its own types. */
  armar?(c: Cendral, actores: readonly ActorSala[]): Promise<void> | void
  /** With each tick of play, after the room's traps. */
  cuadro?(c: Cendral): void
  /** True when a message was for it. */
  mensaje?(c: Cendral, a: number, que: number, resto: readonly number[]): boolean
  /** The player stands at the open goal. True when it has decided what that means; else the room is cleared. */
  meta?(c: Cendral): boolean
  /** A blow of the player, for things that are no guards. */
  golpe?(c: Cendral, p: Vector3, frente: Vector3, modo: number): void
  huella?(c: Cendral, g: Guardia, pie: 1 | 2): void
  /** The room goes. */
  soltar?(c: Cendral): void
}
