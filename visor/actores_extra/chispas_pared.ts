// A damaged wall: arcs, sparks and smoke.
//
// Options: `-b` the two ends of its foot, `-h` its height in mm.
import type { Actor, Punto3 } from '../comun/tipos_nivel'
import type { ActoresExtra } from './actores_extra'
import { ANIME_SMOKE_LN1 } from './animes'
import { MSG, SE } from './constantes'
import { num, randU, v3, vecs } from './opciones'
import type { ActorExtra } from './tipos'

const SUBE = [0, 10, 0]

export class ChispasPared implements ActorExtra {
  static readonly efectos = [SE.ELECTRICO]
  readonly objs = []
  private va = false
  private readonly extremos: [Punto3, Punto3]
  private readonly alto: number

  constructor(
    readonly E: ActoresExtra,
    readonly a: Actor,
  ) {
    const [b0 = [0, 0, 0], b1 = b0] = vecs(a, 'b')
    this.extremos = [b0, b1]
    this.alto = num(a, 'h', 0)
  }

  mensaje(h: number): void {
    if (h === MSG.EMPIEZA) this.va = true
    else if (h === MSG.PARA) this.va = false
  }

  cuadro(): void {
    if (!this.va) return
    const { E } = this
    const p = this.punto()
    if (randU(32) === 0) {
      E.plasma(v3(p), v3(this.punto()), 4)
      E.sonido(SE.ELECTRICO, v3(p))
    }
    if (randU(64) === 0) E.chispas(v3(p), (randU(256) + 1024) / 4096)
    if (randU(8) === 0) E.anime(ANIME_SMOKE_LN1, { pos: p, speed: SUBE })
  }

  private punto(): Punto3 {
    const [a, b] = this.extremos
    const r = randU(256)
    return [
      a[0] + (((b[0] - a[0]) * r) >> 8),
      a[1] + ((this.alto * randU(256)) >> 8),
      a[2] + (((b[2] - a[2]) * r) >> 8),
    ]
  }
}
