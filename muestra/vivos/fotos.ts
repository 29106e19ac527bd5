// Pictures of what breaks, smokes and flies. They are shown in the console's way: black adds nothing.

import { png } from '../png'
import { azar, Pincel } from '../texturas/pintar'

/** Red, green, blue and opacity, 0..255. */
export type Punto = readonly [r: number, g: number, b: number, a: number]

export interface Foto {
  w: number
  h: number
  /** How it blends: 0 half, 1 adds, 2 subtracts. */
  semi: number
  pintar: (x: number, y: number) => Punto
}

export const NADA: Punto = [0, 0, 0, 0]

export function revelar({ w, h, pintar }: Foto): Uint8Array {
  const rgba = new Uint8Array(w * h * 4)
  for (let y = 0; y < h; y++) for (let x = 0; x < w; x++) rgba.set(pintar(x, y), (y * w + x) * 4)
  return png(w, h, rgba)
}

// ---------------------------------------------------------------- glass

const PANO = { w: 64, h: 96 } as const

/** A hit in the glass: rays with a jag in each, and rings that break between them. */
function astillado(x: number, y: number, cx: number, cy: number, semilla: number, alcance: number): boolean {
  const [dx, dy] = [x - cx, y - cy]
  const r = Math.hypot(dx, dy)
  if (r > alcance) return false
  if (r < 2.2) return true
  const rayos = 11
  const torcido = 0.5 * (azar(Math.floor(r / 9), 3, semilla) - 0.5)
  const a = ((Math.atan2(dy, dx) / (2 * Math.PI)) * rayos + rayos + torcido) % rayos
  const sector = Math.floor(a)
  const largo = alcance * (0.45 + 0.55 * azar(sector, 1, semilla))
  // Rays are one texel wide at any distance.
  if (r < largo && ((a - sector) * 2 * Math.PI * r) / rayos < 1.05) return true
  const anillo = 8 + 13 * azar(sector, 2, semilla) + (a - sector - 0.5) * 5 * (azar(sector, 4, semilla) - 0.5)
  return Math.abs(r - anillo) < 0.55 || (r < largo && Math.abs(r - anillo * 2.1) < 0.55)
}

/** Whole, cracked, badly cracked: side by side. */
function vidrio(x: number, y: number): Punto {
  const pano = Math.floor(x / PANO.w)
  const i = x % PANO.w
  if (i === 0 || y === 0 || i === PANO.w - 1 || y === PANO.h - 1) return [150, 176, 180, 200]
  const grieta =
    (pano > 0 && astillado(i, y, 27, 36, 5, 46)) ||
    (pano > 1 && (astillado(i, y, 44, 62, 8, 52) || astillado(i, y, 15, 72, 11, 40)))
  if (grieta) return [232, 246, 250, 255]
  // Taped from corner to corner, or one would take a tall one for an open doorway.
  const [u, v] = [i / PANO.w, y / PANO.h]
  const cinta = Math.min(Math.abs(u - v), Math.abs(1 - u - v))
  if (cinta < 0.05) return cinta < 0.035 ? [232, 222, 190, 255] : [128, 118, 96, 255]
  // The moon in it, in two stripes.
  const raya = (i + y * 0.55) % 76
  const luna = raya < 9 || (raya > 13 && raya < 16)
  const base = 46 + pano * 26 + (azar(i >> 2, y >> 2, pano) > 0.82 ? 16 : 0)
  return luna ? [190, 216, 224, base + 54] : [116, 150, 160, base]
}

// ---------------------------------------------------------------- smoke

const HUMO = { lado: 32, columnas: 8, cuadros: 30, capas: 6 } as const
const pincel = new Pincel(HUMO.lado, HUMO.lado, 77)
const BAYER = [0, 8, 2, 10, 12, 4, 14, 6, 3, 11, 1, 9, 15, 7, 13, 5]

/** A puff that rolls over and over: after the last picture comes the first. */
function humo(x: number, y: number): Punto {
  const { lado, columnas, cuadros, capas } = HUMO
  const cuadro = (Math.floor(y / lado) * columnas + Math.floor(x / lado)) % cuadros
  const [i, j] = [x % lado, y % lado]
  const t = (cuadro / cuadros) * capas
  const k = t - Math.floor(t)
  const capa = (n: number) => pincel.mancha(i, j, 11, (n % capas) * 5)
  const bulto = capa(Math.floor(t)) * (1 - k) + capa(Math.floor(t) + 1) * k
  const r = Math.hypot(i - 15.5, j - 15.5) / 15.5
  const v = (1 - r * r) * (0.15 + 1.5 * bulto) - 0.22
  const niveles = 7
  const paso = Math.floor(v * niveles + (BAYER[(j & 3) * 4 + (i & 3)]! + 0.5) / 16)
  const n = Math.min(niveles, paso) / niveles
  return n <= 0 ? NADA : [255 * n, 255 * n, 250 * n, 255]
}

// ---------------------------------------------------------------- paper, current

function hoja(x: number, y: number): Punto {
  const [w, h] = [16, 22]
  if (x === 0 || y === 0 || x === w - 1 || y === h - 1) return [150, 146, 130, 255]
  const renglon = y > 4 && y < 19 && y % 3 === 0 && x > 2 && x < 9 + 5 * azar(y, 1, 4)
  if (y === 2 && x > 2 && x < 8) return [120, 60, 44, 255]
  return renglon ? [96, 98, 108, 255] : [232, 228, 208, 255]
}

function arco(x: number, y: number): Punto {
  const d = Math.abs(y - 7.5 - 1.5 * (azar(x >> 1, 1, 9) - 0.5)) / 7.5
  const v = Math.max(0, 1 - d) ** 2
  return v < 0.05 ? NADA : [110 * v + 145 * v * v, 170 * v + 85 * v * v, 255 * v, 255]
}

/** By the names that the engine knows them by. */
export const FOTOS: Record<string, Foto> = {
  glass: { w: PANO.w * 3, h: PANO.h, semi: 0, pintar: vidrio },
  smoke: { w: HUMO.lado * HUMO.columnas, h: HUMO.lado * 4, semi: 1, pintar: humo },
  paper: { w: 16, h: 22, semi: 0, pintar: hoja },
  plasma: { w: 32, h: 16, semi: 1, pintar: arco },
}
