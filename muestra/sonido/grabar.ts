// Plays songs without a browser, and listens to them: the chip that the audio thread runs, rendered into memory.
import { CODIGO } from '../../visor/comun/codigos_sonido'
import { HZ, type MensajeChip, SPU, TICK } from '../../visor/spu-worklet'
import { construirBancos } from './bancos'
import { type Cancion, sgq } from './partitura'

const BLOQUE = 128

let bancos: Uint8Array[] | undefined

export const copia = (u: Uint8Array): ArrayBuffer => u.slice().buffer as ArrayBuffer

/** A chip with all sample banks. */
export function chipListo(): SPU {
  const chip = new SPU(() => {})
  bancos ??= Object.values(construirBancos())
  for (const b of bancos) chip.mensaje({ tipo: 'banco', buf: copia(b) })
  return chip
}

/** Both channels of what is heard within `seg` seconds after these messages. */
export function grabar(chip: SPU, mensajes: MensajeChip[], seg: number): [Float32Array, Float32Array] {
  for (const m of mensajes) chip.mensaje(m)
  const n = Math.ceil((seg * HZ) / BLOQUE)
  const izq = new Float32Array(n * BLOQUE)
  const der = new Float32Array(n * BLOQUE)
  for (let p = 0; p < izq.length; p += BLOQUE) {
    chip.process([[izq.subarray(p, p + BLOQUE), der.subarray(p, p + BLOQUE)]])
  }
  return [izq, der]
}

export const grabarCancion = (c: Cancion, seg: number, chip = chipListo()) =>
  grabar(
    chip,
    [
      { tipo: 'sng', buf: copia(sgq([c])) },
      { tipo: 'codigo', codigo: CODIGO.cancion | 1 },
    ],
    seg,
  )

/** Seconds from the song's code word to a step of its tracks: it starts one tick later. */
export const segundosDePaso = (c: Cancion, paso: number) => ((1 + (paso * 256) / c.tempo) * TICK) / HZ

/** The pitch that is heard around `t`, as a MIDI number with fraction; null for noise. */
export function altura(x: Float32Array, t: number, ventana = 0.12): number | null {
  const n = Math.floor(ventana * HZ)
  const ini = Math.floor(t * HZ)
  const corta = Math.floor(HZ / 2200)
  const larga = Math.floor(HZ / 40)
  if (ini + n + larga >= x.length) return null
  /** How unlike the wave is to itself `lag` samples later, against the mean of all shorter lags. */
  let suma = 0
  const d = new Float64Array(larga + 2)
  for (let lag = 1; lag <= larga + 1; lag++) {
    let s = 0
    for (let i = 0; i < n; i += 2) s += (x[ini + i]! - x[ini + i + lag]!) ** 2
    suma += s
    d[lag] = suma ? (s * lag) / suma : 1
  }
  for (let lag = corta; lag <= larga; lag++) {
    if (d[lag]! > 0.2 || d[lag + 1]! < d[lag]!) continue
    // The true minimum lies between the samples.
    const [a, b, c] = [d[lag - 1]!, d[lag]!, d[lag + 1]!]
    const fino = lag + (a - c) / (2 * (a - 2 * b + c) || 1)
    return 69 + 12 * Math.log2(HZ / fino / 440)
  }
  return null
}
