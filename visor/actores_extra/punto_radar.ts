// Points on the radar: a place that the script marks, and an item.
//
// Options: `-p` the place; for an item `-m`: seen with the mine detector in hand only.
import type { Vector3 } from 'three'
import type { Actor } from '../comun/tipos_nivel'
import type { ActoresExtra } from './actores_extra'
import { LAMP, MSG } from './constantes'
import { lugarDe, v3, vecs } from './opciones'
import type { ActorExtra } from './tipos'

export class PuntoRadar implements ActorExtra {
  readonly objs = []
  private visible = true
  protected p: Vector3

  constructor(
    readonly E: ActoresExtra,
    readonly a: Actor,
  ) {
    this.p = v3(lugarDe(a))
  }

  mensaje(h: number): void {
    if (h === MSG.KILL) this.E.matar(this)
    else if (h === LAMP.ON || h === LAMP.OFF) this.visible = h === LAMP.ON
  }

  protected seVe(): boolean {
    return this.visible
  }

  radar(): Vector3 | null {
    return this.seVe() ? this.p : null
  }
}

export class PuntoItem extends PuntoRadar {
  constructor(E: ActoresExtra, a: Actor) {
    super(E, a)
    const [p] = vecs(a, 'p')
    if (p) this.p = v3(p)
  }

  protected override seVe(): boolean {
    return !this.a.opts.m || this.E.ctx.detectorMinas?.() === true
  }
}
