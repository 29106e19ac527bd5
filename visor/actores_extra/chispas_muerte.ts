// Current runs through the player: arcs climb up and down his limbs.
//
// Option: `-t` its ticks; without end when it isn't above 0.
import type { Actor } from '../comun/tipos_nivel'
import { MM } from '../comun/unidades'
import type { ActoresExtra } from './actores_extra'
import { ANIME_SMOKE_LN1 } from './animes'
import { SE } from './constantes'
import { num, randU } from './opciones'
import type { ActorExtra } from './tipos'

/** Bones from one foot and from the other up over the back to a hand. */
const CADENAS = [
  [12, 11, 10, 0, 1, 2, 3, 4],
  [15, 14, 13, 0, 1, 7, 8, 9],
] as const
const HUESOS = 16
const ANCHO = 0.03 // m
const SUBE = [0, 10, 0]

interface Arco {
  cadena: readonly number[]
  i: number
  paso: 1 | -1
  de: number
  a: number
}

export class ChispasMuerte implements ActorExtra {
  static readonly efectos = [SE.DESCARGA]
  readonly objs = []
  private vida: number
  private zumba = 0
  private readonly arcos = CADENAS.map((cadena): Arco => ({ cadena, i: 0, paso: 1, de: 0, a: 1 }))

  constructor(
    readonly E: ActoresExtra,
    readonly a: Actor,
  ) {
    this.vida = num(a, 't', -1)
  }

  cuadro(): void {
    const { E } = this
    for (const x of this.arcos) {
      if (randU(2) === 0) trepar(x)
      const [p, q] = [E.hueso(x.cadena[x.de]), E.hueso(x.cadena[x.a])]
      if (p && q) E.plasma(p, q, 1, ANCHO)
    }
    if (randU(8) === 0) {
      const p = E.hueso(randU(HUESOS))
      if (p) E.chispas(p, (randU(512) + 1024) / 4096)
    }
    const h = E.hueso(randU(HUESOS))
    if (h) E.anime(ANIME_SMOKE_LN1, { pos: h.toArray().map(v => v / MM), speed: SUBE })
    if (--this.zumba < 0) {
      this.zumba = randU(4) + 5
      E.sonido(SE.DESCARGA)
    }
    if (this.vida > 0 && --this.vida === 0) E.matar(this)
  }
}

/** One link further; at an end it turns round. */
function trepar(x: Arco): void {
  x.de = x.a
  x.i += x.paso
  if (x.i >= x.cadena.length) {
    x.i = x.cadena.length - 2
    x.paso = -1
  } else if (x.i < 0) {
    x.i = 1
    x.paso = 1
  }
  x.a = x.i
}
