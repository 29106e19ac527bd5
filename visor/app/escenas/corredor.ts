// Runs a chain of scenes over the game: puts the game away, plays, and gives everything back as it was, whatever
// happened meanwhile. What there is to put away stands in `apartar.ts`.
import { mensajeDe, registrarError } from '../../comun/registro'
import { type Demo, type OpcionesPasos, type PasoCadena, reproducirPasos } from '../../demo'

/** Puts one thing of the game away and answers how it comes back. */
export type Apartar = (pasos: readonly PasoCadena[]) => () => void

export interface ContextoCorredor {
  demo: Demo
  /** In this order; they come back in the opposite one. */
  apartar: readonly Apartar[]
  /** Plays a radio call between two scenes. */
  radio(paso: PasoCadena): Promise<void>
  /** Ends that call. */
  colgar(): void
  /** The level script waits for scenes that it has named. */
  terminadas(pasos: readonly PasoCadena[]): void
}

export interface OpcionesCorrer {
  /** Stages whose scenes are drawn in the loaded one. */
  enEscena?: OpcionesPasos['enEscena']
  /** Shown for its own sake: the script hears nothing of it. */
  galeria?: boolean
}

export class Corredor {
  /** Counts chains: what is left of one that was stopped isn't played. */
  private turno = 0
  activo = false

  constructor(private readonly ctx: ContextoCorredor) {}

  /** Completes when the chain is over: played, cut or failed. There is never a second one beside it. */
  async correr(pasos: readonly PasoCadena[], op: OpcionesCorrer = {}): Promise<void> {
    const { ctx } = this
    if (pasos.length && !this.activo) await this.jugar(pasos, op)
    if (!op.galeria) ctx.terminadas(pasos)
  }

  /** The stage goes away: the running scene ends, the others don't begin. */
  parar(): void {
    this.turno++
    if (!this.activo) return
    this.ctx.demo.destruir()
    this.ctx.colgar()
  }

  private *vigentes(pasos: readonly PasoCadena[]): Generator<PasoCadena> {
    const mio = ++this.turno
    for (const p of pasos) {
      if (mio !== this.turno) return
      yield p
    }
  }

  private async jugar(pasos: readonly PasoCadena[], { enEscena }: OpcionesCorrer): Promise<void> {
    const { demo, apartar, radio } = this.ctx
    const volver: (() => void)[] = []
    this.activo = true
    try {
      for (const a of apartar) volver.push(a(pasos))
      await reproducirPasos(demo, this.vigentes(pasos), { enEscena, alRadio: (_, p) => radio(p) })
    } catch (e) {
      registrarError('demo', mensajeDe(e))
    }
    for (const v of volver.reverse()) {
      try {
        v()
      } catch (e) {
        registrarError('demo', `after the scene: ${mensajeDe(e)}`)
      }
    }
    this.activo = false
  }
}
