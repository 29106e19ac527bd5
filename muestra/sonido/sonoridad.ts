// How loud something is to an ear, and whether it is heard above something else.
import { HZ } from '../../visor/spu-worklet'
import { filtrar } from './ondas'

type Canales = readonly Float32Array[]
type Cinco = readonly [b0: number, b1: number, b2: number, a1: number, a2: number]

/** An ear's weighting at 44,100 Hz: what lies above 1.5 kHz counts more, the lowest bass hardly. */
const OIDO: readonly Cinco[] = [
  [1.530841, -2.650979, 1.169079, -1.663655, 0.712596],
  [1, -2, 1, -1.98917, 0.989199],
]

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

/** The energy of each stretch of `seg` seconds, all channels together, in dB. */
function energias(canales: Canales, seg: number): number[] {
  const n = Math.round(seg * HZ)
  return Array.from({ length: Math.floor(canales[0]!.length / n) }, (_, k) => {
    let s = 0
    for (const x of canales) for (let i = k * n; i < (k + 1) * n; i++) s += x[i]! ** 2
    return 10 * Math.log10(s / n + 1e-12)
  })
}

/** Loudness of each 0.4 s, in LUFS. */
const sonoridades = (canales: Canales): number[] =>
  energias(
    canales.map(x => OIDO.reduce(pesar, x)),
    0.4,
  ).map(v => v - 0.691)

/** Of its loudest 0.4 s. */
export const sonoridad = (canales: Canales): number => Math.max(...sonoridades(canales))

/** Of all of it. */
export function sonoridadMedia(canales: Canales): number {
  const todas = sonoridades(canales)
  return 10 * Math.log10(todas.reduce((s, v) => s + 10 ** (v / 10), 0) / todas.length)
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
