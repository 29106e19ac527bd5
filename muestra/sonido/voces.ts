// The soldiers' voices: no words, but one hears from their tune whether somebody asks, shouts, grumbles or
// sleeps. Spoken through the cloth of a hood.
import { instrumentos } from './fuentes'
import { azar, filtrar, formar, golpe, mezcla, type Onda, onda, saturar } from './ondas'

const HZ = 8000

/** Resonances of the vowels, in Hz. */
const VOCAL: Record<string, [number, number, number]> = {
  a: [760, 1250, 2500],
  e: [500, 1850, 2550],
  i: [310, 2250, 2950],
  o: [480, 880, 2450],
  u: [330, 760, 2300],
  m: [260, 1000, 2200],
}
/** Where a consonant hisses, and for how long. */
const CONSONANTE: Record<string, [hz: number, seg: number, fuerza: number]> = {
  k: [1900, 0.03, 0.9],
  t: [3600, 0.025, 0.8],
  p: [900, 0.025, 0.8],
  s: [4400, 0.1, 0.5],
  h: [1300, 0.07, 0.35],
  j: [1500, 0.09, 0.5],
  ch: [3000, 0.12, 1],
}

/** A syllable: consonant or "", vowels to glide through, seconds, pitch at its start and end in Hz. */
export type Silaba = [consonante: string, vocales: string, seg: number, de: number, a: number]

export interface Modo {
  /** Breath in the voice, 0..1. */
  aire?: number
  /** Roughness of a shout, 0..1. */
  aspero?: number
  /** Above 1: a smaller mouth, a brighter voice. */
  boca?: number
}

/** Seconds that they take to say. */
export const duracion = (silabas: readonly Silaba[]): number =>
  silabas.reduce((s, [c, , seg]) => s + (CONSONANTE[c]?.[1] ?? 0) + seg, 0)

export function decir(silabas: Silaba[], { aire = 0.08, aspero = 0, boca: talla = 1 }: Modo = {}): Onda {
  const total = duracion(silabas)
  const r = azar(silabas.length * 31 + Math.round(total * 1000))
  /** The syllable that sounds at a time, and how far it has come. */
  const en = (t: number): [Silaba, number] => {
    for (const s of silabas) {
      t -= CONSONANTE[s[0]]?.[1] ?? 0
      if (t < s[2]) return [s, t / s[2]]
      t -= s[2]
    }
    return [silabas[silabas.length - 1]!, 1]
  }
  let fase = 0
  const cuerdas = onda(
    total,
    t => {
      const [s, u] = en(t)
      if (u < 0) return 0
      fase += ((s[3] + (s[4] - s[3]) * u) * (1 + 0.012 * r() + aspero * 0.06 * r())) / HZ
      const p = fase % 1
      // An opening slope and a sharp close, as vocal cords do it.
      const pulso = p < 0.6 ? p / 0.6 : Math.max(0, 1 - (p - 0.6) / 0.12)
      return (pulso - 0.36 + aire * r()) * Math.min(1, u * 9, (1 - u) * 6)
    },
    HZ,
  )
  const formante = (k: 0 | 1 | 2) => (t: number) => {
    const [s, u] = en(t)
    const x = Math.max(0, Math.min(0.999, u)) * (s[1].length - 1)
    const a = VOCAL[s[1][Math.floor(x)]!]!
    const b = VOCAL[s[1][Math.min(s[1].length - 1, Math.floor(x) + 1)]!]!
    return (a[k] + (b[k] - a[k]) * (x % 1)) * talla
  }
  const capas: [Onda, number, number?][] = [
    [filtrar(cuerdas, 'banda', formante(0), 6), 1],
    [filtrar(cuerdas, 'banda', formante(1), 8), 0.7],
    [filtrar(cuerdas, 'banda', formante(2), 9), 0.35],
  ]
  let t = 0
  for (const [c, , seg] of silabas) {
    const con = CONSONANTE[c]
    if (con) {
      const [f, largo, fuerza] = con
      const soplo = onda(largo * 1.6, r, HZ)
      capas.push([
        formar(filtrar(soplo, 'banda', f, 1.4), u => golpe(u, largo * 1.6, 0.004)),
        fuerza * 0.5,
        t,
      ])
      t += largo
    }
    t += seg
  }
  const boca = mezcla(...capas)
  return saturar(filtrar(filtrar(boca, 'alto', 220), 'bajo', 3400), 1.2 + aspero * 3)
}

const ronquido = () => {
  const r = azar(5)
  const o = onda(
    1.5,
    t => {
      const u = t / 1.5
      const adentro = u < 0.55
      const v = adentro ? Math.sin((Math.PI * u) / 0.55) : 0.35 * Math.sin((Math.PI * (u - 0.6)) / 0.4)
      const temblor = adentro ? 0.5 + 0.5 * Math.sign(Math.sin(2 * Math.PI * 31 * t)) : 1
      return r() * Math.max(0, v) * temblor
    },
    HZ,
  )
  return mezcla([filtrar(o, 'banda', 330, 2), 1], [filtrar(o, 'banda', 1100, 2), 0.4])
}

const GRITO: Modo = { aspero: 0.7, aire: 0.2 }

const FRASES = {
  // Calm, then wondering, then sure: the pitch climbs with what they know.
  quien: () =>
    decir([
      ['k', 'ie', 0.2, 120, 150],
      ['', 'ea', 0.24, 165, 235],
    ]),
  oh: () => decir([['h', 'ao', 0.2, 210, 150]]),
  eh: () => decir([['', 'me', 0.26, 115, 205]]),
  aca: () =>
    decir(
      [
        ['', 'a', 0.12, 205, 215],
        ['k', 'a', 0.3, 260, 190],
      ],
      GRITO,
    ),
  ahi: () =>
    decir(
      [
        ['', 'a', 0.13, 195, 215],
        ['', 'i', 0.1, 270, 265],
        ['t', 'a', 0.26, 250, 170],
      ],
      GRITO,
    ),
  granada: () =>
    decir(
      [
        ['k', 'a', 0.12, 220, 235],
        ['', 'a', 0.14, 260, 265],
        ['t', 'a', 0.3, 290, 200],
      ],
      GRITO,
    ),
  vuelvan: () =>
    decir([
      ['', 'ue', 0.2, 140, 130],
      ['', 'a', 0.16, 128, 122],
      ['t', 'o', 0.26, 118, 96],
    ]),
  nada: () =>
    decir([
      ['', 'ma', 0.2, 122, 112],
      ['t', 'a', 0.3, 108, 84],
    ]),
  ruido: () =>
    decir([
      ['k', 'e', 0.14, 118, 128],
      ['p', 'ue', 0.22, 135, 180],
    ]),
  huellas: () =>
    decir([
      ['', 'ue', 0.22, 122, 150],
      ['j', 'a', 0.2, 150, 142],
      ['s', 'e', 0.2, 150, 190],
    ]),
  caja: () =>
    decir([
      ['', 'u', 0.12, 112, 108],
      ['k', 'a', 0.18, 116, 110],
      ['j', 'a', 0.26, 104, 84],
    ]),
  patea: () =>
    decir([
      ['t', 'o', 0.14, 120, 132],
      ['t', 'o', 0.24, 112, 82],
    ]),
  golpeado: () => decir([['', 'u', 0.2, 170, 95]], { aire: 0.5, aspero: 0.4 }),
  tirado: () => decir([['', 'uo', 0.42, 130, 70]], { aire: 0.6, aspero: 0.2 }),
  agarrado: () =>
    decir(
      [
        ['k', 'u', 0.12, 170, 150],
        ['k', 'u', 0.22, 155, 120],
      ],
      { aire: 0.7, aspero: 0.5 },
    ),
  cuello: () => decir([['k', 'a', 0.16, 180, 60]], { aire: 0.6, aspero: 0.6 }),
  muere: () => decir([['', 'aou', 0.75, 240, 72]], { aire: 0.35, aspero: 0.6 }),
  bosteza: () => decir([['', 'uaou', 1.15, 105, 82]], { aire: 0.45 }),
  ronca: ronquido,
  estornudo: () =>
    decir(
      [
        ['h', 'a', 0.22, 140, 185],
        ['ch', 'iu', 0.2, 260, 130],
      ],
      { aire: 0.5, aspero: 0.3 },
    ),
} satisfies Record<string, () => Onda>

/** Deeper, and he keeps his mouth shut for as long as he can. */
const FRASES_ORVEK = {
  orvekAy: () => decir([['', 'mu', 0.16, 125, 92]], { aire: 0.3, aspero: 0.2 }),
  orvekGrita: () => decir([['', 'a', 0.3, 165, 95]], { aire: 0.3, aspero: 0.5 }),
  orvekMuere: () =>
    decir(
      [
        ['', 'ao', 0.5, 170, 110],
        ['', 'ou', 0.6, 112, 58],
      ],
      { aire: 0.4, aspero: 0.4 },
    ),
  orvekEstornuda: () =>
    decir(
      [
        ['h', 'a', 0.18, 110, 140],
        ['ch', 'u', 0.22, 190, 95],
      ],
      { aire: 0.5 },
    ),
} satisfies Record<string, () => Onda>

export const VOCES = instrumentos(FRASES)
export const VOCES_ORVEK = instrumentos(FRASES_ORVEK)
