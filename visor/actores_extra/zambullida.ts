// The cloud of bubbles about somebody who has just dived in.
import { type Sprite, Vector3 } from 'three'
import type { Actor, Punto3 } from '../comun/tipos_nivel'
import { MM } from '../comun/unidades'
import type { ActoresExtra } from './actores_extra'
import { MODO, ponerColor, sprite } from './consola'
import { randS, randU } from './opciones'
import type { ActorExtra } from './tipos'

const CABEZA = 6
const DURA = 48 // ticks

interface Grupo {
  tex: string
  n: number
  /** Moves bubble `i` by one tick. `c`: the current. */
  mover: (p: Punto3, i: number, c: Punto3) => void
  /** Half its side after `t` ticks, mm. */
  lado: (t: number) => number
}

/** Small ones rise at speeds of their own, and follow the current less the larger `peso` is. */
const chicas =
  (peso: number, frena: number): Grupo['mover'] =>
  (p, i, c) => {
    // With peso 24, bubble 0 takes 1/24 of the sideways current and bubble 15 takes 1/39. The rise
    // is i >> frena: 0 to 15 mm a tick when frena is 0, but 0 to 7 when it is 1.
    p[0] += randS(4) + Math.trunc(c[0] / (i + peso))
    p[1] += c[1] + (i >> frena)
    p[2] += randS(4) + Math.trunc(c[2] / (i + peso))
  }
const mitad = (t: number) => (t >> 1) + 20

const GRUPOS: readonly Grupo[] = [
  {
    tex: 'awa_s',
    n: 4,
    mover(p, _, c) {
      p[0] += randS(4) + (c[0] >> 5)
      p[1] += randU(2) + 3 + c[1]
      p[2] += randS(4) + (c[2] >> 5)
    },
    lado: t => t + 10,
  },
  { tex: 'awa_2', n: 16, mover: chicas(24, 0), lado: mitad },
  { tex: 'awa_3', n: 16, mover: chicas(16, 1), lado: mitad },
]

export class Zambullida implements ActorExtra {
  readonly objs: Sprite[] = []
  private t = 0
  /**
   * A downward pull that soon dies: the truncation in cuadro takes -3 to -2, to -1 and then to 0,
   * so from the fourth tick on only the bubbles' own rise is left.
   */
  private readonly corriente: Punto3 = [0, -3, 0]
  private readonly centro = new Vector3()
  private readonly grupos = GRUPOS.map(g => ({
    ...g,
    s: [] as Sprite[],
    p: Array.from({ length: g.n }, (): Punto3 => [randS(32), randS(32), randU(32) + 50]),
  }))

  constructor(
    readonly E: ActoresExtra,
    readonly a: Actor,
  ) {}

  iniciar(): void {
    const { E, centro } = this
    const cabeza = E.hueso(CABEZA)
    // Copied once, so the cloud stays where the head was at the start. Without the bone the centre
    // stays at the origin.
    if (cabeza) centro.copy(cabeza)
    for (const g of this.grupos)
      for (let i = 0; i < g.n; i++) {
        const s = sprite(E.tex(g.tex), MODO.cuarto, [255, 255, 255], 20, 20)
        s.position.copy(centro).addScaledVector(v.fromArray(g.p[i]), MM)
        g.s.push(s)
        this.objs.push(E.agregar(s))
      }
  }

  cuadro(): void {
    if (++this.t >= DURA) {
      this.E.matar(this)
      return
    }
    const { t, corriente, centro } = this
    // t runs from 1 to 47 here, since the 48th call ends the cloud. The grey falls from 249 at t =
    // 1 through 127 at t = 24 to 5 at t = 47.
    const c = Math.trunc(((DURA - t) * 255) / DURA)
    for (const g of this.grupos) {
      const lado = 2 * g.lado(t) * MM
      g.s.forEach((s, i) => {
        g.mover(g.p[i], i, corriente)
        s.position.copy(centro).addScaledVector(v.fromArray(g.p[i]), MM)
        s.scale.set(lado, lado, 1)
        ponerColor(s.material, [c, c, c])
      })
    }
    // Slowed only after the loop, so that every bubble of a tick meets the same current.
    for (let k = 0; k < 3; k++) corriente[k] = Math.trunc((corriente[k] * 15) / 16)
  }
}

const v = new Vector3()
