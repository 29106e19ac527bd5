// The weapons in people's hands. As in every weapon model the barrel points along −Y, the top along +Z, and
// the origin is the wrist of the hand that holds it.
import { glb } from '../glb'
import { type Color, rampa } from '../texturas/pintar'
import type { V3 } from './esqueleto'
import { type Anillo, caja, lienzo, redondo, tubo } from './formas'
import { Pieza } from './piel'

const ACERO = rampa([24, 27, 32], [128, 134, 142])
const MADERA = rampa([48, 28, 18], [160, 104, 62])
const MARCA: Color[] = [
  [90, 40, 16],
  [232, 150, 60],
]

const acero = lienzo('arma_acero', [32, 32], [ACERO], (u, v, p, x, y) => {
  if (u < 0.05 || v < 0.05) return 0.95
  return 0.36 + 0.22 * (1 - v) + 0.18 * (p.ruido(x, y * 0.3, 6) - 0.5) - (u > 0.94 || v > 0.94 ? 0.3 : 0)
})
const estrias = lienzo('arma_estrias', [32, 32], [ACERO, MARCA], (u, v, _p, x) => {
  if (v > 0.42 && v < 0.52) return [1, 0.8]
  return u > 0.72 ? (x % 3 === 0 ? 0.05 : 0.7) : 0.5 + 0.3 * (1 - v)
})
const cachas = lienzo('arma_cachas', [32, 32], [MADERA], (u, v, p, x, y) => {
  const veta = 0.3 * (p.ruido(x * 0.5, y * 3, 8) - 0.5)
  const rombos = (x + y) % 6 === 0 || (x - y + 64) % 6 === 0 ? -0.3 : 0
  return 0.4 + 0.25 * redondo(u) + veta + (v > 0.3 && v < 0.85 ? rombos : 0)
})
const madera = lienzo(
  'arma_madera',
  [64, 16],
  [MADERA],
  (u, v, p, x, y) => 0.3 + 0.4 * (1 - v) + 0.35 * (p.ruido(x * 0.6, y * 4, 10) - 0.5) - (u > 0.97 ? 0.3 : 0),
)

/** Opposite corners of a block, x given as half its width. */
const bloque = (p: Pieza, ancho: number, [y0, y1]: [number, number], [z0, z1]: [number, number]) =>
  caja(p, [0, (y0 + y1) / 2, (z0 + z1) / 2], [ancho, Math.abs(y1 - y0) / 2, (z1 - z0) / 2], 0)

const canon = (p: Pieza, r: number, z: number, y0: number, y1: number) => {
  const a = (y: number, k: number): Anillo => ({ c: [0, y, z], r: [r * k, r * k], hueso: 0 })
  tubo(p, [a(y0, 1), a(y1, 1), a(y1, 0.45), a(y1 + 0.012, 0.1)], { lados: 8 })
}

/** Held weapons are lit from above, for good. */
const modelo = (nombre: string, piezas: Pieza[]) =>
  glb(
    nombre,
    piezas.map(p => {
      const normales = [...p.normales()]
      const luz = normales.flatMap((_, i) => {
        if (i % 3) return []
        const k = 0.88 + 0.3 * normales[i + 2] + 0.08 * normales[i]
        return [k, k, k]
      })
      return { textura: p.textura, posiciones: p.posiciones, normales, uv: p.uv, luz, indices: p.indices }
    }),
  )

/**
 * Orvek's pistol, made for driving bolts. All corners of its slide lie over z 0.06, or at −0.01 in front of
 * y −0.12: by that the engine finds them when the slide moves.
 */
export function tervik(): Uint8Array {
  const corredera = new Pieza(estrias)
  bloque(corredera, 0.019, [-0.232, -0.13], [-0.01, 0.066])
  bloque(corredera, 0.017, [-0.228, 0.012], [0.0605, 0.072])
  const armazon = new Pieza(acero)
  bloque(armazon, 0.0155, [-0.14, 0.006], [0.002, 0.059])
  bloque(armazon, 0.005, [-0.118, -0.112], [-0.042, 0.002])
  bloque(armazon, 0.005, [-0.118, -0.08], [-0.045, -0.04])
  canon(armazon, 0.011, 0.026, -0.2, -0.25)
  const puno = new Pieza(cachas)
  const a = (z: number, y: number, r: number): Anillo => ({ c: [0, y, z], r: [0.016, r], hueso: 0, forma: 3 })
  const filas = [
    a(0.004, -0.052, 0.024),
    a(-0.05, -0.046, 0.023),
    a(-0.1, -0.036, 0.025),
    a(-0.102, -0.036, 0.004),
  ]
  mango(puno, filas)
  return modelo('tervik', [armazon, corredera, puno])
}

/** A tube that runs down a weapon's grip, along −Z. */
function mango(p: Pieza, filas: Anillo[]): void {
  const previo = p.posiciones.length
  tubo(
    p,
    filas.map(f => ({ ...f, c: [f.c[0], f.c[2], -f.c[1]] as V3 })),
    { lados: 8 },
  )
  for (let i = previo; i < p.posiciones.length; i += 3) {
    const [y, z] = [p.posiciones[i + 1], p.posiciones[i + 2]]
    p.posiciones[i + 1] = -z
    p.posiciones[i + 2] = y
  }
}

/** The parts of the soldiers' rifle. */
export function fusil(): Pieza[] {
  const metal = new Pieza(acero)
  bloque(metal, 0.018, [-0.2, 0.07], [0.045, 0.108])
  bloque(metal, 0.006, [-0.19, -0.05], [0.128, 0.138])
  bloque(metal, 0.005, [-0.19, -0.18], [0.108, 0.128])
  bloque(metal, 0.005, [-0.06, -0.05], [0.108, 0.128])
  bloque(metal, 0.0035, [-0.462, -0.452], [0.095, 0.128])
  bloque(metal, 0.004, [-0.118, -0.07], [0.002, 0.007])
  canon(metal, 0.011, 0.086, -0.38, -0.5)
  const cargador = new Pieza(estrias)
  bloque(cargador, 0.013, [-0.175, -0.125], [-0.075, 0.046])
  const puno = new Pieza(cachas)
  const a = (z: number, y: number, r: number): Anillo => ({ c: [0, y, z], r: [0.016, r], hueso: 0, forma: 3 })
  mango(puno, [
    a(0.046, -0.052, 0.022),
    a(-0.02, -0.047, 0.021),
    a(-0.075, -0.035, 0.023),
    a(-0.077, -0.035, 0.004),
  ])
  const guarda = new Pieza(madera)
  bloque(guarda, 0.021, [-0.4, -0.2], [0.056, 0.104])
  const b = (y: number, z: number, alto: number): Anillo => ({
    c: [0, y, z],
    r: [0.016, alto],
    hueso: 0,
    forma: 3,
  })
  tubo(guarda, [b(0.262, 0.04, 0.004), b(0.26, 0.04, 0.058), b(0.16, 0.06, 0.038), b(0.068, 0.075, 0.03)], {
    lados: 8,
  })
  return [metal, guarda, cargador, puno]
}

export const brannoc = () => modelo('brannoc', fusil())
