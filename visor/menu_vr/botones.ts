// The menu's keys. It counts a held direction itself, so that it repeats alike from keyboard, pad and headset.

export const BOTON = { izq: 1, abajo: 2, der: 4, arriba: 8, ok: 16, cancela: 32 } as const
const DIRECCIONES = BOTON.izq | BOTON.abajo | BOTON.der | BOTON.arriba

const TECLAS: Record<string, number | undefined> = {
  ArrowLeft: BOTON.izq,
  KeyA: BOTON.izq,
  ArrowDown: BOTON.abajo,
  KeyS: BOTON.abajo,
  ArrowRight: BOTON.der,
  KeyD: BOTON.der,
  ArrowUp: BOTON.arriba,
  KeyW: BOTON.arriba,
  Enter: BOTON.ok,
  Space: BOTON.ok,
  KeyE: BOTON.ok,
  Escape: BOTON.cancela,
  Backspace: BOTON.cancela,
  KeyQ: BOTON.cancela,
}

/** Which neighbour each direction asks for; the first that is held counts. */
export const PASOS: readonly (readonly [boton: number, vecino: number])[] = [
  [BOTON.izq, 1],
  [BOTON.abajo, 2],
  [BOTON.der, 3],
  [BOTON.arriba, 0],
]

/** Ticks until a held direction acts again, and then between two times. */
const PRIMERA = 10
const SIGUIENTES = 1

export class Botones {
  private abajo = 0
  private nuevos = 0
  /** Directions of the last tick, and the ticks that they still have to wait. */
  private ultimas = 0
  private espera = PRIMERA

  /** False when the key means nothing here. */
  tecla(codigo: string, abajo: boolean): boolean {
    const boton = TECLAS[codigo]
    if (!boton) return false
    if (!abajo) this.abajo &= ~boton
    else if (!(this.abajo & boton)) {
      this.abajo |= boton
      this.nuevos |= boton
    }
    return true
  }

  pulsar(boton: number): void {
    this.nuevos |= boton
  }

  /** What was pressed since the last tick counts for nothing. */
  olvidar(): void {
    this.nuevos = 0
  }

  /** Nobody will hear of what is let go from now on. */
  soltar(): void {
    this.abajo = 0
  }

  /** A direction that is held now has to wait before it counts. */
  reiniciar(): void {
    this.nuevos = 0
    this.ultimas = this.abajo & DIRECCIONES
    this.espera = PRIMERA
  }

  /** What counts in this tick. */
  leer(): number {
    const { nuevos } = this
    this.nuevos = 0
    // A tap between two ticks counts, too.
    const dirs = (this.abajo | nuevos) & DIRECCIONES
    let actuan = true
    if (dirs === this.ultimas) {
      actuan = this.espera === 0
      this.espera = actuan ? SIGUIENTES : this.espera - 1
    } else {
      this.ultimas = dirs
      this.espera = PRIMERA
    }
    return (nuevos & ~DIRECCIONES) | (actuan ? dirs : 0)
  }
}
