// Odrel, the foreman: long leather coat with a high collar, peaked cap, white moustache. On his chest hangs the lamp by
// which one sees him in the dark, and in his hand is the valve key on which he leans.
import { type Color, rampa } from '../texturas/pintar'
import { anillosDe, botas, cabeza, filaCara, mangas, manos, muslos, pantalon } from './cuerpo'
import type { V3 } from './esqueleto'
import { type Anillo, caja, cinta, lienzo, redondo, tubo } from './formas'
import { Pieza, personajeGlb } from './piel'

const PIEL = rampa([86, 52, 42], [206, 156, 128])
/**
 * Written out as colours instead of a ramp. Besides hair, brows and moustache, the salt on the
 * skirts is painted with these greys.
 */
const CANAS: Color[] = [
  [74, 78, 80],
  [128, 134, 132],
  [178, 184, 178],
  [214, 218, 208],
]
const CUERO = rampa([30, 19, 14], [138, 88, 52])
const NEGRO = rampa([12, 13, 17], [78, 82, 92])
const LATON = rampa([70, 44, 14], [244, 200, 104])
const ROJO = rampa([74, 18, 16], [196, 62, 46])
const HIERRO = rampa([40, 42, 48], [186, 190, 192])
const LUZ: Color[] = [
  [255, 196, 96],
  [255, 232, 168],
  [255, 250, 226],
]

/**
 * Features are tested from the hair inwards and the first match ends the search. Weathered cheeks
 * come last, so that their red specks can't break into eyes, nose or moustache.
 */
const cara = lienzo('odrel_cara', [128, 64], [PIEL, CANAS, ROJO], (u, v, p, x, y) => {
  const d = Math.abs(u - 0.5)
  const luz = 0.36 + 0.4 * redondo(u) - 0.16 * v + 0.1 * (p.grano(x, y) - 0.5)
  if (d > 0.27 || v < 0.2) return [1, 0.15 + 0.5 * p.ruido(x * 3, y, 6)]
  const f = filaCara
  // Distance from the middle of an eye, the same for left and right. The brow test below reaches
  // 0.042 from it, so it starts at d 0.02 and leaves a gap of just 0.04 between the two brows.
  const ojo = Math.abs(d - 0.062)
  // Brows that meet nearly, eyes in their shadow.
  if (v > f(1.71) && v < f(1.693) && ojo < 0.042) return [1, 0.6 + 0.3 * p.grano(x, y)]
  // Around the pupil there is no white, just skin darkened by 0.34: this is the shadow under the
  // brows.
  if (v > f(1.684) && v < f(1.67) && ojo < 0.022) return ojo < 0.009 ? [1, 0] : luz - 0.34
  if (v > f(1.667) && v < f(1.652) && ojo < 0.03) return luz - 0.22
  if (d < 0.018 && v > f(1.68) && v < f(1.636)) return luz + 0.2
  // The moustache hides his mouth.
  if (v > f(1.632) && v < f(1.596) && d < 0.125 - (v - f(1.632)) * 0.1)
    return [1, 0.55 + 0.4 * p.grano(x * 2, y) - d * 1.6]
  // Weathered cheeks.
  if (d > 0.07 && d < 0.13 && v > f(1.662) && v < f(1.636) && p.grano(x, y, 3) < 0.4) return [2, 0.75]
  return luz
})
/**
 * Shared by coat, skirts and sleeves so that the leather looks like one hide. Noise moves the
 * shade by at most 0.17 either way as long as it stays between 0 and 1.
 */
const cuero = (u: number, ruido: number) => 0.2 + 0.42 * redondo(u) + 0.34 * (ruido - 0.5)
const abrigo = lienzo('odrel_abrigo', [128, 64], [CUERO, LATON], (u, v, p, x, y) => {
  // The sign is kept here, unlike on the face: the buttons fold it with a second Math.abs to get
  // two rows, but the edge of the flap must appear on one side only, at u 0.61.
  const d = u - 0.5
  const n = cuero(u, p.ruido(x, y * 0.5, 11)) + 0.14 * (1 - v)
  // Double-breasted: two rows of buttons beside the flap.
  if (Math.abs(Math.abs(d) - 0.075) < 0.014 && y % 13 < 4 && v > 0.22) return [1, y % 13 < 2 ? 1 : 0.35]
  if (Math.abs(d - 0.11) < 0.005) return 0.02
  return n
})
const faldon = lienzo('odrel_faldon', [64, 64], [CUERO, CANAS], (u, v, p, x, y) => {
  // 44 is very nearly seven turns of 2π, so seven folds go round the skirt and the shades at u 0
  // and u 1 agree; another factor could leave a visible jump at the seam.
  const n = cuero(u, p.ruido(x, y * 0.3, 9)) - 0.08 * Math.cos(u * 44)
  if (Math.abs(u - 0.56) < 0.013) return 0.02
  // Dried brine climbs from the hem.
  if (v > 0.8 + 0.14 * p.ruido(x, 0, 6) && p.grano(x, y) < (v - 0.74) * 1.6)
    return [1, 0.3 * p.grano(x, y, 1)]
  // The salt is tested before the dark hem and may therefore cover it: at v 0.97 grains below 0.23
  // * 1.6 = 0.368 are salt, and the others become hem.
  return v > 0.96 ? 0.04 : n
})
const manga = lienzo('odrel_manga', [32, 64], [CUERO, LATON], (u, v, p, x, y) => {
  const n = cuero(u, p.ruido(x, y * 0.8, 7))
  if (v > 0.78 && v < 0.82) return [1, 0.3 + 0.5 * redondo(u)]
  return v > 0.82 ? n + 0.14 : n
})
const guante = lienzo('odrel_guante', [16, 32], [NEGRO], (u, v, p, x, y) =>
  v < 0.12 ? 0.1 : 0.3 + 0.45 * redondo(u) + 0.2 * (p.grano(x, y) - 0.5),
)
const pantalones = lienzo(
  'odrel_pantalon',
  [32, 64],
  [NEGRO],
  (u, _v, p, x, y) => 0.16 + 0.4 * redondo(u) + 0.26 * (p.ruido(x, y, 7) - 0.5),
)
const bota = lienzo('odrel_bota', [32, 32], [NEGRO, HIERRO], (u, v, p, x, y) => {
  if (v > 0.55 && Math.abs(u - 0.5) > 0.37) return 0.02
  // The sides have already returned their dark shade, so the iron covers just the middle part of
  // the lowest rows.
  if (v > 0.9) return [1, 0.6]
  return 0.34 + 0.45 * redondo(u) + 0.16 * (p.ruido(x, y, 5) - 0.5)
})
const gorra = lienzo('odrel_gorra', [64, 32], [NEGRO, LATON], (u, v, p, x, y) => {
  const d = Math.abs(u - 0.5)
  if (v > 0.6 && v < 0.74) return [1, 0.2 + 0.4 * redondo(u)]
  if (d < 0.045 && v > 0.36 && v < 0.6) return [1, 0.95 - d * 6]
  // The lighter cloth above v 0.3 also serves the peak, whose vertices in sombrero() use v from
  // 0.05 to 0.3. Moving the badge or the brass band up into that range would paint them on the
  // peak.
  return 0.2 + 0.4 * redondo(u) + 0.14 * (p.ruido(x, y, 9) - 0.5) + (v < 0.3 ? 0.16 : 0)
})
const panuelo = lienzo(
  'odrel_panuelo',
  [32, 16],
  [ROJO],
  (u, v, p, x, y) => 0.34 + 0.4 * redondo(u) + 0.4 * (p.ruido(x, y, 5) - 0.5) - 0.2 * v,
)
/**
 * The buckle is tested before the dark edges, so it crosses the full width of the strap.
 */
const correa = lienzo('odrel_correa', [16, 32], [NEGRO, LATON], (u, v) =>
  Math.abs(v - 0.5) < 0.05 ? [1, 0.7] : Math.abs(u - 0.5) > 0.36 ? 0.05 : 0.5,
)
const hierro = lienzo(
  'odrel_hierro',
  [16, 32],
  [HIERRO],
  (u, v, p, x, y) => 0.22 + 0.5 * redondo(u) + 0.24 * (p.grano(x, y) - 0.5) + (v > 0.9 ? 0.2 : 0),
)
/**
 * Red and iron take turns every 0.17 of v, which gives three stripes of each along the bar; the
 * last iron one is cut to 0.15.
 */
const franjas = lienzo('odrel_llave', [16, 32], [ROJO, HIERRO], (u, v) =>
  v % 0.34 < 0.17 ? 0.3 + 0.6 * redondo(u) : [1, 0.3 + 0.6 * redondo(u)],
)
const laton = lienzo('odrel_laton', [16, 16], [LATON], (u, v, p, x, y) =>
  u < 0.1 || u > 0.9 || v < 0.1 || v > 0.9 ? 0.95 : 0.3 + 0.3 * (p.grano(x, y) - 0.5) + 0.3 * (1 - v),
)
/**
 * Brightest in the middle, at 1.1, falling to 0.35 at a distance of 0.5, which is just where
 * lampara() puts the rim of the glass.
 */
const vidrio = lienzo('odrel_lampara', [16, 16], [LUZ], (u, v) => 1.1 - 1.5 * Math.hypot(u - 0.5, v - 0.5))

const anillo = anillosDe(2.5)

/**
 * The coat stops at 0.95 without closing, because the skirts start at 1.0 and lie over it: 0.216
 * against 0.214 at the top, and about 0.223 against 0.218 at the lower edge. Widening the coat
 * here without the skirts lets it poke through.
 */
function torso(): Pieza {
  const p = new Pieza(abrigo)
  const a = anillo(1)
  const b = anillo(0)
  tubo(
    p,
    [
      a(1.535, 0.07, 0.07, -0.01),
      a(1.51, 0.14, 0.1, -0.012),
      a(1.465, 0.214, 0.132, -0.01),
      a(1.37, 0.232, 0.164),
      a(1.22, 0.222, 0.176, 0.006),
      a(1.1, 0.214, 0.172, 0.006),
      b(1.0, 0.214, 0.166),
      b(0.95, 0.218, 0.17),
    ],
    { lados: 14 },
  )
  return p
}

/** To the middle of the shins; the skirts follow the thighs and hang from there. */
function faldones(): Pieza {
  const p = new Pieza(faldon)
  const a = anillo(0)
  // From 0.76 down the rings take muslos where the others take a bone number; the two at the waist
  // stay on bone 0 with the lower coat.
  const b = anillo(muslos)
  tubo(
    p,
    [
      a(1.0, 0.216, 0.168),
      a(0.9, 0.23, 0.18),
      b(0.76, 0.246, 0.192),
      b(0.52, 0.27, 0.212, -0.008),
      b(0.34, 0.292, 0.232, -0.014),
    ],
    { lados: 16 },
  )
  return p
}

/** The collar stands up behind his head: nobody else has that outline. */
function cuello(): Pieza {
  // The collar borrows the coat's canvas but keeps to its top fifth. The buttons start beyond v
  // 0.22, so none of them turns up on the collar.
  const p = new Pieza(abrigo)
  const a = anillo(1, 2.1)
  tubo(
    p,
    [
      a(1.66, 0.158, 0.142, -0.022),
      a(1.6, 0.14, 0.122, -0.016),
      a(1.53, 0.118, 0.1, -0.012),
      a(1.5, 0.2, 0.13, -0.01),
    ],
    { lados: 12, abierto: 0.16, uv: [0, 0, 1, 0.2] },
  )
  return p
}

function hombreras(): Pieza {
  const p = new Pieza(manga)
  for (const s of [-1, 1]) {
    // The side decides the bone as well as the place: 2 for negative x, 7 for positive x. Mixing
    // them up would make a shoulder follow the opposite arm.
    const a = (y: number, rx: number, rz: number): Anillo => ({
      c: [s * 0.2, y, -0.008],
      r: [rx, rz],
      hueso: s < 0 ? 2 : 7,
      forma: 2.2,
    })
    tubo(p, [a(1.512, 0.02, 0.03), a(1.5, 0.07, 0.085), a(1.45, 0.098, 0.108), a(1.36, 0.088, 0.1)], {
      lados: 10,
    })
  }
  return p
}

function sombrero(): Pieza[] {
  const p = new Pieza(gorra)
  const a = anillo(6, 2.1)
  tubo(
    p,
    [
      a(1.862, 0.012, 0.014, 0.002),
      a(1.86, 0.118, 0.132, 0.004),
      a(1.835, 0.132, 0.148, 0.006),
      a(1.79, 0.098, 0.116, 0.008),
      a(1.75, 0.092, 0.11, 0.01),
    ],
    { lados: 14 },
  )
  // Lays five vertices across the peak and returns what vertice gives for each. The curve grows
  // with the square of k: the corners drop 12 mm and recede 30 mm, the points halfway just 3 mm
  // and 7.5 mm.
  const fila = (z: number, y: number, w: number, v: number) =>
    [-1, -0.5, 0, 0.5, 1].map(k => p.vertice([k * w, y - 0.012 * k * k, z - 0.03 * k * k], (k + 1) / 2, v, 6))
  // Upper rear edge, front edge and lower rear edge. The rear edges share their z and lie 12 mm
  // apart, so the peak is a thin wedge that meets in front.
  const [b, c, d] = [
    fila(0.112, 1.762, 0.084, 0.05),
    fila(0.192, 1.735, 0.07, 0.3),
    fila(0.112, 1.75, 0.084, 0.3),
  ]
  // Five vertices make four spans. The first quad goes round so that it faces up, the second so
  // that it faces down; changing the order of the corners would turn a side inwards.
  for (let k = 0; k < 4; k++) {
    p.cuadro(c[k]!, c[k + 1]!, b[k + 1]!, b[k]!)
    p.cuadro(d[k]!, d[k + 1]!, c[k + 1]!, c[k]!)
  }
  const bigote = new Pieza(
    lienzo('odrel_bigote', [16, 16], [CANAS], (_u, v, q, x, y) => 0.9 - 0.5 * v - 0.3 * q.grano(x, y)),
  )
  for (const s of [-1, 1]) {
    const m = (x: number, y: number, z: number, r: number): Anillo => ({
      c: [s * x, y, z],
      r: [r, r],
      hueso: 6,
    })
    // Listed from the middle of the lip outwards. On the negative side that means falling x, so
    // the list is reversed below: tubes along this axis get their rings in order of growing x,
    // here -0.066, -0.03, -0.002.
    const aros = [m(0.002, 1.618, 0.128, 0.013), m(0.03, 1.612, 0.12, 0.016), m(0.066, 1.59, 0.092, 0.004)]
    tubo(bigote, s > 0 ? aros : aros.reverse(), { eje: 'izquierda', lados: 6 })
  }
  return [p, bigote]
}

function bufanda(): Pieza {
  const p = new Pieza(panuelo)
  // The two upper rings go with bone 5 and the two lower ones with bone 1, so the scarf stretches
  // between neck and chest and covers the joint when the head turns.
  const a = (y: number, r: number, hueso: number, z = 0): Anillo => ({ c: [0, y, z], r: [r, r], hueso })
  tubo(p, [a(1.575, 0.06, 5), a(1.545, 0.08, 5, 0.006), a(1.505, 0.09, 1, 0.014), a(1.47, 0.07, 1, 0.03)], {
    lados: 10,
  })
  return p
}

/** On a strap before his chest: a brass box with a bull's eye. */
function lampara(): Pieza[] {
  const correas = new Pieza(correa)
  for (const s of [-1, 1]) {
    // Mirroring touches x alone. That is enough because the outward directions used here have no
    // sideways part; a point with one would need it mirrored too.
    const q = (x: number, y: number, z: number, fuera: V3) => ({ p: [s * x, y, z] as V3, fuera, hueso: 1 })
    cinta(correas, 0.034, [
      q(0.06, 1.33, 0.178, [0, 0, 1]),
      q(0.1, 1.42, 0.156, [0, 0.4, 1]),
      q(0.13, 1.505, 0.06, [0, 1, 0.3]),
      q(0.13, 1.5, -0.06, [0, 1, -0.3]),
      q(0.1, 1.36, -0.176, [0, 0, -1]),
    ])
  }
  const farol = new Pieza(laton)
  caja(farol, [0, 1.305, 0.2], [0.075, 0.082, 0.034], 1)
  caja(farol, [0, 1.4, 0.2], [0.03, 0.014, 0.02], 1)
  const ojo = new Pieza(vidrio)
  const r = 0.058
  // The middle stands 11 mm further forward than the rim, which makes the glass bulge.
  const centro = ojo.vertice([0, 1.305, 0.248], 0.5, 0.5, 1)
  const borde = Array.from({ length: 12 }, (_, k) => {
    const g = (k / 12) * Math.PI * 2
    // The picture's v grows downwards while y grows upwards, hence the minus before the sine;
    // without it the texture would be upside down.
    return ojo.vertice(
      [Math.cos(g) * r, 1.305 + Math.sin(g) * r, 0.237],
      0.5 + Math.cos(g) / 2,
      0.5 - Math.sin(g) / 2,
      1,
    )
  })
  borde.forEach((b, k) => {
    // The remainder joins the twelfth point to the first again; without it the last triangle would
    // ask for borde[12], which doesn't exist.
    ojo.triangulo(centro, b, borde[(k + 1) % 12]!)
  })
  return [correas, farol, ojo]
}

/** As long as his leg: a T of iron above the hand, and below it the socket that fits every spindle of the plant. */
function llave(): Pieza[] {
  // Heights here don't count from the floor: the bar goes from 0.16 above to 0.86 below its own
  // zero, 1.02 m in all, and odrel() passes both pieces through colgar(4) to put them on the
  // hand's bone.
  const barra = new Pieza(franjas)
  const a = (y: number, r: number): Anillo => ({ c: [0, y, 0.01], r: [r, r], hueso: 4 })
  tubo(barra, [a(0.16, 0.017), a(-0.86, 0.017)], { lados: 6 })
  const cabezal = new Pieza(hierro)
  // The outline of a hollow socket, drawn in one line: a flat top at -0.82, the outer wall down to
  // -0.98, the rim inwards at the same height, and back up inside to -0.9. Repeated heights are
  // what make the flat faces.
  tubo(cabezal, [a(-0.82, 0.004), a(-0.82, 0.046), a(-0.98, 0.052), a(-0.98, 0.03), a(-0.9, 0.028)], {
    lados: 6,
  })
  caja(cabezal, [0, 0.17, 0.01], [0.014, 0.016, 0.14], 4)
  return [barra, cabezal]
}

export const odrel = () =>
  personajeGlb('odrel', [
    pantalon(pantalones),
    botas(bota),
    faldones(),
    torso(),
    mangas(manga, 1.3),
    hombreras(),
    manos(guante),
    bufanda(),
    cabeza(cara),
    ...sombrero(),
    cuello(),
    ...lampara(),
    ...llave().map(p => p.colgar(4)),
  ])
