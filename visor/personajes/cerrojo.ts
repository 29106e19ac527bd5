// Something that sticks: the player stands before it and works at it with the action button, again and again, until it
// gives way. Whoever stops, presses the cross button or is hit lets go of it.
//
// Options: `-n` how often, `-e` the procedure when it is open, `-s` its sound, `-d` what somebody says to it.

import { Vector3 } from 'three'
import { todas } from '../comun/sonoras'
import type { Actor } from '../comun/tipos_nivel'
import { MM } from '../comun/unidades'
import { numero, procDe } from '../dinamicos'
import type { Jefes } from '../jefes'
import { mandoDe, PAD } from './mando'
import { H } from './muneco'
import { Quieto } from './quieto'
import type { Sistema } from './sistema'

/** Ticks without a press until he lets go. */
const DESISTE = 90

export class Cerrojo extends Quieto {
  static override readonly sonoras = { s: todas }
  private readonly veces: number
  /** Presses that it still takes. */
  quedan: number
  /** He has his hands on it. */
  enMano = false
  private quieto = 0
  private readonly p: Vector3

  constructor(actor: Actor, mgr: Jefes, sis: Sistema) {
    super(actor, mgr, sis)
    this.quedan = this.veces = numero(actor, 'n', 6)
    this.p = new Vector3(...actor.p).multiplyScalar(MM)
  }

  cuadro(): void {
    const { msgs } = this
    if (msgs.includes(H.KILL)) this.destruir()
    else if (msgs.includes(H.ENTER) && this.quedan > 0) this.tomar(true)
    msgs.length = 0
    if (this.enMano) this.forcejear()
  }

  private tomar(si: boolean): void {
    if (si === this.enMano) return
    const { sis, actor } = this
    this.enMano = si
    this.quieto = 0
    sis.bloquear(this, si)
    const pad = mandoDe(sis)
    if (si) {
      pad.activar(this)
      sis.voxStream(numero(actor, 'd', 0))
    } else pad.desactivar(this)
  }

  private forcejear(): void {
    const { actor, mgr, sis } = this
    const { muerto, ov } = sis.J
    const { press } = mandoDe(sis).leer(mgr.frame)
    if (press & PAD.CIRCLE) {
      this.quieto = 0
      this.quedan--
      mgr.se(numero(actor, 's', 44), this.p)
    } else this.quieto++
    const suelta = press & PAD.CROSS || this.quieto >= DESISTE || muerto || ov.reac !== null
    if (this.quedan > 0 && !suelta) return
    this.tomar(false)
    if (this.quedan <= 0) sis.proc(procDe(actor, 'e') ?? 0)
  }

  alReiniciar(): void {
    this.tomar(false)
    this.quedan = this.veces
  }

  protected soltar(): void {
    this.tomar(false)
  }
}
