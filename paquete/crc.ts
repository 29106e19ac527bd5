// The checksum that a ZIP keeps of every file. Four tables take four bytes a step: a pack has a gigabyte of them.
const T = Array.from({ length: 4 }, () => new Int32Array(256))
for (let i = 0; i < 256; i++) {
  let c = i
  for (let k = 0; k < 8; k++) c = c & 1 ? (c >>> 1) ^ 0xedb88320 : c >>> 1
  T[0]![i] = c
}
for (let i = 0; i < 256; i++)
  for (let k = 1; k < 4; k++) {
    const antes = T[k - 1]![i]!
    T[k]![i] = (antes >>> 8) ^ T[0]![antes & 255]!
  }

/** Checksum of these bytes; `antes` is that of what came before them. */
export function crc32(datos: Uint8Array, antes = 0): number {
  const [t0, t1, t2, t3] = T as [Int32Array, Int32Array, Int32Array, Int32Array]
  const n = datos.length
  let c = ~antes
  let i = 0
  for (; i + 4 <= n; i += 4) {
    c ^= datos[i]! | (datos[i + 1]! << 8) | (datos[i + 2]! << 16) | (datos[i + 3]! << 24)
    c = t3[c & 255]! ^ t2[(c >>> 8) & 255]! ^ t1[(c >>> 16) & 255]! ^ t0[c >>> 24]!
  }
  for (; i < n; i++) c = (c >>> 8) ^ t0[(c ^ datos[i]!) & 255]!
  return ~c >>> 0
}
