// What moves in the sight of the homing launcher: the pitch scale, a reticle that gives way to the turning view,
// and bars that never stand still.
import type { Tinte } from '../hud'
import { type Hoja, linea, rgb } from '../mira_scope'
import { type Angulos, giro, sentido, volver } from './giro'

const BARRAS = 32
const MAX = { barra: 511, salto: 60, reticula: 8 } as const
/** Straight up or down the reticle can't give way any further. */
const VERTICAL = 512

const CIAN: Tinte = [46, 65, 65]
const VERDE: Tinte = [135, 177, 104]
const GRIS: Tinte = [114, 121, 127]
const NUMERO: Tinte = [104, 111, 116]

export class Buscador {
  readonly barras = Array.from({ length: BARRAS }, () => Math.random() * (MAX.barra + 1))
  dx = 0
  dy = 0

  /** `n` frames, in which the view went from one angle to the other. */
  avanzar(n: number, antes: Angulos | null, ahora: Angulos): void {
    const sx = antes ? -sentido(giro(antes.rumbo, ahora.rumbo)) : 0
    const sy = antes ? -sentido(giro(antes.pitch, ahora.pitch)) : 0
    for (let i = 0; i < n; i++) {
      if (!sx) this.dx = volver(this.dx, 1)
      else if (Math.abs(this.dx + sx) <= MAX.reticula) this.dx += sx
      if (!sy) this.dy = volver(this.dy, 1)
      else if (Math.abs(this.dy + sy) <= MAX.reticula && Math.abs(ahora.pitch) !== VERTICAL) this.dy += sy
      for (let b = 0; b < BARRAS; b++) {
        const v = this.barras[b] + (Math.random() * 2 - 1) * MAX.salto
        this.barras[b] = Math.min(MAX.barra, Math.max(0, v))
      }
    }
  }

  pintar(h: Hoja, pitch: number): void {
    escala(h, pitch, this.dy)
    this.reticula(h)
    this.franja(h)
  }

  private reticula({ x, ox, oy }: Hoja): void {
    x.fillStyle = rgb(GRIS)
    const trazo = (dx: number, dy: number, v: readonly number[]) =>
      linea(
        x,
        v.map((c, n) => c + (n % 2 ? oy + dy : ox + dx)),
      )
    trazo(this.dx, Math.min(this.dy, 0), [147, 117, 147, 104, 159, 116, 171, 104, 171, 117])
    trazo(-this.dx, Math.max(this.dy, 0), [144, 120, 144, 123, 174, 123, 174, 120])
  }

  private franja({ x, ox, oy }: Hoja): void {
    x.fillStyle = rgb(CIAN, 0.5)
    let desde = 24
    for (const b of this.barras) {
      const ancho = Math.trunc(b / 10)
      if (desde + ancho > 240) return
      if (ancho) x.fillRect(ox + desde, oy + 20, ancho, 5)
      desde += ancho + 1
    }
  }
}

/** Two digits, and a sign before them. */
const cifra = (v: number): string => {
  const n = Math.abs(v)
  return `${v < 0 ? '-' : ''}${n < 10 ? '0' : ''}${n}`
}

/** Runs along the left edge with the view's pitch; its marks give way like the reticle. */
function escala({ x, ox, oy }: Hoja, pitch: number, dy: number): void {
  const q = Math.trunc(pitch / 32)
  let y = Math.trunc((16 * (q % 5)) / 5) + 128
  let v = 5 * Math.trunc(q / 5) - 5
  while (y - 16 >= 31) {
    y -= 16
    v += 5
  }
  for (; y < 210; y += 16, v -= 5) {
    x.texto(ox + 40, oy + y - 2, cifra(v), NUMERO)
    x.fillStyle = rgb(CIAN)
    linea(x, [ox + 42, oy + y - 1, ox + 42, oy + y + 1, ox + 45, oy + y])
    if (v % 10) continue
    linea(
      x,
      [18, -4, 41, -4, 41, 4, 18, 4, 18, -4].map((c, n) => c + (n % 2 ? oy + y + dy : ox)),
    )
    x.fillStyle = rgb(VERDE)
    x.fillRect(ox + 47, oy + y + dy, 1, 1)
  }
}
