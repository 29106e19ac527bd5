// What a song file holds, read just far enough to list its songs and to know the same one again in another file.

export interface Cancion {
  /** 1..15. */
  n: number
  /** The same for the same music. */
  firma: string
}

const CANCIONES = 15
const PISTAS = 13
/** Bytes of a track that tell it from others. */
const MUESTRA = 4000
const SIN_PISTA = 45

/** 32-bit FNV-1a. */
const INICIO = 2_166_136_261
const mezclar = (h: number, byte: number) => Math.imul(h ^ byte, 16_777_619)

function firmaDe(bytes: Uint8Array, pistas: readonly number[]): string {
  const cortes = [...new Set(pistas.filter(p => p))].sort((a, b) => a - b)
  let h = INICIO
  for (const p of pistas) {
    if (!p) {
      h = mezclar(h, SIN_PISTA)
      continue
    }
    const sigue = cortes.find(c => c > p) ?? bytes.length
    for (let i = p; i < Math.min(sigue, p + MUESTRA); i++) h = mezclar(h, bytes[i])
  }
  return (h >>> 0).toString(16)
}

export function cancionesSgq(bytes: Uint8Array): Cancion[] {
  const v = new DataView(bytes.buffer, bytes.byteOffset, bytes.byteLength)
  const canciones: Cancion[] = []
  for (let n = 1; n <= CANCIONES && 4 * n + 2 <= bytes.length; n++) {
    const a = v.getUint16(4 * n, true)
    if (a === 0 || a + 4 * PISTAS > bytes.length) continue
    const pistas = Array.from({ length: PISTAS }, (_, k) => v.getUint32(a + 4 * k, true) & 0xffffff)
    if (pistas.every(p => p === 0) || pistas.some(p => p >= bytes.length)) continue
    canciones.push({ n, firma: firmaDe(bytes, pistas) })
  }
  return canciones
}
