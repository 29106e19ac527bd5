// The title's layer over the page: the frame of 320 × 224 in its middle, as large as it fits, and the panorama
// around it up to the window's edges.
import { ALTO, ANCHO, limpiar, type Textura } from './cuadro'
import type { Dedos } from './lista_dedos'
import { Plancha } from './plancha'
import type { Punto } from './tipos'

/** Rows of the canvas that a headset shows; those below the frame stay black. */
const ALTO_VR = 240
/** Columns of the frame that must show; a narrow window cuts off what is empty beside them. */
export const VISIBLE = { titulo: 232, menus: 288, todo: ANCHO } as const
const DPR_MAX = 3
/** A whole scale is sharp, and worth so much of the size. */
const ENTERA = 0.9
/** Columns and rows beside the frame that are drawn at most. */
const MARGEN_MAX = 420

/** Page pixels that a thumb needs. */
const PULGAR = 44
/** Rows that stay free at the window's lower edge, where a phone has its own gestures. */
const ORILLA = 14

/** Page pixels as pixels of the device. */
const enPuntos = (px: number) => Math.max(1, Math.round(px * Math.min(DPR_MAX, devicePixelRatio || 1)))

export class Vista {
  readonly capa = document.createElement('div')
  /** Kept across shows; a headset shows its canvas. */
  readonly cuadro = new Plancha(ANCHO, ALTO, ALTO_VR)
  /** The panorama, with the frame at (mx, my). */
  amplia = new Plancha(ANCHO, ALTO)
  mx = 0
  my = 0
  private readonly lienzo = document.createElement('canvas')
  private readonly x = this.lienzo.getContext('2d')
  /** Enlarged by a whole number first, so that pixels stay even at scales between. */
  private readonly medio = document.createElement('canvas')
  private readonly xMedio = this.medio.getContext('2d')
  private escala = 1
  private ox = 0
  private oy = 0
  private visible = 0
  /** The menus' frame goes on above and below. */
  private alta = false
  readonly dedos: Dedos = { alto: 0, fondo: ALTO }

  constructor(
    private readonly contenedor: HTMLElement,
    orden: number,
  ) {
    const suelta = contenedor === document.body || contenedor === document.documentElement
    const { style } = this.capa
    style.cssText = `position:${suelta ? 'fixed' : 'absolute'};inset:0;background:#000;overflow:hidden;cursor:default;user-select:none;-webkit-user-select:none;touch-action:none`
    style.zIndex = String(orden)
    this.capa.setAttribute('role', 'application')
    this.lienzo.style.cssText = 'display:block;width:100%;height:100%'
    this.capa.append(this.lienzo)
  }

  poner(): void {
    const { contenedor: c } = this
    if (this.capa.style.position === 'absolute' && getComputedStyle(c).position === 'static')
      c.style.position = 'relative'
    c.append(this.capa)
    this.transparente(false)
  }

  /** The frame stands alone on black. */
  private get solo(): boolean {
    return this.visible !== VISIBLE.titulo
  }

  /** Lets what lies below the title show through. */
  transparente(si: boolean): void {
    this.capa.style.background = si ? 'transparent' : '#000'
    this.lienzo.style.visibility = si ? 'hidden' : 'visible'
  }

  /** The layer has another size than at the last presentation. */
  cambio(): boolean {
    const { capa, lienzo } = this
    return enPuntos(capa.clientWidth) !== lienzo.width || enPuntos(capa.clientHeight) !== lienzo.height
  }

  /**
   * Fits the frame into the layer; `visible` columns in its middle must show. The panorama goes on around it, and so
   * does what is `alta` above and below.
   */
  ajustar(visible: number, alta = false): void {
    if (visible === this.visible && alta === this.alta && !this.cambio()) return
    const { capa, lienzo } = this
    const w = enPuntos(capa.clientWidth)
    const h = enPuntos(capa.clientHeight)
    this.visible = visible
    this.alta = alta
    lienzo.width = w
    lienzo.height = h
    const s = Math.min(w / visible, h / ALTO)
    this.escala = Math.floor(s) > s * ENTERA ? Math.floor(s) : s
    this.ox = Math.round((w - ANCHO * this.escala) / 2)
    this.oy = Math.round((h - ALTO * this.escala) / 2)
    const margen = (o: number) => Math.min(MARGEN_MAX, Math.max(0, Math.ceil(o / this.escala)))
    this.mx = this.solo ? 0 : margen(this.ox)
    this.my = this.solo && !alta ? 0 : margen(this.oy)
    this.dedos.alto = enPuntos(PULGAR) / this.escala
    this.dedos.fondo = ALTO + Math.max(0, this.my - ORILLA)
    const [aw, ah] = [ANCHO + 2 * this.mx, ALTO + 2 * this.my]
    if (aw !== this.amplia.t.w || ah !== this.amplia.t.h) this.amplia = new Plancha(aw, ah)
  }

  /** The panorama's middle becomes the frame's background. */
  tomarCentro(): void {
    const { px, t } = this.amplia
    for (let y = 0, k = 0; y < ALTO; y++)
      for (let i = (y + this.my) * t.w + this.mx, fin = k + ANCHO; k < fin; i++, k++)
        this.cuadro.px[k] = px[i]
  }

  /** Draws beyond the frame, too, which begins at (x0, y0) there. What lay there before is gone. */
  extender(pintar: (en: Textura, x0: number, y0: number) => void): void {
    limpiar(this.amplia.t)
    this.devolverCentro()
    pintar(this.amplia.t, this.mx, this.my)
    this.tomarCentro()
  }

  private devolverCentro(): void {
    const { px, t } = this.amplia
    for (let y = 0, k = 0; y < ALTO; y++)
      for (let i = (y + this.my) * t.w + this.mx, fin = k + ANCHO; k < fin; i++, k++)
        px[i] = this.cuadro.px[k]
  }

  /** Puts the frame on both canvases. */
  mostrar(): void {
    const { x, lienzo, amplia, escala: s } = this
    this.cuadro.mostrar()
    this.devolverCentro()
    amplia.mostrar()
    if (!x) return
    const [aw, ah] = [amplia.t.w, amplia.t.h]
    const [px, py] = [this.ox - this.mx * s, this.oy - this.my * s]
    if (this.solo) {
      x.fillStyle = '#000'
      x.fillRect(0, 0, lienzo.width, lienzo.height)
    }
    const k = Math.ceil(s)
    if (k === s || !this.xMedio) {
      x.imageSmoothingEnabled = false
      x.drawImage(amplia.lienzo, px, py, aw * s, ah * s)
      return
    }
    if (this.medio.width !== aw * k || this.medio.height !== ah * k) {
      this.medio.width = aw * k
      this.medio.height = ah * k
    }
    this.xMedio.imageSmoothingEnabled = false
    this.xMedio.drawImage(amplia.lienzo, 0, 0, aw * k, ah * k)
    x.imageSmoothingEnabled = true
    x.drawImage(this.medio, px, py, aw * s, ah * s)
  }

  /** Frame coordinates of a place on the page. */
  logico(clientX: number, clientY: number): Punto {
    const r = this.lienzo.getBoundingClientRect()
    const k = r.width ? this.lienzo.width / r.width : 1
    return {
      x: ((clientX - r.left) * k - this.ox) / this.escala,
      y: ((clientY - r.top) * k - this.oy) / this.escala,
    }
  }

  quitar(): void {
    this.capa.remove()
  }
}
