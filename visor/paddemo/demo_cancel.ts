// Lets the player leave a scene that has a voice: the voice stops, the picture goes black, the script goes on.
import { FPS } from '../comun/unidades'
import { type ActorEscena, MAX_CUADRO, numeroDe } from './boton'

/** Where the fade is black. */
const NEGRO = 256

export interface OpcionesCancelar {
  /** Cuts the voice without its end procedure. */
  cancelar(): void
  /** Fades to black within so many frames. */
  fundido(cuadros: number): void
  vozSonando(): boolean
  alTerminar(actor: ActorEscena): void
}

export class DemoCancel {
  activo = false
  actor: ActorEscena | null = null
  op: OpcionesCancelar | null = null
  /** Buttons that count. */
  mascara = 0xffff
  /** Of the fade, a frame. */
  paso = 8
  fase: 'espera' | 'fundido' = 'espera'
  timer = 0
  acum = 0
  /** −1 before the first reading: a button that was held already doesn't count. */
  antes = -1

  iniciar(actor: ActorEscena, op: OpcionesCancelar): true {
    Object.assign(this, { actor, op, activo: true, fase: 'espera', timer: 0, acum: 0, antes: -1 })
    this.mascara = numeroDe(actor, 'm', 0xffff)
    this.paso = Math.max(1, numeroDe(actor, 's', 8))
    return true
  }

  /** `botones`: the word of what is held now. */
  actualizar(dt: number, botones: number): void {
    if (!this.activo || !this.op) return
    const nuevos = this.antes < 0 ? 0 : botones & ~this.antes
    this.antes = botones
    if (this.fase === 'espera') {
      if (!(nuevos & this.mascara)) return
      this.fase = 'fundido'
      this.op.cancelar()
      this.op.fundido(Math.ceil(NEGRO / this.paso))
      return
    }
    this.acum += Math.min(dt, MAX_CUADRO) * FPS
    for (; this.acum >= 1; this.acum--) this.timer += this.paso
    if (this.timer <= NEGRO || this.op.vozSonando()) return
    const { op, actor } = this
    this.cortar()
    if (actor) op.alTerminar(actor)
  }

  cortar(): void {
    this.activo = false
    this.op = null
  }
}
