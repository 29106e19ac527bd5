// The page's last stage before the loudspeaker. What meets there may add up to more than it can play: cut off, it would
// crackle; so all of it is turned down together for a moment.

/** Full scale less 1.5 dB: between two samples a wave rises a little higher than in them. */
export const TOPE = 0.84
/** What the gain wins back with each block: from nothing to all within 0.3 s. */
const VUELVE = 0.01

type Canales = readonly Float32Array[]

export class Limitador {
  /** The block before, which sounds only now: so its gain can sink before a peak comes. */
  private readonly antes: Canales
  /** The gain with which the block before has room. */
  private cabia = 1
  private ganancia = 1

  constructor(bloque: number) {
    this.antes = [new Float32Array(bloque), new Float32Array(bloque)]
  }

  /** Takes a block, and gives the one before. Channels that don't come are silent. */
  process(entrada: Canales, salida: Canales): void {
    let pico = 0
    for (const x of entrada) for (let k = 0; k < x.length; k++) pico = Math.max(pico, Math.abs(x[k]!))
    const cabe = pico > TOPE ? TOPE / pico : 1
    const de = this.ganancia
    const a = Math.min(cabe, this.cabia, de + VUELVE)
    for (let c = 0; c < this.antes.length; c++) {
      const antes = this.antes[c]!
      const n = antes.length
      const sale = salida[c]
      if (sale) for (let k = 0; k < n; k++) sale[k] = antes[k]! * (de + ((a - de) * k) / n)
      const entra = entrada[c]
      if (entra) antes.set(entra)
      else antes.fill(0)
    }
    this.cabia = cabe
    this.ganancia = a
  }
}
