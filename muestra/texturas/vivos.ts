// Surfaces of what can be shot to pieces: a drum that says what it holds, screens, an office chair.
import { type Pincel, type Receta, rampa, type Texel } from './pintar'

const ROJO = rampa([66, 14, 12], [222, 74, 48], 6)
const AMARILLO = rampa([122, 78, 14], [250, 204, 70], 5)
const NEGRO = rampa([10, 10, 12], [58, 54, 54], 5)
const CENIZA = rampa([14, 12, 12], [96, 84, 78], 6)
const BRASA = rampa([60, 20, 10], [240, 120, 40], 4)
const FOSFORO = rampa([6, 26, 20], [130, 255, 176], 6)
const PLASTICO = rampa([92, 90, 80], [200, 196, 176], 6)
const PAPEL = rampa([120, 116, 100], [236, 232, 212], 4)
const TELA = rampa([30, 44, 48], [98, 128, 128], 6)

/** A flame in a triangle: whoever sees it knows what a bullet does here. */
const LLAMA = [
  '       ##       ',
  '      ####      ',
  '      #  #      ',
  '     ## .##     ',
  '     #  . #     ',
  '    ## .. ##    ',
  '    #  ..  #    ',
  '   ## ... .##   ',
  '   #  ......#   ',
  '  ##  ..... ##  ',
  '  #  ...... .#  ',
  ' ##  .......##  ',
  ' #    .....   # ',
  '################',
]

/**
 * Only rows 21 to 34 and, in each 32 texels, columns 8 to 23 fall on the drawing. Elsewhere the
 * lookup gives undefined and the ground's yellow shows, so no bounds check is needed. At x = 40, y
 * = 34 the column is 0 and the row 13, the triangle's base.
 */
const faja = (x: number, y: number, p: Pincel): Texel => {
  const c = LLAMA[y - 21]?.[(x % 32) - 8]
  if (c === '#' || c === '.') return [2, 0.2]
  return [1, 0.6 + 0.3 * (p.mancha(x, y, 10) - 0.5)]
}

/**
 * A pair picks its ramp by index in `rampas` and a bare number takes the first, so reordering a
 * list recolours its surface.
 */
export const VIVOS = {
  /** Salt that the wind drives along the ground: streaks downwind, nothing at its sides. */
  polvo_sal: {
    lado: 64,
    metros: 4,
    brillo: 1,
    transparencia: 't1',
    rampas: [rampa([0, 0, 0], [92, 100, 120], 10)],
    pintar: (x, y, p) => {
      // The first noise ignores y, which draws the streaks out along that axis. Products below
      // about 0.24 (0.62 / 2.6) come out as 0, which leaves gaps between them.
      const hebra = p.ruido(x, 0, 4) * p.mancha(x, y, 30, 4)
      return Math.sin((Math.PI * (x + 0.5)) / 64) ** 0.6 * Math.max(0, hebra * 2.6 - 0.62)
    },
  },
  /** Once round the drum, as high as it is. */
  tambor: {
    lado: 128,
    alto: 56,
    metros: 2.7,
    rampas: [ROJO, AMARILLO, NEGRO],
    pintar: (x, y, p) => {
      // The band returns before the runs below are worked out, so none crosses it. Rows 18 and 37
      // are its black edges.
      if (y >= 18 && y < 38) return y === 18 || y === 37 ? [2, 0.4] : faja(x, y, p)
      const corre = p.ruido(x, 0, 6) * 0.5 + p.mancha(x, y, 20, 3) * 0.5
      if (corre > 0.68) return [2, 0.7]
      return 0.45 + 0.35 * p.mancha(x, y, 20) + (x % 64 === 5 ? 0.2 : 0)
    },
  },
  tambor_tapa: {
    lado: 32,
    metros: 1,
    rampas: [ROJO, NEGRO],
    pintar: (x, y, p) => {
      const d = Math.hypot(x - 15.5, y - 15.5)
      // Tested first, or the lid's own paint would cover it. It ends about 10 texels from the
      // middle, clear of the dark groove at 12.6.
      if (Math.hypot(x - 22, y - 13) < 3) return [1, 0.5]
      return d > 14 ? 0.85 : d > 12.6 ? 0.15 : 0.4 + 0.3 * p.mancha(x, y, 12)
    },
  },
  quemado: {
    lado: 32,
    metros: 1,
    rampas: [CENIZA, BRASA, ROJO],
    pintar: (x, y, p) => {
      const n = p.mancha(x, y, 10)
      if (n > 0.72) return [1, 0.3 + p.grano(x, y) * 0.5]
      return n < 0.3 ? [2, 0.2] : 0.15 + 0.6 * p.mancha(x, y, 6, 4)
    },
  },
  /** Lines of readings, and a curve that falls. */
  pantalla: {
    lado: 32,
    rampas: [FOSFORO, NEGRO],
    brillo: 1,
    pintar: (x, y, p) => {
      if (x < 2 || y < 2 || x > 29 || y > 29) return [1, 0.3]
      const fondo = y % 2 ? 0.1 : 0.2
      // Both noises take the row divided by 3, so rows 7 and 8 share one pattern and one length
      // and read as a single line of writing; row 9 stays blank.
      if (y > 4 && y < 15 && y % 3 !== 0 && x > 4 && x < 12 + 14 * p.grano(Math.floor(y / 3), 2))
        return p.grano(x, Math.floor(y / 3), 5) > 0.3 ? 0.85 : fondo
      // Rows count downwards, so x / 8 makes the wave sink to the right. It stays between rows 17
      // and 27, below the readings and inside the frame.
      const curva = 19 + 4 * Math.sin(x / 4) + x / 8
      return y > 16 && Math.abs(y - curva) < 0.9 ? 1 : fondo
    },
  },
  pantalla_rota: {
    lado: 32,
    rampas: [NEGRO, PLASTICO],
    pintar: (x, y, p) => {
      const { borde } = p.celdas(x, y, 11)
      const hueco = Math.hypot(x - 15, y - 14) < 8 + 5 * p.ruido(x, y, 5)
      // The hole comes before the cracks, so they stop at its rim.
      if (hueco) return 0.05 + 0.3 * p.grano(x, y)
      return borde < 0.7 ? [1, 0.9] : 0.75
    },
  },
  carcasa: {
    lado: 32,
    metros: 0.5,
    rampas: [PLASTICO, NEGRO],
    pintar: (x, y, p) => {
      if (x < 1 || y < 1) return 0.95
      if (x > 30 || y > 30) return 0.15
      if (y > 5 && y < 14 && y % 2 === 0 && x > 6 && x < 25) return [1, 0.4]
      return 0.5 + 0.25 * p.mancha(x, y, 14)
    },
  },
  /** A sheet of paper, written on. */
  hoja: {
    lado: 16,
    rampas: [PAPEL, NEGRO],
    // The noise depends on the row alone, so each written line has one ragged end.
    pintar: (x, y, p) =>
      y > 2 && y < 13 && y % 2 && x > 2 && x < 8 + 5 * p.grano(1, y) ? [1, 0.8] : x < 1 || y < 1 ? 0.3 : 0.85,
  },
  asiento: {
    lado: 32,
    metros: 0.5,
    rampas: [TELA],
    pintar: (x, y, p) =>
      0.35 + 0.3 * p.mancha(x, y, 14) + ((x + y) % 2 ? 0.08 : -0.08) - (x < 1 || y < 1 ? 0.2 : 0),
  },
} satisfies Record<string, Receta>
