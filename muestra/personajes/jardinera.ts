// The archive's gardener: a straw hat as wide as her shoulders, a long apron with pockets full of labels, and a braid
// down her back.
import { type Color, rampa } from '../texturas/pintar'
import { anillosDe, botas, cabeza, filaCara, LADOS, mangas, manos, muslos, pantalon } from './cuerpo'
import { REPOSO } from './esqueleto'
import { type Anillo, caja, lienzo, redondo, tubo } from './formas'
import { Pieza, personajeGlb } from './piel'

/**
 * Paints the gardener's textures, shapes the parts that wear them and joins all into one GLB. A
 * painter picks its colour by place in the list given to `lienzo`: a pair is ramp and tone, a bare
 * number is a tone of the first ramp. Round the body the front lies at u 0.5, and v grows
 * downwards. The part functions each start a `Pieza` on one texture and tie its rings or boxes to
 * bones; `jardinera` gathers them with the shared parts from `cuerpo`.
 */
const PIEL = rampa([88, 52, 38], [208, 152, 112])
/**
 * The face uses this ramp for brows and eyes as well: pupils take its darkest tone, the whites its
 * lightest. Other hair colours change her eyes too.
 */
const PELO: Color[] = [
  [52, 42, 40],
  [104, 92, 86],
  [160, 150, 142],
  [204, 196, 186],
]
const VERDE = rampa([20, 44, 30], [112, 160, 96])
const LINO = rampa([86, 72, 54], [226, 208, 172])
const PAJA = rampa([92, 64, 24], [236, 200, 112])
const TIERRA = rampa([40, 28, 20], [120, 88, 60])
const BARRO = rampa([92, 40, 26], [200, 104, 66])

const cara = lienzo('jardinera_cara', [128, 64], [PIEL, PELO, BARRO], (u, v, p, x, y) => {
  const d = Math.abs(u - 0.5)
  const luz = 0.4 + 0.4 * redondo(u) - 0.15 * v + 0.08 * (p.grano(x, y) - 0.5)
  const f = filaCara
  if (d > 0.24 || v < 0.24) return [1, 0.3 + 0.5 * p.ruido(x * 3, y, 5)]
  // `d` is the same on both sides of the nose, so this one distance draws both eyes, centred at u
  // 0.44 and 0.56.
  const ojo = Math.abs(d - 0.06)
  if (v > f(1.704) && v < f(1.697) && ojo < 0.028) return [1, 0.25]
  if (v > f(1.686) && v < f(1.669) && ojo < 0.022) return ojo < 0.01 ? [1, 0] : [1, 1]
  // Lines of somebody who laughs in the sun.
  if (v > f(1.682) && v < f(1.664) && d > 0.092 && d < 0.118 && y % 2) return luz - 0.2
  if (d < 0.014 && v > f(1.678) && v < f(1.638)) return luz + 0.18
  if (d < 0.045 && v > f(1.612) && v < f(1.599)) return [2, v < f(1.606) ? 0.35 : 0.65]
  if (d > 0.085 && d < 0.15 && v > f(1.655) && v < f(1.625)) return [2, 0.75 + 0.2 * luz]
  return luz
})
const tela = (u: number, ruido: number) => 0.3 + 0.38 * redondo(u) + 0.28 * (ruido - 0.5)

const blusa = lienzo('jardinera_blusa', [128, 64], [VERDE, LINO], (u, v, p, x, y) => {
  const d = Math.abs(u - 0.5)
  const n = tela(u, p.ruido(x, y * 0.6, 9))
  // The apron's bib, and its strings crossed at the back.
  if (d < 0.12 && v > 0.34) return d > 0.11 || v < 0.37 ? [1, 0.2] : [1, n + 0.12]
  // `0.5 - d` is the distance from the seam at the back. The strings meet there at v 0.2 and part
  // below: at v 0.7 they lie 0.5 * 0.16 = 0.08 away, at u 0.08 and 0.92.
  if (v > 0.2 && Math.abs(0.5 - d - (v - 0.2) * 0.16) < 0.012) return [1, 0.7]
  // Sprigs: 3 and 17 share no factor, so two of any 17 neighbours in a row turn lighter, x 0 and 6
  // on row 0, x 4 and 10 on row 1. Skirt and sleeves repeat the sum to look like one cloth.
  return (x * 3 + y * 5) % 17 < 2 ? n + 0.35 : n
})
const falda = lienzo('jardinera_falda', [128, 64], [VERDE, LINO, TIERRA], (u, v, p, x, y) => {
  const d = Math.abs(u - 0.5)
  const n = tela(u, p.ruido(x, y * 0.3, 8)) - 0.1 * Math.cos(u * 60)
  // The noise gets a fixed row, 0, so that the edge of the dirt depends on the column alone and
  // runs as one uneven line round the hem.
  if (v > 0.86 + 0.1 * p.ruido(x, 0, 6)) return [2, 0.3 + 0.4 * p.grano(x, y)]
  if (d > 0.19 || v > 0.8) return (x * 3 + y * 5) % 17 < 2 ? n + 0.35 : n
  // Pockets, with the white labels of her plants.
  if (d > 0.05 && d < 0.15 && v > 0.2 && v < 0.44) {
    if (v < 0.24) return x % 7 < 4 ? [1, 1] : [2, 0.1]
    return d < 0.058 || d > 0.142 || v > 0.42 ? [1, 0.1] : [1, n + 0.02]
  }
  return [1, d > 0.18 || v > 0.78 ? 0.25 : n + 0.14]
})
const manga = lienzo('jardinera_manga', [32, 64], [VERDE], (u, v, p, x, y) =>
  v > 0.93 ? 0.08 : tela(u, p.ruido(x, y, 7)) + ((x * 3 + y * 5) % 17 < 2 ? 0.3 : 0),
)
const guante = lienzo('jardinera_guante', [16, 32], [BARRO], (u, v, p, x, y) =>
  v < 0.16 ? 0.9 : 0.25 + 0.45 * redondo(u) + 0.2 * (p.grano(x, y) - 0.5),
)
const calza = lienzo(
  'jardinera_calza',
  [32, 64],
  [TIERRA],
  (u, _v, p, x, y) => tela(u, p.ruido(x, y, 8)) - 0.1,
)
const bota = lienzo('jardinera_bota', [32, 32], [VERDE, TIERRA], (u, v, p, x, y) =>
  v > 0.5 && p.ruido(x, y, 5) > 0.5 ? [1, 0.5] : 0.2 + 0.45 * redondo(u) - 0.1 * v,
)
const paja = lienzo('jardinera_paja', [64, 32], [PAJA, BARRO], (u, v, p, x, y) => {
  if (v > 0.36 && v < 0.47) return [1, 0.4 + 0.4 * redondo(u)]
  const trama = (x + y * 2) % 4 < 1 ? -0.24 : (x * 2 + y) % 5 < 1 ? 0.18 : 0
  return 0.45 + 0.24 * redondo(u) + trama + 0.12 * (p.grano(x, y) - 0.5)
})
const trenza = lienzo('jardinera_trenza', [16, 32], [PELO], (u, _v, _p, x, y) =>
  (x + y) % 6 < 2 ? 0.1 : 0.35 + 0.5 * redondo(u),
)
const tijera = lienzo('jardinera_tijera', [16, 16], [rampa([50, 52, 56], [210, 214, 214]), BARRO], (_u, v) =>
  v > 0.5 ? [1, 0.6] : 0.7,
)

const anillo = anillosDe(2.3)

/**
 * The last ring hangs on bone 0, like the top of the skirt. Blouse and skirt overlap from 1.05
 * down to 1.01, and that overlap moves with the hips when she bends.
 */
function torso(): Pieza {
  const p = new Pieza(blusa)
  const a = anillo(1)
  tubo(
    p,
    [
      a(1.515, 0.056, 0.058, -0.008),
      a(1.485, 0.096, 0.07, -0.012),
      a(1.445, 0.155, 0.09, -0.01),
      a(1.36, 0.166, 0.118, 0.004),
      a(1.28, 0.16, 0.124, 0.008),
      a(1.16, 0.138, 0.104),
      a(1.08, 0.142, 0.108),
      anillo(0)(1.01, 0.162, 0.122),
    ],
    { lados: 12 },
  )
  return p
}

/** The skirt follows her thighs and shins, so that it swings. */
function faldas(): Pieza {
  const p = new Pieza(falda)
  const a = anillo(0)
  // The two upper rings stay on bone 0, so the waistband keeps still while the rings from 0.76
  // down swing.
  const b = anillo(muslos)
  tubo(
    p,
    [
      a(1.05, 0.146, 0.112),
      a(0.95, 0.188, 0.146),
      b(0.76, 0.212, 0.178),
      b(0.5, 0.24, 0.212, -0.004),
      b(0.4, 0.25, 0.222, -0.006),
    ],
    {
      lados: 16,
    },
  )
  return p
}

/**
 * The rings run down the crown, out to the brim's edge and back in 6 mm lower, which gives the
 * brim an underside to be seen from below.
 */
function sombrero(): Pieza {
  const p = new Pieza(paja)
  const a = anillo(6, 2)
  tubo(
    p,
    [
      a(1.878, 0.01, 0.01, 0.004),
      a(1.872, 0.062, 0.07, 0.004),
      a(1.835, 0.094, 0.108, 0.006),
      a(1.776, 0.102, 0.118, 0.008),
      a(1.772, 0.16, 0.178, 0.006),
      a(1.744, 0.262, 0.276, 0),
      a(1.738, 0.258, 0.272, 0),
      a(1.762, 0.104, 0.12, 0.008),
    ],
    { lados: 16 },
  )
  return p
}

/**
 * The bone changes along the braid: its root turns with the head, one ring follows bone 5, and
 * from 1.44 down it lies on the back with bone 1.
 */
function pelo(): Pieza {
  const p = new Pieza(trenza)
  const a = (y: number, r: number, z: number, hueso: number): Anillo => ({
    c: [0, y, z],
    r: [r * 1.2, r],
    hueso,
  })
  tubo(
    p,
    [
      a(1.7, 0.05, -0.085, 6),
      a(1.62, 0.046, -0.1, 6),
      a(1.54, 0.034, -0.112, 5),
      a(1.44, 0.034, -0.132, 1),
      a(1.3, 0.03, -0.142, 1),
      a(1.2, 0.022, -0.136, 1),
      a(1.16, 0.004, -0.134, 1),
    ],
    {
      lados: 7,
    },
  )
  return p
}

/** Shears in her apron, and cuffs of earth on her gloves. */
function utiles(): Pieza {
  const p = new Pieza(tijera)
  caja(p, [0.1, 0.965, 0.158], [0.012, 0.06, 0.008], 0, 0.2)
  for (const { s, brazo } of LADOS) {
    const [x, y] = REPOSO[brazo + 2]
    // The place comes from the hand's joint but the box hangs on the forearm, so a bent wrist
    // doesn't turn the cuff.
    caja(p, [x + s * 0.002, y + 0.05, -0.01], [0.036, 0.012, 0.042], brazo + 1)
  }
  return p
}

export const jardinera = () =>
  personajeGlb('jardinera', [
    pantalon(calza, 0.92),
    botas(bota),
    faldas(),
    torso(),
    mangas(manga, 0.94),
    manos(guante),
    cabeza(cara),
    pelo(),
    sombrero(),
    utiles(),
  ])
