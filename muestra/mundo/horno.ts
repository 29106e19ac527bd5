// Bakes a stage's light into single points: lamps with distance and shadow, the moon, the open sky, and
// less of everything in corners. Colours are linear; 1 shows a texture as it is painted.
import type { Bloques } from './bloques'

export type V3 = readonly [x: number, y: number, z: number]

export interface Lampara {
  p: V3
  color: V3
  /** Light at one metre, straight below. */
  fuerza: number
  /** Metres; beyond it there is nothing. */
  alcance: number
  /** Points where the lamp looks, for shaded lamps. */
  hacia?: V3
  /** Cosine of the half angle of its cone. */
  cono?: number
}

export interface Cielo {
  /** Where the moonlight goes. */
  luna: V3
  colorLuna: V3
  /** Light of the open sky, and what reaches closed rooms. */
  abierto: V3
  cerrado: V3
}

const RAYOS: V3[] = []
for (let i = 0; i < 10; i++) {
  // Spread over the half sphere, denser towards its top.
  const r = Math.sqrt((i + 0.5) / 10) * 0.97
  const a = i * 2.399963
  RAYOS.push([r * Math.cos(a), r * Math.sin(a), Math.sqrt(1 - r * r)])
}
const ALCANCE_RINCON = 1.7

export class Horno {
  constructor(
    private readonly bloques: Bloques,
    private readonly lamparas: readonly Lampara[],
    private readonly cielo: Cielo,
  ) {}

  private libre(a: V3, b: V3): boolean {
    return this.bloques.pasaLuz(a[0] * 1000, a[1] * 1000, a[2] * 1000, b[0] * 1000, b[1] * 1000, b[2] * 1000)
  }

  /** Light on a surface at `p` (m), a little above it, that looks along `n`. */
  en(p: V3, n: V3): [number, number, number] {
    const c = this.cielo
    // Two directions across the normal.
    const t: V3 = Math.abs(n[1]) > 0.9 ? [1, 0, 0] : [0, 1, 0]
    const u = normal(cruz(t, n))
    const v = cruz(n, u)
    let abierto = 0
    let cielo = 0
    for (const r of RAYOS) {
      const d: V3 = [
        u[0] * r[0] + v[0] * r[1] + n[0] * r[2],
        u[1] * r[0] + v[1] * r[1] + n[1] * r[2],
        u[2] * r[0] + v[2] * r[1] + n[2] * r[2],
      ]
      if (!this.libre(p, suma(p, d, ALCANCE_RINCON))) continue
      abierto++
      if (d[1] > 0.05 && this.libre(p, suma(p, d, 60))) cielo++
    }
    const rincon = 0.35 + 0.65 * (abierto / RAYOS.length)
    const parteCielo = cielo / RAYOS.length
    const luz: [number, number, number] = [0, 0, 0]
    for (let k = 0; k < 3; k++) luz[k] = c.cerrado[k]! * rincon + c.abierto[k]! * parteCielo

    const frente = -(n[0] * c.luna[0] + n[1] * c.luna[1] + n[2] * c.luna[2])
    if (frente > 0 && cielo > 0) {
      let vistas = 0
      for (const s of SUAVE) {
        const q: V3 = [p[0] - c.luna[0] * 80 + s[0], p[1] - c.luna[1] * 80, p[2] - c.luna[2] * 80 + s[1]]
        if (this.libre(p, q)) vistas++
      }
      for (let k = 0; k < 3; k++) luz[k]! += (c.colorLuna[k]! * frente * vistas) / SUAVE.length
    }

    for (const l of this.lamparas) {
      const dx = l.p[0] - p[0]
      const dy = l.p[1] - p[1]
      const dz = l.p[2] - p[2]
      const d2 = dx * dx + dy * dy + dz * dz
      if (d2 >= l.alcance * l.alcance) continue
      const d = Math.sqrt(d2) || 0.001
      const golpe = (dx * n[0] + dy * n[1] + dz * n[2]) / d
      // A little light wraps round edges, so that what turns away isn't black.
      let f = golpe > 0 ? 0.25 + 0.75 * golpe : Math.max(0, 0.25 + golpe * 0.5)
      if (f <= 0) continue
      if (l.hacia) {
        const cos = -(dx * l.hacia[0] + dy * l.hacia[1] + dz * l.hacia[2]) / d
        const borde = l.cono ?? 0.3
        f *= Math.min(1, Math.max(0, (cos - borde) / 0.18))
        if (f <= 0) continue
      }
      const caida = 1 - d / l.alcance
      f *= (l.fuerza * caida * caida) / (0.35 + 0.22 * d)
      if (f < 0.002 || !this.libre(p, l.p)) continue
      f *= 0.6 + 0.4 * rincon
      for (let k = 0; k < 3; k++) luz[k]! += l.color[k]! * f
    }
    return luz
  }
}

const SUAVE: readonly [number, number][] = [
  [-1.6, -0.9],
  [1.6, -0.9],
  [0, 1.8],
]

export const cruz = (a: V3, b: V3): V3 => [
  a[1] * b[2] - a[2] * b[1],
  a[2] * b[0] - a[0] * b[2],
  a[0] * b[1] - a[1] * b[0],
]
export const suma = (a: V3, b: V3, k = 1): V3 => [a[0] + b[0] * k, a[1] + b[1] * k, a[2] + b[2] * k]
export function normal(a: V3): V3 {
  const l = Math.hypot(a[0], a[1], a[2]) || 1
  return [a[0] / l, a[1] / l, a[2] / l]
}
