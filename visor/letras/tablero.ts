// The text board: a small picture with a colour table, on which all texts of the pack's fonts are drawn.
import { FIN, lugarZen } from './codigos'
import { escribir } from './escribir'
import { ALTO, type FuenteVocast } from './fuente'
import { pincelDe } from './pincel'

export type RGB = readonly [r: number, g: number, b: number]
/** Transparent, then three levels of ink. */
export type Paleta = readonly [nada: RGB, tenue: RGB, media: RGB, plena: RGB]
/** Wide glyphs by index: 36 bytes each, 12 rows of 12 pixels of 2 bits. */
export type TablaZen = Readonly<Record<number, Uint8Array | undefined>>
/** Ink of a wide glyph's pixel. */
export type LectorZen = (fila: number, columna: number) => number

const NADA: RGB = [0, 0, 0]

/** The shades of a 15-bit console colour. */
export function clutColor(c: number): Paleta {
  const tono = (l: number): RGB => {
    const canal = (bit: number) => {
      const v = Math.trunc((((c >> bit) & 31) * l) / 3)
      return (v << 3) | (v >> 2)
    }
    return [canal(0), canal(5), canal(10)]
  }
  return [NADA, tono(1), tono(2), tono(3)]
}

/** Normal, highlighted, dim, warning. */
export const COLORES_TEXTO = [0x6739, 0x3bef, 0x3a4b, 0x1094] as const

const ENTRE = 6
/** Rows from one line to the next. */
export const PASO = ALTO + ENTRE

/** Width and row of the long dash. */
const RAYA = 18
const FILA_RAYA = 5

export class Tablero {
  /** One byte a pixel: colour index × 4 + ink. */
  readonly px: Uint8Array
  /** Right edge of the widest line of the last text; who centres the text goes by it. */
  maxW = 0
  /** Rows between two lines. */
  lSkip = ENTRE
  /** The most lines of a text. */
  cH = 4
  /** Rows that lines may take. */
  alto = PASO * this.cH + 2
  /** Table 1 of the wide glyphs: the current call's own. */
  zen1: TablaZen | null = null
  /** The further tables by number. */
  zenT: Readonly<Record<number, TablaZen | undefined>> = {}
  clut: Paleta[] = COLORES_TEXTO.map(clutColor)
  private x: CanvasRenderingContext2D | null = null
  private img: ImageData | null = null

  constructor(
    /** May be swapped between two texts. */
    public f: FuenteVocast,
    readonly w = 252,
    readonly h = 76,
  ) {
    this.px = new Uint8Array(w * h)
  }

  limpiar(): void {
    this.px.fill(0)
    this.maxW = 0
  }

  /** Room that the coming character will take, as the line breaks reckon. */
  ancho(codigo: number): number {
    if (codigo === FIN) return 0
    const c = codigo & 0xff
    const angosto = codigo < 0x8100 && c !== 0x23 && (c < 0x10 || c > 0x1f)
    return angosto ? (this.f.ascii[c - 32]?.[2] ?? 0) : ALTO
  }

  /** Draws a narrow character and answers its advance. Code 0 is the long dash. */
  hankaku(x: number, y: number, codigo: number, color: number): number {
    if (codigo === 0) {
      for (let c = 0; c < RAYA; c++) this.tinta(x + c, y + FILA_RAYA, 3, color)
      return RAYA
    }
    const { ascii, europea, aw, niv } = this.f
    const g = ascii[(codigo > 128 && !europea ? codigo - 34 : codigo) - 32]
    if (!g) return 0
    const [gx, dy, w] = g
    const hasta = Math.min(w, aw - gx)
    for (let r = 0; r < ALTO; r++)
      for (let c = 0; c < hasta; c++) this.tinta(x + c, y + dy + r, niv[r * aw + gx + c] ?? 0, color)
    return w
  }

  /** Draws a wide character; without a glyph it erases the cell. */
  zenkaku(x: number, y: number, codigo: number, color: number): void {
    const g = this.glifoZen(codigo)
    for (let r = 0; r < ALTO; r++)
      for (let c = 0; c < ALTO; c++)
        if (g) this.tinta(x + c, y + 1 + r, g(r, c), color)
        else if (this.dentro(x + c, y + 1 + r)) this.px[(y + 1 + r) * this.w + x + c] = color << 2
  }

  glifoZen(codigo: number): LectorZen | null {
    const { zen, zenY, zenPaso, aw, niv } = this.f
    const [tabla, n] = lugarZen(codigo, zen)
    if (tabla === 0) {
      if (n < 0 || n >= zen) return null
      const x = n * zenPaso
      return (r, c) => (x + c < aw ? (niv[(zenY + r) * aw + x + c] ?? 0) : 0)
    }
    const g = (tabla === 1 ? this.zen1 : this.zenT[tabla])?.[n]
    return g ? (r, c) => ((g[r * 3 + (c >> 2)] ?? 0) >> (6 - 2 * (c & 3))) & 3 : null
  }

  private dentro(x: number, y: number): boolean {
    return x >= 0 && y >= 0 && x < this.w && y < this.h
  }

  private tinta(x: number, y: number, nivel: number, color: number): void {
    if (nivel && this.dentro(x, y)) this.px[y * this.w + x] |= (color << 2) | nivel
  }

  /**
   * Draws a text from (xtop, ytop) on. Answers 0, or 1 when it had to break a line by itself. A negative answer
   * means that the text stopped early: `0x80000000 | i`, where unit i is the first that wasn't drawn.
   */
  dibujar(texto: string, xtop: number, ytop: number, color0 = 0): number {
    return escribir(this, texto, xtop, ytop, color0)
  }

  /** The text alone, from the top. */
  imprimir(texto: string, color = 0): number {
    this.limpiar()
    return this.dibujar(texto, 0, this.lSkip, color)
  }

  /** The board as a picture; always the same canvas. */
  volcar(): HTMLCanvasElement {
    const { w, h, px } = this
    this.x ??= pincelDe(w, h)
    this.img ??= this.x.createImageData(w, h)
    const d = this.img.data
    for (let n = 0, o = 0; n < px.length; n++, o += 4) {
      const v = px[n] ?? 0
      const [r, g, b] = this.clut[v >> 2]?.[v & 3] ?? NADA
      d[o] = r
      d[o + 1] = g
      d[o + 2] = b
      d[o + 3] = v & 3 ? 255 : 0
    }
    this.x.putImageData(this.img, 0, 0)
    return this.x.canvas
  }
}
