// The orchestra: what the songs are played on. All of it is resident, so every song can use all of it.
import { type Instrumento, numerar } from './banco'
import {
  azar,
  caida,
  cuerda,
  filtrar,
  formar,
  golpe,
  golpeado,
  loma,
  mezcla,
  type Onda,
  onda,
  ruido,
  ruidoSinFin,
  saturar,
  seno,
  sostenida,
} from './ondas'

/**
 * Base frequencies in hertz, each an octave below the one before. A pitched wave and its `nota` in
 * `LISTA` belong together: D5 is 74, D4 62, D3 50, D2 38. Change one without the other and the
 * instrument plays out of tune.
 */
const D5 = 587.33
const D4 = 293.66
const D3 = 146.83
const D2 = 73.42

/** A yard bell: dark, with the minor third that old bells have. */
const campana = () =>
  golpeado(
    D5,
    [
      { r: 0.5, a: 0.35, cae: 5 },
      { r: 1, a: 1, cae: 4.2 },
      { r: 1.003, a: 0.4, cae: 4.2 },
      { r: 1.19, a: 0.2, cae: 2.6 },
      { r: 1.5, a: 0.12, cae: 1.8 },
      { r: 2, a: 0.5, cae: 2.2 },
      { r: 2.51, a: 0.12, cae: 1.1 },
      { r: 3.01, a: 0.2, cae: 1 },
      { r: 4.17, a: 0.14, cae: 0.5 },
      { r: 5.43, a: 0.1, cae: 0.25 },
    ],
    3.2,
    16000,
  )

/**
 * Partial 2 is lifted to about 0.55, almost level with the first at 0.58.
 */
const contrabajo = () => sostenida(D2, 1.4, n => Math.exp(-n * 0.55) / (n === 2 ? 0.6 : 1), 2, 5, 11025)
/**
 * A second voice would differ by one cycle per loop, which in 0.28 s beats over three times a
 * second; so there is just one.
 */
const bajo = () => sostenida(D3, 0.28, n => (n < 14 ? 1 / n ** 1.35 : 0), 1, 7)
/**
 * Serves both `cuerdas` and `arcos`, which differ in their envelopes alone.
 */
const cuerdas = () => sostenida(D4, 1.1, n => (n < 16 ? 1 / n ** 1.5 : 0), 3, 11, 16000)
const vidrio = () =>
  sostenida(D5, 0.9, n => (n === 1 ? 1 : n === 2 ? 0.12 : n === 3 ? 0.16 : n === 5 ? 0.04 : 0), 2, 13)

/** Voices on a dark "oo": partials near 350 and 750 Hz stand out. */
const coro = () =>
  sostenida(
    D4,
    1.3,
    n => {
      const f = n * D4
      // 1 at the centre `c`, about 0.37 at `ancho` hertz to either side.
      const cerca = (c: number, ancho: number) => Math.exp(-(((f - c) / ancho) ** 2))
      // Partial 1 (294 Hz) gets about 0.96 and partial 3 (881 Hz) about 0.22. Partial 11 (3230 Hz)
      // gets 0, and `sostenida` skips it.
      return f < 3200 ? (cerca(330, 180) + 0.45 * cerca(780, 160) + 0.06 * cerca(2500, 400)) / n ** 0.3 : 0
    },
    3,
    17,
    11025,
  )

const metales = () => sostenida(D3, 0.5, n => (n < 22 ? (1 - Math.exp(-n * 0.9)) / n ** 0.95 : 0), 2, 19)
const flauta = () => {
  const tono = sostenida(D5, 0.7, n => (n === 1 ? 1 : n === 2 ? 0.22 : n === 3 ? 0.07 : 0))
  const aire = ruidoSinFin(0.7, o => filtrar(o, 'banda', D5 * 2, 3))
  return mezcla([tono, 1], [aire, 0.12])
}

/**
 * The wave isn't looped, so it lasts as long as its slowest partial needs to reach a thousandth.
 */
const kalimba = () =>
  golpeado(
    D5,
    [
      { r: 1, a: 1, cae: 1.1 },
      { r: 2.01, a: 0.1, cae: 0.5 },
      { r: 5.38, a: 0.2, cae: 0.12 },
      { r: 8.1, a: 0.08, cae: 0.05 },
    ],
    1.1,
    16000,
  )
/**
 * A round of the string is 16000 / 293.66 − 0.5 = 53.98 samples: 53 lie in the line, the all-pass
 * filter adds the rest.
 */
const arpa = () => cuerda(D4, 1.3, 0.55, 3, 16000)
const marimba = () =>
  golpeado(
    D4,
    [
      { r: 1, a: 1, cae: 0.7 },
      { r: 3.93, a: 0.28, cae: 0.18 },
      { r: 9.2, a: 0.1, cae: 0.05 },
    ],
    0.75,
  )
/**
 * Both filters run inside the callback, so that `ruidoSinFin` can drop the round in which they
 * settle.
 */
const viento = () => ruidoSinFin(1.6, o => filtrar(filtrar(o, 'banda', 620, 1.6), 'bajo', 1500), 21, 11025)

/** Numbers of the instruments, for the tracks. */
const LISTA = {
  campana: { onda: campana, nota: 74, suelta: 1.6 },
  contrabajo: { onda: contrabajo, nota: 38, bucle: true, ataque: 0.5, suelta: 1.4 },
  bajo: { onda: bajo, nota: 50, bucle: true, ataque: 0.004, nivel: 9, caida: 0.5, suelta: 0.12 },
  cuerdas: { onda: cuerdas, nota: 62, bucle: true, ataque: 0.7, suelta: 1.6 },
  arcos: { onda: cuerdas, nota: 62, bucle: true, ataque: 0.02, nivel: 11, caida: 0.6, suelta: 0.2 },
  vidrio: { onda: vidrio, nota: 74, bucle: true, ataque: 0.25, suelta: 1.4 },
  coro: { onda: coro, nota: 62, bucle: true, ataque: 0.5, suelta: 1.2 },
  metales: { onda: metales, nota: 50, bucle: true, ataque: 0.03, nivel: 11, caida: 0.8, suelta: 0.25 },
  flauta: { onda: flauta, nota: 74, bucle: true, ataque: 0.07, suelta: 0.3 },
  kalimba: { onda: kalimba, nota: 74, suelta: 0.6 },
  arpa: { onda: arpa, nota: 62, suelta: 0.8 },
  marimba: { onda: marimba, nota: 62, suelta: 0.4 },
  viento: { onda: viento, nota: 60, bucle: true, ataque: 1.2, suelta: 1.6 },
} satisfies Record<string, Instrumento>

// --- drums: played by their letter, always at their own pitch ---

const bombo = () =>
  saturar(
    onda(
      0.32,
      t => caida(190, 46, 38)(t) * golpe(t, 0.45, 0.001) + 0.25 * seno(1400, t) * golpe(t, 0.012, 0.0005),
    ),
    2,
  )
/**
 * The noise dies away more slowly than the tone, so the rattle outlasts the body.
 */
const caja = () =>
  mezcla(
    [onda(0.24, t => caida(260, 175, 40)(t) * golpe(t, 0.16, 0.001)), 0.6],
    [formar(filtrar(ruido(0.24, 5), 'alto', 1500), t => golpe(t, 0.28, 0.001)), 0.9],
  )
const plato = () => {
  const cuadradas = [2.0, 3.01, 4.16, 5.43, 6.79, 8.21].map(r => r * 640)
  // The sign of a sine is a square wave; dividing by 6 keeps the sum within −1..1.
  const metal = onda(0.09, t => cuadradas.reduce((s, f) => s + Math.sign(seno(f, t)), 0) / 6, 44100)
  // The noise needs the rate of `metal`, as `mezcla` adds sample to sample without converting. The
  // squares' base tones end at 5254 Hz, so above 7000 mostly their overtones remain.
  return formar(filtrar(mezcla([metal, 0.6], [ruido(0.09, 6, 44100), 0.6]), 'alto', 7000), t =>
    golpe(t, 0.08, 0.0005),
  )
}
const platoAbierto = () => formar(filtrar(ruido(0.45, 8), 'alto', 5200), t => golpe(t, 0.6, 0.001))
/**
 * The tone has dropped from 150 to about 96 Hz after 0.1 s. Saturation comes after the mix, so it
 * bounds the sum of both layers.
 */
const tambor = () =>
  saturar(
    mezcla(
      [onda(0.6, t => caida(150, 82, 16)(t) * golpe(t, 0.75, 0.002)), 1],
      [formar(filtrar(ruido(0.6, 4), 'bajo', 900), t => golpe(t, 0.09, 0.001)), 0.7],
    ),
    1.6,
  )
const tuberia = () =>
  golpeado(
    410,
    [
      { r: 1, a: 0.8, cae: 0.5 },
      { r: 1.51, a: 0.6, cae: 0.35 },
      { r: 2.76, a: 0.7, cae: 0.3 },
      { r: 4.07, a: 0.5, cae: 0.2 },
      { r: 5.4, a: 0.4, cae: 0.14 },
      { r: 8.93, a: 0.3, cae: 0.06 },
    ],
    0.5,
  )
/**
 * Full after a fourteenth of the wave, about 0.036 s, and down to 0.22 halfway.
 */
const vapor = () =>
  formar(filtrar(ruido(0.5, 12), 'alto', 2500), (_, u) => Math.min(1, u * 14) * (1 - u) ** 2.2)
const embolo = () =>
  saturar(
    mezcla(
      [onda(0.4, t => caida(95, 38, 14)(t) * golpe(t, 0.5, 0.004)), 1],
      [formar(filtrar(ruido(0.4, 14), 'banda', 300, 1), t => golpe(t, 0.14, 0.003)), 1],
    ),
    1.8,
  )
const tic = () =>
  golpeado(
    2350,
    [
      { r: 1, a: 1, cae: 0.03 },
      { r: 1.83, a: 0.5, cae: 0.015 },
    ],
    0.05,
  )
/**
 * The exponent moves the hill's top forward, to about 0.03 s of 0.09.
 */
const sonaja = () => formar(filtrar(ruido(0.09, 15), 'banda', 6000, 1.2), (_, u) => loma(u ** 0.6))
const gota = () => {
  // Made once per wave: a new generator for each sample would return the same number every time.
  const r = azar(4)
  return onda(0.35, t => {
    // Because `f` is multiplied by the whole time, the heard pitch runs ahead of it: it peaks near
    // 2600 Hz at 0.067 s, then settles at 2400.
    const f = 900 + 1500 * (1 - Math.exp(-t * 30))
    return Math.sin(2 * Math.PI * f * t) * golpe(t, 0.13, 0.002) + 0.02 * r() * golpe(t, 0.02)
  })
}
const redoble = () => formar(filtrar(ruido(0.16, 18), 'banda', 1900, 0.9), t => golpe(t, 0.16, 0.001))

/**
 * `PICO` is declared further down. That works because `tocar` first runs when `TAMBORES` is built,
 * below it.
 */
const tocar = (f: () => Onda): Instrumento => ({ onda: f, nota: 60, suelta: 0.5, pico: PICO })

/**
 * Keys must be lower case, since `golpes` lowers each letter before looking it up. Their order is
 * the order of `TAMBORES`.
 */
const JUEGO = {
  k: bombo,
  s: caja,
  h: plato,
  o: platoAbierto,
  t: tambor,
  c: tuberia,
  v: vapor,
  e: embolo,
  i: tic,
  m: sonaja,
  g: gota,
  r: redoble,
}

/** A song has many voices at once, and effects must be heard above them. */
const PICO = 0.4

/**
 * Keeps the order of `LISTA`, from which `I` is numbered too. `pico` comes after the spread, so it
 * would override one set in the list.
 */
export const INSTRUMENTOS = Object.fromEntries(
  Object.entries(LISTA).map(([n, ins]) => [n, { ...ins, pico: PICO }]),
) as Record<keyof typeof LISTA, Instrumento>
export const TAMBORES: Instrumento[] = Object.values(JUEGO).map(tocar)

/** The instruments' numbers: they open the resident bank. */
export const I = numerar(LISTA, 0)
/** The drums by their letter. */
export const T = numerar(JUEGO, 0)
