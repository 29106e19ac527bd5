// Reads the keyframes of a motion, which lie at equal distances in time. It runs for every bone of every character
// in every frame: all in one function, so that it needs no numbers on the heap.
import { Interpolant, QuaternionKeyframeTrack, type TypedArray, VectorKeyframeTrack } from 'three'

/** Closer than this two turns are blended along the straight line between them. */
const RECTA = 0.9995

class Claves extends Interpolant {
  private readonly ultima: number
  /** Keys a second. */
  private readonly paso: number

  constructor(tiempos: TypedArray, valores: TypedArray, cuantos: number) {
    super(tiempos, valores, cuantos)
    this.ultima = tiempos.length - 1
    this.paso = this.ultima ? this.ultima / tiempos[this.ultima] : 0
  }

  override evaluate(t: number): TypedArray {
    const { resultBuffer: r, sampleValues: v, valueSize: n, ultima } = this
    const f = Math.min(Math.max(t * this.paso, 0), ultima)
    const k = Math.min(Math.floor(f), Math.max(0, ultima - 1))
    const a = k * n
    const b = ultima ? a + n : a
    let q = f - k
    let p = 1 - q
    if (n !== 4) {
      for (let i = 0; i < n; i++) r[i] = v[a + i] * p + v[b + i] * q
      return r
    }
    const coseno = v[a] * v[b] + v[a + 1] * v[b + 1] + v[a + 2] * v[b + 2] + v[a + 3] * v[b + 3]
    const cerca = Math.abs(coseno)
    if (cerca < RECTA) {
      const angulo = Math.acos(cerca)
      const seno = Math.sin(angulo)
      p = Math.sin(p * angulo) / seno
      q = Math.sin(q * angulo) / seno
    }
    // The shorter way round.
    if (coseno < 0) q = -q
    const x = v[a] * p + v[b] * q
    const y = v[a + 1] * p + v[b + 1] * q
    const z = v[a + 2] * p + v[b + 2] * q
    const w = v[a + 3] * p + v[b + 3] * q
    const largo = 1 / Math.sqrt(x * x + y * y + z * z + w * w)
    r[0] = x * largo
    r[1] = y * largo
    r[2] = z * largo
    r[3] = w * largo
    return r
  }

  override interpolate_(): TypedArray {
    return this.resultBuffer
  }
}

export class PistaGiro extends QuaternionKeyframeTrack {
  override InterpolantFactoryMethodLinear() {
    return new Claves(this.times, this.values, this.getValueSize())
  }
}

export class PistaLugar extends VectorKeyframeTrack {
  override InterpolantFactoryMethodLinear() {
    return new Claves(this.times, this.values, this.getValueSize())
  }
}
