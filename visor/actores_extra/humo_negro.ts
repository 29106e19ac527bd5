// Black smoke from up to four places (`-p`), each in its own tick.
import type { Actor } from '../comun/tipos_nivel'
import type { ActoresExtra } from './actores_extra'
import { ANIME_HUMO_NEGRO } from './animes'
import { vecs } from './opciones'
import type { ActorExtra } from './tipos'

const MAXIMO = 4
const CADA = 8

export class HumoNegro implements ActorExtra {
  readonly objs = []
  private t = 0
  private readonly puntos: number[][]

  constructor(
    readonly E: ActoresExtra,
    readonly a: Actor,
  ) {
    this.puntos = vecs(a, 'p').slice(0, MAXIMO)
  }

  cuadro(): void {
    const { puntos } = this
    // Spreads the places over the 8 ticks: four of them smoke at ticks 0, 2, 4, 6, two at 0 and 4.
    // Without places this is Infinity, but then the loop below doesn't run.
    const paso = Math.trunc(CADA / puntos.length)
    for (let i = 0; i < puntos.length; i++)
      if (this.t % CADA === i * paso) this.E.anime(ANIME_HUMO_NEGRO, { pos: puntos[i] })
    this.t++
  }
}
