// Credit lines that a script shows over the running game: pictures of text that fade in, stay and fade out.
import type { Actor } from '../comun/tipos_nivel'
import type { Dinamicos } from './dinamicos'
import { numero, numeros } from './opciones'

/** Options of a `TELOP`: `-l` pictures, `-p` their places (x, y in a picture of 320 × 240), `-t` ticks, `-f` fade. */
const DURA = 150
const FUNDE = 15
const ESCALA = 4

export interface LineaTelop {
  img: string
  x: number
  y: number
  /** Its language has been chosen. */
  sinIdioma?: boolean
}

/** A picture that may be drawn. */
export type Imagen = CanvasImageSource & { width: number; height: number }

export class Telops {
  lienzo: HTMLCanvasElement | null = null
  visible = false
  private t = -1
  private dura = DURA
  private funde = FUNDE
  private dibujos: { imagen: Imagen; linea: LineaTelop }[] = []
  private cambios = 0
  /** How strongly they show now, 0..1. */
  private fuerza = 0
  private pedido = 0

  constructor(private readonly din: Dinamicos) {}

  /** Raised whenever the lines were drawn, or just disappeared. */
  firma(): number {
    return this.cambios
  }

  /** For whoever draws them over the page. */
  get lineas(): { src: string; x: number; y: number; img: Imagen; a: number; sinIdioma?: boolean }[] {
    return this.dibujos.map(({ linea: { img: src, ...l }, imagen }) => ({
      ...l,
      ...{ src, img: imagen, a: this.fuerza },
    }))
  }

  async mostrar(a: Actor): Promise<void> {
    const p = numeros(a, 'p')
    const dadas = (a.opts.l ?? [])
      .filter(v => typeof v === 'string')
      .map((img, i): LineaTelop => ({ img, x: p[i * 2] ?? 0, y: p[i * 2 + 1] ?? 0 }))
    const mio = ++this.pedido
    const lineas = this.din.telopsGuion?.(dadas) ?? dadas
    const imagenes = await Promise.all(lineas.map(l => this.din.cargarImagen?.(l.img) ?? null))
    if (mio !== this.pedido) return
    this.dibujos = lineas.flatMap((linea, i) => {
      const imagen = imagenes[i]
      return imagen ? [{ linea, imagen }] : []
    })
    this.dura = numero(a, 't', DURA)
    this.funde = Math.max(1, numero(a, 'f', FUNDE))
    this.t = this.dibujos.length ? 0 : -1
  }

  tic(): void {
    if (this.t < 0) return
    const t = this.t++
    const k = Math.min(1, t / this.funde, (this.dura - t) / this.funde)
    if (t < this.dura) this.dibujar(Math.max(0, k), t === this.funde)
    else {
      this.t = -1
      this.visible = false
      this.cambios++
    }
  }

  /** Drawn while it fades, and once when it stands. */
  private dibujar(k: number, llena: boolean): void {
    if ((k === 1 && !llena) || typeof document === 'undefined') return
    this.lienzo ??= Object.assign(document.createElement('canvas'), {
      width: 320 * ESCALA,
      height: 240 * ESCALA,
    })
    const c = this.lienzo.getContext('2d')
    if (!c) return
    c.clearRect(0, 0, this.lienzo.width, this.lienzo.height)
    c.imageSmoothingEnabled = false
    c.globalAlpha = k
    this.fuerza = k
    for (const { imagen, linea } of this.dibujos) {
      if (this.din.dibujarTelop?.(c, linea, imagen, ESCALA, k)) continue
      c.drawImage(imagen, linea.x * ESCALA, linea.y * ESCALA, imagen.width * ESCALA, imagen.height * ESCALA)
    }
    this.visible = k > 0
    this.cambios++
  }

  soltar(): void {
    this.pedido++
    this.t = -1
    this.visible = false
    this.dibujos = []
  }
}
