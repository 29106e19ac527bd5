// A language's voices run at a pace of their own: second by second its sound falls on another second of the picture.
import type { MapaTiempo } from './datos'

/** From seconds of the sound to seconds of the picture, or back with `inversa`. Outside the map the offset stays. */
export function mapearTiempo(m: MapaTiempo | null, s: number, inversa = false): number {
  if (!m?.length) return s
  const x = inversa ? 1 : 0
  const y = inversa ? 0 : 1
  if (s <= m[0][x]) return m[0][y] + s - m[0][x]
  const i = m.findIndex(p => s <= p[x])
  if (i < 0) {
    const ultimo = m[m.length - 1]
    return ultimo[y] + s - ultimo[x]
  }
  const a = m[i - 1]
  const b = m[i]
  return a[y] + ((s - a[x]) / Math.max(1e-6, b[x] - a[x])) * (b[y] - a[y])
}
