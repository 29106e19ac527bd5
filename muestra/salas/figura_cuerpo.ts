// The harvest figure's body: a bodice of dark cloth with flowers, a patched skirt, legs and arms of turned wood with
// joints of brass, and straw wherever a seam has come open.
import { anillosDe, botas, LADOS, muslos, pantalon } from '../personajes/cuerpo'
import { REPOSO, type V3 } from '../personajes/esqueleto'
import { type Anillo, lienzo, redondo, tubo } from '../personajes/formas'
import { Pieza } from '../personajes/piel'
import { type Color, rampa } from '../texturas/pintar'
import { porCaras } from './figura_esqueleto'

const INDIGO = rampa([16, 18, 44], [84, 92, 156])
const CREMA = rampa([112, 92, 66], [250, 236, 204])
const ROJO = rampa([70, 12, 14], [222, 70, 48])
const OCRE = rampa([92, 54, 12], [240, 184, 74])
const VERDE = rampa([24, 44, 26], [122, 158, 84])
/**
 * Shared with figura_cara, which paints hair and parting with it, so a change here recolours head,
 * fringes and wheat alike.
 */
export const PAJA = rampa([104, 70, 20], [252, 216, 122])
const MADERA = rampa([66, 36, 20], [216, 156, 98])
export const LATON: Color[] = [
  [70, 40, 10],
  [132, 84, 22],
  [196, 140, 46],
  [240, 198, 96],
]

const tela = (u: number, ruido: number) => 0.32 + 0.36 * redondo(u) + 0.2 * (ruido - 0.5)

/** Flowers of five petals round the middle of a square of `t` texels. */
const flor = (x: number, y: number, t: number): number => {
  // With `t` 12 the offsets run from -5.5 to 5.5 and skip zero, so the heart is the four texels at
  // distance 0.71.
  const [dx, dy] = [(x % t) - t / 2 + 0.5, (y % t) - t / 2 + 0.5]
  const r = Math.hypot(dx, dy)
  if (r < 1.3) return 2
  // The edge swings five times round; for 12 texels it lies between 1.32 and 3.48, which leaves
  // cloth between neighbouring flowers.
  return r < t * 0.2 + t * 0.09 * Math.cos(5 * Math.atan2(dx, dy)) ? 1 : 0
}

/**
 * A bare number is a shade of the first ramp; a pair names the ramp as well. The first test that
 * holds wins, so the button strip can't run up over the blouse.
 */
const corpino = lienzo('figura_corpino', [128, 64], [INDIGO, CREMA, ROJO, OCRE], (u, v, p, x, y) => {
  const d = Math.abs(u - 0.5)
  const n = tela(u, p.ruido(x, y * 0.6, 9))
  // The blouse shows above, in folds.
  const escote = 0.23 + 0.1 * Math.cos(Math.min(d, 0.25) * 4 * Math.PI)
  if (v < escote - 0.02) return [1, n + 0.2 + 0.12 * Math.cos(x * 1.6)]
  if (v < escote + 0.02) return [3, 0.75]
  // A trimmed strip in front carries the buttons.
  if (d < 0.05) return d > 0.04 ? [3, 0.8] : [2, 0.45 + 0.2 * (1 - d * 20)]
  // Every second column of 12 texels reads the pattern 6 rows further on, which staggers the
  // flowers.
  const f = flor(x, y + (Math.floor(x / 12) % 2) * 6, 12)
  return f === 0 ? n - 0.08 : f === 1 ? [2, 0.75] : [3, 1]
})

const falda = lienzo('figura_falda', [128, 64], [ROJO, OCRE, INDIGO, CREMA, VERDE], (u, v, p, x, y) => {
  // A whole number of folds, 16 of 8 texels each, lets the shading meet where the picture closes
  // round the skirt.
  const pliegue = 0.16 * Math.cos(u * 2 * Math.PI * 16)
  const n = 0.5 + pliegue + 0.16 * (p.ruido(x, y * 0.4, 8) - 0.5) - 0.12 * v
  if (v > 0.8) {
    // Three bands at the hem.
    if (v < 0.835 || v > 0.95) return [1, n + 0.25]
    return (x + (y % 2) * 2) % 8 < 4 ? [3, n + 0.2] : [2, n + 0.1]
  }
  // Patches, sewn on with long stitches.
  for (const [px, py, w, h, que] of [
    [22, 20, 13, 12, 2],
    [58, 30, 15, 13, 1],
    [92, 16, 12, 14, 4],
    [108, 36, 11, 10, 3],
    [40, 8, 9, 9, 3],
  ] as const) {
    const [dx, dy] = [Math.abs(x - px), Math.abs(y - py)]
    if (dx * 2 > w || dy * 2 > h) continue
    // In the patch 13 wide `dx` reaches 6: 12 - 13 = -1 counts as rim, 10 - 13 = -3 doesn't, so
    // the seam is one texel wide.
    const borde = Math.max(dx * 2 - w, dy * 2 - h) > -2
    if (borde) return (x + y) % 4 < 2 ? [3, 0.95] : [que, 0.15]
    return [que, n + ((x + y) % 6 < 2 ? 0.25 : 0.02)]
  }
  return n
})

const manga = lienzo('figura_manga', [32, 32], [CREMA, ROJO], (u, v, p, x, y) =>
  v > 0.86 && v < 0.94 ? [1, 0.6] : tela(u, p.ruido(x, y, 7)) + 0.2 + 0.14 * Math.cos(x * 1.6),
)
export const madera = lienzo('figura_madera', [32, 32], [MADERA], (u, _v, p, x, y) => {
  const veta = Math.sin((x + 3 * p.ruido(x, y * 0.3, 8)) * 1.9)
  return 0.38 + 0.36 * redondo(u) + 0.12 * veta + 0.06 * (p.grano(x, y) - 0.5)
})
const media = lienzo('figura_media', [16, 64], [CREMA, ROJO], (u, _v, _p, _x, y) =>
  y % 10 < 5 ? [1, 0.3 + 0.4 * redondo(u)] : 0.4 + 0.45 * redondo(u),
)
const bota = lienzo('figura_bota', [32, 32], [MADERA, OCRE], (u, v, p, x, y) =>
  v > 0.1 && v < 0.5 && Math.abs(u - 0.5) < 0.1 && y % 4 < 2
    ? [1, 0.9]
    : 0.05 + 0.35 * redondo(u) + 0.1 * (p.ruido(x, y, 6) - 0.5),
)
export const laton = lienzo(
  'figura_laton',
  [16, 16],
  [LATON],
  (u, _v, p, x, y) => 0.3 + 0.4 * redondo(u) + 0.15 * (p.grano(x, y) - 0.5),
)
/** Stalks that stick out of a seam, with gaps between them. */
const flecos = lienzo(
  'figura_flecos',
  [64, 16],
  [PAJA],
  (u, v, p, x) => {
    // The second argument is a fixed number instead of `y`, so a column keeps its value from end
    // to end and reads as one stalk.
    const largo = 0.45 + 0.55 * p.grano(x, 1)
    return v > largo || p.grano(x, 3) < 0.16 ? null : 0.3 + 0.5 * p.grano(x, 2) + 0.3 * v + 0.1 * redondo(u)
  },
  { transparencia: 'recorte' },
)
const espigas = lienzo(
  'figura_espiga',
  [32, 64],
  [PAJA, VERDE],
  (u, v, p, x) => {
    const d = Math.abs(u - 0.5) * 2
    // An ear of fat grains in pairs, on a short stalk, with its beard standing out above.
    const ancho = 0.62 * Math.sin(Math.min(1, (v - 0.18) / 0.6) * Math.PI) ** 0.6
    // `ancho` has a meaning just within this band: where `v` is under 0.18 the sine is negative
    // and its fractional power NaN. The ear is widest, 0.62, at `v` 0.48.
    if (v > 0.18 && v < 0.78) {
      // The phase falls as `d` grows, so rows of grain sag outwards. At `v` 0.48 and `d` 0.2 it is
      // 0.02, inside the dark groove.
      const grano = (v * 13 - d * 1.1 + 20) % 1
      if (d < ancho * (0.8 + 0.2 * grano))
        return grano < 0.2 || d < 0.06 ? 0.12 : 0.95 - 0.6 * grano - 0.2 * d
    }
    // `d` is the same on both sides, so this draws two bristles, from 0.16 off the middle at `v`
    // 0.5 to 0.76 at the top.
    if (v < 0.5 && Math.abs(d - (0.16 + (0.5 - v) * 1.2)) < 0.05 && d < 0.9) return 0.95
    if (v < 0.3 && (x === 15 || (x === 12 && v > 0.08) || (x === 19 && v > 0.05))) return 0.9
    return v >= 0.76 && d < 0.1 ? [1, 0.4 + 0.4 * p.grano(x, 1)] : null
  },
  { transparencia: 'recorte' },
)
const cinta = lienzo('figura_cinta', [16, 16], [ROJO, OCRE], (_u, v, _p, x) =>
  v < 0.16 || v > 0.84 ? [1, 0.8] : x % 8 < 2 ? [1, 0.95] : 0.6,
)

const anillo = anillosDe(2.2)

/** Height, half width, half depth and place of the bodice's front, from the neck down. */
const TORSO = [
  [1.51, 0.048, 0.05, -0.008],
  [1.485, 0.09, 0.066, -0.012],
  [1.45, 0.142, 0.084, -0.01],
  [1.37, 0.152, 0.108, 0.002],
  [1.29, 0.146, 0.12, 0.01],
  [1.2, 0.122, 0.1, 0.004],
  [1.12, 0.108, 0.086, 0],
  [1.05, 0.128, 0.1, 0],
] as const

function torso(): Pieza {
  const p = new Pieza(corpino)
  // The last ring, at 1.05, takes 0 and goes with the skirt's waist; the others take 1, as the
  // buttons do.
  tubo(
    p,
    TORSO.map(([y, rx, rz, z]) => anillo(y < 1.1 ? 0 : 1)(y, rx, rz, z)),
    { lados: 12 },
  )
  return p
}

/** How far in front the bodice is at a height. */
function pecho(y: number): number {
  // Needs the rings in falling order and `y` from 1.05 to 1.51. The lower limit of 1 keeps a ring
  // above to measure from.
  const i = Math.max(
    1,
    TORSO.findIndex(([h]) => h <= y),
  )
  // For the top button, `y` 1.385 lies between 1.45 and 1.37: `t` is 0.8125, and the front goes
  // from 0.074 to 0.11, which gives 0.103.
  const [a, b] = [TORSO[i - 1], TORSO[i]]
  const t = (y - a[0]) / (b[0] - a[0])
  return a[2] + a[3] + (b[2] + b[3] - a[2] - a[3]) * t
}

/**
 * Skirt and straw both measure from this hem, so they stay joined when it is moved.
 */
const RUEDO = { y: 0.57, rx: 0.3, rz: 0.275 } as const

function faldas(): Pieza[] {
  const p = new Pieza(falda)
  const a = anillo(0, 2)
  const b = anillo(muslos, 2)
  // The waist begins inside the bodice and comes out through it before the bodice ends at 1.05,
  // which hides the join. From 0.82 down the rings follow `muslos`, and so does the straw.
  tubo(
    p,
    [
      a(1.085, 0.112, 0.09),
      a(1.04, 0.15, 0.125),
      a(0.97, 0.2, 0.175),
      b(0.82, 0.25, 0.225),
      b(0.69, 0.282, 0.258),
      b(RUEDO.y, RUEDO.rx, RUEDO.rz),
    ],
    { lados: 16 },
  )
  const paja = new Pieza(flecos)
  tubo(
    paja,
    [
      b(RUEDO.y + 0.01, RUEDO.rx - 0.012, RUEDO.rz - 0.012),
      b(RUEDO.y - 0.075, RUEDO.rx + 0.01, RUEDO.rz + 0.01),
    ],
    { lados: 16, uv: [0, 0, 3, 1] },
  )
  // The straw's `u` runs to 3, so it has to be cut into turns; the skirt's picture goes round
  // once.
  return [p, repetir(paja)]
}

/** Textures of models end at their border: what goes round several times is cut into turns. */
function repetir(p: Pieza): Pieza {
  const q = new Pieza(p.textura)
  for (let i = 0; i < p.indices.length; i += 6) {
    // Six indices make one face of two triangles; places 0, 1, 2 and 5 are its four corners. This
    // relies on the order in which `cuadro` writes them.
    const de = [0, 1, 2, 5].map(k => p.indices[i + k])
    // The lowest corner decides the turn: `u` from 1.125 to 1.3125 becomes 0.125 to 0.3125. The
    // small addition keeps a start rounded to just under 1 from counting as the turn before.
    const vuelta = Math.floor(Math.min(...de.map(v => p.uv[v * 2])) + 1e-6)
    // Corners are made anew for each face, because neighbours in different turns need different
    // `u` at the same place.
    const v = de.map(k =>
      q.vertice(
        [p.posiciones[k * 3], p.posiciones[k * 3 + 1], p.posiciones[k * 3 + 2]],
        Math.min(1, p.uv[k * 2] - vuelta),
        p.uv[k * 2 + 1],
        p.huesos[k],
      ),
    )
    q.cuadro(v[0], v[1], v[2], v[3])
  }
  return q
}

function brazos(): Pieza[] {
  const tela = new Pieza(manga)
  const palo = new Pieza(madera)
  const metal = new Pieza(laton)
  const paja = new Pieza(flecos)
  for (const { s, brazo } of LADOS) {
    const x = REPOSO[brazo][0]
    // `dx` is multiplied by `s`, so one number serves both arms in mirror image.
    const a = (y: number, r: number, hueso: number = brazo, dx = 0): Anillo => ({
      c: [x + dx * s, y, -0.01],
      r: [r, r],
      hueso,
    })
    // Puffed sleeves, tied above the elbow.
    tubo(
      tela,
      [
        a(1.475, 0.012, brazo, -0.03),
        a(1.47, 0.05, brazo, -0.02),
        a(1.43, 0.076),
        a(1.36, 0.086),
        a(1.28, 0.07),
        a(1.245, 0.045),
        a(1.225, 0.058),
      ],
      { lados: 9 },
    )
    tubo(paja, [a(1.232, 0.05), a(1.19, 0.062)], { lados: 8 })
    tubo(palo, [a(1.25, 0.03), a(1.185, 0.03)], { lados: 7 })
    tubo(palo, [a(1.14, 0.03, brazo + 1), a(1.06, 0.036, brazo + 1), a(0.945, 0.024, brazo + 1)], {
      lados: 7,
    })
    // The upper ball spans 1.124 to 1.2 and covers the gap between the two pieces of wood, 1.185
    // to 1.14, when the elbow bends.
    for (const [y, h] of [
      [1.162, brazo + 1],
      [0.925, brazo + 1],
    ] as const) {
      const r = y > 1 ? 0.038 : 0.03
      tubo(
        metal,
        [
          a(y + r, r * 0.35, h),
          a(y + r * 0.6, r * 0.85, h),
          a(y, r, h),
          a(y - r * 0.6, r * 0.85, h),
          a(y - r, r * 0.35, h),
        ],
        {
          lados: 8,
        },
      )
    }
  }
  return [tela, palo, metal, paja]
}

/** A ruff of straw, where the head was put on. */
function cuello(): Pieza[] {
  const paja = new Pieza(flecos)
  const a = anillo(1, 2)
  // Two layers: one lies nearly flat, ending at 1.5, and a narrower one rises to 1.524.
  for (const [y, r] of [
    [0.006, 0.128],
    [0.03, 0.112],
  ] as const)
    tubo(paja, [a(1.506, 0.042, 0.042, -0.006), a(1.494 + y, r, r * 0.86, -0.004)], { lados: 12 })
  const palo = new Pieza(madera)
  const b = anillo(5, 2)
  tubo(palo, [b(1.58, 0.036, 0.036, 0.002), b(1.5, 0.032, 0.032, -0.006)], { lados: 8 })
  return [paja, palo]
}

/** Ears of wheat, upright in a ribbon round the head. */
export function corona(aro: (giro: number, y: number, fuera: number) => V3): Pieza[] {
  // `aro` is handed in, since figura_cara already imports from here and the reverse import would
  // close a circle.
  const trigo = new Pieza(espigas)
  const n = 17
  for (let i = 0; i < n; i++) {
    const g = (i / n) * 2 * Math.PI
    // Highest in front.
    const alto = 0.105 + 0.04 * Math.cos(g) + 0.012 * (i % 2)
    // Half a card's width in radians: 0.4 across against a step of 0.37, so neighbours overlap
    // slightly.
    const ancho = 0.2
    // Leans of 30, 42 and 54 mm in turn keep overlapping cards out of one another's plane.
    const abre = 0.03 + 0.012 * (i % 3)
    const v = [
      trigo.vertice(aro(g - ancho, 1.722, 0.016), 0, 1, 6),
      trigo.vertice(aro(g + ancho, 1.722, 0.016), 1, 1, 6),
      trigo.vertice(subir(aro(g + ancho * 1.1, 1.722, 0.016 + abre), alto), 1, 0, 6),
      trigo.vertice(subir(aro(g - ancho * 1.1, 1.722, 0.016 + abre), alto), 0, 0, 6),
    ]
    trigo.cuadro(v[0], v[1], v[2], v[3])
  }
  const banda = new Pieza(cinta)
  const pasos = 16
  for (let i = 0; i < pasos; i++) {
    const [a, b] = [(i / pasos) * 2 * Math.PI, ((i + 1) / pasos) * 2 * Math.PI]
    const v = [
      banda.vertice(aro(a, 1.712, 0.021), 0, 1, 6),
      banda.vertice(aro(b, 1.712, 0.021), 1, 1, 6),
      banda.vertice(aro(b, 1.742, 0.021), 1, 0, 6),
      banda.vertice(aro(a, 1.742, 0.021), 0, 0, 6),
    ]
    banda.cuadro(v[0], v[1], v[2], v[3])
  }
  return [trigo, banda]
}
/**
 * Raises the tips straight up. Asking `aro` for a greater height would draw them together, as the
 * skull closes at 1.806.
 */
const subir = ([x, y, z]: V3, alto: number): V3 => [x, y + alto, z]

export const cuerpo = (): Pieza[] => [
  pantalon(media, 0.68),
  botas(bota),
  ...faldas(),
  torso(),
  ...brazos(),
  ...cuello(),
]

/** Five domes down the front. */
export function botones(): Pieza {
  const p = new Pieza(laton)
  for (let i = 0; i < 5; i++) {
    const y = 1.385 - i * 0.064
    // Sunk 3 mm into the cloth, so no gap shows behind the flat rim.
    const z = pecho(y) - 0.003
    const a = (dz: number, r: number): Anillo => ({ c: [0, y, z + dz], r: [r, r], hueso: 1 })
    tubo(p, [a(0, 0.017), a(0.007, 0.016), a(0.012, 0.01), a(0.0135, 0.001)], { lados: 10, eje: 'adelante' })
  }
  // figura.ts calls this once for the model and again to number its vertices for the shine, so
  // each call must give the same vertices in the same order. The same holds for `llave`.
  return porCaras(p)
}

/** The key by which she is wound up: a stem and two loops. `en`: where it sits. */
export function llave(en: V3): Pieza {
  const p = new Pieza(laton)
  const a = (dz: number, r: number): Anillo => ({ c: [en[0], en[1], en[2] + dz], r: [r, r], hueso: 1 })
  tubo(p, [a(-0.085, 0.001), a(-0.084, 0.011), a(0.02, 0.011)], { lados: 6, eje: 'adelante' })
  const n = 9
  const R = 0.034
  const g = 0.0085
  for (const s of [-1, 1]) {
    // `s` moves the loop's centre alone; mirroring the cosine too would turn one loop's faces
    // inside out. The loops reach half a millimetre past the middle, and so meet within the stem.
    const punto = (i: number, k: number): V3 => {
      const t = (i / n) * 2 * Math.PI
      const q = (k / 4) * 2 * Math.PI
      const r = R + g * Math.cos(q)
      return [
        en[0] + s * (R + 0.008) + r * Math.cos(t),
        en[1] + r * Math.sin(t) * 0.85,
        en[2] - 0.07 + g * Math.sin(q),
      ]
    }
    for (let i = 0; i < n; i++)
      for (let k = 0; k < 4; k++) {
        // Corners of its own let the last face round the wire end at `u` 1 instead of running back
        // to 0.
        const v = [punto(i, k), punto(i + 1, k), punto(i + 1, k + 1), punto(i, k + 1)].map((q, j) =>
          p.vertice(q, k / 4 + (j > 1 ? 0.25 : 0), j === 1 || j === 2 ? 1 : 0, 1),
        )
        p.cuadro(v[0], v[1], v[2], v[3])
      }
  }
  return porCaras(p)
}
