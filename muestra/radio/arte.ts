// The radio's pictures: portraits with their moving parts, the frame around them, the sign of an incoming call.
import { MENUDA } from '../hud/letras'
import { dibujo, en, nuevo } from '../hud/mapa'
import type { Paquete } from '../paquete'
import { png } from '../png'
import type { Color } from '../texturas/pintar'
import { esculpir, tono } from './busto'
import { CARAS } from './caras'
import type { Persona } from './gente'
import { parche, rasgar, rgb } from './rasgos'
import { RETRATOS } from './retratos'

const W = 52
const H = 89
const ESCALA = 1.2

type Pixeles = readonly (Color | null)[]

function pintar(w: number, h: number, color: (x: number, y: number) => Color | null): Uint8Array {
  const rgba = new Uint8Array(w * h * 4)
  for (let n = 0; n < w * h; n++) {
    const c = color(n % w, Math.floor(n / w))
    if (c) rgba.set([...c, 255], n * 4)
  }
  return png(w, h, rgba)
}

/** The glow of the tube behind a head: brighter in its middle, in fine lines. */
const TUBO = [0x030807, 0x081512, 0x10241f, 0x1a3a32].map(rgb)
const fondo = (x: number, y: number): Color =>
  tono(TUBO, 0.95 - Math.hypot((x - W / 2) / W, (y - H * 0.45) / H) * 1.25 - (y & 1) * 0.14, x, y)

/** Eye frames of a blink: half closed, closed, half closed. */
const PARPADEO = [1, 2, 1]

function retratar(p: Paquete, quien: Persona): void {
  const { materias, luces, centro } = RETRATOS[quien]()
  const busto = esculpir(materias, luces, [W, H], centro, ESCALA)
  const cara = (ojos: number, boca: number): Pixeles => {
    const px = busto.map((c, n) => c ?? fondo(n % W, Math.floor(n / W)))
    rasgar(px, W, quien, ojos, boca)
    return px
  }
  const escribir = (nombre: string, px: Pixeles, [x0, y0, w, h]: readonly [number, number, number, number]) =>
    p.escribir(
      `vocast/caras/${quien}/${nombre}.png`,
      pintar(w, h, (x, y) => px[(y0 + y) * W + x0 + x] ?? null),
    )
  escribir('base', cara(0, 0), [0, 0, W, H])
  for (const [n, ojos] of PARPADEO.entries()) escribir(`ojos_${n}`, cara(ojos, 0), parche(quien, 'ojos'))
  for (const n of [1, 2, 3]) escribir(`boca_${n - 1}`, cara(0, n), parche(quien, 'boca'))
}

/** Light of the frame by the distance from its line, inwards and outwards. */
const BRILLO: Record<number, number | undefined> = { '-2': 0.1, '-1': 0.24, 0: 1, 1: 0.3, 2: 0.12, 3: 0.05 }

/** Nine parts: corners of 9×9, and between them the row and the column that are stretched. */
const marco = (): Uint8Array =>
  pintar(20, 20, (x, y) => {
    const fuera = (v: number) => (v < 9 ? 5 - v : v > 9 ? v - 14 : -9)
    const [a, b] = [fuera(x), fuera(y)]
    // The corner itself is cut.
    if (a >= 0 && b >= 0) return a + b === 0 ? rgb(0x1c2c26) : null
    const esquina = Math.min(a, b) > -6 ? 1 : 0.5
    const luz = (BRILLO[Math.max(a, b)] ?? 0) * esquina
    return luz ? [Math.round(96 * luz), Math.round(164 * luz), Math.round(138 * luz)] : null
  })

/** A wave that leaves the transmitter to the right. */
const ONDA = dibujo([
  '#...#..',
  '.#...#.',
  '.##..##',
  '..#...#',
  '..#...#',
  '..#...#',
  '..#...#',
  '.##..##',
  '.#...#.',
  '#...#..',
])

/** "CALL" between two waves, with a dark edge: it stands before snow as well as before the night. */
function llamada(): Uint8Array {
  const m = nuevo(60, 12)
  for (let y = 0; y < ONDA.h; y++)
    for (let x = 0; x < ONDA.w; x++) {
      if (!en(ONDA, x, y)) continue
      m.px[(y + 1) * m.w + 52 + x] = 1
      m.px[(y + 1) * m.w + 7 - x] = 1
    }
  for (const [n, c] of [...'call'].entries()) {
    const letra = MENUDA.get(c)
    for (let y = 0; letra && y < 10; y++)
      for (let x = 0; x < 10; x++)
        if (en(letra, x >> 1, y >> 1)) m.px[(y + 1) * m.w + 10 + n * 10 + Math.floor(n / 2) + x] = 1
  }
  return pintar(m.w, m.h, (x, y) => {
    if (en(m, x, y)) return rgb(y < 6 ? 0xd8fff0 : 0x9fe8cb)
    return [-1, 0, 1].some(j => [-1, 0, 1].some(i => en(m, x + i, y + j))) ? rgb(0x0b1714) : null
  })
}

export function arteRadio(p: Paquete): void {
  for (const quien of Object.keys(CARAS) as Persona[]) retratar(p, quien)
  p.escribir('vocast/ui/marco.png', marco())
  p.escribir('vocast/ui/call.png', llamada())
}
