// Leaning the first-person eye round a corner with L1 and R1. While it lasts the player neither walks nor
// turns.
import { Vector3 } from 'three'
import { Ticks } from '../comun/ticks'
import { B, mando } from '../controles'

/** How far the eye looks for a wall, and how far it keeps from it. */
const ALCANCE = 1.28
const RADIO = 0.45
/** Ticks that the player stays held after letting go. */
const GRACIA = 8
/** Nearer than this the eye lands on its place. */
const LLEGADA = 0.004
const L1 = 1
const R1 = 2

export interface EntradaAsomarse {
  /** Leaning is possible now. */
  activo: boolean
  ojo: Vector3
  /** Facing (−sin r, 0, −cos r). */
  rumbo: number
  /** Held on keys and on a phone's screen: 1 is L1, 2 is R1. */
  botones: number
  /** Distance to the first wall along a direction, or null. */
  pared(origen: Vector3, direccion: Vector3, far: number): number | null
}

export class Asomarse {
  /** From the first held tick until the player is free again. */
  bandera = false
  /** Offset of the eye, world axes. */
  readonly desp = new Vector3()
  bloquea = false

  private readonly ticks = new Ticks(4)
  private derecha = true
  private gracia = 0
  private antes = 0
  private readonly meta = new Vector3()
  private readonly dir = new Vector3()
  private readonly resultado = { desp: this.desp, bloquea: false }

  /** Once a frame. The answer is a reused record. */
  update(dt: number, o: EntradaAsomarse): { desp: Vector3; bloquea: boolean } {
    let n = this.ticks.pasar(dt)
    // Ended from outside: let go in this very frame.
    if (!o.activo) n++
    if (n > 0) {
      const botones = o.activo ? o.botones | this.leerMando() : 0
      for (; n > 0; n--) this.bloquea = this.tick(o, botones)
    }
    this.resultado.bloquea = this.bloquea
    return this.resultado
  }

  private leerMando(): number {
    const botones = mando()?.buttons
    return (botones?.[B.L1]?.pressed ? L1 : 0) | (botones?.[B.R1]?.pressed ? R1 : 0)
  }

  private tick(o: EntradaAsomarse, botones: number): boolean {
    const nuevos = botones & ~this.antes
    const sueltos = this.antes & ~botones
    this.antes = botones
    if (!o.activo) {
      this.derecha = true
      this.gracia = 0
      this.bandera = false
      this.desp.set(0, 0, 0)
      return false
    }
    let inclina = false
    if (botones) {
      if (nuevos & R1) this.derecha = true
      if (nuevos & L1) this.derecha = false
      // Letting go of one while the other is held leans to the other side.
      if (sueltos & R1) this.derecha = false
      if (sueltos & L1) this.derecha = true
      // The first tick only takes hold.
      inclina = this.bandera
      this.bandera = true
      this.gracia = GRACIA
    } else if (this.gracia > 0) {
      this.gracia--
      if (this.gracia === 0) this.bandera = false
    }
    this.acercar(o, inclina)
    return this.bandera
  }

  private acercar(o: EntradaAsomarse, inclina: boolean): void {
    this.meta.set(0, 0, 0)
    if (inclina) {
      const lado = this.derecha ? 1 : -1
      this.dir.set(Math.cos(o.rumbo) * lado, 0, -Math.sin(o.rumbo) * lado)
      const libre = Math.min(ALCANCE, o.pared(o.ojo, this.dir, ALCANCE) ?? ALCANCE) - RADIO
      if (libre > 0) this.meta.copy(this.dir).multiplyScalar(libre)
    }
    for (let e = 0; e < 3; e++) {
      const falta = this.meta.getComponent(e) - this.desp.getComponent(e)
      const paso = Math.abs(falta) < LLEGADA ? falta : falta / 4
      this.desp.setComponent(e, this.desp.getComponent(e) + paso)
    }
  }
}

export const asomarse = new Asomarse()
