// Orvek: work jacket, flat cap, and the roll of tools on his back by which he is known from behind.
import { type Color, rampa } from '../texturas/pintar'
import { botas, cabeza, filaCara, pantalon } from './cuerpo'
import type { V3 } from './esqueleto'
import { type Anillo, caja, cinta, lienzo, redondo, tubo } from './formas'
import { mangasRemangadas, manosOrvek } from './manos_orvek'
import { Pieza, personajeGlb } from './piel'

const PIEL = rampa([92, 58, 44], [206, 154, 120])
const PELO: Color[] = [
  [26, 20, 18],
  [44, 34, 30],
  [66, 54, 48],
  [104, 94, 88],
]
const LONA = rampa([44, 40, 34], [148, 130, 98])
const AZUL = rampa([24, 34, 46], [92, 116, 136])
const CUERO = rampa([34, 22, 16], [134, 88, 54])
const PANO = rampa([30, 30, 34], [92, 90, 92])
const ROJO = rampa([74, 22, 18], [186, 72, 48])
const METAL = rampa([48, 52, 58], [210, 212, 208])

/**
 * The third ramp is for the lips and is reached by index 2.
 */
const cara = lienzo(
  'orvek_cara',
  [128, 64],
  [PIEL, PELO, rampa([40, 24, 22], [150, 96, 78])],
  (u, v, p, x, y) => {
    // Up to v 0.5 the hair begins at d 0.27; below that the limit moves outwards by half of the
    // extra v, so at v 0.7 it is 0.27 + 0.1 = 0.37 and the jaw stays free.
    const d = Math.abs(u - 0.5)
    const luz = 0.35 + 0.4 * redondo(u) - 0.15 * v + 0.1 * (p.grano(x, y) - 0.5)
    // Hair: all round the back, with sideburns.
    if (d > 0.27 - (v > 0.5 ? (v - 0.5) * -0.5 : 0) || v < 0.2) return [1, 0.2 + 0.45 * p.ruido(x * 3, y, 6)]
    // Ears: a lighter inside with a dark rim above and below. They lie just within the hair's
    // limit, which has been tested already.
    if (d > 0.2 && d < 0.24 && v > 0.42 && v < 0.66) return luz + (v > 0.46 && v < 0.62 ? 0.15 : -0.3)
    const fila = filaCara
    const ojo = Math.abs(d - 0.062)
    if (v > fila(1.706) && v < fila(1.694) && ojo < 0.034) return [1, 0.1]
    // An eye in three parts: the pupil within 0.009 of its centre, a dark lid down to height
    // 1.679, and below it the white, taken from the light end of the skin ramp.
    if (v > fila(1.684) && v < fila(1.668) && ojo < 0.022)
      return ojo < 0.009 ? [1, 0] : v < fila(1.679) ? [1, 0.2] : [0, 1]
    if (v > fila(1.667) && v < fila(1.655) && ojo < 0.026) return luz - 0.28
    if (d < 0.018 && v > fila(1.68) && v < fila(1.636)) return luz + 0.2
    // The shadow under the nose starts with >= at the very row where the nose ends with <, so no
    // row is left out between them. The two lips meet in the same way at 1.6.
    if (d < 0.03 && v >= fila(1.636) && v < fila(1.626)) return luz - 0.35
    if (d < 0.052 && v > fila(1.607) && v < fila(1.6)) return [2, 0.05]
    if (d < 0.04 && v >= fila(1.6) && v < fila(1.59)) return [2, 0.6]
    // Grey stubble.
    if (v > fila(1.625) - d * 0.6) return p.grano(x, y, 2) > 0.52 ? [1, 0.85] : luz - 0.22
    // Stubble has returned for everything below its line, so this hollow of the cheeks darkens
    // nothing but the skin above it.
    if (d > 0.07 && d < 0.12 && v > fila(1.66)) return luz - 0.12
    return luz
  },
)

const chaqueta = lienzo('orvek_chaqueta', [128, 64], [AZUL, PANO, METAL], (u, v, p, x, y) => {
  const d = Math.abs(u - 0.5)
  const pliegue = 0.22 * (p.ruido(x, y * 0.6, 10) - 0.5) + 0.12 * (p.grano(x, y) - 0.5)
  // Not a constant, because the pockets brighten it further down and the hem then works with the
  // changed value.
  let n = 0.3 + 0.34 * redondo(u) + 0.18 * (1 - v) + pliegue
  if (d < 0.006) return [1, 0.05]
  // The strip beside the dark middle line: two rows out of nine are much brighter, which reads as
  // fastenings.
  if (d < 0.022) return n + (y % 9 < 2 ? 0.5 : 0.12)
  // Chest pockets and their flaps.
  if (d > 0.06 && d < 0.15 && v > 0.34 && v < 0.56) {
    // The outline of the pocket. Inside it the flap, above v 0.42, gets more light than the pouch,
    // so it seems to lie on top.
    if (v < 0.37 || d < 0.067 || d > 0.143 || v > 0.535) return 0.05
    n += v < 0.42 ? 0.16 : 0.05
  }
  // Yoke across the shoulders, and a hem.
  if (v > 0.24 && v < 0.26) return 0.06
  if (v > 0.93) return n - 0.2
  return n
})
const manga = lienzo('orvek_manga', [32, 64], [AZUL, CUERO], (u, v, p, x, y) => {
  const n = 0.26 + 0.4 * redondo(u) + 0.26 * (p.ruido(x, y, 7) - 0.5) + (v < 0.3 ? 0.1 : 0)
  // Elbow patches: the two ends of u meet at the seam, so these two strips form one patch opposite
  // the middle of the canvas.
  if (v > 0.5 && v < 0.66 && (u < 0.22 || u > 0.78)) return [1, n + 0.15]
  return v > 0.95 ? 0.08 : v > 0.82 ? n + 0.22 : n
})
const pantalones = lienzo('orvek_pantalon', [32, 64], [PANO, LONA], (u, v, p, x, y) => {
  const n = 0.24 + 0.4 * redondo(u) + 0.3 * (p.ruido(x, y, 8) - 0.5)
  if (Math.abs(u - 0.5) < 0.2 && v > 0.5 && v < 0.7) return [1, 0.25 + n * 0.5]
  return u < 0.28 && u > 0.25 ? n - 0.2 : n
})
const bota = lienzo('orvek_bota', [32, 32], [CUERO, PANO], (u, v, p, x, y) => {
  const n = 0.2 + 0.35 * redondo(u) + 0.25 * (p.ruido(x, y, 6) - 0.5)
  if (v > 0.55 && Math.abs(u - 0.5) > 0.36) return [1, 0.1]
  // Laces: light and dark swap every two rows. The sole has been dealt with before, and the bright
  // upper edge comes after, so laces run right up to the top.
  if (v < 0.5 && Math.abs(u - 0.5) < 0.1) return y % 4 < 2 ? 0.95 : 0.05
  return v < 0.06 ? 0.7 : n
})
const gorra = lienzo('orvek_gorra', [64, 32], [rampa([40, 34, 30], [124, 106, 88])], (u, v, p, x, y) => {
  // One point in four is lighter and moves by one with every row, which gives a diagonal weave.
  const trama = (x + y) % 4 === 0 ? 0.14 : 0
  const n = 0.3 + 0.3 * redondo(u) + 0.3 * (1 - v) + 0.16 * (p.ruido(x, y, 9) - 0.5) + trama
  // Four dark seams across the 64 columns, and a dark band beyond v 0.9 that cabellera() uses for
  // the edge of the peak.
  return v > 0.9 || x % 16 === 0 ? n - 0.3 : n
})
const rollo = lienzo('orvek_rollo', [64, 64], [LONA, CUERO], (u, v, p, x, y) => {
  const n = 0.32 + 0.5 * Math.sin(Math.PI * u) ** 2 + 0.2 * (p.ruido(x, y, 8) - 0.5)
  // Two straps of 0.09 each; the next line darkens a thin strip on either side of them, from 0.045
  // to 0.06, as if they pressed into the canvas.
  if (Math.abs(v - 0.28) < 0.045 || Math.abs(v - 0.72) < 0.045) return [1, 0.25 + 0.5 * redondo(u)]
  return Math.abs(v - 0.28) < 0.06 || Math.abs(v - 0.72) < 0.06 || v < 0.07 || v > 0.93 ? n - 0.3 : n
})
const cinto = lienzo('orvek_cinto', [64, 16], [CUERO, METAL], (u, v, p, x, y) => {
  const d = Math.abs(u - 0.5)
  if (d < 0.045) return [1, d < 0.025 && v > 0.3 && v < 0.7 ? 0.1 : 0.75]
  return (v < 0.12 || v > 0.88 ? 0.1 : 0.4) + 0.3 * redondo(u) + 0.15 * (p.grano(x, y) - 0.5)
})
const correa = lienzo('orvek_correa', [16, 32], [CUERO], (u, v) =>
  Math.abs(u - 0.5) > 0.36 ? 0.15 : 0.55 + 0.15 * Math.cos(v * 9),
)
const bolsa = lienzo('orvek_bolsa', [32, 32], [LONA, METAL], (u, v, p, x, y) => {
  const n = 0.4 + 0.3 * (p.ruido(x, y, 8) - 0.5)
  // The stud must come before the line of the flap, because it reaches up to v 0.41 and the line,
  // which runs from 0.385 to 0.455, would otherwise cut across it.
  if (Math.hypot(u - 0.5, v - 0.5) < 0.09) return [1, 0.8]
  if (Math.abs(v - 0.42) < 0.035 || u < 0.07 || u > 0.93 || v > 0.93) return 0.08
  return v < 0.42 ? n + 0.22 : n
})
/**
 * Dots on a slant: every row moves them two columns back, so they fall at x 0 and 8, then 6 and
 * 14, then 4 and 12.
 */
const panuelo = lienzo('orvek_panuelo', [32, 16], [ROJO], (u, v, p, x, y) =>
  (x + y * 2) % 8 < 1 ? 1 : 0.3 + 0.35 * redondo(u) + 0.4 * (p.ruido(x, y, 5) - 0.5) - 0.2 * v,
)
const hierro = lienzo(
  'orvek_hierro',
  [16, 16],
  [METAL],
  (u, _v, p, x, y) => 0.35 + 0.4 * redondo(u) + 0.2 * (p.grano(x, y) - 0.5),
)
const mango = lienzo('orvek_mango', [16, 16], [ROJO], (u, v) =>
  v % 0.25 < 0.06 ? 0.1 : 0.4 + 0.5 * redondo(u),
)

/**
 * The jacket hangs on bone 1 down to 1.12 and on bone 0 from 1.02, so it bends at the waist. It
 * ends open at 0.945; the trousers' seat from asiento() fills the inside.
 */
function torso(): Pieza {
  const p = new Pieza(chaqueta)
  const a = (y: number, rx: number, rz: number, z: number, hueso = 1): Anillo => ({
    c: [0, y, z],
    r: [rx, rz],
    hueso,
    forma: 2.5,
  })
  tubo(
    p,
    [
      a(1.515, 0.062, 0.062, -0.01),
      a(1.485, 0.105, 0.075, -0.012),
      a(1.445, 0.168, 0.096, -0.01),
      a(1.37, 0.186, 0.122, -0.002),
      a(1.25, 0.172, 0.125, 0.002),
      a(1.12, 0.158, 0.116, 0),
      a(1.02, 0.168, 0.124, -0.004, 0),
      a(0.945, 0.18, 0.134, -0.006, 0),
    ],
    { lados: 12 },
  )
  return p
}

function solapas(): Pieza {
  const p = new Pieza(panuelo)
  const a = (y: number, rx: number, rz: number, hueso: number): Anillo => ({
    c: [0, y, 0],
    r: [rx, rz],
    hueso,
  })
  tubo(
    p,
    [a(1.565, 0.058, 0.06, 5), a(1.535, 0.072, 0.072, 5), a(1.5, 0.082, 0.08, 1), a(1.475, 0.06, 0.06, 1)],
    { lados: 10 },
  )
  return p
}

function cabellera(): Pieza {
  const p = new Pieza(gorra)
  const a = (y: number, rx: number, rz: number, z: number): Anillo => ({
    c: [0, y, z],
    r: [rx, rz],
    hueso: 6,
    forma: 2.2,
  })
  // The crown's texture stops at v 0.9, just short of the dark band, which is kept for the peak.
  tubo(
    p,
    [
      a(1.845, 0.01, 0.01, 0),
      a(1.838, 0.07, 0.085, 0.01),
      a(1.81, 0.104, 0.122, 0.012),
      a(1.775, 0.1, 0.12, 0.016),
      a(1.742, 0.084, 0.102, 0.018),
    ],
    {
      lados: 12,
      uv: [0, 0, 1, 0.9],
    },
  )
  // Peak.
  const fila = (z: number, y: number, w: number, v: number) =>
    [-1, -0.5, 0, 0.5, 1].map(k =>
      p.vertice([k * w, y - 0.012 * k * k, z - 0.028 * k * k], (k + 1) / 2, v, 6),
    )
  // On the upper side v goes from 0.7 to 0.94 and passes 0.9 at five sixths of the way, so just
  // the front edge is dark. The underside runs from 0.94 to 0.99 and is dark throughout.
  const [b, c, d] = [
    fila(0.108, 1.757, 0.08, 0.7),
    fila(0.182, 1.742, 0.066, 0.94),
    fila(0.108, 1.745, 0.08, 0.99),
  ]
  for (let k = 0; k < 4; k++) {
    p.cuadro(c[k], c[k + 1], b[k + 1], b[k])
    p.cuadro(d[k], d[k + 1], c[k + 1], c[k])
  }
  return p
}

/** The tool roll lies across the back, a little askew. */
function herramientas(): Pieza[] {
  const p = new Pieza(rollo)
  // The slant of the roll: at x -0.25 its axis is at 1.24, at 0.25 it is at 1.38. Everything stuck
  // into the roll takes its height from here, so changing the slope moves the tools along with it.
  const alto = (x: number) => 1.31 + x * 0.28
  const a = (x: number, r: number): Anillo => ({ c: [x, alto(x), -0.2], r: [r, r], hueso: 1 })
  // The first two rings share their x, as do the last two; the jump from 0.012 to 0.066 there
  // makes the flat ends of the roll.
  tubo(
    p,
    [
      a(-0.25, 0.012),
      a(-0.25, 0.066),
      a(-0.13, 0.074),
      a(0, 0.071),
      a(0.13, 0.074),
      a(0.25, 0.066),
      a(0.25, 0.012),
    ],
    { eje: 'izquierda', lados: 9 },
  )
  const llave = new Pieza(hierro)
  // dy lifts a tool off the roll's axis, so that wrench and handle leave the same end side by
  // side: 0.02 above and 0.03 below.
  const b = (x: number, r: number, dy = 0): Anillo => ({
    c: [x, alto(x) + dy, -0.2],
    r: [r * 0.6, r],
    hueso: 1,
  })
  // The shaft begins at 0.24, inside the roll that ends at 0.25, so no gap shows; from 0.32 to
  // 0.33 it widens into the head.
  tubo(
    llave,
    [
      b(0.24, 0.011, 0.02),
      b(0.32, 0.011, 0.02),
      b(0.33, 0.03, 0.02),
      b(0.37, 0.03, 0.02),
      b(0.375, 0.004, 0.02),
    ],
    { eje: 'izquierda', lados: 6 },
  )
  const mangos = new Pieza(mango)
  tubo(mangos, [b(-0.34, 0.004, 0.015), b(-0.335, 0.017, 0.015), b(-0.24, 0.014, 0.015)], {
    eje: 'izquierda',
    lados: 6,
  })
  // Written from the tip inwards like the handle on the other side, then reversed, since here the
  // tip has the greater x and the rings must run from 0.24 to 0.335.
  tubo(mangos, [b(0.335, 0.004, -0.03), b(0.33, 0.014, -0.03), b(0.24, 0.013, -0.03)].reverse(), {
    eje: 'izquierda',
    lados: 6,
  })
  return [p, llave, mangos]
}

function correas(): Pieza {
  const p = new Pieza(correa)
  for (const s of [-1, 1]) {
    const q = (x: number, y: number, z: number, fuera: V3) => ({ p: [x * s, y, z] as V3, fuera, hueso: 1 })
    // The points follow the strap from the chest over the shoulder and down the back, where it
    // ends near the tool roll. Their order is the path of the band.
    cinta(p, 0.036, [
      q(0.13, 1.22, 0.116, [0, 0, 1]),
      q(0.125, 1.32, 0.125, [0, 0.1, 1]),
      q(0.12, 1.41, 0.105, [0, 0.5, 1]),
      q(0.112, 1.475, 0.03, [0, 1, 0.3]),
      q(0.115, 1.478, -0.05, [0, 1, -0.3]),
      q(0.13, 1.42, -0.125, [0, 0.5, -1]),
      q(0.14, 1.3, -0.14, [0, 0, -1]),
    ])
  }
  return p
}

function cinturon(): Pieza {
  const p = new Pieza(cinto)
  // Slightly wider than the jacket under it: at 0.99 the jacket measures about 0.173 by 0.128, so
  // the belt stands some 3 mm clear. A wider jacket needs a wider belt.
  const a = (y: number): Anillo => ({ c: [0, y, -0.003], r: [0.176, 0.13], hueso: 0, forma: 2.5 })
  tubo(p, [a(1.035), a(0.99)], { lados: 12 })
  return p
}

function bolsas(): Pieza {
  const p = new Pieza(bolsa)
  caja(p, [-0.175, 0.955, 0.035], [0.026, 0.06, 0.05], 0)
  caja(p, [0.178, 0.965, 0.02], [0.024, 0.05, 0.06], 0)
  caja(p, [0.09, 0.965, -0.145], [0.05, 0.05, 0.022], 0)
  return p
}

/** Seat of the trousers, between belt and legs. */
function asiento(): Pieza {
  // Adds to the piece that pantalon returns, so legs and seat are one piece with one canvas. The
  // uv limit of 0.3 keeps the seat above the knee patches, which start at v 0.5.
  const p = pantalon(pantalones)
  const a = (y: number, rx: number, rz: number): Anillo => ({
    c: [0, y, -0.006],
    r: [rx, rz],
    hueso: 0,
    forma: 2.4,
  })
  tubo(p, [a(1, 0.158, 0.112), a(0.93, 0.168, 0.12), a(0.87, 0.11, 0.1), a(0.85, 0.02, 0.03)], {
    lados: 10,
    uv: [0, 0, 1, 0.3],
  })
  return p
}

export const orvek = () =>
  personajeGlb('orvek', [
    asiento(),
    botas(bota),
    torso(),
    mangasRemangadas(manga),
    manosOrvek(),
    solapas(),
    cabeza(cara),
    cabellera(),
    cinturon(),
    bolsas(),
    correas(),
    ...herramientas(),
  ])
