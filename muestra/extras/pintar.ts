// Pieces of the album's screens in grey: the engine gives them their colour, for which 128 stands.
import { MENUDA, TEXTO } from '../hud/letras'
import { en, type Mapa } from '../hud/mapa'
import { png } from '../png'

export class Pieza {
  private readonly px: Uint8Array

  constructor(
    readonly w: number,
    readonly h: number,
  ) {
    this.px = new Uint8Array(w * h * 4)
  }

  punto(x: number, y: number, v: number): void {
    if (x >= 0 && x < this.w && y >= 0 && y < this.h) this.px.set([v, v, v, 255], (y * this.w + x) * 4)
  }

  caja(x: number, y: number, w: number, h: number, v: number): this {
    for (let j = y; j < y + h; j++) for (let i = x; i < x + w; i++) this.punto(i, j, v)
    return this
  }

  /** A plate: dark metal, lit from above, with a rivet at each end. */
  chapa(v = 44): this {
    const { w, h } = this
    this.caja(0, 0, w, h, v)
      .caja(0, 0, w, 1, v + 50)
      .caja(0, h - 1, w, 1, Math.round(v / 3))
    for (let y = 1; y < h - 1; y++)
      for (let x = 0; x < w; x++) if ((x * 7 + y * 13) % 17 === 0) this.punto(x, y, v - 8)
    for (const x of [3, w - 4]) this.caja(x, (h >> 1) - 1, 1, 2, v + 60)
    return this
  }

  private pegar(m: Mapa, x: number, y: number, v: number): void {
    for (let j = 0; j < m.h; j++) for (let i = 0; i < m.w; i++) if (en(m, i, j)) this.punto(x + i, y + j, v)
  }

  /** Letters 7 rows high, from `x`, where they may hang over the edges, or about the middle. */
  texto(t: string, y: number, v: number, x?: number): this {
    const letras = [...t].map(c => (c === ' ' ? null : TEXTO.get(c)))
    if (letras.includes(undefined)) throw new Error(`no letters for ${t}`)
    const ancho = (m: Mapa | null | undefined) => (m ? m.w + 1 : 4)
    let en = x ?? Math.round((this.w - letras.reduce((s, m) => s + ancho(m), -1)) / 2)
    if (x === undefined && en < 0) throw new Error(`${t} is wider than its piece`)
    for (const m of letras) {
      if (m) this.pegar(m, en, y, v)
      en += ancho(m)
    }
    return this
  }

  /** Letters 5 rows high. */
  menuda(t: string, x: number, y: number, v: number): this {
    let en = x
    for (const c of t.toLowerCase()) {
      const m = MENUDA.get(c)
      if (m) this.pegar(m, en, y, v)
      en += m ? m.w + 1 : 4
    }
    return this
  }

  png(): Uint8Array {
    return png(this.w, this.h, this.px)
  }
}
