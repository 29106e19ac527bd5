// Pictures that rooms add to what is seen: their black is nothing. Five bits a channel are kept, so they are dithered
// to so many.
import { png } from '../png'
import { lim, type RGB, suave } from '../titulo/lienzo'

const TRAMA = [0, 8, 2, 10, 12, 4, 14, 6, 3, 11, 1, 9, 15, 7, 13, 5].map(v => (v + 0.5) / 16)

/** `f` gives light, 0..1 a channel, for places from −1 to 1; v runs down. `bajo`: added below the five bits. */
export function cincoBits(
  ancho: number,
  alto: number,
  f: (u: number, v: number, x: number, y: number) => RGB,
  bajo = 0,
): Uint8Array {
  const px = new Uint8Array(ancho * alto * 4)
  for (let y = 0; y < alto; y++)
    for (let x = 0; x < ancho; x++) {
      const c = f(((x + 0.5) / ancho) * 2 - 1, ((y + 0.5) / alto) * 2 - 1, x, y)
      const t = TRAMA[(y & 3) * 4 + (x & 3)] ?? 0
      px.set([...c.map(v => Math.floor(lim(v) * 31 + t * 0.999) * 8 + bajo), 255], (y * ancho + x) * 4)
    }
  return png(ancho, alto, px)
}

const tono = (k: number, [r, g, b]: RGB): RGB => [k * r, k * g, k * b]

export const LUCES: Record<string, () => Uint8Array> = {
  /** A spark's ribbon: white within, its tail below. */
  b09b: () =>
    cincoBits(16, 32, (u, v) => {
      const k = (1 - 0.25 * ((v + 1) / 2)) * suave(1, 0.1, Math.abs(u))
      return tono(k, [1, 0.96, 0.9])
    }),
  /** A glint with four rays; drawn out, it is a falling trail. */
  rcm_l: () =>
    cincoBits(32, 32, (u, v) => {
      const r = Math.hypot(u, v)
      const rayo = 0.12 / (0.12 + Math.min(Math.abs(u), Math.abs(v)))
      return tono(suave(0.5, 0.05, r) + rayo * suave(1, 0.1, r), [0.8, 0.94, 1])
    }),
  /** A ring that goes out from the middle, thin at its rim and misty within. */
  sonic: () =>
    cincoBits(64, 64, (u, v) => {
      const r = Math.hypot(u, v)
      const aro = suave(0.97, 0.9, r) * suave(0.72, 0.9, r)
      return tono(0.62 * aro + 0.2 * suave(0.2, 0.85, r) * suave(0.97, 0.9, r), [0.62, 0.92, 1])
    }),
  /** A reflection within the lens: flat, with a lit rim that is red outside and blue inside. */
  refrection6: () =>
    cincoBits(64, 64, (u, v) => {
      const r = Math.hypot(u, v)
      const canal = (borde: number) =>
        suave(borde, borde - 0.06, r) * (0.4 + 0.6 * suave(borde - 0.3, borde - 0.05, r))
      return [canal(0.97), canal(0.93), canal(0.9)]
    }),
}
