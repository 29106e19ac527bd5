// What people say in a stage, outside the radio: a murmur that follows the text, and the text below the picture.

import type { InfoVoz, LineaVoz } from '../../visor/audio_consola'
import { hex4, strcode } from '../../visor/comun/hash'
import type { Texto } from '../escenarios/aporte'
import type { Paquete } from '../paquete'
import { GENTE } from '../radio/gente'
import { frasear, type Habla, leerEnVoz } from '../radio/hablar'
import { codificar } from '../sonido/adpcm'
import { mezcla, type Onda, onda } from '../sonido/ondas'

const HZ = 8000
/** Letters a second that a player reads, and seconds to find the line. */
const LECTURA = 15
const MIRADA = 1
const ENTRE = 0.25
/** Letters that fit below the picture before they reach what he holds. */
const RENGLON = 35

/** How each of them sounds. */
const HABLAS = {
  orvek: GENTE.orvek,
  obrero: { tono: 92, canto: 0.2, silaba: 0.135, pausa: 0.07, modo: { aire: 0.14, aspero: 0.16 } },
  jardinera: { tono: 186, canto: 0.3, silaba: 0.11, pausa: 0.05, modo: { aire: 0.16, boca: 1.12 } },
} satisfies Record<string, Habla>

export interface Dicho {
  quien: keyof typeof HABLAS
  /** The actor whose head nods with it. */
  nombre?: string
  t: Texto
}

const redondo = (n: number) => Math.round(n * 1000) / 1000

/** Writes voice `id` in both languages, each line for as long as it takes to read. */
export function escribirDicho(p: Paquete, id: number, dichos: readonly Dicho[]): void {
  const escribir = (carpeta: string, idioma: 'en' | 'es') => {
    const partes: [Onda, number, number][] = []
    const lip: NonNullable<InfoVoz['lip']> = []
    const sub: LineaVoz[] = []
    let ahora = 0.1
    dichos.forEach(({ quien, nombre = quien, t }, i) => {
      const semilla = id * 17 + i
      const leer = MIRADA + Math.max(t.en.length, t.es.length) / LECTURA
      const fin = ahora + Math.max(leer, frasear(HABLAS[quien], t.en, semilla).dura + 0.5)
      const renglones = repartir(t[idioma], ahora, fin)
      const { o, labios } = leerEnVoz(HABLAS[quien], renglones, semilla, idioma)
      partes.push([o, 1, ahora])
      for (const [s, boca] of labios) lip.push([redondo(ahora + s), hex4(strcode(nombre)), boca])
      sub.push(...renglones)
      ahora = fin + ENTRE
    })
    const audio = codificar(mezcla([onda(ahora, () => 0, HZ), 0], ...partes).x)
    const info: InfoVoz = { formato: 'adpcm', canales: 1, hz: HZ, seg: redondo(ahora), sub, lip, idioma }
    p.escribir(`${carpeta}vox/${id}.adpcm`, audio)
    p.json(`${carpeta}vox/${id}.json`, info)
  }
  escribir('vocast/', 'en')
  escribir('idiomas/es/', 'es')
}

/** One after the other what doesn't fit at once, each for its share of the time. */
export function repartir(texto: string, desde: number, hasta: number): LineaVoz[] {
  const partes = renglones(texto)
  // Also the shortest has to be found and read.
  const peso = (s: string) => s.length + LECTURA * MIRADA
  const porPeso = (hasta - desde) / partes.reduce((n, s) => n + peso(s), 0)
  let t = desde
  return partes.map(s => [redondo(t), redondo((t += peso(s) * porPeso)), s])
}

/** Whole sentences as far as they fit; a longer one parts near its middle. */
function renglones(texto: string): string[] {
  const partes: string[] = []
  for (const frase of texto.split(/(?<=[.!?]) /)) {
    const junto = `${partes.at(-1)} ${frase}`
    if (partes.length && junto.length <= RENGLON) partes[partes.length - 1] = junto
    else partes.push(...partir(frase))
  }
  return partes
}

function partir(frase: string): string[] {
  if (frase.length <= RENGLON) return [frase]
  const medio = frase.length / 2
  const cortes = [...frase.matchAll(/ /g)].map(m => m.index)
  if (!cortes.length) return [frase]
  const corte = cortes.reduce((a, b) => (Math.abs(b - medio) < Math.abs(a - medio) ? b : a))
  return [...partir(frase.slice(0, corte)), ...partir(frase.slice(corte + 1))]
}
