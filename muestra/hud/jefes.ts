// Small pictures of the encounters' display: the head of the clock that counts down, and lamps beside life bars.
import type { Paquete } from '../paquete'
import { png } from '../png'

type RGB = readonly [number, number, number]
const ROJO: RGB = [200, 52, 32]
const OSCURO: RGB = [84, 20, 12]

/** Every pixel by its place; null is transparent. */
function dibujo(w: number, h: number, color: (x: number, y: number) => RGB | null): Uint8Array {
  const rgba = new Uint8Array(w * h * 4)
  for (let y = 0; y < h; y++)
    for (let x = 0; x < w; x++) {
      const c = color(x, y)
      if (c) rgba.set([...c, 255], (y * w + x) * 4)
    }
  return png(w, h, rgba)
}

/** Slanted bars, as on everything that may hurt. */
const peligro = () => dibujo(69, 9, (x, y) => ((x + y) % 12 < 6 ? ROJO : OSCURO))

/** Three rows of waves, each higher than the one before. */
const olas = () =>
  dibujo(67, 14, (x, y) => {
    for (const [n, c] of [ROJO, ROJO, OSCURO].entries()) {
      const cresta = Math.round(1.5 + n * 4.5 + 1.6 * Math.sin(x * 0.52))
      if (y === cresta || y === cresta + 1) return c
    }
    return null
  })

/** Lit, failing, out. */
const LAMPARAS: readonly RGB[] = [
  [96, 232, 120],
  [240, 168, 40],
  [48, 44, 44],
]
const lampara = ([r, g, b]: RGB) =>
  dibujo(7, 7, (x, y) => {
    const lejos = Math.hypot(x - 3, y - 3)
    if (lejos > 3.4) return null
    if (lejos > 2.4) return [16, 16, 16]
    return x + y < 5 ? [Math.min(255, r + 40), Math.min(255, g + 20), Math.min(255, b + 40)] : [r, g, b]
  })

export function pantallaJefes(p: Paquete): void {
  p.escribir('jefes/jeep/cd_warn.png', peligro())
  p.escribir('jefes/jeep/cd_keikoku.png', olas())
  LAMPARAS.forEach((c, i) => {
    p.escribir(`jefes/tama_0${i + 1}.png`, lampara(c))
  })
}
