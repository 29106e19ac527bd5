// A sound at a place, again and again.
//
// Options: `-n` effect, `-i` ticks between two plays, `-c` how many of them (0: without end), `-s` not 0: from the
// start. `-t` is how it carries: 0 only as far as `-r` mm, 4 as far as a blast, else by the effect's own law.
import type { Vector3 } from 'three'
import { todas } from '../comun/sonoras'
import type { Actor } from '../comun/tipos_nivel'
import { MM } from '../comun/unidades'
import type { ActoresExtra } from './actores_extra'
import { MSG } from './constantes'
import { lugarDe, num, v3 } from './opciones'
import type { ActorExtra } from './tipos'

const MODO = { cerca: 0, bomba: 4 } as const

export class SonidoAmbiente implements ActorExtra {
  static readonly sonoras = { n: todas }
  readonly objs = []
  private readonly p: Vector3 | null
  private va: boolean
  private quedan: number
  private t = 0

  constructor(
    readonly E: ActoresExtra,
    readonly a: Actor,
  ) {
    // What a script makes without a place is heard everywhere.
    this.p = a.guion && !a.opts.p ? null : v3(lugarDe(a))
    this.va = num(a, 's', 0) !== 0
    this.quedan = this.veces()
  }

  /** −1: without end. */
  private veces(): number {
    const n = num(this.a, 'c', 0)
    return n > 0 ? n : -1
  }

  mensaje(h: number): void {
    if (h === MSG.ENV_PARA) this.va = false
    if (h !== MSG.ENV_EMPIEZA) return
    this.va = true
    this.quedan = this.veces()
    this.t = 0
  }

  cuadro(): void {
    if (!this.va) return
    if (this.t <= 0) {
      this.tocar()
      if (this.quedan > 0 && --this.quedan === 0) {
        this.va = false
        return
      }
      this.t = num(this.a, 'i', 0)
    }
    this.t--
  }

  private tocar(): void {
    const { E, a, p } = this
    const modo = num(a, 't', 0)
    const radio = num(a, 'r', 0) * MM
    const j = E.jugador()
    if (modo === MODO.cerca && radio > 0 && j && p && j.distanceTo(p) > radio) return
    E.sonido(num(a, 'n', 0), p, modo === MODO.bomba ? 'bomba' : undefined)
  }
}
