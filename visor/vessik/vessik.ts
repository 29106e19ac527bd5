// How the player strikes in another body: with a blade from near, with a ray a little further. A guard in reach draws
// both to himself; where there is none they meet whatever a bullet would.
import { Vector3 } from 'three'
import { RUIDO } from '../comun/ruidos'
import { type Guardia, type Juego, MODO } from '../juego'

export type Ataque = 'espada' | 'rayo'

/** Motions of the player's set: the blade has the places of his punches, the ray that of a shot. */
export const GESTO = { espada: 35, reves: 34, rayo: 47 } as const

interface Golpe {
  /** Ticks from the press until it lands, until the next one may begin, and in all. */
  pega: number
  sigue: number
  dura: number
  /** Reach ahead and to each side, m. */
  lejos: number
  lado: number
  daño: number
  /** It throws people down, too. */
  derriba: boolean
  se: number
  ruido: number
}

const GOLPE: Readonly<Record<Ataque, Golpe>> = {
  espada: {
    ...{ pega: 6, sigue: 12, dura: 20, lejos: 1.6, lado: 0.9 },
    ...{ daño: 192, derriba: false, se: 56, ruido: RUIDO.GOLPE },
  },
  rayo: {
    ...{ pega: 5, sigue: 24, dura: 24, lejos: 3, lado: 0.7 },
    ...{ daño: 64, derriba: true, se: 59, ruido: RUIDO.LEVE },
  },
}
/** Ticks for which one is heard. */
const SUENA = 2
const PECHO = 1.2
const TENDIDO = 2
/** Whoever got no nearer to its reach has met something, m. */
const AIRE = 0.01

export interface ContextoVessik {
  juego(): Juego | null
  /** Where it aims now: origin and unit direction. Read at once. */
  mira(que: Ataque): { o: Vector3; d: Vector3 }
  /** Sends a blow on as a bullet of this range, for all that isn't a guard; moves `hasta` to where it ended. */
  alcanzar(o: Vector3, d: Vector3, lejos: number, daño: number, hasta: Vector3): void
  /** Encounters ask what they are hit with; null: with nothing any more. */
  golpeando(que: Ataque | null): void
  se(id: number, p: Vector3): void
  /** A blow has begun: somebody stands there, and the player turns to him. */
  girar(rumbo: number): void
  /** It has landed; `dio`: on something. */
  alPegar(que: Ataque, hasta: Vector3, dio: boolean): void
}

const frente = new Vector3()
const hasta = new Vector3()

export class Vessik {
  /** The blow that is under way, and its tick. */
  que: Ataque | null = null
  t = 0
  /** The blade comes from the other side: in a row of cuts it does so by turns. */
  reves = false
  /** Pressed meanwhile. */
  private luego: Ataque | null = null

  constructor(private readonly ctx: ContextoVessik) {}

  /** The button goes down. */
  atacar(que: Ataque, reves = false): void {
    const J = this.ctx.juego()
    if (!J || J.muerto || J.ov.reac || J.orvekBloqueado() || J.postura() === TENDIDO) return
    if (this.que) {
      this.luego = que
      return
    }
    this.que = que
    this.t = 0
    this.reves = que === 'espada' && reves
    const g = this.quien(J, que)
    if (!g) return
    const p = J.ctx.rig.position
    this.ctx.girar(Math.atan2(p.x - g.o.position.x, p.z - g.o.position.z))
  }

  /** Motion that its body shows now; null when its hands rest, as they do before each blow: it begins anew then. */
  get gesto(): number | null {
    return this.que && this.t > 0 ? GESTO[this.reves ? 'reves' : this.que] : null
  }

  /** One tick. */
  cuadro(): void {
    const { que, luego } = this
    const J = this.ctx.juego()
    if (!que) return
    // Whoever is hit drops what he is at.
    if (!J || J.muerto || J.ov.reac) {
      this.soltar()
      return
    }
    const { pega, sigue, dura } = GOLPE[que]
    this.t++
    if (this.t === pega) this.pegar(J, que)
    if (this.t < (luego ? sigue : dura)) return
    this.soltar()
    if (luego) this.atacar(luego, !this.reves)
  }

  soltar(): void {
    this.que = this.luego = null
    this.t = 0
  }

  private quien(J: Juego, que: Ataque): Guardia | null {
    const { lejos, lado } = GOLPE[que]
    frente.copy(this.ctx.mira(que).d).setY(0).normalize()
    return J.guardiaGolpe(J.ctx.rig.position, frente, 0, lejos, lado)
  }

  private pegar(J: Juego, que: Ataque): void {
    const { ctx } = this
    const { lejos, daño, derriba, se, ruido } = GOLPE[que]
    const { position } = J.ctx.rig
    ctx.se(se, position)
    J.setRuido(ruido, SUENA, position)
    const g = this.quien(J, que)
    let dio = g !== null
    ctx.golpeando(que)
    try {
      if (g) {
        hasta.copy(g.o.position).y += PECHO
        J.dañar(g, daño, MODO.bala)
        if (derriba) J.dañar(g, 1, MODO.patada)
      } else {
        const { o, d } = ctx.mira(que)
        ctx.alcanzar(o, d, lejos, daño, hasta.copy(o).addScaledVector(d, lejos))
        dio = Math.abs(hasta.distanceTo(o) - lejos) > AIRE
      }
      J.golpeObjeto?.(position, frente, MODO.puño)
    } finally {
      ctx.golpeando(null)
    }
    ctx.alPegar(que, hasta, dio)
  }
}
