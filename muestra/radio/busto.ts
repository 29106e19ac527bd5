// Small sculptures: heads and shoulders built of soft solids, lit by a few lamps and printed with few colours.
// One unit is one pixel of the portrait; x points right, y up, z to the viewer.
import type { Color } from '../texturas/pintar'

export type V = readonly [x: number, y: number, z: number]
/** Distance to a solid's surface, negative within. */
export type Solido = (x: number, y: number, z: number) => number

export const elipse =
  ([cx, cy, cz]: V, [rx, ry, rz]: V): Solido =>
  (x, y, z) => {
    const [a, b, c] = [(x - cx) / rx, (y - cy) / ry, (z - cz) / rz]
    const k0 = Math.hypot(a, b, c)
    const k1 = Math.hypot(a / rx, b / ry, c / rz)
    return k1 ? (k0 * (k0 - 1)) / k1 : -Math.min(rx, ry, rz)
  }

/** From a to b, `ra` thick at one end and `rb` at the other. */
export const huso = (a: V, b: V, ra: number, rb = ra): Solido => {
  const [ux, uy, uz] = [b[0] - a[0], b[1] - a[1], b[2] - a[2]]
  const l2 = ux * ux + uy * uy + uz * uz || 1
  return (x, y, z) => {
    const [px, py, pz] = [x - a[0], y - a[1], z - a[2]]
    const t = Math.min(1, Math.max(0, (px * ux + py * uy + pz * uz) / l2))
    return Math.hypot(px - ux * t, py - uy * t, pz - uz * t) - ra - (rb - ra) * t
  }
}

export const caja =
  ([cx, cy, cz]: V, [w, h, d]: V, r = 1): Solido =>
  (x, y, z) => {
    const [a, b, c] = [Math.abs(x - cx) - w + r, Math.abs(y - cy) - h + r, Math.abs(z - cz) - d + r]
    return Math.hypot(Math.max(a, 0), Math.max(b, 0), Math.max(c, 0)) + Math.min(Math.max(a, b, c), 0) - r
  }

/** A ring that lies flat, or stands facing the viewer. */
export const aro =
  ([cx, cy, cz]: V, radio: number, grueso: number, eje: 'y' | 'z' = 'y'): Solido =>
  (x, y, z) => {
    const [a, b, c] = [x - cx, y - cy, z - cz]
    const plano = eje === 'y' ? Math.hypot(a, c) : Math.hypot(a, b)
    return Math.hypot(plano - radio, eje === 'y' ? b : c) - grueso
  }

/** Grown together, with a seam `k` wide. */
export const unir =
  (k: number, ...s: Solido[]): Solido =>
  (x, y, z) => {
    let d = Number.POSITIVE_INFINITY
    for (const f of s) {
      const e = f(x, y, z)
      const h = Math.max(0, k - Math.abs(d - e)) / k
      d = Math.min(d, e) - (Number.isFinite(d) ? (h * h * k) / 4 : 0)
    }
    return d
  }

export const quitar =
  (k: number, s: Solido, ...menos: Solido[]): Solido =>
  (x, y, z) => {
    let d = s(x, y, z)
    for (const f of menos) {
      const e = -f(x, y, z)
      const h = Math.max(0, k - Math.abs(d - e)) / k
      d = Math.max(d, e) + (h * h * k) / 4
    }
    return d
  }

/** The same on the left and on the right. */
export const par =
  (s: Solido): Solido =>
  (x, y, z) =>
    s(Math.abs(x), y, z)

/** Folds, curls and knots: moves the surface by up to `cuanto`. */
export const rugoso =
  (s: Solido, cuanto: number, paso: number, fase = 0): Solido =>
  (x, y, z) => {
    const d = s(x, y, z)
    if (d > cuanto * 2) return d - cuanto
    return (
      d + cuanto * Math.sin(x * paso + fase) * Math.sin(y * paso * 1.1 + fase * 2) * Math.sin(z * paso + 1)
    )
  }

/** Turned to the right and nodding, in rad, about a point. */
export function girar(s: Solido, yaw: number, cabeceo = 0, [cx, cy, cz]: V = [0, 0, 0]): Solido {
  const [c, n, cp, np] = [Math.cos(yaw), Math.sin(yaw), Math.cos(cabeceo), Math.sin(cabeceo)]
  return (x, y, z) => {
    const [a, b, d] = [x - cx, y - cy, z - cz]
    const [px, pz] = [a * c - d * n, a * n + d * c]
    return s(px + cx, b * cp + pz * np + cy, pz * cp - b * np + cz)
  }
}

export interface Materia {
  solido: Solido
  /** Dark to light. */
  rampa: readonly Color[]
  /** How sharply it shines; 0 is dull. */
  brillo?: number
  /** Darker and lighter spots: a print on the surface, −1 to 1. */
  dibujo?: (x: number, y: number, z: number) => number
}

export interface Luces {
  /** Where the main lamp stands. */
  clave: V
  /** A lamp behind him, and the colours with which it draws his edge. */
  contra: V
  borde: readonly Color[]
  /** Light that is everywhere, 0 to 1. */
  ambiente?: number
}

const BAYER = [0, 8, 2, 10, 12, 4, 14, 6, 3, 11, 1, 9, 15, 7, 13, 5].map(v => (v + 0.5) / 16 - 0.5)
const PASOS = 64
const LEJOS = 60

const unidad = ([x, y, z]: V): V => {
  const l = Math.hypot(x, y, z) || 1
  return [x / l, y / l, z / l]
}
const punto = (a: V, b: V) => a[0] * b[0] + a[1] * b[1] + a[2] * b[2]

/** Chooses from a ramp by an ordered pattern. */
export function tono(rampa: readonly Color[], nivel: number, x: number, y: number): Color {
  const lugar = Math.min(1, Math.max(0, nivel)) * (rampa.length - 1)
  const n = Math.round(lugar + (BAYER[(y & 3) * 4 + (x & 3)] ?? 0) * 0.85)
  return rampa[Math.min(rampa.length - 1, Math.max(0, n))] ?? [0, 0, 0]
}

/** Prints the sculpture `k` times as large; the middle of its head lies at (cx, cy). Null: nothing is there. */
export function esculpir(
  materias: readonly Materia[],
  luces: Luces,
  [w, h]: readonly [w: number, h: number],
  [cx, cy]: readonly [x: number, y: number],
  k = 1,
): (Color | null)[] {
  const clave = unidad(luces.clave)
  const contra = unidad(luces.contra)
  const media = unidad([clave[0], clave[1], clave[2] + 1])
  const ambiente = luces.ambiente ?? 0.12
  const distancia: Solido = (x, y, z) => {
    let d = Number.POSITIVE_INFINITY
    for (const m of materias) d = Math.min(d, m.solido(x, y, z))
    return d
  }
  const color = (px: number, py: number): Color | null => {
    const x = (px + 0.5 - cx) / k
    const y = (cy - py - 0.5) / k
    let z = LEJOS
    for (let n = 0; n < PASOS && z > -LEJOS; n++) {
      const d = distancia(x, y, z)
      if (d < 0.05) break
      z -= d * 0.9
    }
    if (z <= -LEJOS || distancia(x, y, z) > 0.6) return null
    let m = materias[0]
    let cerca = Number.POSITIVE_INFINITY
    for (const o of materias) {
      const d = o.solido(x, y, z)
      if (d < cerca) {
        cerca = d
        m = o
      }
    }
    if (!m) return null
    const e = 0.35
    const n = unidad([
      distancia(x + e, y, z) - distancia(x - e, y, z),
      distancia(x, y + e, z) - distancia(x, y - e, z),
      distancia(x, y, z + e) - distancia(x, y, z - e),
    ])
    // Corners are dark, and so is what lies behind something.
    let hueco = 0
    for (const r of [1.5, 4])
      hueco += Math.max(0, r - distancia(x + n[0] * r, y + n[1] * r, z + n[2] * r)) / r
    let sombra = 1
    for (let r = 2; r < 30; r += 2.5) {
      const d = distancia(x + n[0] + clave[0] * r, y + n[1] + clave[1] * r, z + n[2] + clave[2] * r)
      sombra = Math.min(sombra, Math.max(0, (d * 5) / r + 0.25))
    }
    const filo = Math.max(0, punto(n, contra)) * (1 - Math.max(0, n[2])) ** 1.4
    const libre = (r: number) => distancia(x + contra[0] * r, y + contra[1] * r, z + contra[2] * r) > r * 0.55
    if (filo > 0.34 && libre(4) && libre(10)) return tono(luces.borde, (filo - 0.3) * 1.8, px, py)
    const directa = Math.max(0, punto(n, clave)) * sombra
    const brillo = m.brillo ? Math.max(0, punto(n, media)) ** 24 * m.brillo * sombra : 0
    const luz = (ambiente + 0.9 * directa) * (1 - 0.42 * hueco) + 0.1 * n[2] + brillo
    return tono(m.rampa, luz + (m.dibujo?.(x, y, z) ?? 0) * 0.2, px, py)
  }
  return Array.from({ length: w * h }, (_, n) => color(n % w, Math.floor(n / w)))
}
