// The valley at dawn: a pale sky in few colours, and paint for hills that take theirs from the haze.
import { type Color, type Pincel, type Receta, rampa } from './pintar'

/** From the horizon up. */
const ALBA: Color[] = [
  [255, 232, 180],
  [255, 214, 158],
  [252, 194, 148],
  [240, 176, 152],
  [222, 166, 166],
  [200, 162, 180],
  [178, 160, 192],
  [158, 162, 202],
  [140, 162, 208],
  [124, 156, 206],
  [108, 146, 198],
  [94, 134, 188],
]
const SOL: Color[] = [
  [255, 244, 206],
  [255, 253, 240],
]

/** Rows of a panel, and where the eye's height lies in the lower one. */
const FILAS = 128
const SUELO = 16
/** Texels over which the colours run. */
const ALTO = 190

/** `y` rows over the horizon. */
const cielo = (x: number, y: number, p: Pincel): number => {
  // Long thin clouds that catch the light from below.
  const nube = (fila: number, capa: number) => {
    const d = Math.abs(y - fila - 12 * p.ruido(x, 0, 64, capa)) / (1 + 5 * p.ruido(x, 0, 32, capa + 1))
    return Math.max(0, 1 - d) * p.ruido(x, 0, 64, capa + 2)
  }
  // None reaches into the next panel, which has others.
  const entera = Math.sin((Math.PI * (x + 0.5)) / FILAS) ** 0.6
  const claro = 1 - 0.85 * entera * Math.min(1, nube(30, 3) + nube(46, 6) + nube(66, 9))
  return Math.min(1, (Math.max(0, y) / ALTO) ** 0.8 * claro)
}

export const VALLE = {
  alba: { lado: FILAS, rampas: [ALBA], pintar: (x, y, p) => cielo(x, FILAS - 1 - y - SUELO, p) },
  alba_sol: {
    lado: FILAS,
    rampas: [ALBA, SOL],
    pintar: (x, y, p) => {
      const alto = FILAS - 1 - y - SUELO
      const d = Math.hypot(x - 64, alto - 24)
      if (d < 7) return [1, d < 5.5 ? 1 : 0.3]
      const halo = Math.max(0, 1 - (d - 7) / 50) ** 2
      return cielo(x, alto, p) * (1 - halo)
    },
  },
  alba_alta: {
    lado: FILAS,
    rampas: [ALBA],
    pintar: (_x, y) => Math.min(1, ((2 * FILAS - 1 - y - SUELO) / ALTO) ** 0.8),
  },
  /** Woods and meadows far away. */
  loma: {
    lado: 64,
    metros: 32,
    rampas: [rampa([176, 176, 176], [250, 250, 250], 5)],
    pintar: (x, y, p) => 0.3 + 0.5 * p.mancha(x, y, 14) + 0.25 * (p.grano(x, y) - 0.5),
  },
  /** Ploughed land with the first green on it. */
  campo: {
    lado: 128,
    metros: 16,
    rampas: [rampa([74, 62, 46], [142, 118, 84], 5), rampa([72, 84, 44], [156, 164, 92], 5)],
    pintar: (x, y, p) => {
      const surco = y % 8 < 3
      const n = 0.3 + 0.4 * p.mancha(x, y, 22) + 0.14 * (p.grano(x, y) - 0.5)
      return surco || p.mancha(x, y, 30, 4) < 0.42 ? n : [1, n + 0.1]
    },
  },
} satisfies Record<string, Receta>
