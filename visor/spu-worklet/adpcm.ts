// The console's 4-bit sample blocks: 16 bytes hold 28 samples. The chip's voices and the page's voice
// files decode them alike.

export const MUESTRAS_BLOQUE = 28
export const BYTES_BLOQUE = 16

/** Filter coefficients in 64ths: what a sample takes from the one before it and the one before that. */
export const FILT = [
  [0, 0],
  [60, 0],
  [115, -52],
  [98, -55],
  [122, -60],
] as const

/**
 * Decodes the block at byte `a` into `salida` from `pos` on. `s1` and `s2` are the last and the last but one
 * sample before the block.
 */
export function decodificarBloque(
  datos: Uint8Array,
  a: number,
  salida: Int16Array,
  pos: number,
  s1: number,
  s2: number,
): void {
  const cabeza = datos[a]!
  const corrimiento = cabeza & 15
  const filtro = FILT[Math.min(4, cabeza >> 4)]!
  const k1 = filtro[0]
  const k2 = filtro[1]
  for (let i = 0; i < MUESTRAS_BLOQUE; i++) {
    // The sample's nibble, moved with its sign to the top of 16 bits: the low one comes first.
    const nibble = (datos[a + 2 + (i >> 1)]! << (i & 1 ? 24 : 28)) & 0xf0000000
    let s = (nibble >> (16 + corrimiento)) + ((s1 * k1 + s2 * k2 + 32) >> 6)
    if (s > 32767) s = 32767
    else if (s < -32768) s = -32768
    salida[pos + i] = s
    s2 = s1
    s1 = s
  }
}
