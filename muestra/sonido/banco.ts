// Sample banks: instruments with their envelopes, and the encoded waves that they play.
import { HZ } from '../../visor/spu-worklet'
import { codificar } from './adpcm'
import { nivelar, type Onda } from './ondas'

export interface Instrumento {
  onda: () => Onda
  /** Peak of the wave, 0..1. */
  pico?: number
  /** MIDI number of the note that the wave itself sounds. */
  nota: number
  /** The whole wave repeats while the note is held. */
  bucle?: boolean
  /** Seconds of a linear rise to full level. */
  ataque?: number
  /** Level at which the first fall ends, 1 to 16, and its length in seconds to a thousandth. */
  nivel?: number
  caida?: number
  /** Seconds in which a held note dies away to a thousandth; none: it stays. */
  sosten?: number
  /** Seconds in which a released note dies away to a thousandth. */
  suelta?: number
  /** 0 left, 10 centre, 20 right. */
  pan?: number
  /** Taken off every velocity. */
  baja?: number
}

/** Numbers from `desde` on, in the order of the list. */
export function numerar<N extends string>(lista: Record<N, unknown>, desde: number): Record<N, number> {
  const n = {} as Record<N, number>
  for (const [i, k] of (Object.keys(lista) as N[]).entries()) n[k] = desde + i
  return n
}

/** Waves are long to make and used in several places. */
const hechas = new WeakMap<Instrumento, Onda>()

export function ondaDe(ins: Instrumento): Onda {
  let o = hechas.get(ins)
  if (!o) hechas.set(ins, (o = nivelar(ins.onda(), ins.pico, !ins.bucle)))
  return o
}

/** MIDI number = note number of a track + this. */
export const MIDI_0 = 24
/** Pitch index, in semitones, at which a wave plays at the chip's own rate. */
const INDICE_NATURAL = 47.212

/** The envelope's change per sample, as a part of full level. */
const cambio = (ritmo: number, sube: boolean) => {
  const corrimiento = ritmo >> 2
  const paso = (sube ? 7 : 8) - (ritmo & 3)
  return (paso * 2 ** (11 - corrimiento)) / 0x8000
}

/** The chip rate, a multiple of `de`, whose length comes nearest to the wanted one. */
function ritmo(segundos: number, sube: boolean, max: number, de = 1): number {
  let mejor = 0
  let error = Number.POSITIVE_INFINITY
  for (let r = 0; r <= max; r++) {
    const c = cambio(r * de, sube)
    const s = (sube ? 1 / c : Math.log(1000) / c) / HZ
    const e = Math.abs(Math.log(s / Math.max(1e-5, segundos)))
    if (e >= error) continue
    error = e
    mejor = r
  }
  return mejor
}

/**
 * `ranura`: number of the first instrument; a gap in the list leaves its number silent. `direccion`: where
 * the waves go in sample memory.
 */
export function banco(
  instrumentos: (Instrumento | undefined)[],
  ranura: number,
  direccion: number,
): { bytes: Uint8Array; fin: number } {
  const tabla = instrumentos.length * 16
  const ondas: Uint8Array[] = []
  const fichas = new Uint8Array(tabla)
  const v = new DataView(fichas.buffer)
  let fin = direccion
  const sitios = new Map<() => Onda, number>()
  for (const [k, ins] of instrumentos.entries()) {
    if (!ins) continue
    const { x, hz } = ondaDe(ins)
    // Instruments may share a wave under different envelopes.
    const donde = sitios.get(ins.onda) ?? fin
    const afinacion = Math.round((INDICE_NATURAL + MIDI_0 - ins.nota + 12 * Math.log2(hz / HZ)) * 256)
    const semitono = Math.round(afinacion / 256)
    const p = k * 16
    v.setUint32(p, donde, true)
    v.setInt8(p + 4, semitono)
    v.setInt8(p + 5, Math.min(127, afinacion - semitono * 256))
    // Rates are stored inverted.
    v.setUint8(p + 7, ~ritmo(ins.ataque ?? 0, true, 0x7f) & 0x7f)
    v.setUint8(p + 8, ~ritmo(ins.caida ?? 1, false, 0x0f, 4) & 0x0f)
    v.setUint8(p + 9, 1)
    v.setUint8(p + 10, ~(ins.sosten ? ritmo(ins.sosten, false, 0x7f) : 0x7f) & 0x7f)
    v.setUint8(p + 11, (ins.nivel ?? 16) - 1)
    v.setUint8(p + 12, 1)
    v.setUint8(p + 13, ~ritmo(ins.suelta ?? 0.15, false, 0x1f, 4) & 0x1f)
    v.setUint8(p + 14, ins.pan ?? 10)
    v.setUint8(p + 15, ins.baja ?? 0)
    if (donde < fin) continue
    const datos = codificar(x, ins.bucle)
    sitios.set(ins.onda, fin)
    ondas.push(datos)
    fin += datos.length
  }
  const largo = fin - direccion
  const bytes = new Uint8Array(32 + tabla + largo)
  const b = new DataView(bytes.buffer)
  b.setUint32(0, ranura * 16)
  b.setUint32(4, tabla)
  bytes.set(fichas, 16)
  b.setUint32(16 + tabla, direccion)
  b.setUint32(20 + tabla, largo)
  let p = 32 + tabla
  for (const o of ondas) {
    bytes.set(o, p)
    p += o.length
  }
  return { bytes, fin }
}
