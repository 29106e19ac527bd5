// Sounds at frames of a motion that the script plays on the player.
//
// Options: `-m` the motion, `-s` pairs of frame and effect, `-n` how many of them.
import { cada } from '../comun/sonoras'
import type { Actor } from '../comun/tipos_nivel'
import type { ActoresExtra } from './actores_extra'
import { lista, num } from './opciones'
import type { ActorExtra } from './tipos'

export class SonidoMovimiento implements ActorExtra {
  static readonly sonoras = { s: cada(2) }
  readonly objs = []
  private ultimo = -1
  private readonly motion: number
  private readonly pares: readonly [cuadro: number, efecto: number][]

  constructor(
    readonly E: ActoresExtra,
    readonly a: Actor,
  ) {
    this.motion = num(a, 'm', 0)
    const s = lista(a, 's')
    const n = Math.max(0, Math.min(num(a, 'n', 0), Math.floor(s.length / 2)))
    this.pares = Array.from({ length: n }, (_, i) => [s[2 * i], s[2 * i + 1]])
  }

  cuadro(): void {
    const m = this.E.ctx.accionOrvek?.()
    if (!m || m.accion !== this.motion) {
      this.ultimo = -1
      return
    }
    if (m.cuadro === this.ultimo) return
    // Backwards: the motion has begun anew.
    const desde = m.cuadro < this.ultimo ? -1 : this.ultimo
    this.ultimo = m.cuadro
    // A slow frame may have skipped the very one.
    const par = this.pares.find(([c]) => c > desde && c <= m.cuadro)
    if (par) this.E.sonido(par[1], this.E.jugador(), 'bomba')
  }
}
