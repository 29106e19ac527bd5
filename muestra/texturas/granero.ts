// Light that lies on the threshing floor's boards: the engine gives it its colour.
import { type Receta, rampa } from './pintar'

const LUZ = [rampa([0, 0, 0], [224, 224, 224], 16)]

/** Distance from a line, 0 on it and 1 where nothing is left of its glow. */
const brilla = (d: number): number => (d >= 1 ? 0 : (1 - d) ** 2)

export const GRANERO = {
  /** Across a ring, brightest in the middle. */
  luz_anillo: {
    lado: 8,
    alto: 32,
    metros: 1,
    brillo: 1,
    transparencia: 't1',
    rampas: LUZ,
    pintar: (_x, y) => brilla(Math.abs(y - 15.5) / 16),
  },
  /** The way out: points down. */
  luz_flecha: {
    lado: 64,
    metros: 1,
    brillo: 1,
    transparencia: 't1',
    rampas: LUZ,
    pintar: (x, y) => {
      const d = Math.abs(x - 31.5)
      const raya = Math.min(...[26, 44, 62].map(v => Math.abs(y + d * 0.8 - v)))
      return d > 27 ? 0 : brilla(raya / 6)
    },
  },
} satisfies Record<string, Receta>
