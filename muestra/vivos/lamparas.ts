// What lamps can show. A stage names one; the engine knows them by number.
import { strcode } from '../../visor/comun/hash'
import { azar } from '../texturas/pintar'
import { agujas } from './agujas'
import { type Foto, NADA, type Punto } from './fotos'

/** Light round a lamp, as the haze shows it. */
const halo =
  (fuerza: number) =>
  (x: number, y: number): Punto => {
    const d = Math.hypot(x - 15.5, y - 15.5) / 15.5
    const v = fuerza * Math.max(0, 1 - d) ** 1.6
    const n = Math.floor(v * 12 + azar(x, y, 3)) / 12
    return n <= 0 ? NADA : [255 * n, 255 * n, 255 * n, 255]
  }

/** A dark plate of 16 by 16 points of light. `#` glows. */
const puntos =
  (dibujo: readonly string[], luz: readonly [number, number, number]) =>
  (x: number, y: number): Punto => {
    if (x === 0 || y === 0 || x === 31 || y === 31) return [92, 100, 98, 255]
    const [i, j] = [x >> 1, y >> 1]
    if (x % 2 || y % 2) return [10, 14, 14, 255]
    if (dibujo[j - 2]?.[i - 2] !== '#') return [26, 36, 34, 255]
    return [...luz, 255]
  }

const SUBE = [
  '     ##     ',
  '    ####    ',
  '   ######   ',
  '  ########  ',
  ' ########## ',
  '############',
  '    ####    ',
  '    ####    ',
  '    ####    ',
  '    ####    ',
  '    ####    ',
  '    ####    ',
]
const AQUI = [
  '            ',
  '            ',
  '   ######   ',
  '  ########  ',
  '  ##    ##  ',
  '  ##    ##  ',
  '  ##    ##  ',
  '  ##    ##  ',
  '  ########  ',
  '   ######   ',
  '            ',
  '            ',
]
const PASE = [
  '            ',
  '          ##',
  '         ## ',
  '        ##  ',
  '       ##   ',
  '##    ##    ',
  ' ##  ##     ',
  '  ####      ',
  '   ##       ',
  '            ',
]
const NO = [
  '##        ##',
  ' ##      ## ',
  '  ##    ##  ',
  '   ##  ##   ',
  '    ####    ',
  '    ####    ',
  '   ##  ##   ',
  '  ##    ##  ',
  ' ##      ## ',
  '##        ##',
]
/** Two strokes that meet at the top, and a faint glow about them. */
const flecha =
  (fuerza: number) =>
  (x: number, y: number): Punto => {
    const d = Math.abs(y - 8 - Math.abs(x - 15.5) * 0.8)
    const v = fuerza * (y > 26 ? 0 : d < 3.4 ? 1 : Math.max(0, 0.42 - (d - 3.4) * 0.07))
    const n = Math.floor(v * 10 + azar(x, y, 7) * 0.9) / 10
    return n <= 0 ? NADA : [VERDE[0] * n, VERDE[1] * n, VERDE[2] * n, 255]
  }
const VERDE = [96, 255, 150] as const
const AMBAR = [255, 176, 60] as const
const ROJO = [255, 74, 52] as const

const opaca = (pintar: Foto['pintar']): Foto & { stp: number } => ({ w: 32, h: 32, semi: 0, stp: 0, pintar })
const luz = (fuerza: number): Foto & { stp: number } => ({
  w: 32,
  h: 32,
  semi: 1,
  stp: 1,
  pintar: halo(fuerza),
})

/** `stp`: the share of its texels that blend. */
export const LAMPARAS = {
  halo: luz(1),
  /** The same lamp when its current fails. */
  halo_debil: luz(0.35),
  /** On the floor: this way. */
  flecha: { w: 32, h: 32, semi: 1, stp: 1, pintar: flecha(1) },
  flecha_debil: { w: 32, h: 32, semi: 1, stp: 1, pintar: flecha(0.3) },
  apagada: opaca(puntos([], VERDE)),
  sube: opaca(puntos(SUBE, AMBAR)),
  baja: opaca(puntos([...SUBE].reverse(), AMBAR)),
  aqui: opaca(puntos(AQUI, VERDE)),
  pase: opaca(puntos(PASE, VERDE)),
  no: opaca(puntos(NO, ROJO)),
  agujas: agujas(true),
  agujas_caidas: agujas(false),
} satisfies Record<string, Foto & { stp: number }>

export type NombreLampara = keyof typeof LAMPARAS

export const idLampara = (nombre: NombreLampara): number => strcode(`lampara_${nombre}`)
