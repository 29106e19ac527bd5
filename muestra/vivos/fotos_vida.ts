// Pictures of small life: glows, bubbles, prints, worms, pools, a folding door. Black adds nothing and takes nothing.
import { azar, Pincel } from '../texturas/pintar'
import { type Foto, NADA, type Punto } from './fotos'

const gris = (v: number): Punto => {
  const c = Math.round(255 * Math.min(1, v))
  return c <= 0 ? NADA : [c, c, c, 255]
}
/** In few steps, as everything else of the game. */
const escalones = (v: number, x: number, y: number, n = 8): number =>
  Math.floor(Math.max(0, v) * n + azar(x, y, 7) * 0.9) / n

/** Haze round a lamp: warm, with the rays that a tired eye sees. */
function brillo(x: number, y: number): Punto {
  const [dx, dy] = [(x - 31.5) / 31.5, (y - 31.5) / 31.5]
  const d = Math.hypot(dx, dy)
  const rayo = Math.max(0, 1 - Math.abs(dx) * 14) + Math.max(0, 1 - Math.abs(dy) * 22)
  const v = Math.max(0, 1 - d) ** 2.2 + 0.16 * rayo * Math.max(0, 1 - d) ** 1.5
  const n = escalones(v, x, y, 16)
  return n <= 0 ? NADA : [255 * n, 226 * n, 176 * n, 255]
}

/** A boot's sole: heel, waist, ball, with its cleats. The toe is above. */
function suela(x: number, y: number): Punto {
  const t = y / 31
  const medio =
    t < 0.6 ? 5.4 - 4.2 * Math.max(0, 0.2 - t) * 5 : t < 0.72 ? 3.6 : 4.6 - Math.max(0, t - 0.9) * 20
  const d = Math.abs(x - 7.5 - (t < 0.6 ? 0.5 : 0)) - medio
  if (d > 0 || y < 2 || y > 29) return NADA
  const taco = t > 0.61 && t < 0.71 ? 0.25 : y % 4 < 2 ? 1 : 0.55
  return gris(taco * (d > -1 ? 0.6 : 1))
}

function estrella(x: number, y: number): Punto {
  const [dx, dy] = [Math.abs(x - 7.5) / 7.5, Math.abs(y - 7.5) / 7.5]
  const v = Math.max(0, 1 - Math.hypot(dx, dy) * 2.4) + Math.max(0, 0.9 - (Math.sqrt(dx) + Math.sqrt(dy)))
  return v <= 0 ? NADA : [255 * Math.min(1, v * 1.4), 236 * Math.min(1, v * 1.2), 150 * Math.min(1, v), 255]
}

/** Rings of a soft body, head above. */
function gusano(x: number, y: number): Punto {
  const ancho = 2.8 * Math.sqrt(Math.max(0, 1 - ((y - 7.5) / 7.8) ** 2))
  const d = Math.abs(x - 3.5) / ancho
  if (!(d < 1)) return NADA
  const v = (y % 3 === 0 ? 0.55 : 1) * (1 - 0.5 * d * d)
  return y < 3 ? [190 * v, 120 * v, 70 * v, 255] : [255 * v, 214 * v, 170 * v, 255]
}

const burbuja =
  (lado: number) =>
  (x: number, y: number): Punto => {
    const m = (lado - 1) / 2
    const d = Math.hypot(x - m, y - m) / (lado / 2)
    if (d > 1) return NADA
    const luz = Math.hypot(x - m * 0.62, y - m * 0.6) < lado * 0.13 ? 0.8 : 0
    return gris(0.08 + 0.75 * d ** 5 + luz)
  }

function sombra(x: number, y: number): Punto {
  return gris(escalones(0.9 * (1 - Math.hypot(x - 15.5, y - 15.5) / 15), x, y))
}

const mancha = new Pincel(64, 64, 31)
/** A pool with fingers; its middle is the deepest. */
function charco(x: number, y: number): Punto {
  const [dx, dy] = [(x - 31.5) / 31.5, (y - 31.5) / 31.5]
  const borde = 0.58 + 0.5 * (mancha.mancha(x, y, 20) - 0.25)
  const v = borde - Math.hypot(dx, dy)
  return v <= 0 ? NADA : gris(Math.min(1, 0.45 + 2.2 * v) - 0.12 * mancha.grano(x, y))
}

/** Four strips of a folding door: its first rib, a rib, the oilcloth between two of them, and the last with its grip. */
function plegable(x: number, y: number): Punto {
  const tira = x >> 4
  const i = x & 15
  if (tira === 2) {
    const v = 0.62 + 0.2 * Math.sin((i / 15) * Math.PI) - (y % 16 === 0 ? 0.14 : 0) - 0.1 * azar(i, y, 2)
    return [62 * v, 76 * v, 54 * v, 255]
  }
  const v = 0.6 + (i < 2 ? 0.3 : i > 13 ? -0.25 : 0.08) - 0.08 * azar(i, y, tira)
  const asa = tira === 3 && i > 4 && i < 9 && y > 24 && y < 38
  return asa ? [230 * v, 190 * v, 90 * v, 255] : [122 * v, 86 * v, 54 * v, 255]
}

/** By the names that the engine knows them by. */
export const FOTOS_VIDA: Record<string, Foto> = {
  sfex0236: { w: 64, h: 64, semi: 1, pintar: brillo },
  asiato: { w: 16, h: 32, semi: 2, pintar: suela },
  hosi: { w: 16, h: 16, semi: 1, pintar: estrella },
  uji: { w: 8, h: 16, semi: 3, pintar: gusano },
  awa_s: { w: 16, h: 16, semi: 1, pintar: burbuja(16) },
  awa_2: { w: 12, h: 12, semi: 1, pintar: burbuja(12) },
  awa_3: { w: 8, h: 8, semi: 1, pintar: burbuja(8) },
  shadow: { w: 32, h: 32, semi: 2, pintar: sombra },
  ketchap_grey: { w: 64, h: 64, semi: 0, pintar: charco },
  door2: { w: 64, h: 64, semi: 0, pintar: plegable },
}
