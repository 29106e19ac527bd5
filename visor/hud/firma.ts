// Tells whether a picture would show anything new: a browser sends a canvas anew whenever somebody draws on it.

/** The values that a picture shows, named one after the other in every frame. */
export class Firma {
  private readonly valores: unknown[] = []
  private n = 0
  private nueva = true

  ver(v: unknown): void {
    if (this.valores[this.n] !== v) {
      this.valores[this.n] = v
      this.nueva = true
    }
    this.n++
  }

  /** After the last value: true when one of them is new, or there are fewer. */
  cambio(): boolean {
    const si = this.nueva || this.n !== this.valores.length
    this.valores.length = this.n
    this.nueva = false
    this.n = 0
    return si
  }
}
