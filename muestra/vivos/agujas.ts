// The dials of a switchboard, as they lie over its drawn ones: lit and swinging, or dark with their needles down.
import { azar } from '../texturas/pintar'
import type { Foto, Punto } from './fotos'

/** Texels of one dial; three stand in a row, in two rows. */
const ESFERA = 20
export const AGUJAS = { w: 3 * ESFERA, h: 2 * ESFERA } as const

/** Where a needle of a running machine points, radians from upright. */
const VIVAS = [0.5, -0.4, 0.9, 0.2, 0.7, -0.1]
const CAIDA = -2.2

export const agujas = (vivas: boolean): Foto & { stp: number } => ({
  ...AGUJAS,
  semi: 0,
  stp: 0,
  pintar(x, y): Punto {
    const [i, j] = [(x % ESFERA) - 10, (y % ESFERA) - 10]
    const d = Math.hypot(i, j)
    const chapa = 96 + 14 * Math.floor(3 * azar(x >> 1, y >> 1, 5))
    if (d >= 8.4) return [chapa, chapa - 4, chapa - 16, 255]
    if (d >= 7) return [18, 18, 20, 255]
    const a = vivas ? (VIVAS[Math.floor(x / ESFERA) + 3 * Math.floor(y / ESFERA)] ?? 0) : CAIDA
    const [sen, cos] = [Math.sin(a), -Math.cos(a)]
    if (Math.abs(i * cos - j * sen) < 0.9 && i * sen + j * cos > -1) return [176, 34, 26, 255]
    return vivas ? [255, 226, 150, 255] : [84, 88, 88, 255]
  },
})
