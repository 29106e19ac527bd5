// Turns display frames into ticks of 1/30 s. Each component keeps one of its own.
import { FPS } from './unidades'

export class Ticks {
  private resto = 0

  /** `maximo`: ticks that one frame may run; what lies beyond is dropped, so that a slow frame can't pile up. */
  constructor(readonly maximo = 4) {}

  /** Whole ticks due after `dt` seconds. */
  pasar(dt: number): number {
    this.resto += dt * FPS
    let n = Math.floor(this.resto + 1e-6)
    this.resto = Math.max(0, this.resto - n)
    if (n > this.maximo) n = this.maximo
    return n
  }

  /** Part of the next tick that has passed, 0..1: for drawing between ticks. */
  get fraccion(): number {
    return this.resto
  }

  reiniciar(): void {
    this.resto = 0
  }
}
