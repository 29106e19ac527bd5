// What cerrojo.ts and mirada.ts have in common: a thing of the stage without a body. It is ready at once and hears
// messages, on which it acts in its next tick.
import type { Sonoras } from '../comun/sonoras'
import type { Actor, ValoresMensaje } from '../comun/tipos_nivel'
import type { Jefes } from '../jefes'
import type { Sistema } from './sistema'
import type { Receptor } from './tipos'

export abstract class Quieto implements Receptor {
  static readonly sonoras?: Sonoras
  readonly nombre: number
  vivo = true
  readonly listo = true
  readonly blanco = false
  readonly dePersonajes = true
  readonly barras = []
  readonly o = null
  readonly cargando: Promise<this> = Promise.resolve(this)
  /** First values of what it was told since the last tick. */
  readonly msgs: number[] = []

  constructor(
    readonly actor: Actor,
    readonly mgr: Jefes,
    readonly sis: Sistema,
  ) {
    this.nombre = actor.nombre
  }

  recibir(v: ValoresMensaje): boolean {
    this.msgs.push(v[0])
    return true
  }

  abstract cuadro(): void
  abstract alReiniciar(): void
  /** Gives the player's control back, if it has it. */
  protected abstract soltar(): void

  dibujar(): void {}

  destruir(): void {
    if (!this.vivo) return
    this.vivo = false
    this.soltar()
    quitarReceptor(this.sis, this)
  }
}

export function quitarReceptor({ receptores }: Sistema, r: Receptor): void {
  const i = receptores.indexOf(r)
  if (i >= 0) receptores.splice(i, 1)
}
