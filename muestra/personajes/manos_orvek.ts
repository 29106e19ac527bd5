// Orvek's arms below the elbow: rolled sleeves, bare forearms, fingerless gloves. In the headset the player has them
// before his own eyes, so each finger is there, closed round a handle; and wrist and glove end in balls, so that no
// bend opens a gap between them.
import { rampa, type Textura } from '../texturas/pintar'
import { LADOS } from './cuerpo'
import type { V3 } from './esqueleto'
import { REPOSO } from './esqueleto'
import { type Anillo, lienzo, type OpTubo, redondo, tubo } from './formas'
import { Pieza } from './piel'

type Zona = NonNullable<OpTubo['uv']>
/** Parts of the one texture: glove, skin of the arm, thumb and fingers from the knuckle to the nail. */
const GUANTE: Zona = [0, 0, 1, 0.46]
const ANTEBRAZO: Zona = [0, 0.5, 0.5, 1]
const DEDO: Zona = [0.53, 0.5, 1, 1]

const piel = lienzo(
  'orvek_guantes',
  [64, 64],
  [
    rampa([34, 22, 16], [140, 92, 58]),
    rampa([92, 58, 44], [206, 154, 120]),
    rampa([20, 18, 18], [104, 88, 70]),
  ],
  (u, v, p, x, y) => {
    const grano = p.grano(x, y) - 0.5
    if (v < 0.48) {
      const alto = v / 0.46
      const n = 0.34 + 0.3 * redondo(u) + 0.26 * (p.ruido(x, y, 7) - 0.5) + 0.12 * grano
      // Where a bent wrist shows, it is skin.
      if (alto < 0.2) return [1, 0.42 + 0.3 * redondo(u) + 0.2 * (p.ruido(x, y, 9) - 0.5)]
      // A strap round the wrist, a seam, and worn patches over the knuckles.
      if (alto > 0.2 && alto < 0.34) return [2, alto < 0.23 || alto > 0.31 ? 0.05 : 0.45 + 0.2 * grano]
      if (alto > 0.62 && alto < 0.86) return n + (x % 8 < 1 ? -0.25 : 0.2)
      return alto > 0.58 && alto < 0.62 ? 0.05 : n
    }
    const [ancho, largo] = u < 0.51 ? [u * 2, (v - 0.5) * 2] : [(u - 0.53) / 0.47, (v - 0.5) * 2]
    if (u < 0.51) {
      const n = 0.42 + 0.3 * redondo(ancho) + 0.2 * (p.ruido(x, y, 9) - 0.5) + 0.08 * grano
      // Eleven years of pump grease.
      return [1, p.mancha(x, y, 9, 3) > 0.68 ? n - 0.3 : n]
    }
    // Fingers lie side by side: they are dark where they touch.
    const lado = 0.5 - 0.5 * Math.cos(4 * Math.PI * ancho)
    if (largo < 0.42) return 0.16 + 0.5 * lado + 0.2 * grano
    if (largo < 0.47) return 0.04
    if (largo > 0.66 && largo < 0.7) return [1, 0.15 + 0.3 * lado]
    return [1, 0.2 + 0.5 * lado + 0.1 * grano]
  },
)

/** A place on a hand: towards the other hand, down the hand, to the front; from the wrist. */
type Punto = [dentro: number, y: number, z: number, r: number]

/** A tube along any line of points; its rings stand across it. */
function dedo(p: Pieza, hueso: number, s: number, puntos: readonly Punto[]): void {
  const lados = 5
  const [x0, y0, z0] = REPOSO[hueso]
  const c = puntos.map(([a, y, z]): V3 => [x0 - s * a, y0 + y, z0 + z])
  const [u0, v0, u1, v1] = DEDO
  const filas = c.map((q, i) => {
    const [a, b] = [c[Math.max(0, i - 1)], c[Math.min(c.length - 1, i + 1)]]
    const [tx, ty] = [b[0] - a[0], b[1] - a[1]]
    const l = Math.hypot(tx, ty)
    const r = puntos[i][3]
    return Array.from({ length: lados + 1 }, (_, k) => {
      const g = Math.PI * ((2 * k) / lados - 1)
      const fuera = Math.sin(g) * r
      const en: V3 = [q[0] - (ty / l) * fuera, q[1] + (tx / l) * fuera, q[2] + Math.cos(g) * r]
      const v = i / (c.length - 1)
      return p.vertice(en, u0 + (k / lados) * (u1 - u0), v0 + v * (v1 - v0), hueso)
    })
  })
  for (let i = 1; i < filas.length; i++)
    for (let k = 0; k < lados; k++) {
      const [a, b] = [filas[i - 1], filas[i]]
      p.cuadro(b[k], b[k + 1], a[k + 1], a[k])
    }
}

/** How high each finger lies on the handle, how far it reaches, how thick it is. The first one is on the trigger. */
const DEDOS = [
  [-0.017, 0.005, 0.0098],
  [-0.049, 0.003, 0.0104],
  [-0.0685, 0, 0.01],
  [-0.086, -0.006, 0.0088],
] as const

export function manosOrvek(): Pieza {
  const p = new Pieza(piel)
  for (const { s, brazo } of LADOS) {
    const hueso = brazo + 2
    const [x, y] = REPOSO[hueso]
    const a = (dy: number, dentro: number, rx: number, rz: number, z: number): Anillo => ({
      c: [x - s * dentro, y + dy, z],
      r: [rx, rz],
      hueso,
      forma: 2.4,
    })
    tubo(
      p,
      [
        a(0.031, 0, 0.0002, 0.0002, -0.005),
        a(0.026, 0, 0.017, 0.017, -0.005),
        a(0.014, 0, 0.0275, 0.028, -0.005),
        a(-0.002, 0, 0.0305, 0.032, -0.005),
        a(-0.03, -0.019, 0.021, 0.04, -0.028),
        a(-0.062, -0.031, 0.0165, 0.046, -0.048),
        a(-0.083, -0.031, 0.0135, 0.046, -0.051),
        a(-0.094, -0.027, 0.004, 0.034, -0.051),
      ],
      { lados: 8, uv: GUANTE },
    )
    for (const [z, mas, r] of DEDOS)
      dedo(p, hueso, s, [
        [-0.031, -0.077, z, r],
        [-0.024, -0.091 - mas, z, r],
        [0.006, -0.094 - mas, z, r * 0.97],
        [0.0265, -0.081 - mas, z, r * 0.92],
        [0.025, -0.062, z, r * 0.8],
        [0.022, -0.056, z, 0.002],
      ])
    dedo(p, hueso, s, [
      [-0.004, -0.004, -0.002, 0.014],
      [0.016, -0.03, 0.01, 0.0145],
      [0.027, -0.054, 0.013, 0.0115],
      [0.028, -0.077, 0.01, 0.0095],
      [0.026, -0.087, 0.008, 0.002],
    ])
    const b = (dy: number, r: number): Anillo => ({
      c: [x, y + dy, -0.005],
      r: [r, r * 1.06],
      hueso: brazo + 1,
    })
    tubo(
      p,
      [
        b(0.2, 0.036),
        b(0.15, 0.041),
        b(0.09, 0.036),
        b(0.03, 0.026),
        b(0, 0.0235),
        b(-0.009, 0.018),
        b(-0.013, 0.0002),
      ],
      { lados: 8, uv: ANTEBRAZO },
    )
  }
  return p
}

/** Sleeves that end in a thick roll below the elbow. */
export function mangasRemangadas(textura: Textura): Pieza {
  const p = new Pieza(textura)
  for (const { s, brazo } of LADOS) {
    const x = REPOSO[brazo][0]
    const a = (y: number, r: number, hueso: number, dx = 0): Anillo => ({
      c: [x + dx * s, y, -0.005],
      r: [r, r * 1.08],
      hueso,
    })
    tubo(
      p,
      [
        a(1.478, 0.012, brazo, -0.02),
        a(1.466, 0.045, brazo, -0.012),
        a(1.42, 0.062, brazo, 0.002),
        a(1.34, 0.058, brazo, 0.004),
        a(1.2, 0.052, brazo, 0.002),
        a(1.16, 0.052, brazo + 1),
        a(1.118, 0.05, brazo + 1),
        a(1.112, 0.057, brazo + 1),
        a(1.078, 0.056, brazo + 1),
        a(1.07, 0.049, brazo + 1),
        a(1.08, 0.034, brazo + 1),
      ],
      { lados: 8 },
    )
  }
  return p
}
