// What the binoculars show over the picture: zoom, pitch, a rectangle that trails the turning view, and how much
// stands at which distance.
import { type Camera, type Object3D, Vector3 } from 'three'
import { ANG, limitar, normalizarAngulo } from '../comun/unidades'
import { anchoTextoMenu, cargarAtlasHud, type Tinte } from '../hud'
import {
  apagada,
  colocar,
  fase,
  H0,
  type Hoja,
  Lienzos,
  lineaClara,
  MAX_DT,
  type PanelesVR,
  Pantalla,
  type Pintar,
  puestos,
  RITMO,
  trazar,
  VISERA,
  W0,
} from './marco'
import { nuevoPliego } from './pliego'
import { BANDAS, histogramaProfundidad } from './profundidad'
import { linea, rgb } from './raster'
import { cargarVistel, type Vistel } from './vistel'

/** Frames before anything shows. */
export const HUD_DISP_DELAY = 16
/** Sounds: it opens, it zooms. */
export const SE_MIRA = { abre: 21, zoom: 36 } as const

const CIAN = rgb([46, 65, 65], 0.5)
const CLARO = rgb([135, 177, 104])
const VERDE: Tinte = [71, 113, 40]
const BARRAS = rgb(VERDE, 0.5)
const BARRA_ZOOM = rgb(VERDE)
const ROTULO: Tinte = [127, 166, 97]
const ANGULO: Tinte = [101, 133, 77]

/** Frames of the opening; until then the buttons don't zoom. */
const ABRE = 8
const ZOOM = { min: 320, max: 3200 } as const
/** How far the rectangle trails, and the turn in 4096ths that moves it. */
const RECUADRO = { max: 8, giro: 0.25 } as const
const MAX_CUADROS = 8

export interface EstadoScope {
  activo: boolean
  /** 320 is the plain view. */
  zoom?: number
  camara?: Camera | null
  escena?: Object3D | null
  vr?: boolean
  /** Nobody turns the view: the rectangle stays in the middle. */
  sinPad?: boolean
  /** Angle to be shown in place of the camera's. */
  angulo?: number
}

export interface OpcionesScope {
  base?: string
  se?: (id: number) => void
  /** Without its own canvas on the page it is painted by whoever asks. */
  lienzo?: boolean
  contenedor?: HTMLElement
  z?: number
}

const frente = new Vector3()
const cuatro = [0, 0, 0, 0]
const seis = [0, 0, 0, 0, 0, 0]

export class MiraScope {
  activo = false
  /** Frames since it was raised. */
  t = -1
  /** Where the stripes at the sides are on their way, 0..14. */
  f62 = 0
  /** Frames for which the zoom has been moving. */
  contZoom = 0
  readonly rect = { x: 0, y: 0 }
  zoom: number = ZOOM.min
  angulo = 0
  acum = 0
  readonly barras = new Float64Array(BANDAS)
  vr = false
  atlas = false
  dibujo: Vistel | null = null
  readonly pantalla: Pantalla | null
  private yaw: number | null = null
  private pitch = 0
  private llamadas = 0
  private hecha: string | null = null
  private readonly lienzos = new Lienzos()
  private readonly se: (id: number) => void
  private readonly pintor: Pintar = (x, ox, oy, Wu, Hu) => this.pintar(x, ox, oy, Wu, Hu)

  constructor({ base, se, lienzo = true, contenedor, z = 3 }: OpcionesScope = {}) {
    this.se = se ?? (() => {})
    this.pantalla = lienzo ? new Pantalla('miracv', contenedor ?? document.body, z) : null
    void cargarVistel('scope', base).then(d => {
      this.dibujo = d
    })
    void cargarAtlasHud().then(si => {
      this.atlas = si
      this.hecha = null
    })
  }

  /** Frames since the opening began. */
  get s(): number {
    return this.t - HUD_DISP_DELAY
  }
  get visible(): boolean {
    return this.activo && this.dibujo !== null && this.s >= 0
  }
  /** The buttons zoom now. */
  get aceptaPad(): boolean {
    return this.activo && this.s >= ABRE
  }
  /** Changes with the picture; empty while there is none. */
  get firma(): string {
    if (!this.visible || !this.dibujo) return ''
    this.hecha ??= this.firmar(this.dibujo)
    return this.hecha
  }
  private firmar(dibujo: Vistel): string {
    const { atlas, s, zoom, f62, rect, angulo, barras } = this
    let alto = ''
    for (const b of barras) alto += `,${Math.min(BARRA.max, Math.floor(b))}`
    return `${atlas}|${Math.min(s, ABRE)}|${fase(dibujo, s)}|${Math.floor(zoom)}|${f62}|${rect.x},${rect.y}|${angulo}${alto}`
  }

  /** As new. */
  reiniciar(): void {
    this.activo = false
    this.t = -1
    this.f62 = this.contZoom = this.angulo = this.acum = this.pitch = this.llamadas = 0
    this.rect.x = this.rect.y = 0
    this.zoom = ZOOM.min
    this.yaw = this.hecha = null
    this.barras.fill(0)
  }

  /** Once in every drawn frame; `dt` in seconds of the game. */
  actualizar(dt: number, e: EstadoScope): void {
    this.vr = e.vr === true
    if (!e.activo) {
      if (this.activo) this.reiniciar()
      return
    }
    this.acum += Math.min(dt, MAX_DT) * RITMO
    if (!this.activo) {
      const resto = Math.min(this.acum, 1)
      this.paso(e)
      this.acum = resto
    }
    for (let n = 0; n < MAX_CUADROS && this.acum >= 1 - 1e-6; n++) {
      this.acum = Math.max(0, this.acum - 1)
      this.paso(e)
    }
    // The stage is counted at every other call only.
    if (!this.visible || dt <= 0 || this.llamadas++ % 2) return
    histogramaProfundidad(e.escena, e.camara, this.barras)
    this.hecha = null
  }

  /** One frame of 1/30 s. */
  paso(e: EstadoScope): void {
    if (!e.activo) {
      if (this.activo) this.reiniciar()
      return
    }
    if (!this.activo) {
      this.reiniciar()
      this.activo = true
    }
    this.t++
    this.hecha = null
    const zoom = limitar(e.zoom || ZOOM.min, ZOOM.min, ZOOM.max)
    if (this.s === 0) this.se(SE_MIRA.abre)
    let yaw = 0
    let pitch = 0
    if (e.camara) {
      frente.setFromMatrixColumn(e.camara.matrixWorld, 2).normalize().negate()
      yaw = Math.atan2(-frente.x, -frente.z)
      pitch = Math.asin(limitar(frente.y, -1, 1))
    }
    if (this.s >= ABRE) {
      this.rayas(zoom)
      const quieto = e.sinPad || this.yaw === null
      this.arrastrar(
        quieto ? 0 : normalizarAngulo(yaw - (this.yaw ?? yaw)) / ANG,
        quieto ? 0 : (pitch - this.pitch) / ANG,
      )
    }
    this.zoom = zoom
    this.yaw = yaw
    this.pitch = pitch
    this.angulo = e.angulo ?? (e.sinPad ? 0 : Math.round(pitch / ANG) + 0)
  }

  /** The stripes run along while it zooms, and are heard. */
  private rayas(zoom: number): void {
    const entra = zoom > this.zoom + 0.5
    if (!entra && zoom >= this.zoom - 0.5) {
      this.contZoom = 0
      return
    }
    this.f62 = (this.f62 + (entra ? 1 : 14)) % 15
    if ((this.contZoom & 3) === 0) this.se(SE_MIRA.zoom)
    this.contZoom++
  }

  /** The rectangle stays behind the view, and comes back. */
  private arrastrar(yaw: number, pitch: number): void {
    const { max, giro } = RECUADRO
    const { rect } = this
    if (Math.abs(yaw) <= giro && Math.abs(pitch) <= giro) {
      rect.x -= Math.sign(rect.x)
      rect.y -= Math.sign(rect.y)
      return
    }
    if (Math.abs(pitch) > giro) rect.y = limitar(rect.y - Math.sign(pitch), -max, max)
    if (Math.abs(yaw) > giro) rect.x = limitar(rect.x - Math.sign(yaw), -max, max)
  }

  /** False when there is nothing to be seen. */
  pintar(x: CanvasRenderingContext2D, ox: number, oy: number, Wu: number, Hu: number): boolean {
    const { dibujo, s } = this
    if (!this.visible || !dibujo) return false
    const pliego = nuevoPliego(Wu, Hu)
    const h: Hoja = { x: pliego, ox: Math.round(ox), oy: Math.round(oy), Wu, Hu }
    for (let n = dibujo.prims.length - 1; n >= 0; n--) {
      const p = dibujo.prims[n]
      if (p.tipo === 'texto' || apagada(p, s)) continue
      colocar(p, s, dibujo.cuadros, h)
      trazar(pliego, p)
    }
    if (s < ABRE) abrir(h, s)
    else this.pintarDatos(h)
    for (const p of dibujo.prims) {
      if (p.tipo !== 'texto') continue
      colocar(p, s, dibujo.cuadros, h)
      pliego.texto(puestos[0], puestos[1], p.texto, p.colores[0])
    }
    if (s >= ABRE) this.rotular(h)
    pliego.volcar(x)
    return true
  }

  private pintarDatos(h: Hoja): void {
    const { x, ox, oy } = h
    x.fillStyle = BARRAS
    for (let j = BANDAS - 1; j >= 0; j--) {
      const izq = ox + BARRA.x + BARRA.paso * j
      const pie = oy + BARRA.pie
      const alto = pie - Math.trunc(Math.min(BARRA.max, Math.floor(this.barras[j])) / 2)
      seis[0] = izq
      seis[1] = seis[3] = alto
      seis[2] = seis[4] = izq + BARRA.ancho
      seis[5] = pie
      lineaClara(x, seis)
    }
    const izq = 130 + this.rect.x
    const der = 189 + this.rect.x
    const alto = 102 + this.rect.y
    const bajo = 137 + this.rect.y
    x.fillStyle = CLARO
    recta(h, izq, alto, izq, bajo)
    recta(h, izq, alto, der, alto)
    recta(h, der, alto, der, bajo)
    recta(h, izq, bajo, der, bajo)
    for (let n = 3; n >= 0; n--) par(h, this.f62 + 258 + 15 * n, 66 - Math.trunc((this.f62 * 9) / 15) - 9 * n)
    const fin = Math.trunc((this.zoom - ZOOM.min) / 16) + 48
    x.fillStyle = BARRA_ZOOM
    recta(h, 48, 46, fin, 46)
    recta(h, fin, 46, fin, 52)
  }

  private rotular({ x, ox, oy }: Hoja): void {
    const aumento = 100 * Math.trunc(this.zoom / ZOOM.min)
    x.texto(ox + 20, oy + 34, `- ZOOM LEVEL - - ${aumento} -`, ROTULO)
    const angulo = String(this.angulo)
    x.texto(ox + 32 - anchoTextoMenu(angulo), oy + 101, angulo, ANGULO)
  }

  /** Painted on a canvas of its own, with the frame at (ox, oy); each key has one. */
  lienzo(Wu: number, Hu: number, ox: number, oy: number, clave = '_buf'): HTMLCanvasElement {
    return this.lienzos.pintar(clave, Wu, Hu, ox, oy, this.pintor)
  }

  /** On the page, after `actualizar`. */
  dibujar(): void {
    this.pantalla?.mostrar(this.vr ? '' : this.firma, this.pintor)
  }

  conectarVR(paneles: PanelesVR | null): void {
    const id = 'binoculares'
    if (!paneles || paneles.panel(id)) return
    paneles.agregar({
      id,
      tipo: 'visera',
      prio: 2,
      pixel: true,
      logico: VISERA.logico,
      visible: () => this.vr && this.visible,
      lienzo: () => this.lienzo(VISERA.w, VISERA.h, VISERA.ox, VISERA.oy, id),
      firma: () => this.firma,
    })
  }

  destruir(): void {
    this.reiniciar()
    this.pantalla?.quitar()
  }
}

/** The depth bars: first one, from one to the next, width, foot, and the most that one shows. */
const BARRA = { x: 68, paso: 12, ancho: 8, pie: 178, max: 296 } as const

function recta({ x, ox, oy }: Hoja, xa: number, ya: number, xb: number, yb: number): void {
  cuatro[0] = ox + xa
  cuatro[1] = oy + ya
  cuatro[2] = ox + xb
  cuatro[3] = oy + yb
  linea(x, cuatro)
}

/** An upright stripe, and its mirror image. */
function par(h: Hoja, x: number, y: number): void {
  h.x.fillStyle = CIAN
  recta(h, x, y, x, H0 - y)
  recta(h, W0 - x, y, W0 - x, H0 - y)
}

/** Stripes come in from both sides. */
function abrir(h: Hoja, s: number): void {
  const i = 12 * Math.min(s, 6)
  const paso = Math.trunc(i / 4)
  for (let n = 3; n >= 0; n--) {
    const x = W0 - i + paso * n
    par(h, x, 66 - Math.trunc(((x - 258) * 9) / 15))
  }
}
