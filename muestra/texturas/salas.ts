// What Sabel has chalked on the boards of her loft.
import { type Pincel, type Receta, rampa, type Texel } from './pintar'

const TABLA = rampa([58, 42, 32], [172, 138, 98], 6)
const TIZA = rampa([148, 150, 150], [252, 250, 240], 4)
const ROJA = rampa([120, 44, 34], [232, 104, 74], 4)
const PAJA = rampa([92, 66, 26], [244, 212, 122], 7)
const SOGA = rampa([70, 54, 36], [196, 168, 118], 5)

/** A line drawn by hand: it wavers, and the wood's grain shows through. */
const trazo = (d: number, grueso: number, x: number, y: number, p: Pincel): boolean =>
  Math.abs(d + 1.6 * (p.ruido(x, y, 12, 4) - 0.5)) < grueso && p.grano(x, y, 6) > 0.14

const tablas = (x: number, y: number, p: Pincel): number => {
  const tabla = Math.floor(y / 16)
  if (y % 16 === 0) return 0.03
  const n = 0.4 + 0.34 * (p.ruido(x + tabla * 19, y * 5, 12) - 0.2) + 0.22 * (p.grano(1, tabla) - 0.5)
  if ((x === 4 || x === 59) && (y % 16 === 4 || y % 16 === 12)) return 0
  return y % 16 === 1 ? n + 0.16 : n
}

/** Radii of the rings, in texels, and how thick they are. */
const ANILLOS = [
  [27, 1.5],
  [17.5, 1.5],
] as const

export const SALAS = {
  /** Old boards with two rings and a red middle. */
  tiza_blanco: {
    lado: 64,
    metros: 1,
    rampas: [TABLA, TIZA, ROJA],
    pintar: (x, y, p): Texel => {
      const r = Math.hypot(x - 31.5, y - 31.5)
      if (r < 7.5 + 1.4 * (p.ruido(x, y, 10, 9) - 0.5)) return [2, 0.45 + 0.5 * p.grano(x, y, 2)]
      for (const [radio, grueso] of ANILLOS)
        if (trazo(r - radio, grueso, x, y, p)) return [1, 0.4 + 0.6 * p.grano(x, y, 3)]
      return tablas(x, y, p)
    },
  },
  /** A line on the floor: along it from left to right. */
  tiza_raya: {
    lado: 64,
    alto: 8,
    metros: 1,
    rampas: [TIZA],
    transparencia: 'recorte',
    brillo: 0.12,
    pintar: (x, y, p): Texel =>
      trazo(Math.abs(y - 3.5), 2.4, x, y, p) && p.grano(x, y, 8) > 0.12 ? 0.3 + 0.6 * p.grano(x, y, 3) : null,
  },
  /** The same boards on their narrow side. */
  tabla_lisa: { lado: 64, metros: 1, rampas: [TABLA], pintar: tablas },
  /** Where one has to go: three strokes that chase each other round a point. */
  tiza_meta: {
    lado: 64,
    metros: 1,
    rampas: [rampa([128, 216, 176], [226, 255, 238], 4)],
    transparencia: 'recorte',
    brillo: 0.6,
    pintar: (x, y, p): Texel => {
      const [u, v] = [x - 31.5, y - 31.5]
      const r = Math.hypot(u, v)
      const arco = ((Math.atan2(v, u) / (2 * Math.PI)) * 3 + 3) % 1
      // A stroke, then the head that it ends in.
      const grueso = arco < 0.08 ? 0 : arco < 0.6 ? 3.2 : 9 * ((0.94 - arco) / 0.34)
      const hay = Math.abs(r - 22.5) < grueso || r < 5.5
      return hay && p.grano(x, y, 6) > 0.05 ? 0.4 + 0.6 * p.grano(x, y, 3) : null
    },
  },
  /** The light that stands over it. */
  luz_meta: {
    lado: 64,
    alto: 32,
    metros: 1.1,
    brillo: 1,
    transparencia: 't1',
    rampas: [rampa([0, 0, 0], [74, 148, 116], 14)],
    pintar: (x, y, p) => ((y + 1) / 32) ** 2 * (0.35 + 0.65 * p.ruido(x, 0, 6)),
  },
  paja: {
    lado: 32,
    metros: 0.5,
    rampas: [PAJA],
    pintar: (x, y, p) => 0.2 + 0.6 * p.ruido(x * 3, y, 8) + 0.34 * (p.grano(x, y >> 2) - 0.4),
  },
  soga: {
    lado: 32,
    metros: 0.2,
    rampas: [SOGA],
    pintar: (x, y) => 0.2 + 0.7 * (((x + y * 2) % 8) / 8),
  },
} satisfies Record<string, Receta>
