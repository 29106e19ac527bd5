// The harvest figure's head: painted and varnished like a toy, with brows, lids and a mouth that take other shapes.
import type { V3 } from '../personajes/esqueleto'
import { lienzo, redondo } from '../personajes/formas'
import { Pieza } from '../personajes/piel'
import { type Color, rampa } from '../texturas/pintar'
import { PAJA } from './figura_cuerpo'

const LACA = rampa([150, 92, 70], [255, 232, 206], 14)
const ROJO = rampa([120, 22, 22], [236, 92, 70])
const TINTA = rampa([24, 14, 20], [120, 74, 58])
const AZUL = rampa([14, 40, 66], [110, 186, 214])
const BLANCO = rampa([196, 186, 170], [255, 252, 244])
const NEGRO: Color[] = [
  [10, 6, 10],
  [40, 20, 26],
]

/** Height, half width and half depth of the skull, from the crown down. */
const CRANEO = [
  [1.806, 0.002, 0.002],
  [1.797, 0.042, 0.045],
  [1.775, 0.073, 0.079],
  [1.735, 0.095, 0.102],
  [1.69, 0.104, 0.11],
  [1.645, 0.102, 0.106],
  [1.605, 0.089, 0.094],
  [1.575, 0.068, 0.076],
  [1.553, 0.042, 0.05],
  [1.545, 0.004, 0.006],
] as const
const CENTRO = 0.008

/** A place on the head: `giro` 0 in front, positive to her left; `fuera`: over the surface. */
export function aro(giro: number, y: number, fuera: number): V3 {
  const i = Math.min(
    CRANEO.length - 1,
    Math.max(
      1,
      CRANEO.findIndex(([h]) => h <= y),
    ),
  )
  const [a, b] = [CRANEO[i - 1], CRANEO[i]]
  // Round between the rings, too.
  const t = Math.min(1, Math.max(0, (a[0] - y) / (a[0] - b[0])))
  const r = (k: 1 | 2) => a[k] + (b[k] - a[k]) * t
  // The chin stands out a little.
  const adelanta = CENTRO + Math.max(0, 1.62 - y) * 0.16
  return [(r(1) + fuera) * Math.sin(giro), y, adelanta + (r(2) + fuera) * Math.cos(giro)]
}

/** A skin of four-sided faces, each with corners of its own; columns run to her left, rows down. */
function rejilla(
  p: Pieza,
  columnas: number,
  filas: number,
  punto: (s: number, t: number) => V3,
  uv: (s: number, t: number) => readonly [number, number] = (s, t) => [s, t],
): void {
  for (let j = 0; j < filas; j++)
    for (let i = 0; i < columnas; i++) {
      const v = [
        [i, j + 1],
        [i + 1, j + 1],
        [i + 1, j],
        [i, j],
      ].map(([c, f]) => {
        const [s, t] = [c / columnas, f / filas]
        const [u, w] = uv(s, t)
        return p.vertice(punto(s, t), u, w, 6)
      })
      p.cuadro(v[0], v[1], v[2], v[3])
    }
}

// ---- the face

const ABRE = 1.12
const ARRIBA = 1.768
const ABAJO = 1.5465
const OJO = { giro: 0.385, y: 1.668, r: 0.0235 } as const
const BOCA_Y = 1.594

const lomo = (d: number, ancho: number) => Math.exp(-((d / ancho) ** 2))

/** What stands out of the skull: nose, cheeks, chin; and the hollows of the eyes. */
const relieve = (g: number, y: number, mejillas: number) =>
  0.003 +
  0.019 * lomo(g, 0.13) * lomo(y - 1.63, 0.0125) +
  0.006 * lomo(g, 0.1) * lomo(y - 1.652, 0.022) +
  (0.005 + 0.006 * mejillas) * lomo(Math.abs(g) - 0.5, 0.22) * lomo(y - 1.617 - 0.006 * mejillas, 0.018) +
  0.007 * lomo(g, 0.2) * lomo(y - 1.562, 0.014) -
  0.005 * lomo(Math.abs(g) - OJO.giro, 0.2) * lomo(y - OJO.y, 0.022)

const pintura = lienzo('figura_cara', [128, 128], [LACA, ROJO, TINTA, PAJA], (u, v, p, x, y) => {
  const g = (u - 0.5) * 2 * ABRE
  const h = ARRIBA + (ABAJO - ARRIBA) * v
  const a = Math.abs(g)
  // A parting of straw over the forehead.
  if (h > 1.742 - 0.055 * a ** 2 + 0.004 * Math.sin(a * 40))
    return [3, 0.25 + 0.6 * p.grano(x, 0) + 0.2 * (1 - a)]
  // Red cheeks with a bright spot, as a brush leaves them.
  const mejilla = Math.hypot((a - 0.6) * 0.095, h - 1.616)
  if (mejilla < 0.019) return [1, Math.hypot((a - 0.54) * 0.095, h - 1.623) < 0.004 ? 1 : 0.75 + mejilla * 8]
  // Lashes that radiate below the eye.
  const ojo = Math.hypot((a - OJO.giro) * 0.1, h - OJO.y)
  if (ojo < 0.0262) return [2, 0.1]
  if (
    ojo < 0.033 &&
    h < OJO.y - 0.008 &&
    Math.round(Math.atan2((a - OJO.giro) * 0.1, OJO.y - h) * 10) % 4 === 0
  )
    return [2, 0.1]
  // Freckles, and fine cracks in the varnish.
  if (a < 0.34 && a > 0.16 && h < 1.638 && h > 1.622 && x % 7 === 2 && y % 5 === 1) return [2, 0.9]
  const { borde } = p.celdas(x, y, 34)
  const grieta = borde < 0.35 && a > 0.2 ? 0.1 : 0
  return 0.86 - 0.3 * Math.min(1, a) ** 2 - grieta + 0.03 * (p.grano(x, y) - 0.5)
})

const parpado = lienzo('figura_parpado', [16, 16], [LACA, TINTA, AZUL], (_u, v) =>
  v > 0.8 ? [1, 0] : v > 0.5 ? [2, 0.75] : [2, 0.55 + 0.3 * v],
)
const ceja = lienzo('figura_ceja', [16, 8], [TINTA], (_u, _v, p, x) => 0.25 + 0.4 * p.grano(x, 1))

export interface Gesto {
  /** How far the lids are closed: her right eye, her left one. 0 to 1. */
  parpados: readonly [number, number]
  /** Brows: up (m), and the inner ends down (m). */
  cejas: readonly [alto: number, ceño: number]
  mejillas: number
}

const ojoEn = (s: number): { c: V3; lado: V3; fuera: V3 } => {
  const c = aro(s * OJO.giro, OJO.y, -0.002)
  const g = s * OJO.giro * 0.75
  return { c, lado: [Math.cos(g), 0, -Math.sin(g)], fuera: [Math.sin(g), 0, Math.cos(g)] }
}

/** A place over an eye: sideways and up from its middle, and out of the head. */
function sobreOjo(s: number, x: number, y: number, z: number): V3 {
  const { c, lado, fuera } = ojoEn(s)
  return [c[0] + lado[0] * x + fuera[0] * z, c[1] + y, c[2] + lado[2] * x + fuera[2] * z]
}

const HONDO = 0.011

/** Mask, lids and brows: the mask alone is varnished. */
export function cara({ parpados, cejas, mejillas }: Gesto): Pieza[] {
  const mascara = new Pieza(pintura)
  rejilla(mascara, 22, 22, (s, t) => {
    const g = (s - 0.5) * 2 * ABRE
    const y = ARRIBA + (ABAJO - ARRIBA) * t
    return aro(g, y, relieve(g, y, mejillas))
  })
  const lados = [-1, 1] as const
  const tapas = new Pieza(parpado)
  lados.forEach((s, i) => {
    const R = OJO.r * 1.1
    const [alto, bajo] = [1.5, 0.62 - parpados[i] * 1.35]
    rejilla(tapas, 8, 4, (a, t) => {
      const h = (a - 0.5) * 2.9
      const e = alto + (bajo - alto) * t
      return sobreOjo(
        s,
        R * Math.sin(h) * Math.cos(e),
        R * Math.sin(e),
        0.001 + (HONDO + 0.0035) * Math.cos(h) * Math.cos(e),
      )
    })
  })
  const pelos = new Pieza(ceja)
  const [alto, ceño] = cejas
  for (const s of lados)
    rejilla(pelos, 5, 1, (a, t) => {
      // From the left to the right of the picture; `k` runs from the nose outwards.
      const k = s > 0 ? a : 1 - a
      const y = 1.7035 + alto + 0.008 * Math.sin(k * 2.6) - ceño * (1 - k) * 1.6 + ceño * k * 0.3
      const grueso = 0.0075 * (1 - 0.6 * k)
      const g = s * (0.17 + 0.42 * k)
      return aro(g, y + grueso * (0.5 - t), relieve(g, y, mejillas) + 0.003)
    })
  return [mascara, tapas, pelos]
}

const iris = lienzo('figura_ojo', [64, 64], [BLANCO, AZUL, NEGRO], (u, v) => {
  const r = Math.hypot(u - 0.5, v - 0.5)
  if (Math.hypot(u - 0.45, v - 0.44) < 0.035) return [0, 1]
  if (r < 0.075) return [2, 0]
  if (r < 0.15) return [1, 0.25 + 5 * (r - 0.075) + 0.12 * Math.cos(9 * Math.atan2(u - 0.5, v - 0.5))]
  if (r < 0.165) return [2, 0.4]
  return [0, 0.95 - 0.8 * Math.max(0, r - 0.2)]
})

/** One eye. Its picture is moved to let it look aside; the other one's runs the other way. `s`: 1 for her left. */
export function ojo(s: 1 | -1): Pieza {
  const p = new Pieza(iris)
  rejilla(
    p,
    8,
    8,
    (a, b) => {
      const [x, y] = disco(a * 2 - 1, 1 - b * 2)
      return sobreOjo(s, OJO.r * x, OJO.r * y, HONDO * Math.sqrt(Math.max(0, 1 - x * x - y * y)))
    },
    (a, b) => {
      const [x, y] = disco(a * 2 - 1, 1 - b * 2)
      return [0.5 + s * x * 0.33, 0.5 - y * 0.33]
    },
  )
  return p
}
/** A square made round. */
const disco = (x: number, y: number): [number, number] => [
  x * Math.sqrt(1 - (y * y) / 2),
  y * Math.sqrt(1 - (x * x) / 2),
]

// ---- the mouth

export interface Boca {
  /** Half its width, how far its corners rise, and how far it opens; metres. */
  ancho: number
  curva: number
  abre: number
}

const labios = lienzo('figura_boca', [32, 32], [ROJO, NEGRO, BLANCO, PAJA], (u, v, _p, x) => {
  if (v < 0.3 || v > 0.7) return [0, v < 0.3 ? 0.35 + v : 0.95 - (v - 0.7) * 1.5]
  // Teeth like a row of pearls, and one of brass.
  if (v < 0.44) return x % 5 === 0 ? [1, 1] : Math.floor(x / 5) === 4 ? [3, 0.8] : [2, 0.9]
  return [1, u * (1 - u)]
})

export function boca({ ancho, curva, abre }: Boca): Pieza {
  const p = new Pieza(labios)
  const filas = [0, 0.32, 0.68, 1]
  const altos = (k: number) => {
    const arco = Math.sqrt(Math.max(0, 1 - k * k))
    const base = BOCA_Y + curva * k * k
    const medio = (abre / 2) * arco
    // A bow in the upper lip.
    const arriba = base + medio + (0.0062 - 0.0022 * lomo(k, 0.16)) * arco
    return [arriba, base + medio, base - medio, base - medio - 0.0066 * arco - 0.001]
  }
  const columnas = 10
  for (let f = 0; f < 3; f++)
    for (let i = 0; i < columnas; i++) {
      const esquina = (c: number, fila: number) => {
        const k = (c / columnas) * 2 - 1
        const y = altos(k)[fila]
        const g = Math.asin(Math.min(0.9, (k * ancho) / 0.095))
        const hundido = fila === 1 || fila === 2 ? 0.002 : 0.0035
        return p.vertice(aro(g, y, relieve(g, y, 0) + hundido), c / columnas, filas[fila], 6)
      }
      p.cuadro(esquina(i, f + 1), esquina(i + 1, f + 1), esquina(i + 1, f), esquina(i, f))
    }
  return p
}

// ---- the back of the head

const pelo = lienzo('figura_pelo', [64, 64], [PAJA], (u, v, p, x) => {
  const raya = Math.abs(u - 0.5) < 0.012 ? -0.3 : 0
  return 0.35 + 0.25 * redondo(u) + 0.45 * (p.grano(x, 0) - 0.4) + raya - 0.1 * v
})

/** Straw, combed to the back. */
export function craneo(): Pieza {
  const p = new Pieza(pelo)
  const filas = [...CRANEO.map(([y]) => y)]
  rejilla(p, 16, filas.length - 1, (s, t) => {
    const g = (s - 0.5) * 2 * Math.PI
    const y = filas[Math.round(t * (filas.length - 1))]
    // Thicker behind the ears than below the face.
    // Thick behind the ears, and well behind the mask in front.
    const delante = Math.cos(g)
    return aro(g, y, y > 1.8 ? 0 : delante < 0 ? 0.004 - 0.008 * delante : 0.004 - 0.02 * delante)
  })
  return p
}
