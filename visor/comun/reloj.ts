// The page's clock, read once a frame.

export class Reloj {
  private antes = performance.now()

  /** Seconds since the last call. */
  delta(): number {
    const ahora = performance.now()
    const d = (ahora - this.antes) / 1000
    this.antes = ahora
    return d
  }
}
