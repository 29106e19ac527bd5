// Something that sticks: the player stands before it and works at it with the action button, again and again, until it
// gives way. Whoever stops, presses the cross button or is hit lets go of it.
//
// Options: `-n` how often, `-e` the procedure when it is open, `-s` its sound, `-d` what somebody says to it.

import { Vector3 } from 'three'
import type { Actor, ValoresMensaje } from '../comun/tipos_nivel'
import { MM } from '../comun/unidades'
import { numero, procDe } from '../dinamicos'
import type { Jefes } from '../jefes'
import { mandoDe, PAD } from './mando'
import { quitarReceptor } from './mirada'
import { H } from './muneco'
import type { Sistema } from './sistema'
import type { Receptor } from './tipos'

/** Ticks without a press until he lets go. */
const DESISTE = 90

export class Cerrojo implements Receptor {
  readonly nombre: number
  vivo = true
  readonly listo = true
  readonly blanco = false
  readonly barras = []
  readonly o = null
  readonly cargando: Promise<this> = Promise.resolve(this)
  readonly msgs: number[] = []
  private readonly veces: number
  /** Presses that it still takes. */
  quedan: number
  /** He has his hands on it. */
  enMano = false
  private quieto = 0
  private readonly p: Vector3

  constructor(
    readonly actor: Actor,
    readonly mgr: Jefes,
    readonly sis: Sistema,
  ) {
    this.nombre = actor.nombre
    this.quedan = this.veces = numero(actor, 'n', 6)
    this.p = new Vector3(...actor.p).multiplyScalar(MM)
  }

  recibir(v: ValoresMensaje): boolean {
    this.msgs.push(v[0])
    return true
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

  dibujar(): void {}

  destruir(): void {
    if (!this.vivo) return
    this.vivo = false
    this.tomar(false)
    quitarReceptor(this.sis, this)
  }
}
