// The encounters' layer of the screen: their life bars, what they say, and the fades and black bars of their scenes.
import { caption } from '../caption'
import { trasCarga } from '../comun/tras_carga'
import { ATLAS, barraMenu, type Disposicion, disposicionHud, type EstiloBarra } from '../hud'
import { alPie, lienzoSub } from '../subtitulos'
import { decir, pegar } from './rotulo'
import type { SubJefe } from './voces'

/** A life bar, in the encounter's own life units. */
export interface BarraJefe {
  /** Units of the HUD from the encounters' origin. */
  y: number
  /** Shown in red behind the present value. */
  rest: number
  now: number
  /** The bar is an eighth of this long. */
  max: number
  visible?: boolean
  conf: EstiloBarra
  /** Drawn right after the bar, in the HUD's units. */
  extra?(x: CanvasRenderingContext2D, hud: HudJefes): void
}

/** A unit of the HUD is a pixel of this screen. */
const PANTALLA = { w: 320, h: 240 } as const
const X_BARRA = 16
/** A bar with its frame, and the bars' part of the HUD. */
const FRANJA = { alto: 12, orilla: 2, ancho: 132 } as const
/** While bars are drawn, LIFE stays for so long; ms. */
const MUESTRA_VIDA = 250
/** Texts are larger under a finger. */
const DEDO = 1.25
const TAMA = ['tama_01', 'tama_02', 'tama_03']

const imagen = (url: string): Promise<HTMLImageElement | null> =>
  new Promise(listo => {
    const img = new Image()
    img.onload = () => listo(img)
    img.onerror = () => listo(null)
    img.src = url
  })

export class HudJefes {
  readonly cv = document.createElement('canvas')
  readonly tactil = matchMedia('(pointer: coarse)').matches
  /** Small pictures for the `extra` of bars. */
  readonly img: { tama?: (HTMLImageElement | null)[] } = {}
  sub: SubJefe | null = null
  /** Levels 0..1 of the fade to black and to white, and of the bars above and below. */
  negro = 0
  blanco = 0
  cine = 0
  /** Neither bars nor speech; fades stay. */
  oculto = false

  /** Raised by every new picture. */
  version = 0
  /** The bars that show. */
  private readonly barras: BarraJefe[] = []

  private readonly pincel: CanvasRenderingContext2D
  /** Somebody has drawn on it since it was cleared. */
  private sucio = false
  /** What the picture was made of: it is made anew only when that changes. */
  private readonly visto: unknown[] = []
  private vistos = 0
  private cambio = true

  constructor() {
    this.cv.id = 'jefescv'
    this.cv.hidden = true
    this.cv.style.cssText =
      'position:fixed;inset:0;width:100%;height:100%;pointer-events:none;z-index:4;image-rendering:pixelated'
    ;(document.getElementById('hud') ?? document.body).append(this.cv)
    const x = this.cv.getContext('2d')
    if (!x) throw new Error('no 2D canvas')
    this.pincel = x
    void trasCarga().then(async () => {
      this.img.tama = await Promise.all(TAMA.map(n => imagen(`assets/jefes/${n}.png`)))
    })
  }

  /** For drawings of others, after `dibujar`. Ask for it each time: that is how the next frame knows of them. */
  get x(): CanvasRenderingContext2D {
    this.sucio = true
    this.mostrar(true)
    return this.pincel
  }

  /** Once a step. */
  dibujar(jefes: readonly { barras: readonly BarraJefe[] }[], mostrarBarras = true): void {
    const d = disposicionHud()
    const conBarras = mostrarBarras && !this.oculto
    const sub = this.oculto || !caption.on ? null : this.sub
    const linea = sub && typeof sub !== 'string' ? lienzoSub(sub) : null

    this.ver(d.clave)
    this.ver(this.negro)
    this.ver(this.blanco)
    this.ver(this.cine)
    this.ver(sub)
    this.ver(linea)
    this.ver(sub && alPie.arriba)
    this.barras.length = 0
    if (conBarras)
      for (const { barras } of jefes) for (const b of barras) if (b.visible !== false) this.barras.push(b)
    for (const b of this.barras) {
      d.jefeHasta = performance.now() + MUESTRA_VIDA
      this.verBarra(b, d)
    }
    if (!this.hayCambio()) return
    this.version++

    const { innerWidth: iw, innerHeight: ih } = window
    const x = this.pincel
    if (this.cv.width !== iw || this.cv.height !== ih) {
      this.cv.width = iw
      this.cv.height = ih
    }
    x.setTransform(1, 0, 0, 1, 0, 0)
    x.clearRect(0, 0, iw, ih)
    this.sucio = false
    this.mostrar(this.conBarras || !!sub || this.negro > 0 || this.blanco > 0 || this.cine > 0)
    this.velos(x, iw, ih)
    if (this.conBarras) this.pintarBarras(x, d.kcss, d.origenJefes[0], d.origenJefes[1])
    const s = Math.max(1, Math.min(iw / PANTALLA.w, ih / PANTALLA.h)) * (this.tactil ? DEDO : 1)
    if (linea) pegar(x, linea, d, s)
    else if (typeof sub === 'string') decir(x, sub, d, s)
  }

  get conBarras(): boolean {
    return this.barras.length > 0
  }

  /** With a pixel's size and the place of the HUD's origin. */
  private pintarBarras(x: CanvasRenderingContext2D, k: number, ox: number, oy: number): void {
    x.imageSmoothingEnabled = false
    x.setTransform(k, 0, 0, k, ox, oy)
    for (const b of this.barras) {
      barraMenu(x, X_BARRA, b.y, b.rest, b.now, b.max, b.conf)
      b.extra?.(x, this)
    }
    x.setTransform(1, 0, 0, 1, 0, 0)
  }

  /** The bars alone, on a canvas that becomes as large as they are: the headset has a place of its own for them. */
  pintarFranja(cv: HTMLCanvasElement): void {
    const arriba = Math.min(...this.barras.map(b => b.y)) - FRANJA.orilla
    const abajo = Math.max(...this.barras.map(b => b.y)) + FRANJA.alto + FRANJA.orilla
    cv.width = FRANJA.ancho
    cv.height = abajo - arriba
    const x = cv.getContext('2d')
    if (x) this.pintarBarras(x, 1, FRANJA.orilla - X_BARRA + 1, -arriba)
  }

  /** An empty canvas over the whole picture would have the browser mix the two in every frame. */
  private mostrar(si: boolean): void {
    if (this.cv.hidden === si) this.cv.hidden = !si
  }

  private velos(x: CanvasRenderingContext2D, iw: number, ih: number): void {
    if (this.negro > 0) {
      x.fillStyle = `rgba(0,0,0,${Math.min(1, this.negro)})`
      x.fillRect(0, 0, iw, ih)
    }
    if (this.blanco > 0) {
      x.fillStyle = `rgba(255,255,255,${Math.min(1, this.blanco)})`
      x.fillRect(0, 0, iw, ih)
    }
    if (this.cine > 0) {
      const h = Math.round((ih / 8) * Math.min(1, this.cine))
      x.fillStyle = '#000'
      x.fillRect(0, 0, iw, h)
      x.fillRect(0, ih - h, iw, h)
    }
  }

  private verBarra(b: BarraJefe, { kcss, origenJefes }: Disposicion): void {
    // Its name can't be written before the letters have come.
    this.ver(ATLAS.idxNum)
    this.ver(kcss)
    this.ver(origenJefes[0])
    this.ver(origenJefes[1])
    this.ver(b.y)
    this.ver(b.rest)
    this.ver(b.now)
    this.ver(b.max)
    this.ver(b.conf)
    // What these draw may change by itself.
    if (b.extra) this.cambio = true
  }

  private ver(v: unknown): void {
    if (this.visto[this.vistos] !== v) {
      this.visto[this.vistos] = v
      this.cambio = true
    }
    this.vistos++
  }

  private hayCambio(): boolean {
    const si = this.cambio || this.sucio || this.visto.length !== this.vistos
    this.visto.length = this.vistos
    this.vistos = 0
    this.cambio = false
    return si
  }

  destruir(): void {
    this.cv.remove()
  }
}
