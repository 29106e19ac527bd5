// Speech by program: it has no words, but follows the syllables of the text, each speaker with his own pitch and
// rhythm. One recording serves both languages.
import type { InfoVoz, LineaVoz } from '../../visor/audio_consola'
import { hex4 } from '../../visor/comun/hash'
import type { Paquete } from '../paquete'
import { codificar } from '../sonido/adpcm'
import { azar, filtrar, mezcla, nivelar, type Onda, onda } from '../sonido/ondas'
import { decir, type Silaba } from '../sonido/voces'
import { GENTE, type Linea, type Persona } from './gente'

const HZ = 8000
/** Letters a second that a player reads, and seconds to find the line. */
const LECTURA = 17
const MIRADA = 0.9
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

/** A text's syllables by word: the consonant before, and the vowel. */
const silabasDe = (t: string): [string, string][][] =>
  (t.toLowerCase().match(/[a-z']+/g) ?? []).map(palabra => {
    const hay = [...palabra.matchAll(/([^aeiouy]*)([aeiouy])[aeiouy]*/g)]
    const silabas = hay.map(([, antes = '', v = '']): [string, string] => [
      CONSONANTES[antes.at(-1) ?? ''] ?? '',
      v === 'y' ? 'i' : v,
    ])
    // A silent e at the end isn't spoken.
    return silabas.length > 1 && /[^aeiouy]e$/.test(palabra) ? silabas.slice(0, -1) : silabas
  })

/** How somebody speaks. */
export type Habla = Omit<(typeof GENTE)[Persona], 'hash'>

interface Dicho {
  o: Onda
  /** Seconds and opening. */
  labios: [t: number, boca: number][]
}

/** A text as the speaker's murmur, at 8000 Hz. */
export function pronunciar({ tono, canto, silaba, pausa, modo }: Habla, t: string, semilla: number): Dicho {
  const r = azar(semilla + 1)
  const palabras = silabasDe(t)
  const total = palabras.flat().length
  const pregunta = /\?["']?$/.test(t)
  const partes: [Onda, number, number][] = []
  const labios: Dicho['labios'] = []
  let ahora = 0
  let n = 0
  /** Speech sinks towards its end; a question climbs. */
  const alto = (k: number) => {
    const u = k / Math.max(1, total)
    return 1 + canto * (0.55 - u + 0.45 * Math.sin(k * 1.9) + (pregunta && u > 0.7 ? 2.4 * (u - 0.7) * 2 : 0))
  }
  for (const palabra of palabras) {
    const dichas = palabra.map(([c, v], i): Silaba => {
      const ultima = i === palabra.length - 1
      const seg = silaba * (ultima ? 1.25 : 0.9) * (1 + 0.18 * r())
      const k = n++
      return [c, v, seg, tono * alto(k), tono * alto(k + 0.7)]
    })
    if (!dichas.length) continue
    const o = decir(dichas, modo)
    partes.push([o, 1, ahora])
    let a = ahora
    for (const [, v, seg] of dichas) {
      labios.push([a, BOCA[v] ?? 1], [a + seg * 0.8, 0])
      a += seg
    }
    ahora += o.x.length / HZ + pausa * (1 + 0.5 * r())
  }
  return { o: partes.length ? mezcla(...partes) : onda(0.1, () => 0, HZ), labios }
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

/** Writes voice `id`: the lines one after the other, each for as long as it takes to read. */
export function escribirVoz(p: Paquete, id: number, lineas: readonly Linea[]): void {
  const partes: [Onda, number, number][] = []
  const sub: LineaVoz[] = []
  const lip: NonNullable<InfoVoz['lip']> = []
  let ahora = 0.1
  lineas.forEach(({ quien, t }, i) => {
    const { o, labios } = pronunciar(GENTE[quien], t.en, id * 13 + i)
    const chara = hex4(GENTE[quien].hash)
    const habla = ahora + 0.08
    const leer = MIRADA + Math.max(t.en.length, t.es.length) / LECTURA
    const fin = ahora + Math.max(leer, o.x.length / HZ + 0.5)
    partes.push([nivelar(o, 0.57), 1, habla])
    if (quien !== 'orvek')
      partes.push([chasquido(id + i), 0.25, ahora], [chasquido(id + i + 7), 0.2, habla + o.x.length / HZ])
    for (const [s, boca] of labios) lip.push([redondo(habla + s), chara, boca])
    sub.push([redondo(ahora), redondo(fin), ''])
    ahora = fin + ENTRE
  })
  const r = azar(id + 5)
  for (const quien of new Set(lineas.map(l => l.quien)))
    for (let s = 0.6 + 0.5 * Math.abs(r()); s < ahora; s += PARPADEO * (1 + 0.45 * r()))
      lip.push([redondo(s), hex4(GENTE[quien].hash), 4])
  lip.sort((a, b) => a[0] - b[0])
  const silencio = onda(ahora, () => 0, HZ)
  const info: InfoVoz = { formato: 'adpcm', canales: 1, hz: HZ, seg: redondo(ahora), sub, lip }
  p.escribir(`vocast/vox/${id}.adpcm`, codificar(mezcla([silencio, 0], ...partes).x))
  p.json(`vocast/vox/${id}.json`, info)
}
