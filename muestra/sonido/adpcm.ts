// Encoder for the console's sample blocks.
import { BYTES_BLOQUE, decodificarBloque, FILT, MUESTRAS_BLOQUE } from '../../visor/spu-worklet'

const FIN = 1
const REPITE = 2
const INICIO_BUCLE = 4

/** Rounds in which a repeating wave finds the samples that precede its first block. */
const VUELTAS = 4

/** Encodes samples in −1..1. A wave with `bucle` repeats as a whole, without it the sound ends once. */
export function codificar(x: Float32Array, bucle = false): Uint8Array {
  if (bucle && x.length % MUESTRAS_BLOQUE) throw new Error('a loop ends on a block border')
  const sal = new Uint8Array(Math.max(1, Math.ceil(x.length / MUESTRAS_BLOQUE)) * BYTES_BLOQUE)
  // Back at its start, a loop's filters still hold the samples of its end. The very first time they hold
  // silence instead; the attack covers that.
  let historia: [number, number] = [0, 0]
  for (let vuelta = 0; vuelta < (bucle ? VUELTAS : 1); vuelta++) historia = ronda(x, sal, ...historia)
  if (bucle) sal[1]! |= INICIO_BUCLE
  sal[sal.length - BYTES_BLOQUE + 1]! |= bucle ? FIN | REPITE : FIN
  return sal
}

/** Encodes all blocks; answers the last two samples, the newer one first. */
function ronda(x: Float32Array, sal: Uint8Array, s1: number, s2: number): [number, number] {
  const meta = new Int16Array(MUESTRAS_BLOQUE)
  const prueba = new Int16Array(MUESTRAS_BLOQUE)
  const bloque = new Uint8Array(BYTES_BLOQUE)
  for (let a = 0, p = 0; a < sal.length; a += BYTES_BLOQUE, p += MUESTRAS_BLOQUE) {
    for (let i = 0; i < MUESTRAS_BLOQUE; i++) {
      meta[i] = Math.round(Math.max(-1, Math.min(1, x[p + i] ?? 0)) * 32767)
    }
    let mejor = Number.POSITIVE_INFINITY
    for (let filtro = 0; filtro < FILT.length; filtro++) {
      const cabe = mayorCorrimiento(meta, filtro, s1, s2)
      // The next finer step may overflow in one sample and still be the better one.
      for (const corrimiento of [cabe, Math.min(12, cabe + 1)]) {
        const error = cuantizar(meta, filtro, corrimiento, s1, s2, bloque, mejor)
        if (error >= mejor) continue
        mejor = error
        sal.set(bloque, a)
      }
    }
    decodificarBloque(sal, a, prueba, 0, s1, s2)
    s1 = prueba[MUESTRAS_BLOQUE - 1]!
    s2 = prueba[MUESTRAS_BLOQUE - 2]!
  }
  return [s1, s2]
}

/** The finest step whose four bits still reach what the filter leaves over. */
function mayorCorrimiento(meta: Int16Array, filtro: number, s1: number, s2: number): number {
  const [k1, k2] = FILT[filtro]!
  let max = 0
  for (const m of meta) {
    max = Math.max(max, Math.abs(m - ((s1 * k1 + s2 * k2 + 32) >> 6)))
    s2 = s1
    s1 = m
  }
  let corrimiento = 12
  while (corrimiento > 0 && 7 << (12 - corrimiento) < max) corrimiento--
  return corrimiento
}

/** Writes the block and answers its squared error; gives up beyond `limite`. */
function cuantizar(
  meta: Int16Array,
  filtro: number,
  corrimiento: number,
  s1: number,
  s2: number,
  bloque: Uint8Array,
  limite: number,
): number {
  const [k1, k2] = FILT[filtro]!
  const paso = 1 << (12 - corrimiento)
  let error = 0
  bloque[0] = (filtro << 4) | corrimiento
  for (let i = 0; i < MUESTRAS_BLOQUE; i++) {
    const base = (s1 * k1 + s2 * k2 + 32) >> 6
    const n = Math.max(-8, Math.min(7, Math.round((meta[i]! - base) / paso)))
    const s = Math.max(-32768, Math.min(32767, n * paso + base))
    error += (meta[i]! - s) ** 2
    if (error >= limite) return error
    const p = 2 + (i >> 1)
    bloque[p] = i & 1 ? bloque[p]! | ((n & 15) << 4) : n & 15
    s2 = s1
    s1 = s
  }
  return error
}
