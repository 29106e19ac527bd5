// How loud something is to an ear, and whether it is heard above something else.
import { HZ } from '../../visor/spu-worklet'
import { filtrar, type Onda } from './ondas'

type Canales = readonly Float32Array[]
type Cinco = readonly [b0: number, b1: number, b2: number, a1: number, a2: number]

/** An ear's weighting: what lies above 1.5 kHz counts more, the lowest bass hardly. */
function oido(hz: number): readonly Cinco[] {
  const polos = (f: number, q: number) => {
    const w = Math.tan((Math.PI * f) / hz)
    const n = 1 + w / q + w * w
    return { w, n, a1: (2 * (w * w - 1)) / n, a2: (1 - w / q + w * w) / n }
  }
  // Above: 4 dB more.
  const [todo, medio, q] = [1.58486, 1.25872, 0.70718]
  const alto = polos(1681.97, q)
  const { w, n } = alto
  const b = (signo: number) => (todo + (signo * medio * w) / q + w * w) / n
  const grave = polos(38.1355, 0.50033)
  return [
    [b(1), (2 * (w * w - todo)) / n, b(-1), alto.a1, alto.a2],
    [1, -2, 1, grave.a1, grave.a2],
  ]
}
const pesado = (x: Float32Array, hz: number): Float32Array => oido(hz).reduce(pesar, x)

function pesar(x: Float32Array, [b0, b1, b2, a1, a2]: Cinco): Float32Array {
  let x1 = 0
  let x2 = 0
  let y1 = 0
  let y2 = 0
  return x.map(v => {
    const y = b0 * v + b1 * x1 + b2 * x2 - a1 * y1 - a2 * y2
    x2 = x1
    x1 = v
    y2 = y1
    y1 = y
    return y
  })
}

/** From the energy of a weighted wave to LUFS. */
const A_LUFS = 0.691

/** The energy of each stretch of `seg` seconds, all channels together, in dB. */
function energias(canales: Canales, seg: number, hz = HZ): number[] {
  const n = Math.round(seg * hz)
  return Array.from({ length: Math.floor(canales[0]!.length / n) }, (_, k) => {
    let s = 0
    for (const x of canales) for (let i = k * n; i < (k + 1) * n; i++) s += x[i]! ** 2
    return 10 * Math.log10(s / n + 1e-12)
  })
}

/** Loudness of each 0.4 s, in LUFS. */
const sonoridades = (canales: Canales): number[] =>
  energias(
    canales.map(x => pesado(x, HZ)),
    0.4,
  ).map(v => v - A_LUFS)

const media = (db: readonly number[]): number =>
  10 * Math.log10(db.reduce((s, v) => s + 10 ** (v / 10), 0) / db.length)

/** Of its loudest 0.4 s. */
export const sonoridad = (canales: Canales): number => Math.max(...sonoridades(canales))

/** Of all of it. */
export const sonoridadMedia = (canales: Canales): number => media(sonoridades(canales))

/** What lies so many dB below the rest is a pause. */
const PAUSA = 10

/** Of speech, from one loudspeaker: its pauses don't count. */
export function sonoridadHabla({ x, hz }: Onda): number {
  const todas = energias([pesado(x, hz)], 0.1, hz)
  const nivel = media(todas) - PAUSA
  return media(todas.filter(v => v >= nivel)) - A_LUFS
}

const OCTAVAS = [125, 250, 500, 1000, 2000, 4000, 8000]
/** An ear follows a step through all but the loudest moments of a song. */
const CASI_SIEMPRE = 0.75

/** The energy that each octave of a song rarely passes. */
export const perfil = (canales: Canales): number[] =>
  octavas(canales).map(v => v.sort((a, b) => a - b)[Math.floor(v.length * CASI_SIEMPRE)]!)

const octavas = (canales: Canales): number[][] =>
  OCTAVAS.map(f =>
    energias(
      canales.map(x => filtrar({ x, hz: HZ }, 'banda', f, 1.4).x),
      0.05,
    ),
  )

/** By how many dB a sound rises out of a song, in the octave where it does so most. */
export const asoma = (canales: Canales, cancion: readonly number[]): number =>
  Math.max(...octavas(canales).map((v, i) => Math.max(...v) - cancion[i]!))
