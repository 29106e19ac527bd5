// A list for fingers: rows as high as a thumb, as many as the window has room for. The rest is dragged into view.
import { blit, type Color, OPACO, type Textura, texVacia } from './cuadro'
import { ABRE, type Apertura, dibujarItem } from './panel'

/** What fingers find of the frame, in its rows: how high a thumb is, and where the window ends. */
export interface Dedos {
  alto: number
  fondo: number
}

/** Below the header. */
const ARRIBA = 36
/** What a flick keeps of its speed in each tick, and below how many rows a tick it rests. */
const ROCE = 0.92
const QUIETA = 0.5
const ALTO_TEXTO = 8
/** The line below a row, and the mark at the right edge that tells how much there is. */
const LINEA = { x: 24, w: 272, color: [12, 24, 20] } as const
const MARCA = { x: 300, w: 2, color: [60, 96, 80] } as const

const punto = texVacia(1, 1)
punto.d.fill(255)

export class ListaDedos {
  /** Rows of the frame that have left the window at its upper end. */
  private corrida = 0
  private impulso = 0

  constructor(private readonly filas: number) {}

  abrir(): void {
    this.corrida = this.impulso = 0
  }

  /** It still runs after a flick: a touch only stops it. */
  get anda(): boolean {
    return Math.abs(this.impulso) > QUIETA
  }
  parar(): void {
    this.impulso = 0
  }

  /** Index of the row at a height; −1 above the list, `filas` below it. */
  en(y: number, d: Dedos): number {
    if (y < ARRIBA) return -1
    if (y >= fin(d)) return this.filas
    return Math.min(this.filas - 1, Math.floor((y - ARRIBA + this.corrida) / d.alto))
  }

  /** One tick; `arrastre` is the finger's way, null while none lies there. */
  seguir(arrastre: number | null, d: Dedos): void {
    if (arrastre !== null) this.impulso = (this.impulso + arrastre) / 2
    else if (this.anda) this.impulso *= ROCE
    else this.impulso = 0
    this.correr(this.corrida - (arrastre ?? this.impulso), d)
  }

  private correr(a: number, d: Dedos): void {
    const max = Math.max(0, this.filas * d.alto - (fin(d) - ARRIBA))
    this.corrida = Math.min(max, Math.max(0, a))
    if (this.corrida !== a) this.impulso = 0
  }

  /** Brings a row into the window. */
  mostrar(i: number, d: Dedos): void {
    if (i >= this.filas) return
    const y = i * d.alto
    this.correr(Math.min(y, Math.max(y + d.alto - (fin(d) - ARRIBA), this.corrida)), d)
  }

  /** Calls `fila` for each row in the window, with the height of its text. */
  recorrer(d: Dedos, fila: (i: number, y: number) => void): void {
    for (let i = Math.floor(this.corrida / d.alto); i < this.filas; i++) {
      const y = ARRIBA + i * d.alto - this.corrida
      if (y >= fin(d)) return
      fila(i, y + (d.alto - ALTO_TEXTO) / 2)
    }
  }

  /** Lines between the rows, and how much of the list is seen. `k` is the panel's light. */
  dibujar(en: Textura, x0: number, y0: number, d: Dedos, k: number): void {
    const alto = fin(d) - ARRIBA
    const raya = (x: number, y: number, w: number, h: number, [r, g, b]: Color) =>
      blit(en, punto, x0 + x, y0 + y, w, h, (r * k) / 2, (g * k) / 2, (b * k) / 2, OPACO)
    this.recorrer(d, (_, y) => {
      const bajo = y + (d.alto + ALTO_TEXTO) / 2 - 1
      if (bajo < fin(d)) raya(LINEA.x, bajo, LINEA.w, 1, LINEA.color)
    })
    const todo = this.filas * d.alto
    if (todo > alto)
      raya(MARCA.x, ARRIBA + (this.corrida * alto) / todo, MARCA.w, (alto * alto) / todo, MARCA.color)
  }
}

/** Where the list ends; below it there is room for one thumb more. */
export const fin = (d: Dedos): number => d.fondo - d.alto

/** An item of the list; what hangs over its ends is cut off, and of less than half nobody could read anything. */
export function dibujarRenglon(
  en: Textura,
  x0: number,
  y0: number,
  tex: Textura,
  x: number,
  y: number,
  color: Color,
  a: Apertura,
  d: Dedos,
): void {
  const desde = Math.max(0, Math.ceil(ARRIBA - y))
  const hasta = Math.min(tex.h, Math.floor(fin(d) - y))
  if (hasta - desde < tex.h / 2) return
  if (hasta - desde === tex.h) dibujarItem(en, tex, x0 + x, y0 + y, tex.w, tex.h, color, a)
  else if (a.f >= ABRE)
    blit(
      en,
      tex,
      x0 + x,
      y0 + y + desde,
      tex.w,
      hasta - desde,
      color[0] * a.k,
      color[1] * a.k,
      color[2] * a.k,
      OPACO,
      0,
      desde,
      tex.w,
      hasta - desde,
    )
}
