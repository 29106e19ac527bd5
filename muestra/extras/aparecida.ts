// What only a photograph shows: she who kept the seeds before there were walls round them. She stands on the brine
// with a jar and a lamp, and her light lies on the water. Added to the picture, so black is nothing.
import { png } from '../png'

const W = 254
const H = 160
/** The middle of her feet. */
const PIE = { x: 150, y: 118 }

const MATRIZ = [0, 8, 2, 10, 12, 4, 14, 6, 3, 11, 1, 9, 15, 7, 13, 5]

/** 0..1 inside a soft edge. */
const suave = (d: number, borde: number) => Math.min(1, Math.max(0, (1 - d) / borde))
const elipse = (x: number, y: number, cx: number, cy: number, rx: number, ry: number) =>
  Math.hypot((x - cx) / rx, (y - cy) / ry)

/** Half her width at each height: skirt, waist, shoulders, shawl. */
const CONTORNO = [
  [0, 17],
  [6, 16],
  [20, 12],
  [33, 8.4],
  [41, 9.6],
  [47, 10.4],
  [52, 8],
  [56, 6.6],
  [62, 6.6],
  [67, 4.8],
  [70, 0.5],
] as const

function anchoEn(y: number): number {
  const i = CONTORNO.findIndex(([en]) => en > y)
  const [y0, w0] = CONTORNO[i - 1] ?? [0, 0]
  const [y1, w1] = CONTORNO[i] ?? [y0 + 1, 0]
  return w0 + ((w1 - w0) * (y - y0)) / (y1 - y0)
}

/** Her shape; x to the right, y up, in pixels from her feet. */
function figura(x: number, y: number): number {
  const w = y > 0 && y < 70 ? anchoEn(y) : 0
  const falda = w > 0 ? Math.min(1, Math.max(0, (w - Math.abs(x)) / 2.4)) * Math.min(1, 0.15 + y / 22) : 0
  // Folds of the skirt, and the dark under the shawl where her face is.
  const pliegue = y < 34 ? 0.8 + 0.2 * Math.sin(x * 1.1 + Math.sin(y * 0.2)) : 1
  const cara = 1 - 0.62 * suave(elipse(x, y, 1.4, 60, 3.6, 4.8), 0.5)
  const [ax, ay] = [x - 7, y - 43]
  const t = Math.min(1, Math.max(0, (ax * 12 - ay * 2) / 148))
  const brazo = suave(Math.hypot(ax - 12 * t, ay + 2 * t) / 2.6, 0.5) * 0.85
  return Math.max(falda * pliegue * cara, brazo)
}

export function aparecida(): Uint8Array {
  const rgba = new Uint8Array(W * H * 4)
  for (let py = 0; py < H; py++)
    for (let px = 0; px < W; px++) {
      const x = px + 0.5 - PIE.x
      const y = PIE.y - py - 0.5
      const cuerpo = figura(x, y) * 0.62
      // The same once more on the water, broken into strips.
      const onda = Math.sin(py * 1.7) * 2.4
      const reflejo = y < 0 ? figura(x + onda, -y * 1.25) * 0.26 * (py % 3 ? 1 : 0.25) : 0
      const lampara = suave(elipse(x, y, 20, 41, 3, 4), 0.6)
      const halo = Math.max(0, 1 - elipse(x, y, 20, 41, 46, 42)) ** 2 * 0.42
      const jarra = suave(elipse(x, y, -6, 40, 4.4, 6), 0.4) * 0.7
      const frio = Math.max(cuerpo, reflejo)
      const color = [
        frio * 150 + lampara * 255 + halo * 190 + jarra * 60,
        frio * 186 + lampara * 214 + halo * 116 + jarra * 150,
        frio * 214 + lampara * 130 + halo * 36 + jarra * 120,
      ]
      // Few shades, laid as the console lays them.
      const trama = ((MATRIZ[(py & 3) * 4 + (px & 3)] ?? 0) + 0.5) / 16
      const v = color.map(c => Math.min(255, Math.floor(c / 17 + trama) * 17))
      rgba.set([...v, 255], (py * W + px) * 4)
    }
  return png(W, H, rgba)
}
