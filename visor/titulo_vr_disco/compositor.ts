// A 2D screen that describes each tick as a list of pieces: on a page they are painted into a canvas, in the
// headset they hang as quads under a panel, whose own canvas then never has to go up again.
import type { Group, ShaderMaterial } from 'three'
import { ALTO, ANCHO, dibujarCursor, limpiar, Plancha, type Textura } from '../titulo'
import { blitPieza, type Pieza, type TexturaPieza } from './piezas'
import { Quads } from './quads'

const ALBUM = 'album'

/** What the canvas or the quads show; they are done anew only when it changes. */
interface Hecho {
  f: number
  pant: string
  aviso: number
}
const nada = (): Hecho => ({ f: -1, pant: '', aviso: -1 })

export abstract class Compositor {
  activo = false
  /** Ticks so far; they go on while the album runs. */
  f = 0
  /** The sub-screen that shows; `album` hands the frame to `album`. */
  pant = ''
  /** A notice for the ticks that `t` counts down. */
  aviso: { t: number } | null = null
  /** The loaded pictures; null until they are there. */
  T: ReadonlyMap<string, TexturaPieza> | null = null
  album: { dibujar(fb: Textura): void } | null = null
  /** Set by the headset panel: whether the quads draw the screen now. */
  gpuAparte: (() => boolean) | null = null

  private plano: Plancha | null = null
  private readonly pintado = nada()
  private readonly puesto = nada()
  private deAlbum: Textura | null = null
  private aparte = false
  private _quads: Quads | null = null

  /** The pieces of this tick, back first. */
  abstract armar(): readonly Pieza[]

  private get enAlbum(): boolean {
    return this.pant === ALBUM
  }

  private get quads(): Quads {
    this._quads ??= new Quads()
    return this._quads
  }

  /** Answers whether something has changed since the last time. */
  private anotar(h: Hecho, aviso: number): boolean {
    if (h.f === this.f && h.pant === this.pant && h.aviso === aviso) return false
    h.f = this.f
    h.pant = this.pant
    h.aviso = aviso
    return true
  }

  // ---------------------------------------------------------------- flat

  /** The canvas with the present tick. */
  lienzo(): HTMLCanvasElement {
    this.plano ??= new Plancha(ANCHO, ALTO)
    const { t: fb, lienzo } = this.plano
    if (!this.anotar(this.pintado, -1)) return lienzo
    limpiar(fb)
    if (this.enAlbum) {
      this.album?.dibujar(fb)
      this.deAlbum = fb
    } else for (const p of this.armar()) blitPieza(fb, p)
    this.plano.mostrar()
    return lienzo
  }

  /** Draws the screen where the context has its frame; `margen` is left over on both sides. */
  dibujar(x: CanvasRenderingContext2D, margen = 0): void {
    if (!this.activo) return
    const m = Math.ceil(margen)
    x.fillStyle = '#000'
    x.fillRect(-m, 0, ANCHO + 2 * m, ALTO)
    this.aparte = !this.enAlbum && this.gpuAparte?.() === true
    if (this.aparte) x.clearRect(0, 0, ANCHO, ALTO)
    else if (this.T) x.drawImage(this.lienzo(), 0, 0)
  }

  /** The host's cursor, for screens that it hosts. */
  cursorCPU(fb: Textura, x: number, y: number, w: number, h: number, brillo = 255, modo = 1): void {
    if (this.T) dibujarCursor(fb, this.T, x, y, w, h, brillo, modo)
  }

  // ---------------------------------------------------------------- headset

  /** To hang under the panel's plane, which spans the picture. */
  mallaPanel(): Group {
    return this.quads.grupo
  }

  texGPU(t: TexturaPieza) {
    return this.quads.texGPU(t)
  }

  quadGPU(i: number) {
    return this.quads.quadGPU(i)
  }

  modoGPU(material: ShaderMaterial, m: number): void {
    this.quads.modoGPU(material, m)
  }

  pintarGPU(base = 79): void {
    if (this.anotar(this.puesto, this.aviso?.t ?? -1))
      this.quads.poner(this.enAlbum ? [] : this.armar(), base)
  }

  /** Changes when the panel has to take the canvas anew. */
  get firma(): string {
    return this.enAlbum ? `a|${this.firmaAlbum()}` : `${this.pant}|${this.aparte ? 'g' : this.f}`
  }

  /** A sample of the album's picture. */
  firmaAlbum(): number {
    let suma = 0
    const d = this.deAlbum?.d
    if (d) for (let i = 0; i < d.length; i += 52) suma = (Math.imul(suma, 31) + d[i]) | 0
    return suma
  }

  dispose(): void {
    this._quads?.dispose()
    this._quads = null
    Object.assign(this.puesto, nada())
  }
}
