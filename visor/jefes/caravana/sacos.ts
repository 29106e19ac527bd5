// Sacks of salt that the player throws over the tailgate: each falls into its lane, and the road carries it away
// under the wheels of whoever drives there.
import {
  type ActorJeep,
  Blanco,
  LADO,
  P,
  powerTarget,
  type Sistema,
  T,
  trunc,
  V3,
} from '../persecucion/jeep_base'
import { SACO } from './camion'
import { CAMINO, CARRILES, mm, PLATAFORMA } from './medidas'

const MEDIO = V3(mm(0.45), mm(0.3), mm(0.45))
const LEJOS = mm(-60)
/** Steps of its flight. */
const VUELO = 11

export class Saco implements ActorJeep {
  readonly p = V3()
  readonly blanco: Blanco
  /** On its way: in the air or on the road. */
  suelto = false
  /** Heap that it came from: its lane. */
  monton = 0
  private t = 0

  constructor(
    readonly sis: Sistema,
    private readonly alReventar: (s: Saco) => void,
  ) {
    this.blanco = new Blanco(sis, T.AVAIL, LADO.ORVEK, MEDIO)
  }

  get vuela(): boolean {
    return this.t < VUELO
  }
  echar(monton: number): void {
    this.suelto = true
    this.monton = monton
    this.t = 0
    this.blanco.power(P.ONCE, 1, SACO, 0)
  }

  act(): void {
    if (!this.suelto) return
    const { p, sis, blanco } = this
    const k = Math.min(1, ++this.t / VUELO)
    const x = mm(CARRILES[this.monton])
    p.x = trunc(x * (0.45 + 0.55 * k))
    p.y = trunc(mm(0.7) * (1 - k) + mm(CAMINO + 0.3) * k + mm(1.2) * k * (1 - k))
    // In the air it still has some of the truck's speed.
    p.z = this.t === 1 ? mm(PLATAFORMA.cola - 0.5) : p.z + trunc(sis.pos.z * k)
    blanco.mover(p)
    if (powerTarget(sis, blanco) > 0) {
      this.suelto = false
      this.alReventar(this)
    } else if (p.z < LEJOS) this.suelto = false
  }

  destruir(): void {
    this.blanco.liberar()
  }
}
