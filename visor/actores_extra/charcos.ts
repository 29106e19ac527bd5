// Pools on a floor: up to sixteen that lie there, or one that spreads.
//
// Options: `-p` places, `-d` turns, `-s` half their sides in mm, `-c` colour, `-u` how they blend. A pool that
// spreads also has `-t`, its ticks.

import { Vector3 } from 'three'
import type { Actor, Punto3 } from '../comun/tipos_nivel'
import { MM } from '../comun/unidades'
import type { ActoresExtra } from './actores_extra'
import { type ColorConsola, mallaQuads, materialDeConsola, type Quads } from './consola'
import { eulerYXZ, giroDe, lista, lugarDe, num, v3, vecs } from './opciones'
import type { ActorExtra } from './tipos'

const MAXIMO = 16
const LEVANTA = 0.003 // m
/** Corners of a pool, in the order of a quad. */
const ESQUINAS = [
  [1, 1],
  [-1, 1],
  [1, -1],
  [-1, -1],
] as const

function malla(E: ActoresExtra, a: Actor, n: number): Quads {
  const [r = 0, g = 0, b = 0] = lista(a, 'c')
  const color: ColorConsola = [r, g, b]
  return mallaQuads(
    n,
    materialDeConsola(E.tex('ketchap_grey'), num(a, 'u', 0) & 3, color, { unaCara: true, subir: 4 }),
  )
}

const v = new Vector3()

/** `s`: half its side, mm. */
function tender(q: Quads, i: number, p: Punto3, d: Punto3, s: number): void {
  const giro = eulerYXZ(...d)
  const centro = v3(p)
  ESQUINAS.forEach(([x, z], k) => {
    v.set(x * s * MM, 0, z * s * MM)
      .applyQuaternion(giro)
      .add(centro)
    v.y += LEVANTA
    v.toArray(q.pos, i * 12 + k * 3)
  })
}

/** They lie still: what is off the screen isn't drawn. */
function asentar(q: Quads): void {
  q.mover()
  q.geometry.computeBoundingSphere()
  q.frustumCulled = true
}

export class Charcos implements ActorExtra {
  readonly objs: Quads[] = []
  muerto?: boolean

  constructor(
    readonly E: ActoresExtra,
    readonly a: Actor,
  ) {}

  iniciar(): void {
    const { E, a } = this
    const lugares = vecs(a, 'p').slice(0, MAXIMO)
    if (!lugares.length) {
      this.muerto = true
      return
    }
    const [giros, lados] = [vecs(a, 'd'), lista(a, 's')]
    const q = malla(E, a, lugares.length)
    lugares.forEach((p, i) => {
      tender(q, i, p, giros[i] ?? [0, 0, 0], lados[i] ?? 0)
    })
    asentar(q)
    this.objs.push(E.agregar(q))
  }
}

export class CharcoQueCrece implements ActorExtra {
  readonly objs: Quads[] = []
  private t = 0
  private readonly lado: number
  private readonly dura: number

  constructor(
    readonly E: ActoresExtra,
    readonly a: Actor,
  ) {
    this.lado = num(a, 's', 0)
    this.dura = Math.max(1, num(a, 't', 1))
  }

  iniciar(): void {
    this.objs.push(this.E.agregar(malla(this.E, this.a, 1)))
  }

  cuadro(): void {
    if (this.t >= this.dura) return
    this.t = Math.min(this.dura, this.t + 1)
    const [q] = this.objs
    tender(q, 0, lugarDe(this.a), giroDe(this.a), Math.trunc((this.lado * this.t) / this.dura))
    q.mover()
    if (this.t >= this.dura) asentar(q)
  }
}
