// The night-shift worker of the pump house: yellow overalls, a woollen cap, a lantern at his hip by which one sees
// him come, and the ring of keys that the soldiers didn't think of.
import { type Color, rampa } from '../texturas/pintar'
import { anillosDe, botas, cabeza, filaCara, mangas, manos, pantalon } from './cuerpo'
import type { V3 } from './esqueleto'
import { type Anillo, caja, cinta, lienzo, redondo, tubo } from './formas'
import { Pieza, personajeGlb } from './piel'

const PIEL = rampa([82, 50, 38], [198, 146, 116])
const BARBA = rampa([40, 30, 26], [150, 128, 108])
const OCRE = rampa([70, 46, 16], [214, 164, 70])
const CAMISA = rampa([48, 24, 24], [164, 84, 70])
const LANA = rampa([22, 40, 44], [92, 142, 140])
const CUERO = rampa([32, 22, 16], [124, 86, 54])
const METAL = rampa([48, 50, 56], [214, 212, 196])
const LUZ: Color[] = [
  [255, 184, 84],
  [255, 226, 150],
  [255, 250, 224],
]

/**
 * The first test that matches wins, so the order is the layering: hair and beard at the sides come
 * first, then brow, eyes, bags, nose and mouth, with plain skin left over. A bare number is a
 * shade of the first ramp, while a pair names another ramp by its index in the list.
 */
const cara = lienzo('obrero_cara', [128, 64], [PIEL, BARBA], (u, v, p, x, y) => {
  const d = Math.abs(u - 0.5)
  const luz = 0.36 + 0.4 * redondo(u) - 0.16 * v + 0.1 * (p.grano(x, y) - 0.5)
  const f = filaCara
  if (d > 0.28 || v < 0.2) return [1, 0.15 + 0.3 * p.ruido(x * 3, y, 6)]
  const ojo = Math.abs(d - 0.062)
  // filaCara gives a greater v for a lower height, so the higher number belongs in the lower
  // bound; swapped, the band would be empty. With ojo under 0.034 the brow covers d from 0.028 to
  // 0.096, on both sides at once because d is folded about the middle.
  if (v > f(1.704) && v < f(1.694) && ojo < 0.034) return [1, 0.2]
  // Tired eyes, with bags below them.
  if (v > f(1.682) && v < f(1.671) && ojo < 0.022) return ojo < 0.009 ? [1, 0] : [1, 1]
  if (v > f(1.668) && v < f(1.655) && ojo < 0.028) return luz - 0.3
  if (d < 0.02 && v > f(1.68) && v < f(1.636)) return luz + 0.2
  // A full beard, and a mouth in it.
  if (v > f(1.626) - d * 0.5)
    return d < 0.04 && v > f(1.607) && v < f(1.6) ? [1, 0] : [1, 0.4 + 0.5 * p.grano(x, y * 0.5)]
  return luz
})
/**
 * Noise of 0.5 leaves the shade at 0.28 + 0.38 * redondo(u); the extremes 0 and 1 shift it by 0.15
 * down or up. Bib, trousers and sleeves share this, which keeps their folds equally strong.
 */
const tela = (u: number, ruido: number) => 0.28 + 0.38 * redondo(u) + 0.3 * (ruido - 0.5)

const mono = lienzo('obrero_mono', [128, 64], [OCRE, CAMISA, METAL], (u, v, p, x, y) => {
  const d = Math.abs(u - 0.5)
  const n = tela(u, p.ruido(x, y * 0.6, 9))
  // A bib in front and braces over the shoulders; the shirt shows round them.
  const tirante = Math.abs(d - 0.13) < 0.025 || Math.abs(d - 0.4) < 0.025
  // Shirt shows where neither bib nor brace lies. At v 0.3, d 0.2 is shirt, while d 0.1 falls
  // through to the overalls because it is inside the bib. At v 0.1, d 0.13 is a brace and falls
  // through too.
  if (v < 0.42 && !(d < 0.15 && v > 0.26) && !tirante)
    return [1, n + ((x >> 2) + (y >> 2)) * 0.001 + (x % 8 < 2 || y % 8 < 2 ? -0.2 : 0.05)]
  // Buckles: the same stripes as the braces, cut to a short band and painted from the metal ramp.
  if (tirante && v > 0.25 && v < 0.3) return [2, 0.8]
  // Pocket with a pencil, and stains of grease.
  if (d < 0.07 && v > 0.36 && v < 0.52) return v < 0.38 || d > 0.063 ? 0.05 : n + 0.08
  return p.ruido(x, y, 13) > 0.74 ? n - 0.3 : n
})
const manga = lienzo('obrero_manga', [32, 64], [CAMISA, PIEL], (u, v, p, x, y) => {
  // Rolled up to the elbows.
  if (v > 0.62) return [1, 0.3 + 0.45 * redondo(u) + 0.1 * (p.grano(x, y) - 0.5)]
  if (v > 0.55) return 0.85
  // The check has the same period of 8 and the same contrast as the shirt on the overalls canvas;
  // change both together or the sleeves stop matching the chest.
  return tela(u, p.ruido(x, y, 7)) + (x % 8 < 2 || y % 8 < 2 ? -0.2 : 0.05)
})
const mano = lienzo(
  'obrero_mano',
  [16, 32],
  [PIEL],
  (u, v, p, x, y) => 0.25 + 0.5 * redondo(u) + 0.15 * (p.grano(x, y) - 0.5) - 0.1 * v,
)
const perneras = lienzo('obrero_pernera', [32, 64], [OCRE, CUERO], (u, v, p, x, y) => {
  const n = tela(u, p.ruido(x, y, 8))
  // Half of the cloth shade goes into the leather patch, so the folds run on through the knee,
  // only weaker.
  if (Math.abs(u - 0.5) < 0.24 && v > 0.48 && v < 0.66) return [1, 0.3 + n * 0.5]
  return v > 0.9 ? n - 0.25 : n
})
const bota = lienzo('obrero_bota', [32, 32], [CUERO, METAL], (u, v, p, x, y) =>
  v > 0.55 && Math.abs(u - 0.5) > 0.38 ? 0.02 : 0.25 + 0.4 * redondo(u) + 0.25 * (p.ruido(x, y, 6) - 0.5),
)
const gorro = lienzo('obrero_gorro', [64, 32], [LANA], (u, v, _p, x, y) => {
  // Odd rows are shifted by two, which staggers the stitches: dark points fall at x 0, 4, 8 on
  // even rows and at 2, 6, 10 on odd ones.
  const punto = (x + (y % 2) * 2) % 4 < 1 ? -0.22 : 0
  return (v > 0.62 ? 0.62 : 0.34) + 0.3 * redondo(u) + punto + (Math.abs(v - 0.62) < 0.03 ? -0.3 : 0)
})
const hierro = lienzo(
  'obrero_hierro',
  [16, 16],
  [METAL],
  (u, _v, p, x, y) => 0.3 + 0.45 * redondo(u) + 0.2 * (p.grano(x, y) - 0.5),
)
const farol = lienzo('obrero_farol', [16, 16], [LUZ, METAL], (_u, v) =>
  v < 0.2 || v > 0.82 ? [1, 0.35] : 0.5 + 0.5 * Math.sin(v * 3),
)
const correa = lienzo('obrero_correa', [16, 32], [CUERO], u => (Math.abs(u - 0.5) > 0.36 ? 0.12 : 0.6))

const anillo = anillosDe(2.4)

/**
 * Rings run from the neck down. The six upper ones hang on bone 1 and the four lower ones on bone
 * 0, so the belly bends between 1.08 and 0.99. The last two shrink towards the middle and all but
 * close the body between the legs.
 */
function torso(): Pieza {
  const p = new Pieza(mono)
  const a = anillo(1)
  const b = anillo(0)
  tubo(
    p,
    [
      a(1.515, 0.064, 0.064, -0.01),
      a(1.485, 0.108, 0.08, -0.012),
      a(1.44, 0.17, 0.104, -0.008),
      a(1.35, 0.188, 0.136, 0.004),
      // He likes his soup.
      a(1.2, 0.184, 0.156, 0.016),
      a(1.08, 0.184, 0.158, 0.014),
      b(0.99, 0.184, 0.144, 0.002),
      b(0.93, 0.176, 0.13, -0.004),
      b(0.87, 0.11, 0.1),
      b(0.85, 0.02, 0.03),
    ],
    { lados: 12 },
  )
  return p
}

function gorra(): Pieza {
  const p = new Pieza(gorro)
  const a = anillo(6, 2.1)
  tubo(
    p,
    [
      a(1.87, 0.014, 0.014, 0),
      a(1.862, 0.05, 0.056, 0.002),
      a(1.83, 0.088, 0.102, 0.006),
      a(1.782, 0.098, 0.116, 0.012),
      a(1.742, 0.1, 0.118, 0.014),
      a(1.724, 0.092, 0.11, 0.016),
    ],
    { lados: 12 },
  )
  return p
}

/**
 * Lantern, keys and strap come back as three pieces because a Pieza is made with one canvas, and
 * each of them has its own.
 */
function alCinto(): Pieza[] {
  const luz = new Pieza(farol)
  caja(luz, [0.215, 0.9, 0.05], [0.036, 0.055, 0.036], 0)
  const llaves = new Pieza(hierro)
  const x = -0.205
  // The ring is squeezed to 0.4 of its radius across the hip: 0.034 gives 0.0136 sideways, so it
  // lies flat against him instead of standing out.
  const aro = (y: number, r: number): Anillo => ({ c: [x, y, 0.03], r: [r * 0.4, r], hueso: 0 })
  tubo(llaves, [aro(0.99, 0.004), aro(0.985, 0.034), aro(0.955, 0.034), aro(0.95, 0.004)], { lados: 6 })
  // Each key sits a little further out and lower than the one before, and the last argument runs
  // -0.1, 0, 0.1, which fans them out.
  for (const [i, z] of [0.005, 0.03, 0.055].entries())
    caja(llaves, [x - 0.008 * i, 0.9 - 0.01 * i, z], [0.004, 0.05, 0.01], 0, 0.1 * (i - 1))
  const cinto = new Pieza(correa)
  // Points take bone 1 unless told otherwise. Both ends of the strap pass 0, the bone that carries
  // the lantern, so the strap doesn't part from it when he bends.
  const q = (px: number, y: number, z: number, fuera: V3, hueso = 1) => ({
    p: [px, y, z] as V3,
    fuera,
    hueso,
  })
  // The lantern's strap runs across his back and chest.
  cinta(cinto, 0.034, [
    q(0.2, 0.98, 0.05, [1, 0, 0.2], 0),
    q(0.15, 1.15, 0.13, [0.5, 0, 1]),
    q(0.02, 1.32, 0.148, [0, 0, 1]),
    q(-0.09, 1.45, 0.1, [0, 0.6, 1]),
    q(-0.11, 1.487, 0, [0, 1, 0]),
    q(-0.09, 1.42, -0.125, [0, 0.5, -1]),
    q(0.05, 1.25, -0.145, [0, 0, -1]),
    q(0.18, 1.02, -0.08, [1, 0, -1], 0),
  ])
  return [luz, llaves, cinto]
}

/**
 * The pieces are built anew at every call, whereas the canvases above are module constants shared
 * by all calls.
 */
export const obrero = () =>
  personajeGlb('obrero', [
    pantalon(perneras, 1.08),
    botas(bota),
    torso(),
    mangas(manga, 1.06),
    manos(mano),
    cabeza(cara),
    gorra(),
    ...alCinto(),
  ])
