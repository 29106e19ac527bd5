// The reward after a fight: life fills step by step, then its maximum climbs.
import { VIDA_LLENA } from '../comun/equipo'
import { FPS } from '../comun/unidades'
import { type ActorEscena, MAX_CUADRO, numeroDe } from './boton'

const SE_VIDA = 126
/** Frames between two sounds. */
const CADA = 12

export interface OpcionesVida {
  vida(): number
  setVida(v: number): void
  max(): number
  setMax(v: number): void
  se(id: number): void
  alTerminar(actor: ActorEscena): void
}

export class LifeUp {
  activo = false
  actor: ActorEscena | null = null
  op: OpcionesVida | null = null
  /** What the maximum is to become. */
  max: number = VIDA_LLENA
  paso = 8
  pasoMax = 8
  /** Life still to add. */
  resta = 0
  t = 0
  acum = 0

  iniciar(actor: ActorEscena, op: OpcionesVida): true {
    Object.assign(this, { actor, op, activo: true, t: 0, acum: 0 })
    this.max = numeroDe(actor, 'm', VIDA_LLENA)
    // A step of nothing would never arrive.
    this.paso = this.pasoMax = Math.max(1, numeroDe(actor, 'c', 8))
    this.resta = numeroDe(actor, 'l', Math.max(0, this.max - op.vida()))
    return true
  }

  actualizar(dt: number): void {
    if (!this.activo) return
    this.acum += Math.min(dt, MAX_CUADRO) * FPS
    for (; this.acum >= 1 && this.activo; this.acum--) this.cuadro()
  }

  /** One frame. */
  cuadro(): void {
    const { op, actor } = this
    if (!op) return
    let tope = op.max()
    let vida = op.vida()
    if (this.resta <= 0) tope = Math.min(this.max, tope + this.pasoMax)
    this.paso = Math.min(this.paso, Math.max(0, this.resta))
    vida = Math.min(vida + this.paso, this.max)
    this.resta -= this.paso
    tope = Math.max(tope, vida)
    op.setMax(tope)
    op.setVida(vida)
    if (++this.t >= CADA) {
      this.t -= CADA
      op.se(SE_VIDA)
    }
    // A maximum that stands at its target from the beginning doesn't end it: he may still be wounded.
    if (tope !== this.max || (this.resta > 0 && vida < this.max)) return
    this.cortar()
    if (actor) op.alTerminar(actor)
  }

  cortar(): void {
    this.activo = false
    this.op = null
  }
}
