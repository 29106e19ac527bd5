// The salt works at night, wider and higher than the title's frame: a low moon over the ponds, the works on the
// right under their sodium lamps, and a man on the dyke who looks at them. Places are pixels of the frame.
import { azar } from '../texturas/pintar'
import { Lienzo, lim, mezcla, por, type RGB, ruido, suave } from './lienzo'

/** The panorama, and where the frame of 320 × 224 begins in it. */
export const PANORAMA = { w: 560, h: 720, x: 120, y: 248 } as const
export const HORIZONTE = 128
export const LUNA = { x: 86, y: 96, r: 12 } as const

const nuevo = () => new Lienzo(PANORAMA.w, PANORAMA.h, PANORAMA.x, PANORAMA.y)

const CIELO = {
  alto: [3, 5, 14],
  medio: [8, 15, 34],
  bajo: [24, 44, 66],
  raya: [58, 84, 96],
  sodio: [118, 62, 18],
  luna: [232, 238, 224],
  halo: [64, 92, 112],
} as const satisfies Record<string, RGB>

/** Where the works' lamps light the haze. */
const BRUMA = { x: 238, y: HORIZONTE }

function cielo(x: number, y: number): RGB {
  const h = HORIZONTE - y
  let c: RGB = mezcla(CIELO.bajo, CIELO.medio, suave(0, 90, h))
  c = mezcla(c, CIELO.alto, suave(70, 300, h))
  c = mezcla(c, CIELO.raya, 0.7 * Math.exp(-h / 9))
  const suma = (que: RGB, k: number) => {
    c = [c[0] + que[0] * k, c[1] + que[1] * k, c[2] + que[2] * k]
  }
  const luna = Math.hypot(x - LUNA.x, y - LUNA.y) - LUNA.r
  suma(CIELO.halo, 1.1 * Math.exp(-Math.max(0, luna) / 9) + 0.42 * Math.exp(-Math.max(0, luna) / 44))
  suma(CIELO.sodio, 0.85 * Math.exp(-Math.hypot((x - BRUMA.x) / 2.4, y - BRUMA.y) / 22))
  return c
}

function estrellas(l: Lienzo): void {
  for (let y = -PANORAMA.y; y < HORIZONTE - 14; y++)
    for (let x = -PANORAMA.x; x < PANORAMA.w - PANORAMA.x; x++) {
      const n = azar(x, y, 5)
      const lejos = suave(20, 90, Math.hypot(x - LUNA.x, y - LUNA.y)) * suave(10, 90, HORIZONTE - y)
      if (n > 0.0036 * lejos) continue
      const brillo = 26 + 200 * azar(x, y, 6) ** 5
      const tono: RGB = azar(x, y, 7) < 0.2 ? [1, 0.86, 0.7] : [0.8, 0.92, 1]
      l.sumar(x, y, tono, brillo)
      if (brillo > 150) for (const [i, j] of CRUZ) l.sumar(x + i, y + j, tono, brillo / 5)
    }
}
const CRUZ = [
  [1, 0],
  [-1, 0],
  [0, 1],
  [0, -1],
] as const

function luna(l: Lienzo): void {
  const { x: X, y: Y, r } = LUNA
  for (let y = Y - r; y <= Y + r; y++)
    for (let x = X - r; x <= X + r; x++) {
      const d = Math.hypot(x + 0.5 - X, y + 0.5 - Y)
      if (d > r) continue
      const mares = ruido(x / 5, y / 5, 31) * 0.6 + ruido(x / 2.4, y / 2.4, 32) * 0.4
      const k = 1 - 0.2 * suave(0.46, 0.76, mares) - 0.1 * (d / r) ** 4
      l.poner(x, y, por(mezcla(CIELO.luna, [255, 214, 160], 0.25 * lim((y - Y) / r)), k))
    }
}

/** Heaps of harvested salt, white like the moon, and the hills behind them. */
const MONTONES = [
  { x: -92, r: 34, h: 17 },
  { x: -48, r: 26, h: 13 },
  { x: 6, r: 20, h: 10 },
  { x: 33, r: 14, h: 7 },
  { x: 132, r: 12, h: 6 },
  { x: 153, r: 18, h: 9 },
  { x: 352, r: 30, h: 15 },
  { x: 398, r: 24, h: 12 },
] as const

function tierra(l: Lienzo): void {
  const sierra = (x: number, alto: number, largo: number, s: number) =>
    alto * (0.35 + ruido(x / largo, 0, s) * 0.65 + ruido(x / (largo / 4), 9, s) * 0.16)
  for (let x = -PANORAMA.x; x < PANORAMA.w - PANORAMA.x; x++) {
    const lejos = sierra(x, 24, 62, 41)
    const cerca = sierra(x, 11, 36, 42)
    for (let h = 0; h < lejos; h++) {
      const c = cielo(x, HORIZONTE - h)
      const k = h < cerca ? 0.34 : 0.6
      l.poner(x, HORIZONTE - 1 - h, [c[0] * k * 0.8, c[1] * k * 0.9, c[2] * k])
    }
  }
  for (const { x: X, r, h } of MONTONES)
    for (let x = X - r; x <= X + r; x++) {
      const alto = h * (1 - Math.abs(x - X) / r) ** 0.85 + ruido(x / 3, 4, 51) - 0.5
      for (let y = 0; y < alto; y++) {
        // The moon stands between the heaps: each is lit from its own side of it.
        const cara = Math.sign(LUNA.x - X) * (x - X) > -r * 0.12 ? 1 : 0.4
        const k = cara * (0.72 + 0.28 * ruido(x / 2, y / 1.5, 52)) * (0.7 + (0.3 * y) / h)
        l.poner(x, HORIZONTE - 1 - y, por([150, 178, 190], k))
      }
    }
}

/** Lamps of the works: place, and how far their light reaches down on the water. */
export const LAMPARAS = [
  { x: 176, y: 118, largo: 34 },
  { x: 199, y: 115, largo: 44 },
  { x: 222, y: 108, largo: 58 },
  { x: 262, y: 112, largo: 50 },
  { x: 291, y: 116, largo: 40 },
  { x: 334, y: 117, largo: 36 },
] as const

/** Colours of the ponds: brine turns red as it thickens. */
const CHARCOS: readonly RGB[] = [
  [1, 1, 1],
  [1.16, 0.9, 0.98],
  [0.86, 1.04, 1.02],
  [1.28, 0.84, 0.86],
  [0.94, 1.02, 1.1],
]

/** Rows of the dykes that part the ponds, from the horizon to the viewer. */
const DIQUES = [131, 136, 144, 157, 182, 232] as const

function agua(x: number, y: number): RGB {
  const d = y - HORIZONTE
  const reflejo = cielo(x, HORIZONTE - d * 1.25)
  const fila = DIQUES.findIndex(q => y < q)
  const columna = Math.floor((x - 160) / (14 + d * 2.1) + 0.5 + (fila % 2) * 0.5)
  const tinte = CHARCOS[Math.floor(azar(columna, fila, 61) * CHARCOS.length)] ?? [1, 1, 1]
  const hondo = 0.78 - 0.5 * suave(0, 110, d)
  let c: RGB = [reflejo[0] * hondo * tinte[0], reflejo[1] * hondo * tinte[1], reflejo[2] * hondo * tinte[2]]
  const suma = (que: RGB, k: number) => {
    c = [c[0] + que[0] * k, c[1] + que[1] * k, c[2] + que[2] * k]
  }
  // Ripples are long and low: far ones are finer.
  const cerca = Math.min(d, 130)
  const onda = ruido(x / (3 + cerca * 0.11), y / (0.7 + cerca * 0.011), 71)
  // The moon's path breaks up the nearer it comes.
  const ancho = 5 + cerca * 0.24
  const paso = Math.exp(-(((x - LUNA.x) / ancho) ** 2))
  const corte = suave(0.42 + d * 0.0016, 0.62 + d * 0.0012, onda)
  suma(CIELO.luna, paso * (0.2 * Math.exp(-d / 40) + 0.9 * corte) * (1 - 0.6 * suave(30, 260, d)))
  suma([34, 52, 62], 0.5 * suave(0.72, 0.95, onda) * (1 - suave(60, 200, d)))
  for (const { x: X, largo } of LAMPARAS) {
    const k = Math.exp(-(((x - X) / (1.5 + d * 0.05)) ** 2)) * (1 - suave(0, largo, d))
    if (k > 0.01) suma([255, 142, 44], k * (0.3 + 0.7 * suave(0.35, 0.6, onda)))
  }
  return c
}

/** Sky, hills and water: all that lies behind the clouds, or moves with the waves. */
export function panorama(): Lienzo {
  const l = nuevo().pintar((x, y) => (y < HORIZONTE ? cielo(x, y) : agua(x, y)))
  estrellas(l)
  luna(l)
  tierra(l)
  return l
}

// ---------------------------------------------------------------- what stands before it

const NEGRO: RGB = [4, 7, 13]
const BORDE: RGB = [64, 88, 100]

/** Earth walls between the ponds, crusted with salt where the moon sees them. */
function diques(l: Lienzo): void {
  DIQUES.slice(0, 4).forEach((y, n) => {
    const grueso = 1 + n * 0.9
    for (let x = -PANORAMA.x; x < PANORAMA.w - PANORAMA.x; x++) {
      const cerca = Math.exp(-(((x - LUNA.x) / (40 + n * 24)) ** 2))
      const corona = y - Math.round(ruido(x / 9, n, 81) * (0.4 + n * 0.5))
      for (let j = 0; j < grueso; j++) l.poner(x, corona + j, NEGRO)
      const costra = 0.22 + 0.78 * cerca
      if (ruido(x / 2.2, n * 7, 82) > 0.3)
        l.poner(x, corona - 1, por(BORDE, costra * (0.6 + 0.6 * azar(x, n, 83))))
    }
  })
}

/** Pump house, sheds, pipes, and the old water tower above all. */
function obra(l: Lienzo): void {
  const y0 = HORIZONTE + 2
  const pared: RGB = [7, 10, 17]
  const claro: RGB = [26, 26, 28]
  const casa = (x: number, w: number, h: number, techo: number) => {
    for (let i = 0; i < w; i++) {
      const sube = techo > 0 ? (1 - Math.abs((2 * i) / (w - 1) - 1)) * techo : (-techo * i) / w
      for (let y = 0; y < h + sube; y++) l.poner(x + i, y0 - y, y > h + sube - 1 ? claro : pared)
    }
  }
  casa(166, 18, 6, 3)
  casa(186, 26, 12, -3)
  casa(212, 30, 17, 5)
  casa(274, 28, 11, 4)
  casa(304, 22, 7, -2)
  casa(330, 40, 9, 3)
  // Chimney of the furnace.
  for (let y = 0; y < 38; y++) l.caja(228 - (y < 8 ? 1 : 0), y0 - y, y < 8 ? 5 : 3, 1, pared)
  l.caja(227, y0 - 38, 5, 1, claro)
  // The tower: legs, braces, tank and its pointed roof.
  const [tx, pie, tanque] = [249, y0, y0 - 40]
  for (const [a, b] of [
    [-10, -7],
    [10, 7],
    [-3, -2],
    [3, 2],
  ] as const)
    l.linea(tx + a, pie, tx + b, tanque, pared)
  for (let i = 0; i < 3; i++) {
    const [ya, yb] = [pie - i * 13, pie - (i + 1) * 13]
    const [wa, wb] = [10 - i, 9 - i]
    l.linea(tx - wa, ya, tx + wb, yb, pared).linea(tx + wa, ya, tx - wb, yb, pared)
    l.linea(tx - wb, yb, tx + wb, yb, pared)
  }
  for (let y = 0; y < 17; y++)
    for (let x = -11; x <= 11; x++) {
      const luz = x < -8 ? 2.6 : x < -5 ? 1.6 : 1
      l.poner(tx + x, tanque - y, y % 5 === 4 ? por(claro, luz * 0.8) : por(pared, luz))
    }
  for (let y = 0; y < 7; y++)
    for (let x = -12 + y * 1.8; x <= 12 - y * 1.8; x++)
      l.poner(tx + x, tanque - 17 - y, x < -6 ? claro : pared)
  l.linea(tx, tanque - 24, tx, tanque - 29, pared)
  // A pipe on trestles leads from the tower to the ponds.
  l.caja(140, y0 - 7, 32, 1, claro).caja(140, y0 - 6, 32, 1, pared)
  for (let x = 142; x < 172; x += 7) l.caja(x, y0 - 5, 1, 6, pared)
  // Somebody is up late.
  const ventana = (x: number, y: number, c: RGB = [255, 176, 82]) => l.caja(x, y, 2, 2, c)
  ventana(192, 121)
  ventana(199, 121, [150, 88, 34])
  ventana(217, 117)
  ventana(222, 117)
  ventana(234, 117, [190, 112, 46])
  ventana(234, 122, [120, 70, 26])
  ventana(282, 121, [150, 88, 34])
  ventana(290, 121)
  l.poner(170, 124, [110, 255, 150])
  // Posts of the lamps.
  for (const { x, y } of LAMPARAS) {
    l.linea(x, y, x, y0, pared).caja(x - 1, y, 3, 1, [255, 214, 140])
  }
}

/** Orvek, from behind: cap, coat, and the tool roll across his back. He looks at the works. */
const ORVEK = [
  '.....mmmm.......',
  '....m#####......',
  '....m######.....',
  '....m####.......',
  '.....####.......',
  '......###.......',
  '....m#####......',
  '..mm########....',
  '.m###########...',
  '.m#o##########..',
  'm##oo#########..',
  'm###oo########..',
  'm####oo#######..',
  'm#.###oo######..',
  'm#.####oo#####..',
  'm#.#####oo#.##..',
  '.#.######o#.##..',
  '.#.########.##..',
  '.#.########.##..',
  '.#m########.##..',
  '...m#######.#...',
  '...m########....',
  '...m########....',
  '...m########....',
  '..m#########....',
  '..m##########...',
  '..m####.#####...',
  '...###..####....',
  '...m##...###....',
  '...m##...###....',
  '...m##...###....',
  '...m##...###....',
  '...m##...###....',
  '....##....##....',
  '....##....##....',
  '....##....##....',
  '...###....###...',
  '..####....####..',
] as const
const PIES = 158

/** Dykes, works and the man on the nearest dyke. */
export function frente(): Lienzo {
  const l = new Lienzo(PANORAMA.w, 100, PANORAMA.x, -62)
  obra(l)
  diques(l)
  l.sello(91, PIES - ORVEK.length, ORVEK, { '#': [5, 8, 14], m: [104, 130, 142], o: [78, 60, 40] })
  return l
}

/** Thin clouds, lit from below by nobody: they come round after their own width. */
export function nubes(semilla: number, alto: number, denso: number): Lienzo {
  const w = 560
  return new Lienzo(w, alto).pintar((x, y) => {
    const [u, v] = [(x / w) * 7, y / 13]
    const n =
      ruido(u * 1, v, semilla, 7) * 0.5 +
      ruido(u * 3, v * 2.2, semilla + 1, 21) * 0.3 +
      ruido(u * 8, v * 4, semilla + 2, 56) * 0.2
    const k = suave(denso, denso + 0.32, n) * suave(0, alto * 0.4, y) * suave(0, alto * 0.4, alto - y)
    return k > 0.05 ? por([44, 58, 70], k) : null
  })
}

/** A soft spot of light. */
export function resplandor(r: number, c: RGB, nucleo = 0.2): Lienzo {
  return new Lienzo(2 * r + 1, 2 * r + 1, r, r).pintar((x, y) => {
    const d = Math.hypot(x, y) / r
    if (d >= 1) return null
    return por(c, (1 - d) ** 2.4 + (d < nucleo ? 0.6 : 0))
  })
}
