// How the backdrop moves: a strip of pictures that passes to the left, and over it the same pictures coming nearer,
// in colours that come, change and go. Pixels of a 320 × 224 frame, its centre at 0, 0; colours have 128 as 1.

export type Color = readonly [r: number, g: number, b: number]
/** 0 the left picture, 1 the right one. */
export type Cual = 0 | 1

/** The strip's colour. */
export const TINTE: readonly Color[] = [
  [12, 79, 60],
  [4, 101, 138],
  [38, 82, 50],
  [55, 67, 18],
]

/** Sets of three for the layer that comes nearer. */
export const COLORES: readonly (readonly [Color, Color, Color])[] = [
  [
    [34, 40, 13],
    [8, 45, 71],
    [23, 60, 14],
  ],
  [
    [16, 56, 62],
    [31, 56, 25],
    [38, 29, 57],
  ],
  [
    [12, 67, 45],
    [47, 67, 3],
    [1, 67, 87],
  ],
  [
    [53, 51, 0],
    [50, 13, 5],
    [44, 93, 13],
  ],
]

/** In which order a set's colours are visited. */
export const SECUENCIA = [0, 1, 0, 2] as const

/** Width of a picture. */
export const ANCHO_PIEZA = 160
/** Ticks of one approach, and of its first and last light. */
const CICLO = 178
const LUCE = 30
/** Parts of the way from one colour to the next; one tick each, both ends included. */
const MEZCLA = 900

export class Animacion {
  /** Left edges of the strip's pictures, and which ones they are. */
  readonly x: [number, number, number] = [0, 0, 0]
  readonly cual: [Cual, Cual, Cual] = [0, 1, 0]
  /** Colour of the layer that comes nearer, and how near it is: 0..88. */
  readonly color: [number, number, number] = [0, 0, 0]
  paso = 0
  /** Ticks since the start. */
  cuadros = 0

  /** Ticks since a picture last came round to the right; the one whose turn it is, and what it will show. */
  private desde = 0
  private turno = 0
  private sigue: Cual = 0
  /** Tick of the approach. */
  private ciclo = 0
  private mezcla = 0
  private lugar = 0

  constructor() {
    this.reiniciar()
  }

  reiniciar(): void {
    const { x, cual, color } = this
    x[0] = -ANCHO_PIEZA
    x[1] = 0
    x[2] = ANCHO_PIEZA
    cual[0] = cual[2] = this.sigue = 0
    cual[1] = 1
    color.fill(0)
    this.desde = this.turno = this.ciclo = this.mezcla = this.lugar = this.paso = this.cuadros = 0
  }

  /** One tick; `tipo2` names the set of colours. */
  cuadro(tipo2: number): void {
    this.cuadros++
    this.correr()
    this.colorear(COLORES[tipo2 & 3])
    this.paso = this.ciclo >> 1
    this.ciclo = (this.ciclo + 1) % CICLO
  }

  private correr(): void {
    const { x } = this
    for (let i = 0; i < x.length; i++) x[i]--
    if (this.desde === ANCHO_PIEZA) {
      x[this.turno] = ANCHO_PIEZA
      this.cual[this.turno] = this.sigue
      this.sigue = this.sigue ? 0 : 1
      this.turno = (this.turno + 1) % x.length
      this.desde = 0
    }
    this.desde++
  }

  private colorear(colores: readonly Color[]): void {
    const { ciclo, mezcla, lugar } = this
    const de = colores[SECUENCIA[lugar]]
    const a = colores[SECUENCIA[(lugar + 1) % SECUENCIA.length]]
    const luz = Math.min(LUCE, ciclo, CICLO - 1 - ciclo)
    for (let i = 0; i < 3; i++) {
      const c = Math.trunc((de[i] * (MEZCLA - mezcla) + a[i] * mezcla) / MEZCLA)
      this.color[i] = Math.trunc((c * luz) / LUCE)
    }
    if (this.mezcla++ < MEZCLA) return
    this.mezcla = 0
    this.lugar = (lugar + 1) % SECUENCIA.length
  }
}
