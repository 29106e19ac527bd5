// Leaves, soil, glass and frost: what the glasshouse and its cold store are made of.
import { type Color, type Pincel, type Receta, rampa, type Texel } from './pintar'

const HOJA = rampa([10, 26, 18], [126, 168, 88], 7)
const HOJA_FRIA = rampa([12, 30, 28], [110, 150, 120], 6)
const SUELO = rampa([26, 20, 20], [92, 72, 56], 6)
const CAL = rampa([98, 100, 98], [222, 222, 208], 6)
const MOHO = rampa([58, 72, 56], [118, 130, 96], 4)
const HIERRO = rampa([92, 104, 100], [214, 220, 208], 5)
const HIELO = rampa([104, 128, 146], [236, 246, 250], 7)
const MADERA = rampa([48, 38, 32], [148, 122, 92], 5)
const FRASCOS: Color[][] = [
  rampa([60, 34, 12], [214, 146, 62], 5),
  rampa([20, 50, 34], [130, 176, 110], 5),
  rampa([34, 50, 66], [160, 186, 196], 5),
]

/** A wall of small leaves: each cell is one, lit at its upper edge; some are missing. */
const follaje = (x: number, y: number, p: Pincel, tam: number, ralo: number, capa = 0): Texel => {
  const { borde, celda } = p.celdas(x + p.ruido(x, y, 8, capa) * 5, y, tam)
  if (celda < ralo && borde > 0.2) return null
  const n = 0.16 + 0.5 * celda + 0.24 * p.ruido(x, y, 22, 3)
  return [capa, borde < 0.8 ? n - 0.24 : y % tam < 2 ? n + 0.18 : n]
}

export const PLANTAS = {
  /** A bush as it grows out of a bed: full below, torn on top. */
  hojas: {
    lado: 64,
    metros: 1,
    transparencia: 'recorte',
    rampas: [HOJA],
    pintar: (x, y, p) => {
      const punta = 6 + 22 * p.ruido(x, 0, 10) + 10 * p.ruido(x, 0, 4, 2)
      if (y < punta) return null
      return follaje(x, y, p, 6, y < punta + 14 ? 0.34 : 0.12)
    },
  },
  /** Rows of young plants, each with a few leaves. */
  brotes: {
    lado: 64,
    alto: 32,
    metros: 1,
    transparencia: 'recorte',
    rampas: [HOJA],
    pintar: (x, y, p) => {
      const mata = Math.floor(x / 8)
      const alto = 10 + 14 * p.grano(mata, 3)
      const [i, j] = [(x % 8) - 3.5, 31 - y]
      if (j > alto) return null
      if (Math.abs(i) < 0.8) return 0.3 + j / 60
      const hoja = (j + mata * 2) % 6
      const largo = 3.6 * Math.sin((Math.PI * (j + 2)) / (alto + 4))
      return hoja < 3 && Math.abs(i) < largo ? 0.45 + 0.12 * hoja + 0.2 * p.grano(mata, 1) : null
    },
  },
  /** One great leaf with its rib: from the stem on the left to the tip. */
  palma: {
    lado: 64,
    alto: 32,
    transparencia: 'recorte',
    rampas: [HOJA],
    pintar: (x, y, p) => {
      const d = Math.abs(y - 15.5)
      if (d < 1) return 0.7
      const ancho = 15 * Math.sin(Math.PI * Math.min(1, 0.16 + (x / 64) * 0.86)) ** 0.7
      const dedo = (x - d * 0.9 + 64) % 6
      if (d > ancho - 2 * p.grano(Math.floor((x - d * 0.9) / 6), 2) || dedo < 1.5) return null
      return 0.2 + 0.44 * (1 - d / 16) + (dedo < 3 ? 0.22 : 0)
    },
  },
  /** Vines that hang down: the first row is where they hold on. */
  enredadera: {
    lado: 64,
    metros: 2,
    transparencia: 'recorte',
    rampas: [HOJA_FRIA],
    pintar: (x, y, p) => {
      const largo = 18 + 44 * p.ruido(x, 0, 9, 4)
      return y > largo ? null : follaje(x, y, p, 6, 0.2 + (0.4 * y) / largo)
    },
  },
  corteza: {
    lado: 32,
    metros: 1,
    rampas: [MADERA],
    pintar: (x, y, p) => 0.1 + 0.6 * p.ruido(x * 3, y, 12) + (y % 6 === 0 ? -0.2 : 0.1),
  },
  tierra_negra: {
    lado: 64,
    rampas: [SUELO, HOJA],
    pintar: (x, y, p) => {
      const surco = Math.sin((Math.PI * 2 * y) / 16)
      if (p.grano(x, y, 4) > 0.985) return [1, 0.6]
      return 0.3 + 0.26 * surco + 0.3 * (p.mancha(x, y, 14) - 0.5) + 0.2 * (p.grano(x, y) - 0.5)
    },
  },
  /** Whitewashed brick with moss where it stays wet. */
  encalado: {
    lado: 128,
    rampas: [CAL, MOHO],
    pintar: (x, y, p) => {
      const fila = Math.floor(y / 8)
      const u = (x + (fila % 2 ? 8 : 0)) % 16
      const n = 0.5 + 0.36 * (p.mancha(x, y, 40) - 0.3) + 0.1 * (p.grano(x, y) - 0.5)
      const musgo = p.mancha(x, y, 26, 5) + (y / 128) * 0.2
      if (u < 1 || y % 8 === 7) return [musgo > 0.66 ? 1 : 0, n - 0.34]
      return musgo > 0.7 ? [1, n * 0.9] : y % 8 === 0 ? n + 0.12 : n
    },
  },
  /** The painted iron of a glass wall: panes of half a metre. */
  marco: {
    lado: 64,
    transparencia: 'recorte',
    rampas: [HIERRO, rampa([86, 44, 26], [150, 84, 48], 4)],
    pintar: (x, y, p) => {
      const [i, j] = [x % 32, y % 32]
      if (i > 1 && j > 1) return null
      const n = i === 0 || j === 0 ? 0.85 : 0.35
      return p.mancha(x, y, 10) > 0.66 ? [1, n] : n
    },
  },
  /** Glass by night: mostly what stands behind it, and a little of the moon. */
  vidrio: {
    lado: 64,
    brillo: 0.1,
    transparencia: 't0',
    opacidad: 0.2,
    rampas: [rampa([70, 96, 104], [206, 226, 226], 6)],
    pintar: (x, y, p) => {
      const raya = (x + y * 2) % 64
      return 0.2 + 0.3 * p.mancha(x, y, 26) + (raya < 7 || (raya > 10 && raya < 12) ? 0.45 : 0)
    },
  },
  /** Panes of the roof: only their shine shows. */
  reflejo: {
    lado: 64,
    brillo: 1,
    transparencia: 't1',
    rampas: [rampa([0, 0, 0], [26, 34, 46], 8)],
    pintar: (x, y, p) => {
      const raya = (x * 2 + y) % 64
      const pano = p.grano(Math.floor(x / 32), Math.floor(y / 32))
      return 0.12 + 0.2 * pano + (raya < 9 ? 0.5 * pano : 0) + (raya > 13 && raya < 16 ? 0.3 : 0)
    },
  },
  azulejo: {
    lado: 64,
    rampas: [HIELO, MOHO],
    pintar: (x, y, p) => {
      if (x % 8 === 0 || y % 8 === 0) return [0, 0.12]
      const escarcha = p.mancha(x, y, 22, 4)
      const n = 0.36 + 0.18 * p.grano(Math.floor(x / 8), Math.floor(y / 8))
      return escarcha > 0.6 ? 0.8 + 0.2 * p.grano(x, y) : x % 8 === 1 || y % 8 === 1 ? n + 0.2 : n
    },
  },
  hielo: {
    lado: 64,
    rampas: [HIELO],
    pintar: (x, y, p) => {
      const { borde } = p.celdas(x, y, 16)
      const n = 0.22 + 0.5 * p.mancha(x, y, 20)
      return borde < 0.6 ? n + 0.3 : p.grano(x, y) > 0.96 ? 1 : n
    },
  },
  /** Shelves of labelled jars: the archive itself. */
  frascos: {
    lado: 64,
    metros: 1,
    rampas: [MADERA, CAL, ...FRASCOS],
    pintar: (x, y, p): Texel => {
      const [i, j] = [x % 8, y % 21]
      if (j > 18) return [0, j === 19 ? 0.85 : 0.3]
      if (x < 2 || x > 61) return [0, 0.5]
      const cual = Math.floor(x / 8) + Math.floor(y / 21) * 8
      const alto = 13 - Math.floor(4 * p.grano(cual, 1))
      const h = 18 - j
      if (p.grano(cual, 7) > 0.9 || h > alto + 2) return [0, 0.02]
      if (i === 0 || i === 7) return [0, 0.02]
      if (h > alto) return i > 1 && i < 6 ? [0, 0.7] : [0, 0.02]
      if (h > 3 && h < 8 && i > 1 && i < 6) return [1, h === 5 && i < 5 ? 0.3 : 0.85]
      return [2 + Math.floor(3 * p.grano(cual, 4)), i === 2 ? 0.95 : 0.25 + 0.35 * (h / alto)]
    },
  },
} satisfies Record<string, Receta>
