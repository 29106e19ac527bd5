// Sights of weapons and items over the first-person view: missiles, the box, the camera, mask, goggles and scope.
import type { Camera } from 'three'
import { cargarAtlasHud, type Tinte } from '../hud'
import {
  apagada,
  colocar,
  fase,
  H0,
  type Hoja,
  Lienzos,
  linea,
  MAX_DT,
  nuevoPliego,
  type PanelesVR,
  Pantalla,
  type Pintar,
  poligono,
  puestos,
  RITMO,
  rgb,
  trazar,
  VISERA,
  type Vistel,
  W0,
} from '../mira_scope'
import { type ArmasMira, Blancos } from './blancos'
import { COLORES, CON_ARMA, cargarMira, MUEVEN, TIPOS, type TipoMira } from './capas'
import { busca, pintarGafas } from './gafas'
import { type Angulos, correrCapa, giro, medir, sentido } from './giro'
import { Buscador } from './harpool'
import { CARTON, NEGRO, oscurecer } from './suave'

/** Frames before the mask shows; from one breath to the next. */
export const ESPERA_MASCARA = 9
const RESPIRO = 45
const SE = { abre: 21, respira: 114 } as const
/** So many frames after its start a sight has long been open. */
const ABIERTA = 100_000
/** Frame from which layers shift, stripes and readouts show. */
const DESDE = { capas: 10, buscador: 8, gafas: 6 } as const
const CAMARA = { color: [192, 144, 128] as Tinte, x: 200, zoom: 25, angulo: 33 } as const
const FIJADO = { color: [60, 200, 200] as Tinte, x: 180, y: 16 } as const
/** Smallest half side of a target's square. */
const CUADRADO = 6
/** Panels of box and mask reach past the view. */
const CERRADA = { w: 960, h: 720, ox: 320, oy: 240, logico: { w: 1536, h: 1152 } } as const

export interface EstadoMira {
  tipo: TipoMira | null
  camara?: Camera | null
  /** For the missile sights. */
  armas?: ArmasMira | null
  vr?: boolean
  /** 320 is the plain view. */
  zoom?: number
  /** Without its opening. */
  rapida?: boolean
  /** Units by which the camera's readout gives way to what stands above. */
  baja?: number
  /** Width of the headset's window on the missile's view, in pixels of its panels. */
  ventana?: number
}

export interface OpcionesMira {
  base?: string
  contenedor?: HTMLElement
  z?: number
  se?: (id: number) => void
}

export class MiraArma {
  tipo: TipoMira | null = null
  /** Frames since this type came up. */
  t = 0
  acum = 0
  vr = false
  zoom = 320
  lock = false
  baja = 0
  respiro = 0
  atlas = false
  /** Size of the panel that covers the headset's window. */
  readonly ventana = { w: W0, h: H0 }
  readonly ang: Angulos = { pitch: 0, rumbo: 0 }
  /** Shift of each layer. */
  readonly despl = [0, 1, 2].map(() => ({ x: 0, y: 0 }))
  readonly dibujos = new Map<TipoMira, Vistel>()
  readonly blancos = new Blancos()
  readonly buscador = new Buscador()
  readonly pantalla: Pantalla
  private readonly antes: Angulos = { pitch: 0, rumbo: 0 }
  private hayAntes = false
  private readonly lienzos = new Lienzos()
  private readonly se: (id: number) => void
  private readonly pintor: Pintar = (x, ox, oy, Wu, Hu) => this.pintar(x, ox, oy, Wu, Hu)

  constructor({ base, contenedor, z = 3, se }: OpcionesMira = {}) {
    this.se = se ?? (() => {})
    this.pantalla = new Pantalla('miraarmacv', contenedor ?? document.body, z)
    for (const tipo of TIPOS)
      void cargarMira(tipo, base).then(d => {
        if (d) this.dibujos.set(tipo, d)
      })
    void cargarAtlasHud().then(si => {
      this.atlas = si
    })
  }

  private get dibujo(): Vistel | undefined {
    return this.tipo ? this.dibujos.get(this.tipo) : undefined
  }
  get visible(): boolean {
    return this.dibujo !== undefined
  }
  /** The weapon would stand in the way. */
  get ocultaArma(): boolean {
    return !this.vr && !CON_ARMA.has(this.tipo)
  }
  /** Frames since its drawing began. */
  private get s(): number {
    return this.tipo === 'mascara' ? this.t - ESPERA_MASCARA : this.t
  }

  /** Changes with the picture; empty while there is none. */
  get firma(): string {
    const { tipo, dibujo, s, ang } = this
    if (!tipo || !dibujo) return ''
    let f = `${tipo}${this.atlas}${s < 0 ? '' : fase(dibujo, s)}`
    // Its bars never stand still.
    if (tipo === 'harpool') f += `|${s}`
    if (COLORES[tipo]) f += this.blancos.firma
    if (!MUEVEN[tipo]) return f
    for (const d of this.despl) f += `|${d.x},${d.y}`
    if (tipo === 'camara') f += `|${this.zoom}|${ang.pitch}|${this.baja}`
    return tipo === 'rifle' ? f : `${f}|${ang.rumbo}${busca(this.t)}${s >= DESDE.gafas}`
  }

  private empezar(tipo: TipoMira | null, abierta: boolean): void {
    this.tipo = tipo
    this.t = abierta ? ABIERTA : 0
    this.acum = this.respiro = 0
    this.hayAntes = false
    for (const d of this.despl) d.x = d.y = 0
    if (tipo === 'camara') this.se(SE.abre)
  }

  /** Once in every drawn frame; `dt` in seconds of the game. */
  actualizar(dt: number, e: EstadoMira): void {
    this.vr = e.vr === true
    if (e.tipo !== this.tipo) this.empezar(e.tipo, e.rapida === true)
    if (!this.tipo) {
      this.blancos.n = 0
      this.lock = false
      return
    }
    this.acum += Math.min(dt, MAX_DT) * RITMO
    const n = Math.floor(this.acum + 1e-6)
    this.acum = Math.max(0, this.acum - n)
    this.t += n
    if (this.tipo === 'mascara') this.respirar(n)
    this.zoom = Math.round(e.zoom || 320)
    this.baja = e.baja ?? 0
    this.ventana.w = e.ventana ?? W0
    this.ventana.h = (this.ventana.w * H0) / W0
    if (e.camara && (MUEVEN[this.tipo] || this.tipo === 'harpool')) this.girar(n, e.camara)
    this.lock = Boolean(e.armas?.fijado)
    this.blancos.medir(e.armas, e.camara)
  }

  private respirar(n: number): void {
    this.respiro += Math.min(n, Math.max(0, this.t - ESPERA_MASCARA))
    if (this.respiro < RESPIRO) return
    this.respiro -= RESPIRO
    this.se(SE.respira)
  }

  private girar(n: number, cam: Camera): void {
    const { ang, antes } = this
    medir(cam, ang)
    if (n === 0) return
    if (this.tipo === 'harpool') this.buscador.avanzar(n, this.hayAntes ? antes : null, ang)
    else if (this.hayAntes && this.t >= DESDE.capas) {
      const sx = -sentido(giro(antes.rumbo, ang.rumbo))
      const sy = -sentido(ang.pitch - antes.pitch)
      for (const m of (this.tipo && MUEVEN[this.tipo]) ?? [])
        for (let i = 0; i < n; i++) correrCapa(this.despl[m.capa], m, sx, sy)
    }
    antes.pitch = ang.pitch
    antes.rumbo = ang.rumbo
    this.hayAntes = true
  }

  /** False when there is nothing to be seen. */
  pintar(x: CanvasRenderingContext2D, ox: number, oy: number, Wu: number, Hu: number): boolean {
    const { dibujo, tipo, s } = this
    if (!dibujo || !tipo) return false
    if (s < 0) return true
    const pliego = nuevoPliego(Wu, Hu)
    const h: Hoja = { x: pliego, ox: Math.round(ox), oy: Math.round(oy), Wu, Hu }
    this.pintarDibujo(h, dibujo, tipo, s)
    if (tipo === 'harpool' && s >= DESDE.buscador) this.buscador.pintar(h, this.ang.pitch)
    this.pintarBlancos(h, tipo)
    for (const p of dibujo.prims) {
      if (p.tipo !== 'texto') continue
      this.colocar(h, dibujo, p, s)
      pliego.texto(puestos[0], puestos[1], p.texto, p.colores[0])
    }
    if ((tipo === 'nvg' || tipo === 'termica') && s >= DESDE.gafas)
      pintarGafas(h, tipo, this.t, this.ang.rumbo)
    if (tipo === 'camara') this.rotularCamara(h)
    if (this.vr && tipo === 'harpool' && this.lock && !(s & 8))
      pliego.texto(h.ox + FIJADO.x, h.oy + FIJADO.y, 'LOCK_ON', FIJADO.color)
    pliego.volcar(x)
    return true
  }

  private colocar(h: Hoja, dibujo: Vistel, p: Vistel['prims'][number], s: number): void {
    const d = this.despl[p.capa]
    colocar(p, s, dibujo.cuadros, h, d.x, d.y)
  }

  private pintarDibujo(h: Hoja, dibujo: Vistel, tipo: TipoMira, s: number): void {
    const carton = tipo === 'caja'
    for (let n = dibujo.prims.length - 1; n >= 0; n--) {
      const p = dibujo.prims[n]
      if (p.tipo === 'texto' || apagada(p, s)) continue
      // In a headset the frame would hide the view's edges.
      if (this.vr && tipo === 'camara' && p.tipo === 'poly') continue
      this.colocar(h, dibujo, p, s)
      if (oscurecer(h, p, carton ? CARTON : NEGRO)) continue
      if (!carton) {
        trazar(h.x, p)
        continue
      }
      h.x.fillStyle = rgb(CARTON, p.semi ? 0.5 : 1)
      if (p.tipo === 'poly') poligono(h.x, puestos)
      else linea(h.x, puestos)
    }
  }

  private pintarBlancos({ x, Wu, Hu }: Hoja, tipo: TipoMira): void {
    const color = COLORES[tipo]
    if (!color) return
    for (let n = 0; n < this.blancos.n; n++) {
      const b = this.blancos.lista[n]
      const cx = ((b.x + 1) / 2) * Wu
      const cy = ((1 - b.y) / 2) * Hu
      const m = Math.max(CUADRADO, (b.medio / 2) * Hu)
      const [x0, y0, x1, y1] = [cx - m, cy - m, cx + m, cy + m].map(Math.round)
      x.fillStyle = rgb(b.fijado ? color.fijado : color.libre)
      linea(x, [x0, y0, x1, y0, x1, y1, x0, y1, x0, y0])
    }
  }

  private rotularCamara({ x, ox, oy }: Hoja): void {
    const cuatro = (v: number) => String(v).padStart(4)
    const { pitch, rumbo } = this.ang
    const { color, ...en } = CAMARA
    const alto = oy + this.baja
    x.texto(ox + en.x, alto + en.zoom, `zoom  : ${cuatro(this.zoom)}`, color)
    x.texto(ox + en.x, alto + en.angulo, `angle : ${cuatro(pitch)}, ${cuatro(rumbo)}`, color)
  }

  /** Painted on a canvas of its own, with the frame at (ox, oy); each key has one. */
  lienzo(Wu: number, Hu: number, ox: number, oy: number, clave = '_buf'): HTMLCanvasElement {
    return this.lienzos.pintar(clave, Wu, Hu, ox, oy, this.pintor)
  }

  /** On the page, after `actualizar`. */
  dibujar(): void {
    this.pantalla.mostrar(this.vr ? '' : this.firma, this.pintor)
  }

  conectarVR(paneles: PanelesVR | null): void {
    if (!paneles || paneles.panel('mira_arma')) return
    const cerrada = () => this.tipo === 'caja' || this.tipo === 'mascara'
    const deMisil = () => this.tipo === 'wendrel'
    for (const [id, m, toca] of [
      ['mira_caja', CERRADA, cerrada],
      ['mira_arma', VISERA, () => !cerrada() && !deMisil()],
      // What it darkens is the missile's picture, not the room round it.
      ['mira_misil', { w: W0, h: H0, ox: 0, oy: 0, logico: this.ventana }, deMisil],
    ] as const)
      paneles.agregar({
        id,
        tipo: 'visera',
        prio: 2,
        pixel: true,
        logico: m.logico,
        visible: () => this.vr && this.visible && toca(),
        lienzo: () => this.lienzo(m.w, m.h, m.ox, m.oy, id),
        firma: () => this.firma,
      })
  }
}

// ---------------------------------------------------------------- scenes

const pedidos = new Set<unknown>()

/** A scene or an encounter asks for the scope of the rifle, or lets go of it. */
export function miraRifleEscena(quien: unknown, si: boolean): void {
  if (si) pedidos.add(quien)
  else pedidos.delete(quien)
}
export const hayMiraRifleEscena = (): boolean => pedidos.size > 0
