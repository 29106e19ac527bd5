// How the headset's menu looks, and which row is where.
import { limitar } from '../comun/unidades'
import { rotuloDe } from './entradas'
import { lienzoNuevo } from './lienzos'
import type { MenuCasco } from './menu'
import { COLOR } from './tablas'

/** Logical size, and how much larger it is drawn. */
const W = 320
const H = 240
const K = 2
/** Rows that show at once; their column, their height and their distance. */
const FILAS = 10
const X0 = 42
const ANCHO = 236
const ALTO = 16
const PASO = 19
/** The rows begin so far below the title. */
const CABEZA = 20

const altoDe = (n: number): number => CABEZA + n * PASO - 3 + 16

const FONDO = 'rgba(0, 4, 2, 0.95)'
const CAJA = { si: 'rgba(0, 110, 60, 0.38)', no: 'rgba(4, 14, 8, 0.8)' } as const
const PALIDO = '#9fd8a0'

export class DibujoMenu {
  private cv: HTMLCanvasElement | null = null
  /** The rows that show: the first one, how many, and where they begin. */
  primera = 0
  n = 0
  private y0 = 0

  get lienzo(): HTMLCanvasElement {
    this.cv ??= lienzoNuevo(W * K, H * K)
    return this.cv
  }

  /** The row at this point; −1: none. */
  en(x: number, y: number): number {
    const i = Math.floor((y - this.y0) / PASO)
    const dentro = x >= X0 && x < X0 + ANCHO && i >= 0 && i < this.n && y - this.y0 - i * PASO < ALTO
    return dentro ? this.primera + i : -1
  }

  /** −1 and 1: the quarters at the ends of a row. */
  ladoDe(x: number): number {
    const t = (x - X0) / ANCHO
    return t < 0.25 ? -1 : t >= 0.75 ? 1 : 0
  }

  /** Scrolls as little as brings the choice into view. */
  acomodar({ entradas: { length }, sel }: MenuCasco): void {
    const n = Math.min(length, FILAS)
    this.primera = limitar(limitar(this.primera, sel - n + 1, sel), 0, length - n)
    this.n = n
    this.y0 = CABEZA + Math.max(4, Math.round((H - altoDe(n)) / 2))
  }

  /** After `acomodar`. */
  dibujar({ entradas, sel, titulo, pie }: MenuCasco): void {
    const c = this.lienzo.getContext('2d')
    if (!c) return
    const { n } = this
    const arriba = this.y0 - CABEZA

    c.setTransform(K, 0, 0, K, 0, 0)
    c.clearRect(0, 0, W, H)
    c.lineWidth = 1
    const caja = (x: number, y: number, w: number, h: number, fondo: string, borde: string) => {
      c.fillStyle = fondo
      c.fillRect(x, y, w, h)
      c.strokeStyle = borde
      c.strokeRect(x + 0.5, y + 0.5, w - 1, h - 1)
    }
    const escribir = (t: string, x: number, y: number, letra: string, color: string, ancho = ANCHO) => {
      c.font = letra
      c.fillStyle = color
      c.fillText(t.toUpperCase(), x, y, ancho)
    }
    const flecha = (y: number, hacia: number) => {
      const x = X0 + ANCHO - 8
      c.fillStyle = COLOR.medio
      c.beginPath()
      c.moveTo(x, y + (hacia < 0 ? 5 : 0))
      c.lineTo(x + 8, y + (hacia < 0 ? 5 : 0))
      c.lineTo(x + 4, y + (hacia < 0 ? 0 : 5))
      c.fill()
    }
    c.textAlign = 'center'
    c.textBaseline = 'top'

    caja(32, arriba - 8, 256, altoDe(n) + 16, FONDO, COLOR.marco)
    escribir(titulo, W / 2, arriba, '10px QVR8, monospace', COLOR.claro)
    if (this.primera > 0) flecha(this.y0 - 12, -1)
    if (this.primera + n < entradas.length) flecha(this.y0 + n * PASO - 2, 1)

    for (let i = 0; i < n; i++) {
      const e = entradas[this.primera + i]
      if (!e) continue
      const elegida = this.primera + i === sel
      const y = this.y0 + i * PASO
      const color = elegida ? COLOR.claro : PALIDO
      const letra = '9px QVR8, monospace'
      caja(X0, y, ANCHO, ALTO, elegida ? CAJA.si : CAJA.no, elegida ? COLOR.claro : COLOR.marco)
      const cambia = !!(e.izq || e.der)
      escribir(rotuloDe(e), W / 2, y + 4, letra, color, cambia ? 202 : 226)
      if (!cambia) continue
      escribir('<', X0 + 10, y + 4, letra, color)
      escribir('>', X0 + ANCHO - 10, y + 4, letra, color)
    }
    escribir(pie, W / 2, this.y0 + n * PASO + 4, '8px QVR, Consolas, monospace', COLOR.medio)
  }
}
