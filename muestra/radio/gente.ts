// Who speaks on the radio, on which frequency, and how it sounds.
import { strcode } from '../../visor/comun/hash'
import { HASH } from '../../visor/vocast_zsl'
import type { Texto } from '../escenarios/aporte'
import type { Modo } from '../sonido/voces'

export type Persona = 'orvek' | 'mirta' | 'sabel' | 'odrel'

interface Ficha {
  /** The name by which scripts and lips know them. */
  hash: number
  /** Hz, and by how much of it their speech rises and falls. */
  tono: number
  canto: number
  /** Seconds for a syllable, and the rest between words. */
  silaba: number
  pausa: number
  modo: Modo
}

export const GENTE: Record<Persona, Ficha> = {
  // Low and level, and no word more than needed.
  orvek: { hash: HASH.ORVEK, tono: 104, canto: 0.08, silaba: 0.15, pausa: 0.05, modo: { aire: 0.16 } },
  // An archivist: unhurried, and every sentence has a tune.
  mirta: {
    hash: strcode('MIRTA'),
    tono: 196,
    canto: 0.24,
    silaba: 0.144,
    pausa: 0.045,
    modo: { aire: 0.2, boca: 1.16 },
  },
  // Speaks while she works: short, quick, a little rough.
  sabel: {
    hash: strcode('SABEL'),
    tono: 158,
    canto: 0.13,
    silaba: 0.119,
    pausa: 0.03,
    modo: { aspero: 0.12, boca: 1.1 },
  },
  // Likes to hear himself.
  odrel: {
    hash: strcode('ODREL'),
    tono: 82,
    canto: 0.34,
    silaba: 0.181,
    pausa: 0.07,
    modo: { aire: 0.1, aspero: 0.1, boca: 0.92 },
  },
}

/** Where they answer. */
export const FRECUENCIA = { mirta: 30005, sabel: 30041, odrel: 30077 } as const

/** As the radio's memory lists them. The chosen one glows, and its letters need the room. */
export const NOMBRE: Record<keyof typeof FRECUENCIA, string> = {
  mirta: 'M I R T A',
  sabel: 'S A B E L',
  odrel: 'O D R E L',
}

export interface Linea {
  quien: Persona
  t: Texto
}

const habla =
  (quien: Persona) =>
  (en: string, es: string): Linea => ({ quien, t: { en, es } })
export const orvek = habla('orvek')
export const mirta = habla('mirta')
export const sabel = habla('sabel')
export const odrel = habla('odrel')
