// The hired soldiers of the Compañía Salobre: wide hood, long coat, masked face.

import { fusil } from '../armas/fuego'
import { type Color, rampa } from '../texturas/pintar'
import { anillosDe, botas, cabeza, filaCara, LADOS, mangas, manos, muslos, pantalon } from './cuerpo'
import { REPOSO, type V3 } from './esqueleto'
import { type Anillo, caja, cinta, lienzo, redondo, tubo } from './formas'
import { Pieza, personajeGlb } from './piel'

/**
 * Each ramp runs from dark to light. The painters below answer with a place on it, 0 to 1: a bare
 * number picks from the canvas's first ramp, a pair names the ramp and then the place.
 */
const ABRIGO = rampa([30, 32, 30], [118, 116, 98])
const SOMBRA = rampa([8, 9, 12], [38, 40, 44])
const PIEL = rampa([84, 54, 42], [196, 144, 114])
const NEGRO = rampa([14, 15, 18], [72, 74, 80])
const CUERO = rampa([28, 20, 16], [112, 78, 52])
const SAL: Color[] = [
  [120, 122, 124],
  [186, 186, 182],
  [232, 230, 222],
]
const NARANJA = rampa([96, 42, 12], [236, 140, 52])
const METAL = rampa([40, 44, 50], [190, 194, 194])
const CAQUI = rampa([52, 50, 38], [146, 138, 104])

const cara = lienzo('guardia_cara', [128, 64], [PIEL, SOMBRA, NARANJA], (u, v, p, x, y) => {
  const d = Math.abs(u - 0.5)
  const ojo = Math.abs(d - 0.062)
  // Turns metres over the floor into texture rows. Rows grow downwards, so a band from 1.703 m
  // down to 1.69 m reads as v over f(1.703) and under f(1.69). Heights here must agree with the
  // rings of the head.
  const f = filaCara
  if (d > 0.25 || v < f(1.725)) return [1, 0.35 + 0.2 * p.ruido(x, y, 8)]
  // Only the eyes show: a strip of skin between hood and mask.
  if (v < f(1.65)) {
    if (v > f(1.703) && v < f(1.69) && ojo < 0.033) return [1, 0.1]
    // On 64 rows this band takes in y 29 to 31, so an eye is three texels high. Its dark pupil is
    // two texels wide, with the lightest skin tone round it.
    if (v > f(1.684) && v < f(1.669) && ojo < 0.023) return ojo < 0.009 ? [1, 0] : [0, 1]
    return 0.5 - d * 0.9 + 0.1 * (p.grano(x, y) - 0.5) - (v > f(1.69) && ojo > 0.03 && d > 0.03 ? 0.12 : 0)
  }
  // Since d counts from the middle, a fold climbs the same way on both cheeks and sags under the
  // nose.
  const pliegue = Math.sin((v * 26 + d * 14) * 1.3) > 0.72 ? -0.28 : 0
  return [1, 0.55 + 0.4 * redondo(u) - 0.3 * v + pliegue]
})
/**
 * Shade shared by the coat's cloth. With ruido at 0.5 it goes from 0.76 at the top of the front or
 * back (u 0.5 or 0, v 0) down to 0.22 at the bottom of the sides (u 0.25 or 0.75, v 1).
 */
const tela = (u: number, v: number, ruido: number) =>
  0.22 + 0.38 * redondo(u) + 0.16 * (1 - v) + 0.3 * (ruido - 0.5)

const capucha = lienzo('guardia_capucha', [64, 64], [ABRIGO], (u, v, p, x, y) => {
  if (v < 0.07) return 0.95
  const n = 0.3 + 0.42 * Math.cos((u - 0.5) * 3.4) * (1 - v * 0.3) + 0.3 * (p.ruido(x, y, 10) - 0.5)
  return Math.abs(u - 0.5) < 0.012 ? n - 0.3 : n
})
const chapa = lienzo('soldado_casco', [64, 32], [METAL, NARANJA], (u, v, p, x, y) => {
  if (v > 0.58 && v < 0.66) return [1, 0.3 + 0.4 * redondo(u)]
  return 0.16 + 0.34 * redondo(u) + 0.2 * (p.grano(x, y) - 0.5) + (v < 0.3 ? 0.16 : 0)
})
const forro = lienzo('guardia_forro', [16, 16], [SOMBRA], (_u, v) => 0.1 + 0.3 * (1 - v))
const pecho = lienzo('guardia_pecho', [128, 64], [ABRIGO, METAL], (u, v, p, x, y) => {
  const d = u - 0.5
  const n = tela(u, v, p.ruido(x, y * 0.5, 10))
  if (Math.abs(d - 0.03) < 0.006) return 0.02
  // Two columns of buttons, at u 0.45 and 0.55. Each button takes 4 rows out of 14, its upper half
  // lighter; v > 0.2 drops the one at the collar, which leaves four to a column, from rows 14, 28,
  // 42 and 56.
  if (Math.abs(Math.abs(d) - 0.05) < 0.014 && y % 14 < 4 && v > 0.2) return [1, y % 14 < 2 ? 0.9 : 0.4]
  return n
})
const faldon = lienzo('guardia_faldon', [64, 64], [ABRIGO, SAL], (u, v, p, x, y) => {
  const n = tela(u, v, p.ruido(x, y * 0.35, 9)) - 0.1 * Math.cos(u * 50)
  // Salt has dried on the hem.
  if (v > 0.72 + 0.2 * p.ruido(x, 0, 6) && p.grano(x, y) < (v - 0.68) * 2.2)
    return [1, 0.15 + 0.5 * p.grano(x, y, 1)]
  // The salt has returned before this, so the dark hem shows only between its grains. The line at
  // u 0.5 is the coat's front opening.
  return v > 0.965 || Math.abs(u - 0.5) < 0.012 ? 0.05 : n
})
const capelina = lienzo('guardia_capelina', [128, 32], [ABRIGO], (u, v, p, x, y) => {
  if (v > 0.9) return v > 0.95 ? 0.05 : 0.85
  return 0.36 + 0.3 * redondo(u) + 0.25 * (1 - v) + 0.26 * (p.ruido(x, y, 8) - 0.5)
})
const manga = lienzo('guardia_manga', [32, 64], [ABRIGO], (u, v, p, x, y) => {
  // v is held at 0.5 so that the sleeve gets no shading along the arm; the only step is the cuff,
  // 0.16 lighter than the rest below a dark line.
  const n = tela(u, 0.5, p.ruido(x, y * 0.8, 7))
  return v > 0.8 ? (v < 0.83 ? 0.05 : n + 0.12) : n - 0.04
})
const brazalete = lienzo('guardia_brazalete', [64, 16], [NARANJA, SAL], (u, v) => {
  // Doubling u gives two diamonds, centred at u 0.25 and 0.75. Those are the two sides of the arm,
  // so one faces outwards on the right arm as well as on the left.
  const a = Math.abs(((u * 2) % 1) - 0.5)
  return v > 0.2 && v < 0.8 && a < 0.09 && Math.abs(v - 0.5) + a * 3 < 0.38 ? [1, 1] : 0.35 + 0.4 * redondo(u)
})
const guante = lienzo(
  'guardia_guante',
  [16, 32],
  [NEGRO],
  (u, v, p, x, y) => 0.25 + 0.5 * redondo(u) + 0.2 * (p.grano(x, y) - 0.5) - (v < 0.15 ? 0.3 : 0),
)
const pantalones = lienzo(
  'guardia_pantalon',
  [32, 64],
  [NEGRO],
  (u, _v, p, x, y) => 0.2 + 0.45 * redondo(u) + 0.3 * (p.ruido(x, y, 7) - 0.5),
)
const rodillera = lienzo('guardia_rodillera', [16, 16], [CUERO], (u, v) =>
  Math.hypot(u - 0.5, v - 0.5) > 0.44 ? 0.1 : 0.8 - Math.hypot(u - 0.4, v - 0.3),
)
const bota = lienzo('guardia_bota', [32, 32], [NEGRO, METAL], (u, v, p, x, y) => {
  // Rows from 0.55 down belong to the foot, as botas() splits the sheet there; keep both in step.
  // On the foot u 0.5 is the top, so what lies far from it is the sole. Above the split, u 0.5 is
  // the front of the shaft, where the laces go.
  if (v > 0.55 && Math.abs(u - 0.5) > 0.37) return 0.02
  if (v < 0.5 && Math.abs(Math.abs(u - 0.5) - 0.08) < 0.02 && y % 3 === 0) return [1, 0.5]
  return 0.3 + 0.4 * redondo(u) + 0.2 * (p.ruido(x, y, 5) - 0.5) + (v > 0.75 && v < 0.85 ? 0.15 : 0)
})
const cinto = lienzo('guardia_cinto', [64, 16], [CUERO, METAL], (u, v) => {
  const d = Math.abs(u - 0.5)
  if (d < 0.05) return [1, d < 0.028 && v > 0.3 && v < 0.7 ? 0.1 : 0.85]
  return (v < 0.13 || v > 0.87 ? 0.1 : 0.42) + 0.3 * redondo(u)
})
const correa = lienzo('guardia_correa', [16, 32], [CUERO], u => (Math.abs(u - 0.5) > 0.36 ? 0.12 : 0.6))
const cartuchera = lienzo('guardia_cartuchera', [32, 32], [CUERO, METAL], (u, v) => {
  // The stud comes first so that it covers the flap's edge, a curve that hangs lowest at the same
  // spot: row 0.62 in the middle, about 0.51 at the sides.
  if (Math.hypot(u - 0.5, v - 0.62) < 0.07) return [1, 0.9]
  if (u < 0.08 || u > 0.92 || v > 0.93 || Math.abs(v - 0.5 - 0.12 * Math.cos((u - 0.5) * 3)) < 0.035)
    return 0.06
  return v < 0.55 ? 0.62 : 0.42
})
const radio = lienzo(
  'guardia_radio',
  [16, 32],
  [NEGRO, rampa([20, 80, 40], [120, 240, 130])],
  (u, v, _p, x, y) => {
    if (v < 0.2 && u > 0.6) return [1, 0.9]
    return v > 0.35 && v < 0.75 && u > 0.2 && u < 0.8
      ? y % 3 === 0
        ? 0.05
        : 0.7
      : 0.45 + (x === 0 ? 0.3 : 0)
  },
)
const linterna = lienzo('guardia_linterna', [16, 16], [NEGRO, SAL], (_u, v) =>
  v > 0.85 ? [1, 1] : 0.35 + 0.3 * Math.sin(v * 30),
)
const cantimplora = lienzo('guardia_cantimplora', [32, 32], [CAQUI], (u, v, p, x, y) =>
  Math.abs(v - 0.3) < 0.04 ? 0.1 : 0.3 + 0.5 * redondo(u) + 0.2 * (p.ruido(x, y, 6) - 0.5),
)
const mochila = lienzo('guardia_mochila', [32, 32], [CAQUI, CUERO], (u, v, p, x, y) => {
  if (Math.abs(Math.abs(u - 0.5) - 0.25) < 0.05) return [1, 0.5]
  if (v > 0.32 && v < 0.36) return 0.05
  return (v < 0.34 ? 0.65 : 0.42) + 0.3 * (p.ruido(x, y, 7) - 0.5) - (u < 0.06 || u > 0.94 ? 0.3 : 0)
})
const manta = lienzo(
  'guardia_manta',
  [64, 32],
  [rampa([40, 44, 50], [128, 136, 142]), CUERO],
  (u, v, p, x, y) => {
    if (Math.abs(v - 0.25) < 0.05 || Math.abs(v - 0.75) < 0.05) return [1, 0.5]
    return 0.3 + 0.45 * redondo(u) + 0.2 * (p.ruido(x, y, 6) - 0.5)
  },
)
/** The company's mark: a white salt crystal, also on the back, where it can be read from afar. */
const emblema = lienzo('guardia_emblema', [32, 32], [NARANJA, SAL], (u, v) => {
  const a = Math.abs(u - 0.5)
  const b = Math.abs(v - 0.5)
  if (a + b < 0.3) return [1, a < 0.03 || b < 0.03 ? 0.2 : 1]
  return a > 0.42 || b > 0.42 ? 0.1 : 0.6
})

const anillo = anillosDe(2.4)

/**
 * The last rings hang on the hip and the others on the torso, so the coat bends between 1.1 and
 * 1.0 m when the torso turns.
 */
function torso(): Pieza {
  const p = new Pieza(pecho)
  const a = anillo(1, 2.6)
  const b = anillo(0, 2.6)
  tubo(
    p,
    [
      a(1.52, 0.07, 0.066, -0.01),
      a(1.485, 0.12, 0.084, -0.012),
      a(1.44, 0.17, 0.105, -0.01),
      a(1.36, 0.188, 0.132),
      a(1.22, 0.18, 0.136),
      a(1.1, 0.17, 0.128),
      b(1.0, 0.178, 0.136),
      b(0.955, 0.184, 0.142),
    ],
    { lados: 12 },
  )
  return p
}

/** The skirts of the coat follow the thighs, so that they open with every step. */
function faldones(): Pieza {
  const p = new Pieza(faldon)
  const a = anillo(0)
  // With 14 sides only the points at the middle of the front and back lie within 3 cm of the axis
  // and stay with the hip. The six on either side go with that side's thigh.
  const b = anillo(muslos)
  tubo(p, [a(1.0, 0.181, 0.139), a(0.92, 0.194, 0.15), b(0.78, 0.213, 0.168), b(0.5, 0.238, 0.188, -0.008)], {
    lados: 14,
  })
  return p
}

function hombros(): Pieza {
  const p = new Pieza(capelina)
  // The rim lies on the upper arms.
  const borde: Anillo['hueso'] = x => (x < -0.19 ? 2 : x > 0.19 ? 7 : 1)
  // Of the rim's 16 sides, the points from 45 degrees outwards reach x 0.198 or more, just past
  // the limit of 0.19, so five on each side move with the arm. A narrower rim would lose some of
  // them to the torso.
  const a = anillo(1, 2.2)
  tubo(
    p,
    [
      a(1.56, 0.085, 0.08, -0.01),
      a(1.51, 0.13, 0.11, -0.012),
      a(1.46, 0.214, 0.142, -0.01),
      anillo(borde, 2.2)(1.33, 0.272, 0.176, -0.004),
    ],
    { lados: 16 },
  )
  return p
}

function capuchas(): Pieza[] {
  const fuera = new Pieza(capucha)
  const dentro = new Pieza(forro)
  const a = (z: number, y: number, rx: number, ry: number): Anillo => ({
    c: [0, y, z],
    r: [rx, ry],
    hueso: 6,
    forma: 2.3,
  })
  // From the brim to the tip at the back.
  const anillos = [
    a(0.135, 1.672, 0.124, 0.15),
    a(0.06, 1.68, 0.15, 0.172),
    a(-0.04, 1.682, 0.152, 0.172),
    a(-0.12, 1.66, 0.122, 0.142),
    a(-0.185, 1.63, 0.066, 0.082),
    a(-0.215, 1.6, 0.006, 0.008),
  ]
  // Rings that run towards +Z turn the skin outwards, hence the reversal; the swapped rows then
  // put v 0 back at the brim, where the canvas has its light edge. The lining runs from the brim
  // backwards, so its skin faces inwards.
  tubo(fuera, [...anillos].reverse(), { eje: 'adelante', lados: 12, uv: [0, 1, 1, 0] })
  // Its dark inside, seen round the face.
  tubo(dentro, [a(0.135, 1.672, 0.123, 0.149), a(0.06, 1.68, 0.128, 0.15), a(0.03, 1.68, 0.04, 0.05)], {
    eje: 'adelante',
    lados: 12,
  })
  // The masked neck below it.
  const b = (y: number, r: number, hueso: number): Anillo => ({ c: [0, y, -0.005], r: [r, r], hueso })
  tubo(dentro, [b(1.64, 0.068, 6), b(1.575, 0.066, 6), b(1.545, 0.07, 5), b(1.49, 0.08, 1)], { lados: 8 })
  return [fuera, dentro]
}

/**
 * The band clears the sleeve by very little: at 1.34 m the sleeve is 0.058 × 1.12 = 0.065 wide,
 * the band 0.067. Thicker sleeves need a wider band.
 */
function brazaletes(): Pieza {
  const p = new Pieza(brazalete)
  for (const { brazo } of LADOS) {
    const [x] = REPOSO[brazo]
    const a = (y: number): Anillo => ({
      c: [x + Math.sign(x) * 0.003, y, -0.005],
      r: [0.067, 0.071],
      hueso: brazo,
    })
    tubo(p, [a(1.3), a(1.235)], { lados: 8 })
  }
  return p
}

function rodilleras(): Pieza {
  const p = new Pieza(rodillera)
  // The knee joint is at 0.5 m; the pad hangs on the shin and so swings with it when the leg
  // bends.
  for (const { pierna } of LADOS) caja(p, [REPOSO[pierna][0], 0.505, 0.064], [0.042, 0.05, 0.012], pierna + 1)
  return p
}

function cinturon(): Pieza {
  const p = new Pieza(cinto)
  const a = anillo(0, 2.6)
  // Must stay wider than the skirt's top ring (0.181), which in turn lies over the torso (0.178),
  // or the layers cut through each other.
  tubo(p, [a(1.055, 0.183, 0.141), a(1.005, 0.187, 0.145)], { lados: 12 })
  return p
}

function bandolera(): Pieza {
  const p = new Pieza(correa)
  // `fuera` need not have length 1, as cinta() scales the width itself. It must not run along the
  // strap, or the band shrinks to nothing.
  const q = (x: number, y: number, z: number, fuera: V3, hueso = 1) => ({ p: [x, y, z] as V3, fuera, hueso })
  cinta(p, 0.045, [
    q(0.1, 1.47, 0.1, [0, 1, 0.6]),
    q(0.06, 1.38, 0.146, [0, 0.1, 1]),
    q(-0.02, 1.25, 0.152, [0, 0, 1]),
    q(-0.1, 1.1, 0.138, [-0.2, 0, 1]),
    q(-0.165, 1.03, 0.09, [-1, 0, 0.6], 0),
  ])
  return p
}

const cajas = (t: ReturnType<typeof lienzo>, lista: [c: V3, m: V3, hueso: number][]): Pieza => {
  const p = new Pieza(t)
  for (const [c, m, hueso] of lista) caja(p, c, m, hueso)
  return p
}

function cilindro(
  t: ReturnType<typeof lienzo>,
  c: V3,
  r: number,
  largo: number,
  eje: 'abajo' | 'adelante' | 'izquierda',
  hueso: number,
): Pieza {
  const p = new Pieza(t)
  // The way each axis has to run for tubo() to turn the skin outwards; the opposite sign would
  // show the inside.
  const k = { abajo: [0, -1, 0], adelante: [0, 0, 1], izquierda: [1, 0, 0] }[eje]
  // `d` is the place along the length, −0.5 to 0.5, and `s` a share of the radius. The rings at
  // 0.02 close the ends, and since tubo() counts changes of radius as way, those ends get texture
  // rows of their own: the torch's lens is painted there.
  const a = (d: number, s: number): Anillo => ({
    c: c.map((x, e) => x + k[e] * d * largo) as V3,
    r: [r * s, r * s],
    hueso,
  })
  tubo(p, [a(-0.5, 0.02), a(-0.5, 0.9), a(-0.42, 1), a(0.42, 1), a(0.5, 0.9), a(0.5, 0.02)], {
    eje,
    lados: 8,
  })
  return p
}

/** A steel helmet with a wide brim, and a scarf below it. */
function casco(): Pieza[] {
  // The brim ends at 1.704 m, just above the brows painted from 1.703 m down. Any lower and it
  // would hide the eyes. The orange stripe of the canvas falls at about 1.76 to 1.78 m, above the
  // brim.
  const acero = new Pieza(chapa)
  const a = anillo(6, 2)
  tubo(
    acero,
    [
      a(1.845, 0.012, 0.014, -0.012),
      a(1.835, 0.07, 0.082, -0.012),
      a(1.805, 0.112, 0.13, -0.012),
      a(1.755, 0.13, 0.15, -0.012),
      a(1.735, 0.134, 0.154, -0.012),
      a(1.712, 0.178, 0.2, -0.006),
      a(1.704, 0.176, 0.198, -0.006),
    ],
    { lados: 14 },
  )
  const bufanda = new Pieza(forro)
  // The scarf's rings pass from head to neck to torso, so a turn of the head is spread over its
  // height.
  const b = (y: number, r: number, hueso: number): Anillo => ({ c: [0, y, -0.005], r: [r, r], hueso })
  tubo(bufanda, [b(1.62, 0.07, 6), b(1.585, 0.086, 6), b(1.54, 0.092, 5), b(1.49, 0.09, 1)], { lados: 10 })
  return [acero, bufanda]
}

const cuerpo = (): Pieza[] => [
  pantalon(pantalones),
  botas(bota),
  rodilleras(),
  faldones(),
  torso(),
  cinturon(),
  mangas(manga, 1.12),
  brazaletes(),
  manos(guante),
  cajas(cartuchera, [
    [[-0.1, 0.985, 0.15], [0.042, 0.045, 0.022], 0],
    [[0.1, 0.985, 0.15], [0.042, 0.045, 0.022], 0],
    [[0.192, 0.98, 0.02], [0.022, 0.045, 0.042], 0],
  ]),
  cajas(mochila, [[[0, 1.2, -0.175], [0.12, 0.105, 0.048], 1]]),
  cilindro(manta, [0, 1.07, -0.185], 0.05, 0.34, 'izquierda', 1),
  cilindro(cantimplora, [-0.195, 0.95, -0.05], 0.046, 0.13, 'abajo', 0),
  bandolera(),
  cajas(radio, [[[0.105, 1.27, 0.148], [0.024, 0.048, 0.016], 1]]),
  cilindro(linterna, [-0.115, 1.31, 0.155], 0.017, 0.1, 'adelante', 1),
  hombros(),
  cajas(emblema, [[[0, 1.415, -0.152], [0.062, 0.045, 0.012], 1]]),
  cabeza(cara),
]

export const guardia = () =>
  personajeGlb('guardia', [
    ...cuerpo(),
    ...capuchas(),
    // The rifle never leaves his hand.
    ...fusil().map(p => p.colgar(4)),
  ])

/** One of a squad. His rifle is put into his hand when he appears. */
export const soldado = () => personajeGlb('soldado', [...cuerpo(), ...casco()])
