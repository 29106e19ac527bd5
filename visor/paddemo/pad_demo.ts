// Plays a recording of the console pad: which buttons are held in this frame. It knows nothing of the player;
// whoever owns it applies `bits`.

import { hex4 } from '../comun/hash'
import { esNumero, lista, listaDe, registro } from '../comun/leer'
import { mensajeDe } from '../comun/registro'
import { FPS } from '../comun/unidades'
import { type ActorEscena, BOTON, idDe, numerosDe, pedirJson } from './boton'

/** A word and how many frames it is held. */
export type PasoPad = readonly [bits: number, cuadros: number]

/** Longest wait for the scene's voice, s. */
const ESPERA_VOZ = 4
/** Frames that one call may play, and seconds that it counts. */
const MAX_CUADROS = 15
const MAX_DT = 0.5

export interface OpcionesGrabacion {
  /** The stage that it belongs to. */
  st: string
  /** The scene's voice has begun. */
  vozLista?(): boolean
  /** `arg`: 0 played to its end, 1 cut by the player. */
  alTerminar?(arg: number, actor: ActorEscena): void
}

const leerPasos = (v: unknown): PasoPad[] =>
  listaDe(registro(v).pasos, p => {
    const [bits, cuadros] = lista(p)
    return esNumero(bits) ? [bits & 0xffff, esNumero(cuadros) ? cuadros : 0] : null
  })

export class PadDemo {
  activo = false
  /** Waits for the voice. */
  esperando = false
  bits = 0
  antes = 0
  /** Frames played. */
  cuadro = 0
  st = ''
  cancelable = false
  cancelado = false
  /** The script wrote the steps itself. */
  control = false
  actor: ActorEscena | null = null
  op: OpcionesGrabacion | null = null

  private readonly base: string
  private readonly cargarJSON: (url: string) => Promise<unknown>
  private pasos: readonly PasoPad[] | null = null
  private siguiente = 0
  private quedan = 0
  private crudo = 0
  private acum = 0
  private tEspera = 0
  private carga: object | null = null

  constructor({
    base = 'assets/guion/paddemo/',
    cargarJSON = pedirJson,
  }: {
    base?: string
    cargarJSON?: (url: string) => Promise<unknown>
  } = {}) {
    this.base = base
    this.cargarJSON = cargarJSON
  }

  /** Plays a recording of the pack; false without its number. */
  iniciar(actor: ActorEscena, op: OpcionesGrabacion): boolean {
    const id = idDe(actor, 'd')
    if (id === null || !op.st) return false
    this.empezar(actor, op, null)
    this.cancelable = actor.opts?.c !== undefined
    this.esperando = true
    void this.cargar(`${this.base}${op.st}_${hex4(id)}.json`)
    return true
  }

  /** Plays pairs of word and frames that the script wrote; false without at least one. */
  iniciarControl(actor: ActorEscena, op: OpcionesGrabacion): boolean {
    const n = numerosDe(actor, 's')
    if (!op.st || n.length < 2) return false
    const pasos = Array.from(
      { length: n.length >> 1 },
      (_, i): PasoPad => [n[2 * i] & 0xffff & ~BOTON.FIN, n[2 * i + 1]],
    )
    this.empezar(actor, op, pasos)
    this.control = true
    return true
  }

  private empezar(actor: ActorEscena, op: OpcionesGrabacion, pasos: readonly PasoPad[] | null): void {
    this.cortar()
    Object.assign(this, { actor, op, pasos, st: op.st, activo: true, carga: null })
    this.cancelable = this.cancelado = this.control = this.esperando = false
    this.bits = this.antes = this.cuadro = this.siguiente = this.quedan = this.crudo = 0
    this.acum = this.tEspera = 0
  }

  private async cargar(url: string): Promise<void> {
    const mia = {}
    this.carga = mia
    const pasos = await this.cargarJSON(url)
      .then(leerPasos)
      .catch(() => [])
    if (this.carga !== mia || !this.activo) return
    // The script goes on as if it had played.
    if (pasos.length) this.pasos = pasos
    else this.terminar(0)
  }

  /** `dt` in seconds of real time, so that the recording stays with its voice; answers the frames played. */
  avanzar(dt: number): number {
    if (!this.activo || !this.pasos) return 0
    if (this.esperando) {
      this.tEspera += dt
      if (!this.op?.vozLista?.() && this.tEspera <= ESPERA_VOZ) return 0
      this.esperando = false
    }
    this.acum += Math.min(dt, MAX_DT) * FPS
    let n = 0
    // What is owed beyond this is played by the next call.
    for (; this.acum >= 1 && n < MAX_CUADROS && this.activo; n++) {
      this.acum--
      this.paso()
    }
    return n
  }

  /** One frame. */
  paso(): void {
    if (!this.activo) return
    if (this.quedan <= 0) {
      const p = this.pasos?.[this.siguiente++]
      if (!p) {
        this.terminar(0)
        return
      }
      this.crudo = p[0]
      this.quedan = p[1]
    }
    this.antes = this.bits
    this.bits = this.crudo & ~BOTON.FIN
    this.quedan--
    this.cuadro++
    if (this.crudo & BOTON.FIN) this.terminar(0)
  }

  /** Buttons that went down in this frame. */
  get apretados(): number {
    return this.bits & ~this.antes
  }

  get soltados(): number {
    return this.antes & ~this.bits
  }

  /** The player wants no more of it; true when he may. */
  cancelar(): boolean {
    if (!this.activo || !this.cancelable) return false
    this.cancelado = true
    this.terminar(1)
    return true
  }

  terminar(arg: number): void {
    if (!this.activo) return
    const { op, actor } = this
    this.cortar()
    try {
      if (actor) op?.alTerminar?.(arg, actor)
    } catch (e) {
      console.warn(`paddemo: ${mensajeDe(e)}`)
    }
  }

  /** Stops at once; nobody hears of it unless `avisar`. */
  cortar(avisar = false): void {
    if (avisar) {
      this.terminar(0)
      return
    }
    this.activo = this.esperando = false
    this.bits = this.antes = 0
    this.op = null
  }
}
