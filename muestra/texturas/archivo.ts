// The archive by day: its reading room, and the jars themselves.
import { letra } from './letras'
import { type Color, type Pincel, type Receta, rampa, type Texel } from './pintar'

const ROBLE = rampa([74, 48, 28], [206, 160, 104], 7)
const NOGAL = rampa([44, 26, 18], [138, 88, 54], 6)
const CAL = rampa([146, 136, 116], [242, 234, 212], 6)
const LATON = rampa([92, 60, 20], [252, 214, 122], 5)
const PAPEL = rampa([168, 152, 118], [250, 240, 212], 5)
const TINTA = rampa([34, 30, 38], [112, 98, 92], 4)
/**
 * Unlike the other ramps this one runs from near white to blue, so a low level means cloud and a
 * high one deep sky.
 */
const CIELO: Color[] = [
  [250, 252, 246],
  [226, 240, 246],
  [196, 224, 242],
  [164, 204, 236],
  [136, 184, 228],
]
const CAMPO = rampa([86, 122, 62], [186, 206, 118], 5)
const LOMA = rampa([112, 146, 140], [164, 192, 186], 3)
const AGUA = rampa([62, 104, 122], [142, 184, 190], 4)
const HELECHO = rampa([16, 46, 26], [120, 176, 84], 5)
const SEMILLA: Color[][] = [
  rampa([70, 36, 18], [208, 132, 66], 5),
  rampa([36, 28, 26], [128, 106, 92], 5),
  rampa([128, 92, 34], [244, 214, 130], 5),
]

/** Clouds over hills over fields, as one sees them from the reading room. */
function afuera(x: number, y: number, p: Pincel, alto: number): Texel {
  // Ground and hills take their noise from the column alone, which makes each a single outline.
  // With `alto` 128 the ground starts between rows 89 and 94 and the hills between 72 and 80, so
  // the ground has to be tested first. The ramp numbers 2, 3 and 4 are fixed here: a recipe that
  // calls this must list sky, field and hills in those places.
  const suelo = alto * 0.7 + 4 * p.ruido(x, 0, 24)
  const loma = alto * 0.62 - 7 * p.ruido(x, 0, 20, 3)
  if (y > suelo) return [3, 0.25 + 0.5 * p.mancha(x, y, 10) + ((y >> 1) % 3 === 0 ? 0.16 : 0)]
  if (y > loma) return [4, 0.3 + 0.5 * ((y - loma) / 10)]
  const nube = p.mancha(x, y * 2, 22, 6)
  // Clear sky falls from level 1 in the top row to 0.22 near the hills, which is paler because
  // CIELO is reversed.
  return [2, nube > 0.56 ? 0 : 0.22 + 0.78 * (1 - y / (alto * 0.62))]
}

export const ARCHIVO = {
  /** Oak laid in short boards. */
  parquet: {
    lado: 64,
    metros: 1.2,
    rampas: [ROBLE],
    pintar: (x, y, p) => {
      const fila = Math.floor(y / 8)
      // Odd rows are shifted by half a board. At x = 20, y = 9 the row is 1, `u` is 4 and `tabla`
      // is 1 + 5 = 6, the number that picks this board's tone and grain.
      const u = (x + (fila % 2 ? 16 : 0)) % 32
      const tabla = Math.floor((x + (fila % 2 ? 16 : 0)) / 32) + fila * 5
      if (y % 8 === 0 || u === 0) return 0.16
      // Multiplying y by 7 squeezes the noise into streaks along the board.
      const veta = p.ruido(x + tabla * 17, y * 7, 9)
      return 0.4 + 0.22 * p.grano(tabla, 3) + 0.22 * (veta - 0.5) + (y % 8 === 1 ? 0.1 : 0)
    },
  },
  /** Panelled walnut, as high as a chair's back. */
  zocalo: {
    lado: 64,
    metros: 1.1,
    rampas: [NOGAL],
    pintar: (x, y, p) => {
      const [i, j] = [x % 32, y]
      const n = 0.42 + 0.2 * (p.ruido(x * 5, y, 12) - 0.5)
      if (j < 5) return j < 2 ? 0.95 : j === 4 ? 0.08 : 0.6
      const marco = i < 4 || i > 27 || j < 12 || j > 55
      if (marco) return n + 0.1
      // Dark at the left and top, light at the right and bottom: that makes the panel look sunk
      // into its frame.
      if (i === 4 || j === 12) return 0.06
      if (i === 27 || j === 55) return n + 0.3
      return n - 0.06
    },
  },
  cal: {
    lado: 64,
    metros: 3,
    rampas: [CAL],
    pintar: (x, y, p) => 0.8 + 0.14 * (p.mancha(x, y, 34) - 0.5),
  },
  /** Three drawers high: the index of eight hundred jars, one card each. */
  fichero: {
    lado: 64,
    metros: 1,
    rampas: [NOGAL, LATON, PAPEL],
    pintar: (x, y, p): Texel => {
      const [i, j] = [x % 16, y % 16]
      if (i === 0 || j === 0) return [0, 0.02]
      if (i === 1 || j === 1) return [0, 0.75]
      // The card: a brass rim on its top and left edges, paper inside, and one dark row as
      // writing.
      if (j > 3 && j < 8 && i > 3 && i < 13) return j === 4 || i === 4 ? [1, 0.9] : [2, j === 6 ? 0.2 : 0.9]
      if (j > 9 && j < 13 && i > 6 && i < 10) return [1, j === 10 ? 1 : 0.4]
      return [0, 0.36 + 0.2 * p.mancha(x, y, 14)]
    },
  },
  /** The valley, its river, its ponds: drawn by hand, and framed. */
  mapa: {
    lado: 128,
    alto: 64,
    metros: 1,
    rampas: [PAPEL, TINTA, AGUA, CAMPO, LATON],
    pintar: (x, y, p): Texel => {
      if (x < 3 || y < 3 || x > 124 || y > 60) return [4, x === 2 || y === 2 ? 0.1 : 0.6]
      const rio = 30 + 12 * Math.sin(x / 15) + 5 * Math.sin(x / 6)
      if (Math.abs(y - rio) < 1.6) return [2, 0.6]
      const [i, j] = [x - 92, y - 16]
      if (i >= 0 && i < 22 && j >= 0 && j < 12) return i % 6 === 0 || j % 6 === 0 ? [1, 0.5] : [2, 0.95]
      if (Math.hypot(x - 24, y - 14) < 2.5) return [1, 0]
      // Contour lines: the fraction is small just above each ninth of the noise. A value of 0.34
      // gives 3.06 and so ink, while 0.40 gives 3.6 and stays paper.
      const curva = (p.mancha(x, y, 34) * 9) % 1
      if (curva < 0.1) return [1, 0.9]
      return p.mancha(x, y, 26, 4) > 0.6 ? [3, 0.95] : [0, 0.62 + 0.3 * (p.mancha(x, y, 18, 7) - 0.4)]
    },
  },
  /** A tall window by day, seen from inside. */
  ventana_dia: {
    lado: 64,
    alto: 128,
    metros: 1,
    brillo: 1,
    rampas: [NOGAL, CAL, CIELO, CAMPO, LOMA],
    // The order of `rampas` above serves `afuera`, which expects the sky at 2; the frame and the
    // bars use ramp 1.
    pintar: (x, y, p): Texel => {
      const [i, j] = [x % 32, y % 32]
      if (x < 3 || x > 60 || y < 3 || y > 124) return [1, 0.5]
      if (i < 2 || j < 2) return [1, i === 0 || j === 0 ? 0.9 : 0.2]
      return afuera(x, y, p, 128)
    },
  },
  /** What the skylight shows. */
  cielo_dia: {
    lado: 64,
    metros: 4,
    brillo: 1,
    rampas: [CIELO],
    pintar: (x, y, p) => {
      const nube = p.mancha(x, y, 26)
      // Thinner cloud means bluer sky: 0.35 gives level 0.65, just under the threshold gives about
      // 0.55, and above it the cloud jumps to 0.1.
      return nube > 0.55 ? 0.1 : 0.55 + 0.5 * (0.55 - nube)
    },
  },
  /** Sun on the dust of old paper. */
  polvo: {
    lado: 64,
    brillo: 1,
    transparencia: 't1',
    rampas: [rampa([0, 0, 0], [84, 74, 48], 14)],
    // The half texel keeps the sine above zero, as a negative base with a fractional power would
    // give NaN. Noise by column alone makes upright shafts.
    pintar: (x, y, p) =>
      Math.sin((Math.PI * (x + 0.5)) / 64) ** 0.7 * (1 - y / 72) * (0.2 + 0.8 * p.ruido(x, 0, 9) ** 1.5),
  },
  /** An open book, with somebody's careful hand in it. */
  paginas: {
    lado: 64,
    alto: 32,
    metros: 1,
    rampas: [PAPEL, TINTA, HELECHO],
    pintar: (x, y, p): Texel => {
      if (Math.abs(x - 31.5) < 1) return [0, 0.1]
      const hoja = x < 32 ? x : x - 32
      // A fern is drawn on the right-hand page.
      const [i, j] = [x - 47, 26 - y]
      // The fern narrows from about 7 texels each side at the foot to the bare stem on top; every
      // third row shows only the stem, which separates the fronds.
      if (x > 36 && j > 0 && j < 19 && Math.abs(i) < (19 - j) * 0.42 && (j % 3 || Math.abs(i) < 1))
        return [2, 0.5]
      // Each written line ends at its own column between 20 and 28, like handwriting.
      if (x < 32 && y > 4 && y < 28 && y % 3 === 0 && hoja > 4 && hoja < 20 + 8 * p.grano(y, 1))
        return [1, 0.4]
      return [0, 0.8 + 0.2 * Math.sin((Math.PI * hoja) / 32)]
    },
  },
  /** What is in a jar. */
  semillas: {
    lado: 64,
    metros: 0.2,
    rampas: SEMILLA,
    pintar: (x, y, p): Texel => {
      const { borde, celda } = p.celdas(x, y, 7)
      if (borde < 0.7) return [1, 0]
      // `celda` stays below 1, so the product picks ramp 0, 1 or 2: 0.8 gives 2. Seeds brighten up
      // to 3 texels from their border.
      return [Math.floor(celda * 3), 0.35 + 0.5 * Math.min(1, borde / 3)]
    },
  },
  /** Its label says which one it is. */
  etiqueta: {
    lado: 32,
    metros: 0.12,
    rampas: [PAPEL, TINTA],
    pintar: (x, y): Texel => {
      if (x < 1 || y < 1 || x > 30 || y > 30) return [1, 0.8]
      // At zoom 2 the three digits take 22 × 10 texels, columns 5 to 26 and rows 6 to 15, clear of
      // the ruled lines at rows 24 and 28.
      if (letra(x, y, '118', 5, 6, 2)) return [1, 0]
      return y > 20 && y % 4 === 0 && x > 4 && x < 27 ? [1, 0.9] : [0, 0.85]
    },
  },
  corcho: {
    lado: 32,
    metros: 0.2,
    rampas: [ROBLE],
    pintar: (x, y, p) => (p.grano(x, y) > 0.9 ? 0.15 : 0.45 + 0.4 * (p.mancha(x, y, 8) - 0.4)),
  },
} satisfies Record<string, Receta>
