// What the goggles write beside the picture: a compass, numbers and bars that follow the heading.
import { dosCifras } from '../comun/cifras'
import { anchoTextoMenu, type Tinte } from '../hud'
import { type Hoja, rgb } from '../mira_scope'

const COLOR: Readonly<Record<'nvg' | 'termica', Tinte>> = { nvg: [255, 0, 0], termica: [65, 160, 74] }
const MODO = { nvg: 'MODE - B', termica: 'MODE - A' } as const

/** It searches by turns. */
export const busca = (t: number): boolean => ((t + 16) % 33) - 16 > 0

/** The compass runs from −32 to 32. */
export function rumboEscrito(n: number): string {
  // The strip overruns the turn of 64 marks at both ends: 66 is written 02 and −3 is 03, while 40
  // counts back to 24.
  return dosCifras(n >= 65 ? n - 64 : n < 0 ? -n : n > 32 ? 64 - n : n)
}

/** `rumbo` 0..4095. */
export function pintarGafas(h: Hoja, tipo: 'nvg' | 'termica', t: number, rumbo: number): void {
  const { x, ox, oy } = h
  const color = COLOR[tipo]
  const marca = rgb(color, 0.5)
  const texto = (X: number, Y: number, s: string) => x.texto(ox + X, oy + Y, s, color)

  const a = Math.trunc(((rumbo % 64) * 24) / 64) + 160
  x.fillStyle = marca
  // Marks count down to the right, and the heading's own lands on `a`: 100 gives `a` 173, so the
  // row starts at X 5 with 8 and reaches 173 with 1.
  for (let X = a % 24, n = Math.trunc(rumbo / 64) + Math.trunc(a / 24); X < 300; X += 24, n--) {
    if (X < 20) continue
    const s = rumboEscrito(n)
    texto(X - (anchoTextoMenu(s) >> 1), 148, s)
    x.fillRect(ox + X, oy + 144, 1, 1)
  }

  // Frames 1 to 16 show it, 17 to 33 don't.
  if (busca(t)) texto(41, 42, 'SCAN')
  texto(137, 42, MODO[tipo])
  texto(40, 56, String(8 * (rumbo & 0x7ff)))
  texto(40, 64, String(4 * (rumbo & 0xfff)))
  texto(40, 72, String(16 * (rumbo & 0x3ff)))

  // Each runs through 0..63, but twice, once and four times a turn; the masks wrap negative
  // differences too.
  const alturas = [((rumbo + 1024) & 2047) >> 5, rumbo >> 6, ((rumbo - 1024) & 1023) >> 4]
  alturas.forEach((v, n) => {
    // Folded so that no bar is shorter than 32: 0 gives 64, 31 gives 33, 63 stays.
    const alto = v < 32 ? 64 - v : v
    const X = ox + 40 + 12 * n
    x.fillRect(X, oy + 140 - alto, 3, alto)
    x.fillRect(X + 4, oy + 140 - alto, 3, 1)
  })
}
