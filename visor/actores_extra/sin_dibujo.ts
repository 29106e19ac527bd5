// Actors that a stage names although there is nothing to see or to do. Messages to them go on to whoever comes
// after the props.
import type { Actor } from '../comun/tipos_nivel'
import type { ActoresExtra } from './actores_extra'
import type { ActorExtra } from './tipos'

export class SinDibujo implements ActorExtra {
  readonly objs = []

  constructor(
    readonly E: ActoresExtra,
    readonly a: Actor,
  ) {}
}
