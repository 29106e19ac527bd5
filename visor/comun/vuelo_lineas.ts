// A sign of straight lines that fly in one after the other, flash as they land and cool down. Both screens that end a
// game draw theirs with it.

/** Age at which a line has landed, at which its light has gone, and at which it is at rest, in steps. */
const ATERRIZA = 8
const DESTELLO = 14
export const QUIETA = 16
/** Colour of a line in flight. */
const BLANCA = 'rgb(128 255 255)'
/** The sign is brightest here. */
const MEDIO = 160

export interface LineaVuelo {
  x0: number
  y0: number
  x1: number
  y1: number
  /** It ends in the dark. */
  apagada: boolean
  /** Flight direction, 512 long. */
  dx: number
  dy: number
  /** Its colours, kept as long as they hold: the age that they were made for. */
  tinta: string | CanvasGradient
  edad: number
}

export function lineaVuelo(x0: number, y0: number, x1: number, y1: number, apagada = false): LineaVuelo {
  const largo = Math.hypot(x1 - x0, y1 - y0) || 1
  const dir = (d: number) => Math.trunc((d / largo) * 512)
  return { x0, y0, x1, y1, apagada, dx: dir(x1 - x0), dy: dir(y1 - y0), tinta: BLANCA, edad: -1 }
}

/** Colour of one end of a line: it lands white and cools down, the more the further it lies from the middle. */
function color(edad: number, x: number): string {
  if (edad < ATERRIZA) return BLANCA
  const sombra = Math.min(255, 255 - Math.abs(x - MEDIO))
  const a = Math.min(edad - ATERRIZA, 8)
  const v = Math.max(0, 255 - Math.floor(((255 - sombra) * a) / 8))
  return `rgb(${128 - 16 * a} ${v} ${v})`
}

/**
 * `paso`: how far the sign has come, one line a step; 0 once it is at rest. The line width is the caller's. Lines in
 * flight are moved along their own direction, some of them against it. `luz`: strength of the flashes.
 */
export function dibujarVuelo(
  c: CanvasRenderingContext2D,
  lineas: readonly LineaVuelo[],
  paso: number,
  luz = 1,
): void {
  for (let i = 0; i < lineas.length; i++) {
    const l = lineas[i]
    const edad = paso ? Math.min(paso - i - 1, QUIETA) : QUIETA
    if (!l || edad < 0) return
    if (edad >= ATERRIZA && edad < DESTELLO) destello(c, l, edad, luz)
    let [dx, dy] = [0, 0]
    if (edad + 1 < ATERRIZA) {
      const signo = (lineas.length - i) % 4 === 2 ? -1 : 1
      dx = signo * (l.dx >> (edad + 1))
      dy = signo * (l.dy >> (edad + 1))
    }
    const [x0, y0, x1, y1] = [l.x0 + dx, l.y0 + dy, l.x1 + 2 * dx, l.y1 + 2 * dy]
    if (l.edad !== edad) {
      l.edad = edad
      if (edad < ATERRIZA && !l.apagada) l.tinta = BLANCA
      else {
        const g = c.createLinearGradient(x0, y0, x1, y1)
        g.addColorStop(0, color(edad, l.x0))
        g.addColorStop(1, l.apagada ? '#000' : color(edad, l.x1))
        l.tinta = g
      }
    }
    c.strokeStyle = l.tinta
    c.beginPath()
    c.moveTo(x0, y0)
    c.lineTo(x1, y1)
    c.stroke()
  }
}

/** Light round a line that has just landed. */
function destello(c: CanvasRenderingContext2D, l: LineaVuelo, edad: number, luz: number): void {
  const [fx, fy] = [-(l.dy >> (edad - 6)), l.dx >> (edad - 6)]
  const [mx, my] = [(l.x0 + l.x1) / 2, (l.y0 + l.y1) / 2]
  const g = c.createRadialGradient(mx, my, 0, mx, my, Math.max(1, Math.hypot(fx, fy)))
  g.addColorStop(0, `rgb(0 64 128 / ${luz})`)
  g.addColorStop(1, 'rgb(0 64 128 / 0)')
  c.globalCompositeOperation = 'lighter'
  c.fillStyle = g
  c.beginPath()
  c.moveTo(l.x1 - fx, l.y1 - fy)
  c.lineTo(l.x0 - fx, l.y0 - fy)
  c.lineTo(l.x0 + fx, l.y0 + fy)
  c.lineTo(l.x1 + fx, l.y1 + fy)
  c.fill()
  c.globalCompositeOperation = 'source-over'
}
