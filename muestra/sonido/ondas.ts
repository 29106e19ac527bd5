// Waves made by program: the small vocabulary in which all instruments and effects are written. Samples lie
// in −1..1; a wave knows its own rate.

export interface Onda {
  x: Float32Array
  hz: number
}

export const HZ_ONDA = 22050
const TAU = Math.PI * 2

/** A wave of `seg` seconds from a function of the time and the sample's number. */
export function onda(seg: number, f: (t: number, i: number) => number, hz = HZ_ONDA): Onda {
  const x = new Float32Array(Math.round(seg * hz))
  for (let i = 0; i < x.length; i++) x[i] = f(i / hz, i)
  return { x, hz }
}

/** Repeatable noise in −1..1. */
export function azar(semilla: number): () => number {
  let s = semilla * 2654435761 || 1
  return () => {
    s ^= s << 13
    s ^= s >>> 17
    s ^= s << 5
    return (s | 0) / 0x80000000
  }
}

export const ruido = (seg: number, semilla = 1, hz = HZ_ONDA): Onda => {
  const r = azar(semilla)
  return onda(seg, r, hz)
}

export const seno = (f: number, t: number) => Math.sin(TAU * f * t)

/** Fades in within `sube` seconds and then falls to a thousandth within `cae`. */
export const golpe = (t: number, cae: number, sube = 0.002) =>
  (t < sube ? t / sube : 1) * Math.exp((-6.9 * Math.max(0, t - sube)) / cae)

/** A hill over 0..1: up, then down. */
export const loma = (u: number) => (u <= 0 || u >= 1 ? 0 : Math.sin(Math.PI * u))

/** A tone whose frequency falls from `de` to `a`, quickly at first (`ritmo` per second). */
export const caida = (de: number, a: number, ritmo: number) => (t: number) =>
  Math.sin(TAU * (a * t + ((de - a) * (1 - Math.exp(-ritmo * t))) / ritmo))

export interface Parcial {
  /** Multiple of the base frequency. */
  r: number
  /** Loudness. */
  a: number
  /** Seconds to a thousandth. */
  cae: number
}

/** Struck metal, glass or wood: each partial dies away by itself. */
export const golpeado = (f: number, parciales: Parcial[], seg: number, hz = HZ_ONDA): Onda =>
  onda(
    seg,
    t => {
      let s = 0
      for (const p of parciales) s += p.a * seno(f * p.r, t) * golpe(t, p.cae, 0.001)
      return s
    },
    hz,
  )

/** A plucked string. `brillo` 0..1 keeps the high partials alive. */
export function cuerda(f: number, seg: number, brillo: number, semilla = 3, hz = HZ_ONDA): Onda {
  const r = azar(semilla)
  const largo = hz / f - 0.5
  const linea = new Float32Array(Math.floor(largo))
  for (let i = 0, antes = 0; i < linea.length; i++) linea[i] = antes = antes * (1 - brillo) + r() * brillo
  const media = linea.reduce((a, b) => a + b, 0) / linea.length
  // An all-pass filter makes up the fraction of a sample, or the string would be out of tune.
  const resto = largo - linea.length
  const c = (1 - resto) / (1 + resto)
  let entro = 0
  let salio = 0
  let previo = 0
  const vida = 10 ** (-3 / (seg * f * 0.9))
  return onda(
    seg,
    (_, i) => {
      const k = i % linea.length
      const y = linea[k]! - (i < linea.length ? media : 0)
      const filtrado = vida * 0.5 * (y + previo)
      previo = y
      const afinado = c * filtrado + entro - c * salio
      entro = filtrado
      salio = afinado
      linea[k] = afinado
      return y
    },
    hz,
  )
}

/** Sample blocks hold this many samples; a loop is made of whole blocks. */
const BLOQUE = 28

/** Of the lengths near `seg`, the one in which the tone best comes round in whole waves. */
function largoAfinado(f: number, seg: number, hz: number): number {
  const medio = (seg * hz) / BLOQUE
  let mejor = 0
  let error = Number.POSITIVE_INFINITY
  for (let b = Math.ceil(medio * 0.8); b <= medio * 1.1; b++) {
    const vueltas = (f * b * BLOQUE) / hz
    const e = Math.abs(Math.round(vueltas) / vueltas - 1)
    if (e >= error) continue
    error = e
    mejor = b * BLOQUE
  }
  return mejor
}

/**
 * An endless tone: `seg` seconds that join without a seam. `armonico(n)` gives the loudness of partial n.
 * With a `coro` of several voices, softer ones beat slowly against the first.
 */
export function sostenida(
  f: number,
  seg: number,
  armonico: (n: number) => number,
  coro = 1,
  semilla = 5,
  hz = HZ_ONDA,
): Onda {
  const largo = largoAfinado(f, seg, hz)
  const vueltas = Math.round((f * largo) / hz)
  const r = azar(semilla)
  const x = new Float32Array(largo)
  for (let voz = 0; voz < coro; voz++) {
    // 0, +1, −1, +2 … cycles away from the first voice.
    const v = vueltas + (voz & 1 ? (voz + 1) >> 1 : -(voz >> 1))
    for (let n = 1; n * v < largo * 0.45; n++) {
      const a = armonico(n) * (voz ? 0.4 : 1)
      if (!a) continue
      const fase = r() * Math.PI
      for (let i = 0; i < largo; i++) x[i]! += a * Math.sin((TAU * n * v * i) / largo + fase)
    }
  }
  return { x, hz }
}

/** Noise that joins without a seam, after `filtro`. */
export function ruidoSinFin(seg: number, filtro: (o: Onda) => Onda, semilla = 9, hz = HZ_ONDA): Onda {
  const largo = Math.round((seg * hz) / BLOQUE) * BLOQUE
  const r = azar(semilla)
  const vuelta = Float32Array.from({ length: largo }, r)
  const dos = new Float32Array(largo * 2)
  dos.set(vuelta)
  dos.set(vuelta, largo)
  // In its second round the filter has forgotten its start.
  return { x: filtro({ x: dos, hz }).x.slice(largo), hz }
}

type TipoFiltro = 'bajo' | 'alto' | 'banda'

/** Second-order filter; `f` may move with the time. */
export function filtrar(o: Onda, tipo: TipoFiltro, f: number | ((t: number) => number), q = 0.7): Onda {
  const x = new Float32Array(o.x.length)
  // State-variable form: stays stable while the frequency moves.
  let ic1 = 0
  let ic2 = 0
  let g = 0
  for (let i = 0; i < x.length; i++) {
    if (i % 16 === 0)
      g = Math.tan((Math.PI * Math.min(o.hz * 0.45, typeof f === 'number' ? f : f(i / o.hz))) / o.hz)
    const k = 1 / q
    const v3 = o.x[i]! - ic2
    const v1 = (ic1 + g * v3) / (1 + g * (g + k))
    const v2 = ic2 + g * v1
    ic1 = 2 * v1 - ic1
    ic2 = 2 * v2 - ic2
    x[i] = tipo === 'bajo' ? v2 : tipo === 'banda' ? k * v1 : o.x[i]! - k * v1 - v2
  }
  return { x, hz: o.hz }
}

/** Shapes a wave: `f` gets the time in seconds and the part that has passed, 0..1. */
export const formar = (o: Onda, f: (t: number, u: number) => number): Onda => ({
  x: o.x.map((v, i) => v * f(i / o.hz, i / o.x.length)),
  hz: o.hz,
})

/** Waves on top of each other, each with its loudness and its start in seconds. */
export function mezcla(...capas: [o: Onda, a: number, desde?: number][]): Onda {
  const hz = capas[0]![0].hz
  const x = new Float32Array(Math.max(...capas.map(([o, , d = 0]) => Math.round(d * hz) + o.x.length)))
  for (const [o, a, desde = 0] of capas) {
    const p = Math.round(desde * hz)
    for (let i = 0; i < o.x.length; i++) x[p + i]! += o.x[i]! * a
  }
  return { x, hz }
}

/** Soft clipping: more body for the same peak. */
export const saturar = (o: Onda, fuerza: number): Onda => ({
  x: o.x.map(v => Math.tanh(v * fuerza) / Math.tanh(fuerza)),
  hz: o.hz,
})

/** Peak at `pico`; a wave that isn't to be looped also ends in silence. */
export function nivelar(o: Onda, pico = 0.95, cola = true): Onda {
  let max = 1e-9
  for (const v of o.x) max = Math.max(max, Math.abs(v))
  const fin = Math.min(o.x.length, Math.round(0.008 * o.hz))
  return {
    x: o.x.map((v, i) => ((v * pico) / max) * (cola ? Math.min(1, (o.x.length - 1 - i) / fin) : 1)),
    hz: o.hz,
  }
}
