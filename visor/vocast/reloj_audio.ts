// Tells an audio clock that has stopped, as with a device that dropped out, from a page that was out of sight.

/** Ms without a move after which it has stopped. */
const PARADO = 600
/** No frame takes longer, ms: for whatever goes beyond it nobody was looking. */
const CUADRO = 100

export class RelojAudio {
  /** The clock when it was last seen to run, in seconds, and the wall clock then, in ms. */
  ctxAnt = -1
  wallAnt = 0
  private visto = 0

  /** One look in each frame. Answers for how long it has stopped, in seconds; 0 while it runs. */
  parado(ahora: number): number {
    const muro = performance.now()
    this.wallAnt += Math.max(0, muro - this.visto - CUADRO)
    this.visto = muro
    if (ahora !== this.ctxAnt) {
      this.ctxAnt = ahora
      this.wallAnt = muro
    }
    const quieto = muro - this.wallAnt
    return quieto > PARADO ? quieto / 1000 : 0
  }
}
