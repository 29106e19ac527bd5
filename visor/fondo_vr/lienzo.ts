// The backdrop on a 2D canvas: the same picture as the graphics processor's, worked out from tables that one tick
// fills for all its pixels.
import { ANCHO_PIEZA, type Animacion, type Color } from './animacion'

export const ANCHO = 320
export const ALTO = 224
const MEDIO = ALTO / 2
/** Rows that the right picture has above the others. */
export const FILAS_EXTRA = 22
export const ALTO_DER = ALTO + FILAS_EXTRA

/** Offsets of the ordered dither, four rows of four. */
export const TRAMA = [-4, 0, -3, 1, 2, -2, 3, -1, -3, 1, -4, 0, 3, -1, 2, -2] as const
const TRAMA_MIN = -4
const TRAMAS = 8

/** A picture's texel: five bits a channel, red lowest, and above them whether it adds light. 0 is transparent. */
const SUMA = 0x8000

export function texeles(rgba: Uint8ClampedArray): Uint16Array {
  const t = new Uint16Array(rgba.length / 4)
  for (let i = 0; i < t.length; i++) {
    const r = rgba[i * 4]
    const g = rgba[i * 4 + 1]
    const b = rgba[i * 4 + 2]
    t[i] = (r >> 3) | ((g >> 3) << 5) | ((b >> 3) << 10) | ((r | g | b) & 7 ? SUMA : 0)
  }
  return t
}

export interface Ajustes {
  tinte: Color
  /** Where the right picture starts in its texture page. */
  vR: number
  /** The strip, and the layer that comes nearer. */
  vrbg: boolean
  vrbg2: boolean
}

/** No texel stands there. */
const NADA = -1

export class Pintor {
  /** Bytes R, G, B, A of each pixel. */
  readonly pixeles: Uint32Array<ArrayBuffer>
  /** Columns left of the frame's centre. */
  private readonly m: number
  /** Both pictures, the right one behind the left: places in them are places here. */
  private readonly texeles: Uint16Array
  /** For each column, the texel at the top of the strip and that of the layer, or NADA. */
  private readonly tira: Int32Array
  private readonly capa: Int32Array
  /** Channels of five bits under the strip's tint; under the layer's colour, for each offset of the dither. */
  private readonly tinte = new Uint8Array(3 * 32)
  private readonly color = new Uint8Array(3 * 32 * TRAMAS)

  constructor(
    readonly ancho: number,
    izq: Uint16Array,
    der: Uint16Array,
  ) {
    this.m = ancho >> 1
    this.pixeles = new Uint32Array(ancho * ALTO)
    this.texeles = new Uint16Array(izq.length + der.length)
    this.texeles.set(izq)
    this.texeles.set(der, izq.length)
    this.tira = new Int32Array(ancho)
    this.capa = new Int32Array(ancho)
  }

  pintar(a: Animacion, ajustes: Ajustes): void {
    this.medirTira(a, ajustes.vrbg)
    this.medirCapa(a.paso, ajustes.vrbg2)
    this.teñir(a.color, ajustes.tinte)
    for (let y = -MEDIO; y < MEDIO; y++) this.fila(y, a.paso, ajustes.vR)
  }

  private medirTira({ x: xs, cual }: Animacion, si: boolean): void {
    const { tira, m, ancho } = this
    tira.fill(NADA)
    if (!si) return
    for (let i = 0; i < ancho; i++) {
      const x = i - m
      const k = piezaEn(xs, x)
      const n = Math.floor((x - xs[k]) / ANCHO_PIEZA)
      const u = x - xs[k] - n * ANCHO_PIEZA
      tira[i] = (cual[k] + n) & 1 ? (ALTO + FILAS_EXTRA) * ANCHO_PIEZA + u : u
    }
  }

  /** Columns of the layer; what lies beside the frame goes on until the picture ends. */
  private medirCapa(paso: number, si: boolean): void {
    const { capa, m, ancho } = this
    const largo = ANCHO_PIEZA - 1 - paso
    for (let i = 0; i < ancho; i++) {
      const x = i - m
      const u =
        x < 0
          ? paso + Math.floor((largo * (x + ANCHO_PIEZA)) / ANCHO_PIEZA)
          : Math.floor((largo * x) / ANCHO_PIEZA)
      capa[i] = si && u >= 0 && u < ANCHO_PIEZA ? u : NADA
    }
  }

  private teñir(color: Color, tinte: Color): void {
    for (let k = 0; k < 3; k++)
      for (let t = 0; t < 32; t++) {
        this.tinte[k * 32 + t] = Math.min(31, (t * tinte[k]) >> 7)
        for (let d = 0; d < TRAMAS; d++) {
          const c = ((t * 8 * color[k]) >> 7) + d + TRAMA_MIN
          this.color[(d * 3 + k) * 32 + t] = Math.min(255, Math.max(0, c)) >> 3
        }
      }
  }

  private fila(y: number, paso: number, vR: number): void {
    const { ancho, m, tira, capa, texeles: t, tinte, color, pixeles } = this
    const arriba = y < 0
    const alto = MEDIO - 1 - paso
    const v = Math.floor((alto * (arriba ? y + MEDIO : y)) / MEDIO)
    const filaIzq = (arriba ? v + paso : v + MEDIO) * ANCHO_PIEZA
    // Below the middle the page is read from its top, wherever the picture starts in it.
    const vDer = (arriba ? v + paso : v - vR) + FILAS_EXTRA
    const filaDer = vDer >= 0 && vDer < ALTO_DER ? (ALTO + vDer) * ANCHO_PIEZA : NADA
    const filaTira = (y + MEDIO) * ANCHO_PIEZA
    let i = (y + MEDIO) * ancho
    for (let c = 0; c < ancho; c++, i++) {
      let r = 0
      let g = 0
      let b = 0
      const abajo = tira[c] === NADA ? 0 : t[tira[c] + filaTira]
      if (abajo) {
        r = tinte[abajo & 31]
        g = tinte[32 + ((abajo >> 5) & 31)]
        b = tinte[64 + ((abajo >> 10) & 31)]
      }
      const fila = c < m ? filaIzq : filaDer
      const encima = capa[c] === NADA || fila === NADA ? 0 : t[capa[c] + fila]
      if (encima) {
        const d = (TRAMA[(y & 3) * 4 + ((c - m) & 3)] - TRAMA_MIN) * 96
        const cr = color[d + (encima & 31)]
        const cg = color[d + 32 + ((encima >> 5) & 31)]
        const cb = color[d + 64 + ((encima >> 10) & 31)]
        if (encima & SUMA) {
          r = Math.min(31, r + cr)
          g = Math.min(31, g + cg)
          b = Math.min(31, b + cb)
        } else {
          r = cr
          g = cg
          b = cb
        }
      }
      pixeles[i] = OCHO[r] | (OCHO[g] << 8) | (OCHO[b] << 16) | (255 << 24)
    }
  }
}

/** Five bits as eight. */
const OCHO = Uint8Array.from({ length: 32 }, (_, c) => (c * 255) / 31)

/** The strip's picture that covers a column or begins next on its left; left of all, the first of them. */
function piezaEn(xs: readonly number[], x: number): number {
  let k = 0
  for (let i = 1; i < xs.length; i++) {
    const mejor = xs[k] > x ? xs[i] < xs[k] : xs[i] <= x && xs[i] > xs[k]
    if (mejor) k = i
  }
  return k
}
