// The chip's reverb for one side: eight comb filters side by side, then four all-pass filters in a row.

const COMBS = [949, 1010, 1085, 1153, 1209, 1267, 1323, 1374]
const APS = [556, 441, 341, 225]
const GANANCIA = 0.03
/** Below this a tail is inaudible, and its numbers would soon be too small to compute with quickly. */
const SILENCIO = 1e-4

class Linea {
  readonly datos: Float64Array
  i: number
  f = 0

  constructor(largo: number, inicio = 0) {
    this.datos = new Float64Array(largo)
    this.i = inicio
  }
}

export class Reverb {
  fb = 0.8
  damp = 0.35
  private readonly combs: Linea[]
  private readonly aps = APS.map(n => new Linea(n))
  /** Frames since the last one that could be heard. */
  private quieto = Number.POSITIVE_INFINITY

  /** `inicio`: where the combs start; different sides give the room its width. */
  constructor(inicio = 0) {
    this.combs = COMBS.map(n => new Linea(n, inicio))
  }

  /** Reverb of `n` frames of `entrada` into `salida`. */
  proc(entrada: Float64Array, salida: Float64Array, n: number): void {
    if (this.quieto > COMBS[COMBS.length - 1]! + APS[0]! && callada(entrada, n)) {
      salida.fill(0, 0, n)
      this.vaciar()
      return
    }
    const { fb, damp } = this
    salida.fill(0, 0, n)
    for (const c of this.combs) {
      const datos = c.datos
      let { i, f } = c
      for (let k = 0; k < n; k++) {
        const y = datos[i]!
        f = y * (1 - damp) + f * damp
        datos[i] = entrada[k]! + f * fb
        if (++i === datos.length) i = 0
        salida[k]! += y
      }
      c.i = i
      c.f = f
    }
    for (const a of this.aps) {
      const datos = a.datos
      let i = a.i
      for (let k = 0; k < n; k++) {
        const y = datos[i]!
        const o = salida[k]!
        datos[i] = o + y * 0.5
        if (++i === datos.length) i = 0
        salida[k] = y - o
      }
      a.i = i
    }
    this.quieto = callada(salida, n) && callada(entrada, n) ? this.quieto + n : 0
    for (let k = 0; k < n; k++) salida[k]! *= GANANCIA
  }

  private vaciar(): void {
    if (this.quieto === Number.POSITIVE_INFINITY) return
    for (const l of this.combs) {
      l.datos.fill(0)
      l.f = 0
    }
    for (const l of this.aps) l.datos.fill(0)
    this.quieto = Number.POSITIVE_INFINITY
  }
}

function callada(x: Float64Array, n: number): boolean {
  for (let k = 0; k < n; k++) if (Math.abs(x[k]!) > SILENCIO) return false
  return true
}
