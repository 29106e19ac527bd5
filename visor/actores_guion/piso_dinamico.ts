// An unseen floor between four points (`-p`) for as long as the script wants it.
import { Group } from 'three'
import { type ActorExtra, type ActoresExtra, MSG, vecs } from '../actores_extra'
import type { Actor } from '../comun/tipos_nivel'
import { MM } from '../comun/unidades'
import { type Esquina, sueloInvisible } from './suelo'

export class PisoDinamico implements ActorExtra {
  readonly objs: Group[] = []
  muerto?: boolean

  constructor(
    readonly E: ActoresExtra,
    readonly a: Actor,
  ) {}

  iniciar(): void {
    const { E, a } = this
    const [p, q, r, s] = vecs(a, 'p').map(([x, y, z]): Esquina => [x * MM, y * MM, z * MM])
    if (!s) {
      this.muerto = true
      return
    }
    const g = new Group()
    g.userData.actor = { tipo: 'DYNFLOOR', nombre: a.nombre }
    g.add(sueloInvisible([p, q, r, s]))
    this.objs.push(E.agregar(g))
    E.ctx.alCambiar?.()
  }

  mensaje(h: number): void {
    if (h === MSG.OFF2) this.E.matar(this)
  }

  morir(): void {
    // Out of the stage before its floors are gathered anew.
    for (const o of this.objs) o.removeFromParent()
    this.E.ctx.alCambiar?.()
  }
}
