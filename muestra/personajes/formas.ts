// Shapes for people: tubes through rings, boxes, straps. Everything is given in the rest pose, in metres.
import { type Pincel, pintarTextura, type Receta, type Texel, type Textura } from '../texturas/pintar'
import type { V3 } from './esqueleto'
import type { Pieza } from './piel'

/** Bone of a ring, or of each of its points (x, z relative to the ring's centre). */
type HuesoDe = number | ((x: number, z: number) => number)

export interface Anillo {
  /** Centre. */
  c: V3
  /** Half width (to the side) and half depth (to the front). */
  r: [number, number]
  hueso: HuesoDe
  /** 2 is an ellipse, more is boxier. */
  forma?: number
}

/** Along which axis a tube runs: down the body, from heel to toe, from right to left. */
const EJES = {
  abajo: (s: number, f: number): V3 => [s, 0, f],
  adelante: (s: number, f: number): V3 => [s, f, 0],
  izquierda: (s: number, f: number): V3 => [0, f, -s],
} as const

export interface OpTubo {
  lados?: number
  eje?: keyof typeof EJES
  /** Texture row (0..1) of a point; left out, the way along the tube. */
  v?: (p: V3) => number
  /** Part of the round that is left open at the front, in turns. */
  abierto?: number
  /** Part of the texture that the tube uses: u0, v0, u1, v1. */
  uv?: [number, number, number, number]
}

/** Joins rings, first to last, into a skin. The texture's middle lies at the front (or on top). */
export function tubo(pieza: Pieza, anillos: Anillo[], op: OpTubo = {}): void {
  const { lados = 8, eje = 'abajo', abierto = 0, uv: [u0, v0, u1, v1] = [0, 0, 1, 1] } = op
  const largos = [0]
  for (let i = 1; i < anillos.length; i++) {
    const [a, b] = [anillos[i - 1], anillos[i]]
    largos.push(largos[i - 1] + Math.hypot(...a.c.map((x, k) => x - b.c[k]), a.r[0] - b.r[0]))
  }
  const filas = anillos.map(({ c, r, hueso, forma = 2 }, i) =>
    Array.from({ length: lados + 1 }, (_, k) => {
      const t = k / lados
      const a = Math.PI * (2 * t - 1) * (1 - abierto) + (abierto ? Math.PI : 0)
      const [s, f] = [Math.sin(a), Math.cos(a)]
      const n = (Math.abs(s) ** forma + Math.abs(f) ** forma) ** (-1 / forma)
      const d = EJES[eje](s * n * r[0], f * n * r[1])
      const p: V3 = [c[0] + d[0], c[1] + d[1], c[2] + d[2]]
      const v = op.v ? op.v(p) : largos[i] / (largos.at(-1)! || 1)
      const h = typeof hueso === 'number' ? hueso : hueso(d[0], d[2])
      return pieza.vertice(p, u0 + t * (u1 - u0), v0 + v * (v1 - v0), h)
    }),
  )
  for (let i = 1; i < filas.length; i++)
    for (let k = 0; k < lados; k++) {
      const [a, b] = [filas[i - 1], filas[i]]
      pieza.cuadro(b[k], b[k + 1], a[k + 1], a[k])
    }
}

/** A box by its centre and half sizes; every side shows the whole texture. */
export function caja(pieza: Pieza, c: V3, m: V3, hueso: number, gira = 0): void {
  const [cos, sen] = [Math.cos(gira), Math.sin(gira)]
  for (let e = 0; e < 3; e++)
    for (const s of [-1, 1]) {
      const [i, j] = [(e + 1) % 3, (e + 2) % 3]
      const esquinas = [
        [-1, -1],
        [1, -1],
        [1, 1],
        [-1, 1],
      ].map(([a, b]) => {
        const q: V3 = [0, 0, 0]
        q[e] = s * m[e]
        q[i] = a * m[i] * s
        q[j] = b * m[j]
        const p: V3 = [c[0] + q[0] * cos - q[1] * sen, c[1] + q[0] * sen + q[1] * cos, c[2] + q[2]]
        // Rows of the texture run down the body wherever the side stands upright.
        const [u, v] =
          e === 1
            ? [q[0] / m[0], q[2] / m[2]]
            : [(e === 0 ? -s * q[2] : s * q[0]) / m[e === 0 ? 2 : 0], -q[1] / m[1]]
        return pieza.vertice(p, (u + 1) / 2, (v + 1) / 2, hueso)
      })
      pieza.cuadro(esquinas[0], esquinas[1], esquinas[2], esquinas[3])
    }
}

/** A flat band along a line of points, each with its outward direction and bone. */
export function cinta(pieza: Pieza, ancho: number, puntos: { p: V3; fuera: V3; hueso: number }[]): void {
  const filas = puntos.map(({ p, fuera, hueso }, i) => {
    const a = puntos[Math.max(0, i - 1)].p
    const b = puntos[Math.min(puntos.length - 1, i + 1)].p
    const d = [b[0] - a[0], b[1] - a[1], b[2] - a[2]]
    const w = [
      d[1] * fuera[2] - d[2] * fuera[1],
      d[2] * fuera[0] - d[0] * fuera[2],
      d[0] * fuera[1] - d[1] * fuera[0],
    ]
    const l = ancho / 2 / (Math.hypot(...w) || 1)
    const v = i / (puntos.length - 1)
    const borde = (s: number) => pieza.vertice(p.map((x, k) => x + w[k] * l * s) as V3, (s + 1) / 2, v, hueso)
    return [borde(-1), borde(1)]
  })
  for (let i = 1; i < filas.length; i++)
    pieza.cuadro(filas[i - 1][0], filas[i - 1][1], filas[i][1], filas[i][0])
}

/** A texture painted by parts of its width and height, 0..1. */
export function lienzo(
  clave: string,
  [lado, alto]: [number, number],
  rampas: Receta['rampas'],
  pintar: (u: number, v: number, p: Pincel, x: number, y: number) => Texel,
  mas: Partial<Receta> = {},
): Textura {
  return pintarTextura(clave, {
    lado,
    alto,
    rampas,
    pintar: (x, y, p) => pintar((x + 0.5) / lado, (y + 0.5) / alto, p, x, y),
    ...mas,
  })
}

/** Light that a round shape catches, painted in as the models have no other: sides lie in the dark. */
export const redondo = (u: number) => 0.5 + 0.5 * Math.cos(4 * Math.PI * (u - 0.5))
