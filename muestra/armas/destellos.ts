// The light of a shot, and of its hit. The engine adds them to the picture: what is black isn't seen.
import { png } from '../png'

type Color = [r: number, g: number, b: number]

/** From the dark rim to the white middle, in few steps. */
const FUEGO: Color[] = [
  [0, 0, 0],
  [74, 26, 8],
  [168, 74, 18],
  [240, 158, 52],
  [255, 226, 150],
  [255, 255, 240],
]
const LADO = 32

/** `fuerza`: 0..1 by distance and angle from the middle. */
function estrella(fuerza: (r: number, a: number) => number): Uint8Array {
  const px = new Uint8Array(LADO * LADO * 4)
  for (let y = 0; y < LADO; y++)
    for (let x = 0; x < LADO; x++) {
      const [dx, dy] = [(x + 0.5) / (LADO / 2) - 1, (y + 0.5) / (LADO / 2) - 1]
      const k = Math.min(1, Math.max(0, fuerza(Math.hypot(dx, dy), Math.atan2(dy, dx))))
      const c = FUEGO[Math.round(k * (FUEGO.length - 1))] ?? [0, 0, 0]
      px.set([...c, k > 0 ? 255 : 0], (y * LADO + x) * 4)
    }
  return png(LADO, LADO, px)
}

/** Five uneven tongues. */
export const fogonazo = (): Uint8Array =>
  estrella((r, a) => 1.15 - r * (1.25 + 1.1 * Math.abs(Math.sin(2.5 * a)) + 0.3 * Math.sin(3 * a + 1)))

/** Thin needles. */
export const chispa = (): Uint8Array =>
  estrella((r, a) => 1.05 - r * (1.1 + 5 * Math.abs(Math.sin(3.5 * a)) ** 0.7 + 0.4 * Math.sin(2 * a)))
