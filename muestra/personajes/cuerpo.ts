// What Orvek and the soldiers have in common: head, hands, legs and boots, in the clothes that each wears.
import type { Textura } from '../texturas/pintar'
import type { V3 } from './esqueleto'
import { REPOSO } from './esqueleto'
import { type Anillo, type OpTubo, tubo } from './formas'
import { Pieza } from './piel'

/** Right and left side: sign of x, first bone of the arm, first bone of the leg. */
export const LADOS = [
  { s: -1, brazo: 2, pierna: 10 },
  { s: 1, brazo: 7, pierna: 13 },
] as const

/** Maker of rings round the body's axis; `forma` is what its clothes have unless they say another. */
export const anillosDe =
  (forma: number) =>
  (hueso: Anillo['hueso'], suya = forma) =>
  (y: number, rx: number, rz: number, z = 0): Anillo => ({ c: [0, y, z], r: [rx, rz], hueso, forma: suya })

/** Bones of a skirt: it follows the thighs, so that it opens with every step. */
export const muslos: Anillo['hueso'] = x => (Math.abs(x) < 0.03 ? 0 : x < 0 ? 10 : 13)

const ALTO_CABEZA = 0.26
const CORONILLA = 1.8
/** Row of a head's texture at a height over the floor. */
export const filaCara = (y: number) => (CORONILLA - y) / ALTO_CABEZA

export function cabeza(textura: Textura): Pieza {
  const p = new Pieza(textura)
  const a = (y: number, rx: number, rz: number, z = 0): Anillo => ({
    c: [0, y, 0.02 + z],
    r: [rx, rz],
    hueso: 6,
    forma: 2.2,
  })
  tubo(
    p,
    [
      a(1.795, 0.005, 0.005, -0.01),
      a(1.78, 0.05, 0.064, -0.008),
      a(1.745, 0.074, 0.092, -0.006),
      a(1.69, 0.079, 0.097, -0.002),
      a(1.64, 0.075, 0.091),
      a(1.595, 0.063, 0.08, 0.008),
      a(1.565, 0.045, 0.062, 0.018),
      a(1.55, 0.022, 0.03, 0.03),
    ],
    { lados: 12, v: q => filaCara(q[1]) },
  )
  // Nose: a small wedge, so that the profile reads.
  const n = (q: V3, u: number) => p.vertice(q, u, filaCara(q[1]), 6)
  const arriba = n([0, 1.683, 0.115], 0.5)
  const punta = n([0, 1.637, 0.137], 0.5)
  const der = n([-0.016, 1.63, 0.108], 0.47)
  const izq = n([0.016, 1.63, 0.108], 0.53)
  p.triangulo(arriba, der, punta)
  p.triangulo(arriba, punta, izq)
  p.triangulo(punta, der, izq)
  return p
}

/** Sleeves: shoulder to cuff on both arms. `grueso` widens them. */
export function mangas(textura: Textura, grueso = 1): Pieza {
  const p = new Pieza(textura)
  for (const { s, brazo } of LADOS) {
    const x = REPOSO[brazo][0]
    const a = (y: number, r: number, hueso: number, dx = 0): Anillo => ({
      c: [x + dx * s, y, -0.005],
      r: [r * grueso, r * grueso * 1.08],
      hueso,
    })
    tubo(
      p,
      [
        a(1.478, 0.012, brazo, -0.02),
        a(1.466, 0.045, brazo, -0.012),
        a(1.42, 0.062, brazo, 0.002),
        a(1.34, 0.058, brazo, 0.004),
        a(1.2, 0.05, brazo, 0.002),
        a(1.16, 0.049, brazo + 1),
        a(1.11, 0.047, brazo + 1),
        a(0.95, 0.039, brazo + 1),
      ],
      { lados: 8 },
    )
  }
  return p
}

/** Closed hands, as round a handle. */
export function manos(textura: Textura): Pieza {
  const p = new Pieza(textura)
  for (const { s, brazo } of LADOS) {
    const [x, y] = REPOSO[brazo + 2]
    const a = (dy: number, rx: number, rz: number, dz = 0): Anillo => ({
      c: [x, y + dy, -0.01 + dz],
      r: [rx, rz],
      hueso: brazo + 2,
      forma: 2.6,
    })
    tubo(
      p,
      [
        a(0.035, 0.027, 0.031),
        a(-0.005, 0.029, 0.036),
        a(-0.045, 0.031, 0.043),
        a(-0.085, 0.028, 0.036),
        a(-0.1, 0.008, 0.01),
      ],
      { lados: 6 },
    )
    // Thumb, towards the other hand's side and forwards.
    tubo(
      p,
      [
        { c: [x - s * 0.012, y - 0.015, 0.022], r: [0.013, 0.014], hueso: brazo + 2 },
        { c: [x - s * 0.022, y - 0.052, 0.034], r: [0.013, 0.013], hueso: brazo + 2 },
        { c: [x - s * 0.026, y - 0.07, 0.03], r: [0.003, 0.003], hueso: brazo + 2 },
      ],
      { lados: 5 },
    )
  }
  return p
}

export function pantalon(textura: Textura, grueso = 1): Pieza {
  const p = new Pieza(textura)
  for (const { pierna } of LADOS) {
    const [x] = REPOSO[pierna]
    const a = (y: number, r: number, hueso: number, z = 0, k = 1.1): Anillo => ({
      c: [x, y, z],
      r: [r * grueso, r * grueso * k],
      hueso,
    })
    tubo(
      p,
      [
        a(0.985, 0.075, pierna, -0.005, 1.25),
        a(0.92, 0.088, pierna, -0.008, 1.2),
        a(0.8, 0.083, pierna, -0.002, 1.12),
        a(0.6, 0.065, pierna, 0.004),
        a(0.535, 0.062, pierna, 0.008),
        a(0.48, 0.06, pierna + 1, 0.004),
        a(0.4, 0.061, pierna + 1, -0.01),
        a(0.24, 0.052, pierna + 1, -0.006),
      ],
      { lados: 8 },
    )
  }
  return p
}

export function botas(textura: Textura): Pieza {
  const p = new Pieza(textura)
  for (const { pierna } of LADOS) {
    const [x] = REPOSO[pierna]
    const pie = pierna + 2
    const a = (y: number, r: number, hueso: number, z = 0): Anillo => ({
      c: [x, y, z],
      r: [r, r * 1.15],
      hueso,
    })
    const cana: OpTubo = { lados: 8, uv: [0, 0, 1, 0.55] }
    tubo(
      p,
      [
        a(0.3, 0.058, pierna + 1, -0.008),
        a(0.26, 0.059, pierna + 1, -0.008),
        a(0.14, 0.047, pierna + 1),
        a(0.08, 0.046, pie, 0.005),
      ],
      cana,
    )
    const b = (z: number, rx: number, alto: number): Anillo => ({
      c: [x, alto / 2, z],
      r: [rx, alto / 2],
      hueso: pie,
      forma: 3,
    })
    const punta = (z: number): Anillo => ({ c: [x, 0.018, z], r: [0.001, 0.001], hueso: pie })
    tubo(
      p,
      [
        punta(-0.082),
        b(-0.08, 0.012, 0.05),
        b(-0.075, 0.038, 0.085),
        b(-0.02, 0.045, 0.11),
        b(0.05, 0.047, 0.095),
        b(0.13, 0.05, 0.065),
        b(0.185, 0.036, 0.045),
        b(0.195, 0.01, 0.03),
        punta(0.196),
      ],
      { lados: 8, eje: 'adelante', uv: [0, 0.55, 1, 1] },
    )
  }
  return p
}
