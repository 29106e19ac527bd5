// Floors in a grid of cells: what lies below a point, and what lies above it.

interface Punto {
  x: number
  y: number
  z: number
}
/** Four corners in metres. */
export type Piso = readonly [Punto, Punto, Punto, Punto]

export interface Suelo {
  readonly pisos: Piso[]
  /** Floors that touch each cell, by their place in the list. */
  readonly grilla: Map<number, number[]>
}

/** Side of a cell, m. */
const CELDA = 2
/** A floor this much above the feet can still be stepped on, m. */
export const ESCALON = 0.6
/** Nearer than this a floor is what one stands on, not a ceiling; m. */
const PEGADO = 0.05

const clave = (cx: number, cz: number) => cx * 100003 + cz
const celdaDe = (v: number) => Math.floor(v / CELDA)

export const nuevoSuelo = (): Suelo => ({ pisos: [], grilla: new Map() })

export function agregarPiso({ pisos, grilla }: Suelo, q: Piso): void {
  const i = pisos.push(q) - 1
  const xs = q.map(p => p.x)
  const zs = q.map(p => p.z)
  const x1 = celdaDe(Math.max(...xs))
  const z1 = celdaDe(Math.max(...zs))
  for (let cx = celdaDe(Math.min(...xs)); cx <= x1; cx++)
    for (let cz = celdaDe(Math.min(...zs)); cz <= z1; cz++) {
      const k = clave(cx, cz)
      const celda = grilla.get(k)
      if (celda) celda.push(i)
      else grilla.set(k, [i])
    }
}

/** Height of the highest floor under (x, z) that somebody at `y` stands on or can step on. */
export function alturaEn(s: Suelo, x: number, z: number, y: number): number | null {
  let mejor = -Infinity
  for (const i of s.grilla.get(clave(celdaDe(x), celdaDe(z))) ?? NADA) {
    const h = alturaDe(s.pisos[i], x, z)
    if (h <= y + ESCALON && h > mejor) mejor = h
  }
  return mejor === -Infinity ? null : mejor
}

/** Height of the next floor above somebody at `y`. */
export function techoEn(s: Suelo, x: number, z: number, y: number): number | null {
  let mejor = Infinity
  for (const i of s.grilla.get(clave(celdaDe(x), celdaDe(z))) ?? NADA) {
    const h = alturaDe(s.pisos[i], x, z)
    if (h > y + PEGADO && h < mejor) mejor = h
  }
  return mejor === Infinity ? null : mejor
}
const NADA: readonly number[] = []

/** Height of one floor at (x, z); NaN where it doesn't cover the point. */
export function alturaDe([a, b, c, d]: Piso, x: number, z: number): number {
  const h = enTriangulo(a, b, c, x, z)
  return Number.isNaN(h) ? enTriangulo(a, c, d, x, z) : h
}

/** Height of the triangle at (x, z); NaN outside. */
export function enTriangulo(a: Punto, b: Punto, c: Punto, x: number, z: number): number {
  const den = (b.z - c.z) * (a.x - c.x) + (c.x - b.x) * (a.z - c.z)
  if (Math.abs(den) < 1e-9) return Number.NaN
  const u = ((b.z - c.z) * (x - c.x) + (c.x - b.x) * (z - c.z)) / den
  const v = ((c.z - a.z) * (x - c.x) + (a.x - c.x) * (z - c.z)) / den
  const w = 1 - u - v
  return u < -1e-4 || v < -1e-4 || w < -1e-4 ? Number.NaN : u * a.y + v * b.y + w * c.y
}
