// What the effects are made of: shots, steps, water, metal, tones. A note "C4" plays a wave as it is.
import type { Instrumento } from './banco'
import {
  azar,
  caida,
  filtrar,
  formar,
  golpe,
  golpeado,
  loma,
  mezcla,
  type Onda,
  onda,
  type Parcial,
  ruido,
  ruidoSinFin,
  saturar,
  seno,
  sostenida,
} from './ondas'

/**
 * Middle C in hertz, the pitch of note 60 that instrumentos gives to each wave. A wave built on a
 * multiple of it sounds that far from the written note: pitido uses C4 * 4, so a written A4 (440
 * Hz) comes out at 1760 Hz.
 */
const C4 = 261.63

/** Noise that begins at once and dies away within `cae`, under a falling low-pass. */
const estallido = (
  seg: number,
  cae: number,
  de: number,
  a: number,
  ritmo: number,
  semilla: number,
  hz = 22050,
) =>
  formar(
    filtrar(ruido(seg, semilla, hz), 'bajo', t => a + (de - a) * Math.exp(-ritmo * t), 0.8),
    t => golpe(t, cae, 0.0008),
  )

/**
 * A knock on something hollow: four partials at ratios that are mostly not whole, the higher ones
 * weaker and much shorter, so that only the low 210 Hz body is left after the first instant.
 */
const hueco = () =>
  golpeado(
    210,
    [
      { r: 1, a: 1, cae: 0.11 },
      { r: 1.6, a: 0.5, cae: 0.07 },
      { r: 3.1, a: 0.35, cae: 0.03 },
      { r: 6.3, a: 0.2, cae: 0.012 },
    ],
    0.16,
  )

/**
 * Struck metal. The uneven ratios keep the partials from fusing into one clear note, and `semilla`
 * detunes each of them a little, so two pieces with the same `f` still differ.
 */
const metal = (f: number, cae: number, seg: number, semilla: number): Onda => {
  const r = azar(semilla)
  // Higher partials are weaker and die sooner. The last one (i = 7) has an amplitude of 1 / 3.45,
  // about 0.29, and a decay of cae / 4.5.
  const parciales: Parcial[] = [1, 1.47, 2.09, 2.56, 3.39, 4.08, 5.2, 6.6].map((p, i) => ({
    r: p * (1 + 0.04 * r()),
    a: 1 / (1 + i * 0.35),
    cae: cae / (1 + i * 0.5),
  }))
  return golpeado(f, parciales, seg)
}

/** Short grains scattered over `seg` seconds, thick where `densidad` is near 1. */
function granos(
  seg: number,
  densidad: (u: number) => number,
  f: number,
  q: number,
  largo: number,
  semilla: number,
): Onda {
  const r = azar(semilla)
  // Level of the grain now sounding, carried from one sample to the next, so the samples have to
  // be computed in order.
  let vivo = 0
  return filtrar(
    onda(seg, t => {
      // A density of 1 sets the threshold at 0.06; at 0 or below no grain can start. A new grain
      // resets the level to 1 instead of adding to it, so overlapping grains never pile up.
      if (Math.abs(r()) < densidad(t / seg) * 0.06) vivo = 1
      // The level falls to 1/e in `largo` seconds, counted at 22050 samples a second: 0.002 gives
      // about 44 samples.
      vivo *= Math.exp(-1 / (largo * 22050))
      // This is a second draw on purpose: the first one is below 0.06 whenever a grain starts, and
      // would make its first sample almost silent.
      return r() * vivo
    }),
    'banda',
    f,
    q,
  )
}

/**
 * One footfall: a low thump, a scuff of noise around `brillo`, and a weaker, brighter scuff 0.045
 * s later as the rest of the foot lands. The second scuff takes `semilla + 1`, or it would repeat
 * the same noise.
 */
const pisada = (f: number, seg: number, brillo: number, semilla: number) =>
  mezcla(
    [onda(seg, t => caida(f * 2, f, 60)(t) * golpe(t, 0.07, 0.002)), 1],
    [formar(filtrar(ruido(seg, semilla), 'banda', brillo, 0.9), t => golpe(t, 0.05, 0.001)), 0.7],
    [
      formar(filtrar(ruido(seg, semilla + 1), 'banda', brillo * 1.3, 0.9), t => golpe(t, 0.04, 0.003)),
      0.35,
      0.045,
    ],
  )

/** Grit under soft soles: an alert's drums leave only that of a step to be heard. */
const arenilla = () => granos(0.11, u => 1 - u, 3000, 0.7, 0.002, 55)

/**
 * Each entry is a function, so a wave costs nothing until somebody calls it. The keys become the
 * instrument names, and `satisfies` keeps them as exact names where a plain Record annotation
 * would widen them to string. A wave meant to loop also needs its key in SIN_FIN.
 */
const ONDAS = {
  // shots
  disparo: () =>
    saturar(
      mezcla(
        [estallido(0.5, 0.32, 9000, 500, 22, 31), 1],
        [onda(0.5, t => caida(230, 60, 30)(t) * golpe(t, 0.2, 0.001)), 0.9],
        [metal(1900, 0.05, 0.3, 3), 0.25, 0.05],
      ),
      2.2,
    ),
  // The quiet third part, dull and 0.17 s late, is the shot coming back from a distance. It ends
  // at 0.77 s, within the 0.8 s of the others.
  rifle: () =>
    saturar(
      mezcla(
        [estallido(0.8, 0.7, 10000, 260, 12, 33), 1],
        [onda(0.8, t => caida(180, 42, 18)(t) * golpe(t, 0.4, 0.001)), 1],
        [estallido(0.6, 0.6, 1800, 300, 6, 34), 0.28, 0.17],
      ),
      2.4,
    ),
  rafaga: () =>
    saturar(
      mezcla(
        [estallido(0.24, 0.17, 9500, 700, 30, 35), 1],
        [onda(0.24, t => caida(200, 75, 40)(t) * golpe(t, 0.11, 0.001)), 0.8],
      ),
      2,
    ),
  // The band slides from 2600 Hz down to 1160 Hz over the 0.16 s. At this slope it would reach
  // zero at 0.29 s, so a longer noise needs a gentler one.
  sordo: () =>
    mezcla(
      [
        formar(
          filtrar(ruido(0.16, 36), 'banda', t => 2600 - 9000 * t, 1.1),
          t => golpe(t, 0.1, 0.003),
        ),
        1,
      ],
      [metal(2400, 0.03, 0.1, 5), 0.25, 0.03],
    ),
  tiroEnemigo: () =>
    saturar(
      mezcla(
        [estallido(0.42, 0.34, 5200, 380, 16, 37), 1],
        [onda(0.42, t => caida(150, 52, 24)(t) * golpe(t, 0.24, 0.001)), 1],
      ),
      2.6,
    ),
  // All parts are made at 11025 samples a second, which halves the data of a long sound. The
  // low-pass starts at 4200 Hz, below the 5512 Hz that this rate can carry.
  explosion: () =>
    saturar(
      mezcla(
        [estallido(2, 1.9, 4200, 120, 3.2, 38, 11025), 1],
        [onda(2, t => caida(95, 26, 5)(t) * golpe(t, 1.2, 0.004), 11025), 1.1],
        [estallido(1.4, 1, 900, 200, 4, 39, 11025), 0.5, 0.22],
      ),
      2.6,
    ),
  silbidoBala: () =>
    mezcla(
      [estallido(0.35, 0.05, 7000, 1500, 40, 40), 0.8],
      [onda(0.35, t => caida(3300, 1500, 7)(t) * golpe(t, 0.3, 0.012)), 0.5],
    ),
  chapa: () => mezcla([metal(720, 0.16, 0.22, 7), 0.8], [estallido(0.2, 0.05, 6000, 900, 40, 41), 0.8]),

  // small things of metal
  clic: () => mezcla([metal(3100, 0.03, 0.06, 9), 1], [estallido(0.05, 0.012, 9000, 3000, 20, 42), 0.6]),
  corredera: () =>
    mezcla(
      [
        formar(
          filtrar(ruido(0.15, 43), 'banda', t => 1800 + 9000 * t, 1.4),
          (_, u) => loma(u) ** 0.7,
        ),
        0.7,
      ],
      [metal(1500, 0.07, 0.12, 11), 0.8, 0.1],
    ),
  tintineo: () => metal(2650, 0.3, 0.35, 13),
  lata: () => mezcla([metal(560, 0.12, 0.2, 15), 1], [onda(0.2, t => seno(190, t) * golpe(t, 0.07)), 0.6]),

  // steps and bodies
  pasoHormigon: () => mezcla([pisada(95, 0.16, 900, 51), 1], [arenilla(), 0.65, 0.02]),
  /** Nails in the heel, and a sole that drags: heard through walls and music. */
  bota: () =>
    mezcla([pisada(130, 0.17, 1500, 52), 1], [granos(0.12, u => 1 - u, 2600, 0.7, 0.002, 55), 0.9, 0.03]),
  // The power bends time: u ** 0.7 passes 0.5 at u = 0.37, so the middle of the hump comes early
  // and the crunch trails off.
  pasoSal: () =>
    mezcla([granos(0.2, u => loma(u ** 0.7), 3400, 0.8, 0.0022, 53), 1.6], [pisada(80, 0.14, 500, 54), 0.45]),
  pasoMetal: () =>
    mezcla([pisada(110, 0.2, 1300, 56), 0.8], [metal(330, 0.3, 0.35, 17), 0.45], [arenilla(), 0.95, 0.01]),
  pasoMadera: () => mezcla([hueco(), 0.8], [pisada(105, 0.18, 800, 58), 0.8], [arenilla(), 0.85, 0.01]),
  // The drip's pitch climbs twice as fast as the formula seems to say, because t also multiplies
  // the sweep: the slope of the phase is 380 + 1800 * t, or 920 Hz at 0.3 s.
  pasoAgua: () =>
    mezcla(
      [
        formar(
          filtrar(ruido(0.42, 57), 'banda', t => 500 + 2600 * loma(t / 0.42), 1.2),
          (_, u) => loma(u ** 0.6),
        ),
        0.8,
      ],
      [onda(0.3, t => Math.sin(2 * Math.PI * (380 + 900 * t) * t) * golpe(t, 0.12, 0.01)), 0.3, 0.12],
    ),
  pasoTierra: () =>
    formar(
      granos(0.2, u => 0.5 * loma(u ** 0.6), 1500, 0.7, 0.004, 59),
      () => 1,
    ),
  pasoLoza: () => mezcla([pisada(140, 0.12, 2300, 60), 1], [metal(1250, 0.04, 0.08, 19), 0.3]),
  tela: () =>
    formar(
      filtrar(ruido(0.3, 61), 'banda', t => 1300 + 1500 * loma(t / 0.3), 0.8),
      (_, u) => loma(u) ** 1.5,
    ),
  // The key does not hide the imported `caida`: object keys are not in scope inside the arrow
  // functions, so the call below still reaches the import.
  caida: () =>
    saturar(
      mezcla(
        [onda(0.45, t => caida(130, 48, 22)(t) * golpe(t, 0.28, 0.003)), 1],
        [formar(filtrar(ruido(0.45, 62), 'bajo', 700), t => golpe(t, 0.15, 0.003)), 1],
        [formar(filtrar(ruido(0.2, 63), 'bajo', 1100), t => golpe(t, 0.09, 0.003)), 0.6, 0.13],
      ),
      1.6,
    ),
  punio: () =>
    saturar(
      mezcla(
        [onda(0.18, t => caida(240, 80, 45)(t) * golpe(t, 0.1, 0.001)), 1],
        [formar(filtrar(ruido(0.18, 64), 'banda', 1100, 0.8), t => golpe(t, 0.06, 0.001)), 1],
      ),
      2,
    ),
  barrido: () =>
    formar(
      filtrar(ruido(0.26, 65), 'banda', t => 500 + 2600 * loma(t / 0.26), 2.2),
      (_, u) => loma(u) ** 2,
    ),
  hueso: () =>
    mezcla(
      [estallido(0.05, 0.02, 7000, 2000, 30, 66), 1],
      [estallido(0.05, 0.025, 5000, 1500, 30, 67), 1, 0.035],
      [onda(0.2, t => seno(120, t) * golpe(t, 0.09)), 0.7, 0.02],
    ),
  latido: () => onda(0.22, t => caida(78, 44, 16)(t) * golpe(t, 0.2, 0.012)),
  hueco,

  // glass, wood, paper
  raja: () => mezcla([metal(3800, 0.1, 0.2, 21), 0.8], [granos(0.2, u => 1 - u, 5000, 1, 0.0012, 70), 1.2]),
  vidrioRoto: () => {
    const r = azar(23)
    // Sixteen shards, each with its own pitch, strength and delay, drawn in that order from one
    // generator; another order gives another crash. The power 1.6 crowds the shards towards the
    // start: a draw of 0.5 lands at 0.20 s, not 0.295. Math.abs is needed there, since a negative
    // number to a fractional power is NaN.
    const trozos = Array.from({ length: 16 }, (_, i): [Onda, number, number] => [
      metal(2200 + 2400 * Math.abs(r()), 0.22, 0.28, 24 + i),
      0.2 + 0.3 * Math.abs(r()),
      0.02 + 0.55 * Math.abs(r()) ** 1.6,
    ])
    return mezcla([estallido(0.9, 0.2, 10000, 3000, 14, 71), 1], ...trozos)
  },
  madera: () =>
    mezcla(
      [hueco(), 1],
      [hueco(), 0.6, 0.11],
      [estallido(0.1, 0.03, 3000, 600, 30, 72), 0.6],
      [hueco(), 0.35, 0.19],
    ),
  // The gain flutters 17 times a second between 0.2 and 1, under the hump, like a sheet being
  // handled.
  papel: () =>
    formar(
      granos(0.6, u => 0.8 * loma(u), 2600, 0.6, 0.005, 73),
      (t, u) => loma(u) * (0.6 + 0.4 * seno(17, t)),
    ),

  // electricity
  chispa: () =>
    formar(
      granos(0.28, u => 1.1 - u, 4600, 0.7, 0.0016, 74),
      t => golpe(t, 0.4, 0.0005),
    ),
  arco: () => {
    const r = azar(25)
    let gana = 0
    return onda(0.3, (t, i) => {
      // Every 60 samples, about 2.7 ms, the arc either burns at full level or drops to a tenth.
      // Sample 0 passes the test too, so the starting 0 is never heard.
      if (i % 60 === 0) gana = Math.abs(r()) > 0.45 ? 1 : 0.1
      return (Math.sign(seno(100, t)) * 0.35 + r()) * gana * loma(t / 0.3) ** 0.4
    })
  },
  // Odd harmonics dominate: the third has 0.42 and the fourth only 0.06, which gives the hard
  // buzz. Nothing sounds from the thirtieth on.
  red: () => sostenida(100, 0.28, n => (n % 2 ? 1 / n ** 0.8 : 0.25 / n) * (n < 30 ? 1 : 0)),

  // water
  zambullida: () =>
    mezcla(
      [
        formar(
          filtrar(ruido(0.9, 80), 'banda', t => 600 + 2800 * Math.exp(-3 * t), 0.8),
          t => golpe(t, 0.9, 0.02),
        ),
        1,
      ],
      [onda(0.4, t => caida(210, 70, 12)(t) * golpe(t, 0.3, 0.01)), 0.8],
    ),
  burbujas: () => {
    const r = azar(27)
    // The strength uses the signed draw, so it spreads to both sides of 0.5, while pitch and delay
    // take Math.abs to stay at or above their base. Each bubble rises by twice the 2600 in its
    // formula, as in pasoAgua.
    const pompas = Array.from({ length: 18 }, (): [Onda, number, number] => {
      const f = 300 + 700 * Math.abs(r())
      return [
        onda(0.1, t => Math.sin(2 * Math.PI * (f + 2600 * t) * t) * golpe(t, 0.08, 0.006)),
        0.5 + 0.4 * r(),
        0.75 * Math.abs(r()),
      ]
    })
    return mezcla(...pompas)
  },
  hondo: () => ruidoSinFin(1.3, o => filtrar(filtrar(o, 'bajo', 210, 1.1), 'alto', 40), 81, 11025),
  // The drop starts at 1400 Hz, overshoots slightly to about 1970 Hz near 0.05 s, and settles at
  // 1900 Hz.
  gotaSuelta: () =>
    onda(0.4, t => Math.sin(2 * Math.PI * (1900 - 500 * Math.exp(-t * 40)) * t) * golpe(t, 0.25, 0.002)),

  // tones that last as long as their note
  pitido: () => sostenida(C4 * 4, 0.12, n => (n % 2 && n < 6 ? 1 / n ** 1.4 : 0)),
  // The table is indexed by harmonic number, so its first slot is only a filler. The test n < 9
  // guards the lookup: past the end it would give undefined.
  timbre: () => sostenida(C4 * 2, 0.2, n => (n < 9 ? [0, 1, 0.5, 0.35, 0.1, 0.18, 0, 0.08, 0.05][n]! : 0)),
  zumbador: () => sostenida(C4 / 2, 0.25, n => (n < 40 ? 1 / n ** 0.6 : 0), 2),
  sirena: () => sostenida(C4 * 2, 0.2, n => (n < 14 ? 1 / n : 0)),
  // The exponential holds back the lowest harmonics: the first and the second both come out near
  // 0.39, so the fundamental does not stand out.
  bocina: () => sostenida(C4 / 2, 0.4, n => (n < 26 ? (1 - Math.exp(-n * 0.5)) / n ** 0.7 : 0), 2),
  // Built on 60 Hz and not on C4, so its written notes are relative: "C4" gives 60 Hz and "C5" 120
  // Hz.
  motor: () => sostenida(60, 1, n => (n < 14 ? 1 / n ** 1.1 : 0), 3, 29, 11025),
  aire: () => ruidoSinFin(0.8, o => filtrar(o, 'alto', 1200), 83),
  soplo: () => ruidoSinFin(1, o => filtrar(o, 'banda', 900, 0.8), 84, 11025),
  radio: () => {
    const r = azar(31)
    // Holds one noise sample for three: indices 3, 4 and 5 all carry the value made at 3. That
    // coarsens the noise, and the random factor of 1 or 0.2 makes it crackle.
    let v = 0
    return ruidoSinFin(
      0.6,
      o =>
        filtrar(
          { x: o.x.map((x, i) => (v = i % 3 ? v : x * (Math.abs(r()) > 0.3 ? 1 : 0.2))), hz: o.hz },
          'banda',
          1900,
          0.8,
        ),
      85,
    )
  },

  // "!": a cluster of brass and glass that nobody overhears
  sorpresa: () =>
    saturar(
      mezcla(
        [
          filtrar(
            onda(0.75, t => {
              let s = 0
              // Five sawtooths, each from -1 to 1; dividing by 5 below keeps the sum in that
              // range. The two lowest lie 35 Hz apart and beat harshly.
              for (const f of [587.3, 622.3, 880, 1174.7, 1661.2]) s += ((f * t) % 1) * 2 - 1
              return (s / 5) * golpe(t, 0.8, 0.002)
            }),
            'bajo',
            t => 900 + 7000 * Math.exp(-9 * t),
            1.2,
          ),
          1,
        ],
        [metal(2350, 0.5, 0.6, 45), 0.35],
        [onda(0.3, t => caida(160, 60, 20)(t) * golpe(t, 0.25, 0.001)), 0.7],
      ),
      1.8,
    ),

  // doors and machines
  riel: () =>
    mezcla(
      [
        formar(
          filtrar(ruido(0.85, 90), 'banda', 420, 1.2),
          (t, u) => loma(u) ** 0.5 * (0.7 + 0.3 * seno(23, t)),
        ),
        1.3,
      ],
      [formar(metal(480, 0.2, 0.25, 33), () => 1), 0.7, 0.72],
      [onda(0.2, t => caida(120, 60, 20)(t) * golpe(t, 0.16)), 0.9, 0.72],
    ),
  valvula: () => {
    const f = (t: number) => 620 + 160 * seno(3.1, t)
    let fase = 0
    const r = azar(35)
    return onda(0.6, t => {
      // The phase is summed sample by sample because the pitch swings between 460 and 780 Hz.
      // Multiplying f(t) by t instead would make the swings wider as time went on.
      fase += f(t) / 22050
      return (
        (Math.sign(Math.sin(2 * Math.PI * fase)) * 0.4 + 0.4 * r()) *
        loma(t / 0.6) ** 0.6 *
        (0.5 + 0.5 * seno(31, t))
      )
    })
  },
} satisfies Record<string, () => Onda>

const AVES = {
  chillido: () => onda(0.12, t => Math.sin(2 * Math.PI * (3300 + 900 * loma(t / 0.12)) * t) * loma(t / 0.12)),
  graznido: () => {
    let fase = 0
    const r = azar(37)
    // A sawtooth falling from 520 to about 411 Hz, with a little random jitter that roughens it.
    // The same base then goes through two bands, which act as the resonances of a throat.
    const base = onda(0.42, t => {
      fase += (520 - 260 * t + 12 * r()) / 22050
      return ((fase % 1) * 2 - 1) * loma(t / 0.42) ** 0.5 + 0.2 * r() * loma(t / 0.42)
    })
    return mezcla([filtrar(base, 'banda', 1350, 2.4), 1], [filtrar(base, 'banda', 2600, 3), 0.5])
  },
  ala: () => formar(filtrar(ruido(0.17, 94), 'banda', 700, 0.9), (_, u) => loma(u ** 0.6) ** 1.6),
} satisfies Record<string, () => Onda>

/** Waves that last as long as their note, and how they begin and end. */
const SIN_FIN: Record<string, Partial<Instrumento> | undefined> = {
  red: { suelta: 0.05 },
  hondo: { ataque: 0.4, suelta: 0.8 },
  pitido: { suelta: 0.05 },
  timbre: { nivel: 8, caida: 0.5, suelta: 0.3 },
  zumbador: { suelta: 0.05 },
  sirena: { ataque: 0.03, suelta: 0.15 },
  bocina: { ataque: 0.05, suelta: 0.25 },
  motor: { ataque: 0.3, suelta: 0.5 },
  aire: { ataque: 0.01, suelta: 0.4 },
  soplo: { ataque: 0.15, suelta: 0.4 },
  radio: { suelta: 0.08 },
}

/**
 * This runs while the module loads. The function below is hoisted, but SIN_FIN is a const and has
 * to stay above this line.
 */
export const FUENTES = instrumentos(ONDAS)
export const FUENTES_AVES = instrumentos(AVES)

/** "C4" plays each of them as it is. */
export function instrumentos<N extends string>(ondas: Record<N, () => Onda>): Record<N, Instrumento> {
  const sal = {} as Record<N, Instrumento>
  for (const n of Object.keys(ondas) as N[]) {
    // Undefined for a wave that plays once; spreading it then adds nothing.
    const largo = SIN_FIN[n]
    // The spread comes last so that its values win: `red` loops with a release of 0.05, while
    // `disparo` does not loop and keeps 0.6. The wave's function is stored, not called.
    sal[n] = { onda: ondas[n], nota: 60, suelta: 0.6, bucle: !!largo, ...largo }
  }
  return sal
}
