// A flash of the whole picture that fades evenly.
export class Destello {
  private quedan = 0
  private largo = 8

  empezar(ticks: number): void {
    if (ticks >= this.quedan) this.quedan = this.largo = ticks
  }

  cuadro(): void {
    if (this.quedan > 0) this.quedan--
  }

  /** 0 to 1. */
  get nivel(): number {
    return this.quedan > 0 ? this.quedan / this.largo : 0
  }
}
