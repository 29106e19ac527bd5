// Wide glyphs that travel with a text: 36 bytes each, which files write as 72 hexadecimal digits.
import type { TablaZen } from './tablero'

const BYTES = 36
const DIGITOS = /^[\da-f]{72}$/i

/** Glyphs by index, from a list or a record; whatever isn't 72 digits gives none. */
export function tablaZen(tabla: unknown): TablaZen {
  const zen: Record<number, Uint8Array> = {}
  if (typeof tabla !== 'object' || tabla === null) return zen
  for (const [n, hex] of Object.entries(tabla))
    if (typeof hex === 'string' && DIGITOS.test(hex))
      zen[Number(n)] = Uint8Array.from({ length: BYTES }, (_, i) =>
        Number.parseInt(hex.slice(i * 2, i * 2 + 2), 16),
      )
  return zen
}
