// The workshop's old welding machine: a cabinet of chipped enamel on two pipes for legs, with a welder's mask for a
// face, two bottles of gas on its back, the torch for its right hand and the earth clamp for its left.
import { type Color, rampa } from '../texturas/pintar'
import { LADOS } from './cuerpo'
import { REPOSO, type V3 } from './esqueleto'
import { type Anillo, caja, lienzo, redondo, tubo } from './formas'
import { Pieza, personajeGlb } from './piel'

/**
 * In the painters below, the first number of a pair picks a palette by its place in the list given
 * to `lienzo`, the second a tone on it.
 */
const VERDE = rampa([26, 48, 42], [138, 178, 150])
const OXIDO = rampa([48, 24, 16], [168, 92, 50])
const HIERRO = rampa([26, 28, 32], [150, 156, 160])
const COBRE = rampa([72, 34, 20], [238, 158, 96])
const NARANJA = rampa([112, 46, 14], [244, 150, 58])
const AZUL = rampa([20, 40, 70], [106, 158, 200])
const GOMA = rampa([12, 12, 14], [64, 62, 62])
const ESMALTE = rampa([58, 52, 44], [226, 214, 178])
const CREMA: Color[] = [
  [96, 90, 74],
  [190, 182, 152],
  [244, 238, 210],
]
const BRASA: Color[] = [
  [120, 44, 10],
  [236, 120, 30],
  [255, 212, 120],
  [255, 250, 226],
]
const LLAMA: Color[] = [
  [40, 92, 220],
  [96, 170, 255],
  [190, 230, 255],
  [255, 255, 255],
]

/** Enamel that was knocked about for thirty years. */
const esmalte = (
  u: number,
  v: number,
  p: { ruido(x: number, y: number, t: number, c?: number): number },
  x: number,
  y: number,
) => {
  // Zero except within 0.08 of the upper and lower rim, where it climbs to 0.4. At the very edge
  // it adds 0.24, so noise over 0.6 chips the enamel there instead of 0.84.
  const canto = Math.max(0, Math.abs(v - 0.5) - 0.42) * 5
  const golpe = p.ruido(x, y, 6, 3) + canto * 0.6
  // Rust must therefore stand second in the palettes of each canvas that uses this function, as it
  // does for the cabinet and the sleeves.
  if (golpe > 0.84) return [1, 0.25 + 0.5 * p.ruido(x, y, 4)] as [number, number]
  return 0.34 + 0.32 * redondo(u) + 0.14 * (1 - v) + 0.14 * (p.ruido(x, y, 12) - 0.5)
}

/**
 * The first test that fits wins, so the fittings lie over the enamel, which is only reached at the
 * end.
 */
const gabinete = lienzo(
  'soldadora_gabinete',
  [128, 64],
  [VERDE, OXIDO, HIERRO, CREMA, BRASA, NARANJA],
  (u, v, p, x, y) => {
    // Zero at the middle of the front. It is doubled in the distances below because the canvas is
    // twice as wide as high; without that, the round parts would come out oval in pixels.
    const d = u - 0.5
    // The front: a gauge with its needle, a knob, slits for air, and a stripe that warns.
    const reloj = Math.hypot(d * 2 + 0.085, (v - 0.3) * 1) / 0.115
    // The distance is in radii: beyond 0.82 lies the rim. The needle is a slanting line through
    // the pivot at v 0.34, cut off below it.
    if (reloj < 1) {
      if (reloj > 0.82) return [2, 0.75]
      const aguja = Math.abs((d * 2 + 0.085) * 0.7 + (v - 0.34) * 0.75) < 0.014 && v < 0.34
      return aguja ? [4, 0.15] : [3, 0.75 + 0.2 * (1 - reloj)]
    }
    const perilla = Math.hypot(d * 2 - 0.13, v - 0.3) / 0.07
    if (perilla < 1) return perilla > 0.75 ? [2, 0.1] : [2, Math.abs(d * 2 - 0.13) < 0.012 ? 1 : 0.4]
    // Counted in pixel rows, two dark and two lighter, so the slits stay even. The warning stripe
    // below adds x and y to get slanting bands five pixels wide.
    if (Math.abs(d) < 0.1 && v > 0.5 && v < 0.76) return y % 4 < 2 ? [2, 0.02] : [2, 0.42]
    if (v > 0.86 && v < 0.95) return (x + y) % 10 < 5 ? [5, 0.75] : [2, 0.05]
    // Its sides have slits, too.
    if (Math.abs(Math.abs(d) - 0.25) < 0.05 && v > 0.3 && v < 0.66 && y % 5 < 2) return [2, 0.02]
    return esmalte(u, v, p, x, y)
  },
)
const chapa = lienzo('soldadora_chapa', [32, 32], [VERDE, OXIDO], esmalte)
const hierro = lienzo('soldadora_hierro', [32, 32], [HIERRO, OXIDO], (u, v, p, x, y) => {
  if (p.ruido(x, y, 7) > 0.72) return [1, 0.3 + 0.4 * p.grano(x, y)]
  return 0.26 + 0.44 * redondo(u) + 0.2 * (p.grano(x, y) - 0.5) - (v > 0.9 ? 0.2 : 0)
})
const mascara = lienzo(
  'soldadora_mascara',
  [128, 64],
  [ESMALTE, HIERRO, BRASA, NARANJA, OXIDO],
  (u, v, p, x, y) => {
    // Folded at the middle, so both halves are alike and one glowing spot at 0.045 shows twice, at
    // u 0.455 and 0.545.
    const d = Math.abs(u - 0.5)
    // Behind the dark glass something glows.
    if (d < 0.105 && v > 0.3 && v < 0.52) {
      if (d > 0.092 || v < 0.33 || v > 0.49) return [1, 0.85]
      // The glow is narrower than it is high. It fades from 0.95 to the floor of 0.04 at a
      // distance of 0.13, which is about 0.04 across but 0.076 up or down.
      const foco = Math.hypot((d - 0.045) * 3.2, (v - 0.41) * 1.7)
      return [2, Math.max(0.04, 0.95 - foco * 7)]
    }
    if (d < 0.08 && v > 0.66 && v < 0.84) return y % 4 < 1 ? [0, 0] : [0, 0.5]
    if (Math.abs(d - 0.17) < 0.012) return [1, 0.5]
    // A stripe over the crown, by which one finds it from above.
    if ((d < 0.035 || d > 0.465) && v < 0.27) return [3, 0.55 + 0.3 * (1 - v)]
    if (v > 0.93) return [3, 0.5 + 0.3 * redondo(u)]
    if (p.ruido(x, y, 6) > 0.82) return [4, 0.5]
    return 0.36 + 0.44 * redondo(u) + 0.16 * (1 - v) + 0.16 * (p.ruido(x, y, 8) - 0.5)
  },
)
/**
 * Five dark grooves along the length, each taking 0.08 of every 0.2.
 */
const fuelle = lienzo('soldadora_fuelle', [16, 32], [GOMA], (u, v) =>
  v % 0.2 < 0.08 ? 0.04 : 0.3 + 0.6 * redondo(u),
)
const cobre = lienzo('soldadora_cobre', [16, 32], [COBRE, HIERRO], (u, v, p, x, y) =>
  v < 0.12 ? [1, 0.7] : 0.3 + 0.5 * redondo(u) + 0.2 * (p.grano(x, y) - 0.5) - (v > 0.86 ? 0.35 : 0),
)
/**
 * Each bottle needs a canvas under its own key, since only the first palette differs; the cream
 * band and the rust at the foot are shared.
 */
const botella = (clave: string, color: Color[]) =>
  lienzo(clave, [32, 64], [color, CREMA, OXIDO], (u, v, p, x, y) => {
    if (v > 0.26 && v < 0.36) return [1, 0.4 + 0.5 * redondo(u)]
    if (v > 0.9 && p.grano(x, y) > 0.4) return [2, 0.4]
    return 0.28 + 0.55 * redondo(u) + 0.12 * (p.ruido(x, y, 8) - 0.5)
  })
const oxigeno = botella('soldadora_oxigeno', AZUL)
const gas = botella('soldadora_gas', NARANJA)
/**
 * From tone 1 at the root down to 0.1 at the tip, so the flame starts white and ends blue.
 */
const llama = lienzo('soldadora_llama', [16, 32], [LLAMA], (u, v) => 1 - v * 0.9 - Math.abs(u - 0.5) * 0.2, {
  brillo: 1,
})

type Hueso = Anillo['hueso']
const aro = (c: V3, rx: number, rz: number, hueso: Hueso, forma = 2): Anillo => ({
  c,
  r: [rx, rz],
  hueso,
  forma,
})
/**
 * Five rings from pole to pole, each as wide as the sphere is at that height: for r 0.062 the ring
 * at 0.7 lies 0.043 above the centre and is 0.044 in radius.
 */
const bola = (p: Pieza, [x, y, z]: V3, r: number, hueso: number): void =>
  tubo(
    p,
    [1, 0.7, 0, -0.7, -1].map(k => {
      // At the poles the root is zero; the minimum keeps a tiny ring there instead of a single
      // point.
      const w = Math.max(0.002, r * Math.sqrt(1 - k * k))
      return aro([x, y + r * k, z], w, w, hueso)
    }),
    { lados: 8 },
  )

/**
 * The cabinet hangs on bone 1 and the hip on bone 0, so they turn against each other. The hip
 * reaches up to 1.06, past the cabinet's floor at 1.045, which keeps the joint closed.
 */
function cuerpo(): Pieza[] {
  const g = new Pieza(gabinete)
  const a = (y: number, rx: number, rz: number) => aro([0, y, 0.01], rx, rz, 1, 7)
  tubo(g, [a(1.505, 0.11, 0.09), a(1.5, 0.152, 0.132), a(1.475, 0.166, 0.146), a(1.07, 0.166, 0.146)], {
    lados: 16,
    // Runs from 0 at the top ring to 1 at 1.07, so 0.435 must follow any change of those heights.
    // The gauge, at v 0.3, ends up near 1.37.
    v: ([, y]) => (1.505 - y) / 0.435,
  })
  const h = new Pieza(hierro)
  // A floor for the cabinet, the hip below it, and the handle by which it was once carried.
  tubo(h, [a(1.07, 0.172, 0.152), a(1.045, 0.172, 0.152), a(1.04, 0.02, 0.02)], { lados: 16 })
  const b = (y: number, rx: number, rz: number) => aro([0, y, 0], rx, rz, 0, 3)
  tubo(
    h,
    [b(1.06, 0.07, 0.07), b(1, 0.075, 0.075), b(0.985, 0.13, 0.09), b(0.9, 0.13, 0.09), b(0.87, 0.03, 0.03)],
    {
      lados: 10,
    },
  )
  for (const s of [-1, 1]) caja(h, [0.12 * s, 1.53, 0.05], [0.012, 0.035, 0.012], 1)
  caja(h, [0, 1.57, 0.05], [0.132, 0.011, 0.014], 1)
  // Every ball is centred on the joint of the bone it hangs on, so it turns on the spot and fills
  // the gap between the stiff tubes that meet there.
  for (const { brazo, pierna } of LADOS) {
    bola(h, REPOSO[brazo], 0.062, brazo)
    bola(h, REPOSO[brazo + 1], 0.046, brazo + 1)
    bola(h, REPOSO[brazo + 2], 0.036, brazo + 2)
    bola(h, REPOSO[pierna], 0.07, pierna)
    bola(h, REPOSO[pierna + 1], 0.056, pierna + 1)
  }
  return [g, h]
}

function cabeza(): Pieza[] {
  const c = new Pieza(fuelle)
  // Three rings on three bones, head, neck and torso: each ring is stiff, and the bellows between
  // them stretch as the head moves.
  tubo(c, [
    aro([0, 1.6, 0], 0.045, 0.045, 6),
    aro([0, 1.54, 0], 0.05, 0.05, 5),
    aro([0, 1.49, 0], 0.055, 0.055, 1),
  ])
  const m = new Pieza(mascara)
  // The rings move forwards from crown to chin. Their v again spans the height, 0.275 from 1.845
  // to 1.57, which puts the glowing eyes near 1.73.
  const a = (y: number, rx: number, rz: number, z = 0.02) => aro([0, y, z], rx, rz, 6, 3.2)
  tubo(
    m,
    [
      a(1.845, 0.02, 0.02, 0),
      a(1.838, 0.072, 0.082, 0.006),
      a(1.8, 0.104, 0.118, 0.012),
      a(1.72, 0.11, 0.126, 0.018),
      a(1.64, 0.1, 0.126, 0.026),
      a(1.575, 0.07, 0.104, 0.044),
      a(1.57, 0.02, 0.03, 0.03),
    ],
    { lados: 14, v: ([, y]) => (1.845 - y) / 0.275 },
  )
  return [c, m]
}

/** Limbs: bare pipes above, enamelled sleeves below. */
function miembros(): Pieza[] {
  // All four limbs share two pieces, which keeps them to one mesh for each texture.
  const h = new Pieza(hierro)
  const c = new Pieza(chapa)
  for (const { brazo, pierna } of LADOS) {
    // Only x comes from the skeleton, giving both sides the same shape. The heights are written
    // out and must be changed by hand if the joints move.
    const [x] = REPOSO[brazo]
    const a = (y: number, r: number, hueso: number) => aro([x, y, -0.01], r, r, hueso)
    tubo(h, [a(1.43, 0.03, brazo), a(1.17, 0.03, brazo)], { lados: 7 })
    tubo(
      c,
      [
        a(1.135, 0.03, brazo + 1),
        a(1.125, 0.05, brazo + 1),
        a(0.96, 0.042, brazo + 1),
        a(0.95, 0.02, brazo + 1),
      ],
      { lados: 8 },
    )
    const [px] = REPOSO[pierna]
    const b = (y: number, r: number, hueso: number, z = 0) => aro([px, y, z], r, r * 1.15, hueso)
    tubo(h, [b(0.93, 0.036, pierna), b(0.5, 0.036, pierna)], { lados: 7 })
    tubo(
      c,
      [
        b(0.475, 0.03, pierna + 1),
        b(0.46, 0.064, pierna + 1),
        b(0.2, 0.052, pierna + 1),
        b(0.12, 0.03, pierna + 1),
      ],
      { lados: 8 },
    )
    // Cast feet, broad as irons.
    const f = (z: number, rx: number, alto: number): Anillo => ({
      c: [px, alto / 2, z],
      r: [rx, alto / 2],
      hueso: pierna + 2,
      forma: 5,
    })
    // Feet run along z, from heel to toe, instead of downwards. Each ring's centre is at half its
    // height, so its lowest point stays on the floor: height 0.1 gives centre 0.05 and a span from
    // 0 to 0.1.
    tubo(
      h,
      [
        f(-0.09, 0.01, 0.02),
        f(-0.088, 0.05, 0.09),
        f(0.05, 0.058, 0.1),
        f(0.15, 0.054, 0.055),
        f(0.175, 0.01, 0.02),
      ],
      { lados: 8, eje: 'adelante' },
    )
  }
  return [h, c]
}

/** From the wrist down: its body, its long neck, the nozzle, and the flame that never quite goes out. */
function soplete(): Pieza[] {
  // Everything is measured from the right wrist and hangs on bone 4, so it moves stiffly with the
  // hand. Body, neck and flame each overlap the next by 0.005, which leaves no gap where the
  // textures change.
  const [x, y, z] = REPOSO[4]
  const a = (dy: number, r: number) => aro([x, y + dy, z], r, r, 4)
  const h = new Pieza(hierro)
  tubo(h, [a(-0.02, 0.022), a(-0.03, 0.036), a(-0.13, 0.034), a(-0.14, 0.018)], { lados: 8 })
  caja(h, [x, y - 0.09, z + 0.045], [0.008, 0.04, 0.014], 4)
  const c = new Pieza(cobre)
  tubo(c, [a(-0.135, 0.014), a(-0.3, 0.014), a(-0.305, 0.026), a(-0.35, 0.024), a(-0.385, 0.011)], {
    lados: 8,
  })
  const f = new Pieza(llama)
  tubo(f, [a(-0.38, 0.008), a(-0.405, 0.018), a(-0.46, 0.011), a(-0.54, 0.001)], { lados: 6 })
  return [h, c, f]
}

function pinza(): Pieza {
  const [x, y, z] = REPOSO[9]
  const p = new Pieza(cobre)
  // Both jaws mirror each other in z. Their distance from the middle shrinks from 0.022 to 0.012,
  // so they close towards the tip.
  for (const s of [-1, 1]) {
    caja(p, [x, y - 0.07, z + 0.022 * s], [0.018, 0.05, 0.008], 9)
    caja(p, [x, y - 0.13, z + 0.012 * s], [0.015, 0.022, 0.007], 9)
  }
  return p
}

function botellas(): Pieza[] {
  return [oxigeno, gas].map((t, i) => {
    const p = new Pieza(t)
    // Oxygen goes to the right, at −x, and the other to the left. With a radius of 0.053 they
    // stand 0.022 apart and clear the cabinet's back by 0.003.
    const a = (y: number, r: number) => aro([i ? 0.064 : -0.064, y, -0.192], r, r, 1)
    tubo(
      p,
      [
        a(1.5, 0.014),
        a(1.45, 0.016),
        a(1.43, 0.036),
        a(1.395, 0.053),
        a(1.1, 0.053),
        a(1.085, 0.04),
        a(1.08, 0.005),
      ],
      { lados: 9 },
    )
    return p
  })
}

/** From the bottles over the shoulder to the arm with the torch. */
function manguera(): Pieza {
  const p = new Pieza(fuelle)
  // Starts inside the neck of the right-hand bottle, so moving the bottles means moving this point
  // too.
  const puntos: V3[] = [
    [-0.065, 1.49, -0.19],
    [-0.11, 1.57, -0.16],
    [-0.17, 1.58, -0.08],
    [-0.21, 1.53, -0.02],
    [-0.22, 1.45, 0],
  ]
  // All rings hang on the torso, so the hose keeps its shape and ends at the shoulder instead of
  // following the arm.
  tubo(
    p,
    puntos.map(c => aro(c, 0.014, 0.014, 1)),
    { lados: 6 },
  )
  return p
}

/**
 * Thirteen pieces, hence thirteen meshes, in this order. Pieces of different functions are not
 * merged, even where they share a texture such as the iron.
 */
export const soldadora = () =>
  personajeGlb('soldadora', [
    ...cuerpo(),
    ...cabeza(),
    ...miembros(),
    ...soplete(),
    pinza(),
    ...botellas(),
    manguera(),
  ])
