// Stands in for scenes that the engine doesn't play itself: their time passes, then the script goes on.
import { FPS } from '../comun/unidades'
import type { ActorEscena } from './boton'

/** Frames of a type that the table doesn't know. */
const SIN_FILA = 150

interface Pendiente {
  actor: ActorEscena
  op: { alTerminar(actor: ActorEscena): void }
  /** Seconds: waited, and in all. */
  t: number
  dur: number
}

export class EscenaPendiente {
  lista: Pendiente[] = []

  /** `duraciones`: frames of each actor type. */
  constructor(readonly duraciones: Readonly<Record<string, number>> = {}) {}

  get activo(): boolean {
    return this.lista.length > 0
  }

  iniciar(actor: ActorEscena, op: Pendiente['op']): true {
    const dur = (this.duraciones[actor.tipo ?? ''] ?? SIN_FILA) / FPS
    this.lista.push({ actor, op, t: 0, dur })
    return true
  }

  actualizar(dt: number): void {
    if (!this.activo) return
    for (const p of [...this.lista]) {
      p.t += dt
      // An earlier one may have ended them all.
      if (p.t < p.dur || !this.lista.includes(p)) continue
      this.lista.splice(this.lista.indexOf(p), 1)
      p.op.alTerminar(p.actor)
    }
  }

  cortar(): void {
    this.lista = []
  }
}
