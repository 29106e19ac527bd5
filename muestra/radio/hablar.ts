// Speech by program: it has no words, but follows the syllables of the text, each speaker with his own pitch and
// rhythm, and takes as long as it is read.
import type { InfoVoz, LineaVoz } from '../../visor/audio_consola'
import { hex4 } from '../../visor/comun/hash'
import { limitar } from '../../visor/comun/unidades'
import type { Paquete } from '../paquete'
import { codificar } from '../sonido/adpcm'
import { azar, filtrar, mezcla, nivelar, type Onda, onda } from '../sonido/ondas'
import { sonoridadHabla } from '../sonido/sonoridad'
import { decir, duracion, type Silaba } from '../sonido/voces'
import { GENTE, type Linea, type Persona } from './gente'

const HZ = 8000
/** Letters a second that a player reads, and seconds to find the line; a word alone is seen at a glance. */
const LECTURA = 17
const MIRADA = 0.9
const OJEADA = 0.5
/** Seconds without a line between two. */
const ENTRE = 0.2
/** Seconds between two blinks, more or less. */
const PARPADEO = 2.6

/** The consonants that one hears, and what stands for them. */
const CONSONANTES: Record<string, string> = {
  k: 'k',
  c: 'k',
  q: 'k',
  g: 'k',
  t: 't',
  d: 't',
  p: 'p',
  b: 'p',
  s: 's',
  z: 's',
  f: 'h',
  h: 'h',
  j: 'j',
}
/** How far each vowel opens the mouth: 1 to 3. */
const BOCA: Record<string, number> = { a: 3, e: 2, o: 2, i: 1, u: 1, m: 1 }

/** Seconds that a slow speaker may rest after a word more than he would: within a phrase, at a comma, at its end. */
const RESPIRO = { seguido: 0.14, coma: 0.4, fin: 0.75 } as const
/** By how much syllables may shrink and grow to fill their time; those of a word or two, which have hardly a rest. */
const COMPAS = { menos: 0.8, mas: 1.4, breve: 2 } as const

interface Palabra {
  silabas: [consonante: string, vocal: string][]
  respiro: number
}

const respiroDe = (signos: string): number =>
  /[.!?…:;—]/.test(signos) ? RESPIRO.fin : signos.includes(',') ? RESPIRO.coma : RESPIRO.seguido

/** A text's words with their syllables: the consonant before, and the vowel. */
const palabrasDe = (t: string, idioma: Idioma): Palabra[] => {
  const llano = t.normalize('NFD').replace(/\p{M}/gu, '').toLowerCase()
  return [...llano.matchAll(/([a-z']+)([^a-z']*)/g)].flatMap(([, palabra = '', signos = '']) => {
    const hay = [...palabra.matchAll(/([^aeiouy]*)([aeiouy])[aeiouy]*/g)]
    const silabas = hay.map(([, antes = '', v = '']): [string, string] => [
      CONSONANTES[antes.at(-1) ?? ''] ?? '',
      v === 'y' ? 'i' : v,
    ])
    const muda = idioma === 'en' && silabas.length > 1 && /[^aeiouy]e$/.test(palabra)
    return hay.length ? { silabas: muda ? silabas.slice(0, -1) : silabas, respiro: respiroDe(signos) } : []
  })
}

/** How somebody speaks. */
export type Habla = Omit<(typeof GENTE)[Persona], 'hash'>
export type Idioma = keyof Linea['t']

/** A text as somebody would say it who has all the time in the world. */
export interface Frase {
  modo: Habla['modo']
  palabras: { silabas: Silaba[]; pausa: number; respiro: number }[]
  /** Seconds. */
  dura: number
}

interface Dicho {
  o: Onda
  /** Seconds and opening. */
  labios: [t: number, boca: number][]
}

export function frasear(habla: Habla, t: string, semilla: number, idioma: Idioma = 'en'): Frase {
  const { tono, canto, silaba, pausa, modo } = habla
  const r = azar(semilla + 1)
  const dichas = palabrasDe(t, idioma)
  const total = dichas.reduce((n, p) => n + p.silabas.length, 0)
  const pregunta = /\?["']?$/.test(t)
  let n = 0
  /** Speech sinks towards its end; a question climbs. */
  const alto = (k: number) => {
    const u = k / Math.max(1, total)
    return 1 + canto * (0.55 - u + 0.45 * Math.sin(k * 1.9) + (pregunta && u > 0.7 ? 2.4 * (u - 0.7) * 2 : 0))
  }
  const palabras = dichas.map(({ silabas, respiro }) => ({
    silabas: silabas.map(([c, v], i): Silaba => {
      const ultima = i === silabas.length - 1
      const seg = silaba * (ultima ? 1.25 : 0.9) * (1 + 0.18 * r())
      const k = n++
      return [c, v, seg, tono * alto(k), tono * alto(k + 0.7)]
    }),
    pausa: pausa * (1 + 0.5 * r()),
    respiro,
  }))
  const dura = palabras.reduce((s, p) => s + duracion(p.silabas) + p.pausa, -(palabras.at(-1)?.pausa ?? 0))
  return { modo, palabras, dura }
}

/** Slower syllables first, then longer rests, until the words fill `dura` seconds. */
function acompasar({ modo, palabras, dura: suya }: Frase, dura: number): Frase {
  const vocales = palabras.flatMap(p => p.silabas).reduce((s, [, , seg]) => s + seg, 0)
  const k = limitar(
    1 + (dura - suya) / vocales,
    COMPAS.menos,
    palabras.length < 3 ? COMPAS.breve : COMPAS.mas,
  )
  const falta = dura - suya - (k - 1) * vocales
  const caben = palabras.slice(0, -1).reduce((s, p) => s + p.respiro, 0)
  const u = caben ? limitar(falta / caben, 0, 1) : 0
  return {
    modo,
    palabras: palabras.map(({ silabas, pausa, respiro }) => ({
      silabas: silabas.map(([c, v, seg, de, a]): Silaba => [c, v, seg * k, de, a]),
      pausa: pausa + u * respiro,
      respiro,
    })),
    dura: suya + (k - 1) * vocales + u * caben,
  }
}

/** How loud speech is, whoever speaks, in LUFS; and its highest peak, since music and effects meet it. */
export const NIVEL = { sonoridad: -17, pico: 0.6 } as const
/** Rounds in which a line finds its level: what is rounded off makes it quieter. */
const RONDAS = 6

/** A single hard consonant would make a whole line quiet. It is rounded off instead. */
function aplomar(dicho: Onda): Onda {
  const { x, hz } = nivelar(dicho, 1)
  const codo = NIVEL.pico / 2
  const redondear = (v: number) => {
    const de = Math.abs(v) - codo
    return de <= 0 ? v : Math.sign(v) * (codo + codo * Math.tanh(de / codo))
  }
  let o = { x, hz }
  let k = 1
  for (let i = 0; i < RONDAS; i++) {
    k *= 10 ** ((NIVEL.sonoridad - sonoridadHabla(o)) / 20)
    o = { x: x.map(v => redondear(v * k)), hz }
  }
  return o
}

/** Speech as a murmur, at 8000 Hz. */
function murmurar({ modo, palabras }: Frase): Dicho {
  const partes: [Onda, number, number][] = []
  const labios: Dicho['labios'] = []
  let ahora = 0
  for (const { silabas, pausa } of palabras) {
    const o = decir(silabas, modo)
    partes.push([o, 1, ahora])
    let a = ahora
    for (const [, v, seg] of silabas) {
      labios.push([a, BOCA[v] ?? 1], [a + seg * 0.8, 0])
      a += seg
    }
    ahora += o.x.length / HZ + pausa
  }
  return { o: partes.length ? aplomar(mezcla(...partes)) : onda(0.1, () => 0, HZ), labios }
}

export const pronunciar = (habla: Habla, t: string, semilla: number): Onda =>
  murmurar(frasear(habla, t, semilla)).o

/** Seconds from a caption to its voice, and from the voice's end to the caption's. */
const ARRANCA = 0.08
const RESTA = 0.25

/**
 * What is heard while captions are shown: each is spoken in its own time, and fills most of it. Seconds count from the
 * first one on.
 */
export function leerEnVoz(
  habla: Habla,
  lineas: readonly LineaVoz[],
  semilla: number,
  idioma: Idioma = 'en',
): Dicho {
  const inicio = lineas[0]?.[0] ?? 0
  const partes: [Onda, number, number][] = []
  const labios: Dicho['labios'] = []
  let libre = 0
  for (const [de, a, t] of lineas) {
    const desde = Math.max(libre, de - inicio + ARRANCA)
    const { o, labios: suyos } = murmurar(
      acompasar(frasear(habla, t, semilla, idioma), a - inicio - RESTA - desde),
    )
    partes.push([o, 1, desde])
    for (const [s, boca] of suyos) labios.push([desde + s, boca])
    libre = desde + o.x.length / HZ + ARRANCA
  }
  return { o: mezcla(...partes), labios }
}

/** The transmitter's click before and after whoever isn't in the room. */
const chasquido = (semilla: number): Onda => {
  const r = azar(semilla)
  return filtrar(
    onda(0.05, t => r() * Math.exp(-t * 60), HZ),
    'banda',
    1700,
    0.9,
  )
}

const redondo = (n: number) => Math.round(n * 1000) / 1000

/** How long a line stands: until it is read and said. */
const tiempoDe = ({ quien, t }: Linea, semilla: number): number =>
  Math.max(
    (`${t.en}${t.es}`.includes(' ') ? MIRADA : OJEADA) + Math.max(t.en.length, t.es.length) / LECTURA,
    frasear(GENTE[quien], t.en, semilla).dura + 0.5,
  )

/**
 * Lines one after the other, each for as long as it takes to read. `partir`: its captions, where the voice brings them
 * itself.
 */
export function grabarVoz(
  id: number,
  lineas: readonly Linea[],
  idioma: Idioma,
  partir?: (t: string, desde: number, hasta: number) => LineaVoz[],
): { info: InfoVoz; voz: Uint8Array } {
  const partes: [Onda, number, number][] = []
  const sub: LineaVoz[] = []
  const lip: NonNullable<InfoVoz['lip']> = []
  let ahora = 0.1
  lineas.forEach((linea, i) => {
    const { quien, t } = linea
    const semilla = id * 13 + i
    const chara = hex4(GENTE[quien].hash)
    const fin = ahora + tiempoDe(linea, semilla)
    const renglones = partir?.(t[idioma], ahora, fin)
    const { o, labios } = leerEnVoz(GENTE[quien], renglones ?? [[ahora, fin, t[idioma]]], semilla, idioma)
    partes.push([o, 1, ahora])
    if (quien !== 'orvek')
      partes.push([chasquido(id + i), 0.25, ahora], [chasquido(id + i + 7), 0.2, ahora + o.x.length / HZ])
    for (const [s, boca] of labios) lip.push([redondo(ahora + s), chara, boca])
    sub.push(...(renglones ?? [[redondo(ahora), redondo(fin), ''] satisfies LineaVoz]))
    ahora = fin + ENTRE
  })
  const r = azar(id + 5)
  for (const quien of new Set(lineas.map(l => l.quien)))
    for (let s = 0.6 + 0.5 * Math.abs(r()); s < ahora; s += PARPADEO * (1 + 0.45 * r()))
      lip.push([redondo(s), hex4(GENTE[quien].hash), 4])
  lip.sort((a, b) => a[0] - b[0])
  const silencio = onda(ahora, () => 0, HZ)
  return {
    info: { formato: 'adpcm', canales: 1, hz: HZ, seg: redondo(ahora), sub, lip, idioma },
    voz: codificar(mezcla([silencio, 0], ...partes).x),
  }
}

/** Writes voice `id` of a call, which brings the texts. One recording serves both languages. */
export function escribirVoz(p: Paquete, id: number, lineas: readonly Linea[]): void {
  const { info, voz } = grabarVoz(id, lineas, 'en')
  p.escribir(`vocast/vox/${id}.adpcm`, voz)
  p.json(`vocast/vox/${id}.json`, info)
}
