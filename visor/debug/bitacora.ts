// The debug log itself: keeps records, counts frames, sends batches. Page, network and clock come from
// outside, so it runs in tests as it does in the page.
import { mensajeDe } from '../comun/registro'
import { decir } from '../idioma'

export interface Registro {
  /** Seconds since the log began. */
  t: number
  tipo: string
  msg: string
  x?: unknown
}

/** What the page tells about itself; whatever doesn't exist yet is left out. */
export interface EstadoPagina {
  modo?: string
  /** Stage shown in the selector. */
  esc?: string
  /** The player's feet, metres. */
  pos?: readonly [x: number, y: number, z: number]
  yaw?: number
  /** Seconds in the stage. */
  nivelT?: number
  xr?: boolean
  alerta?: number
  vida?: number
  guardias?: number
  audio?: string
  menu?: boolean
  vuelo?: boolean
  cambiando?: boolean
}

export interface Foto extends EstadoPagina {
  /** Why the page's own part is missing. */
  err?: string
  /** Used heap, MB. */
  mem?: number
  draw?: number
  tris?: number
  geos?: number
  texs?: number
  fps?: number
}

/** The part of the WebGL renderer that the log reads. */
export interface Dibujante {
  domElement: HTMLCanvasElement
  getContext(): WebGLRenderingContext | WebGL2RenderingContext
  info: {
    render: { calls: number; triangles: number }
    memory: { geometries: number; textures: number }
  }
}

/** Gets every record and every frame; on a developer's own server it also does the sending. */
export interface Sonda {
  readonly local: boolean
  evento(tipo: string, msg: unknown, extra?: unknown): void
  cuadro(dt: number): void
}

export interface Correo {
  /** Hands the text to the browser on the page's way out; false where there is no such service. */
  baliza(cuerpo: string): boolean
  publicar(cuerpo: string, sobreviveALaPagina: boolean): Promise<{ ok: boolean; status: number }>
}

export interface Entorno {
  sonda: Sonda
  correo: Correo
  /** Names the site to the receiver. */
  clave: string
  /** Names this visit. */
  sid: string
  /** Milliseconds. */
  ahora(): number
  oculta(): boolean
  /** Used heap in bytes, where the browser tells. */
  memoria(): number | undefined
}

const MAX_LISTA = 400
const MAX_COLA = 600
const MAX_LOTE = 200
/** Records of a batch that return to the queue when the receiver can't be reached. */
const VUELVEN = 50
const MAX_TEXTO = 500
/** A browser refuses larger bodies that are to outlive the page. */
const MAX_SOBREVIVE = 60_000
const URGENTES = new Set(['error', 'trabon', 'congelado'])
/** Period of the tick timer, ms. */
export const TIC = 250

const decimo = (v: number) => Math.round(v * 10) / 10

/** JSON text of one record; an extra value that can't be converted goes as plain text. */
function jsonDe(r: Registro): string {
  try {
    return JSON.stringify(r)
  } catch {
    return JSON.stringify({ ...r, x: String(r.x).slice(0, MAX_TEXTO) })
  }
}

export class Bitacora {
  readonly sid: string
  readonly lista: Registro[] = []
  cola: Registro[] = []
  /** The panel's switch: off keeps everything on this machine. */
  enviando = true
  ultimoEnvio = '—'
  fps = 60
  /** Worst frame since the last batch, ms. */
  peor = 0
  tirones = 0
  trabones = 0
  dibujante: Dibujante | null = null
  estado: () => EstadoPagina = () => ({})
  /** Called after each record: the open panel repaints. */
  alEscribir: (() => void) | null = null

  private readonly inicio: number
  private tics = 0
  private ticsAntes = 0
  private visibleDesde = 0

  constructor(private readonly en: Entorno) {
    this.sid = en.sid
    this.inicio = en.ahora()
  }

  log(tipo: string, msg: unknown, extra?: unknown): void {
    const texto = String(msg)
    const r = this.nuevo(tipo, texto, extra)
    try {
      this.en.sonda.evento(tipo, texto, extra)
    } catch {
      // the probe never costs a record
    }
    this.lista.push(r)
    if (this.lista.length > MAX_LISTA) this.lista.splice(0, this.lista.length - MAX_LISTA)
    if (tipo !== 'info') this.encolar(r)
    if (URGENTES.has(tipo)) void this.enviar()
    this.alEscribir?.()
  }

  /** Straight to the send queue: neither shown nor forwarded. */
  agregar(tipo: string, msg: string, extra?: unknown): void {
    this.cola.push(this.nuevo(tipo, msg, extra))
  }

  /** The state snapshot that goes out every quarter of a minute. */
  fotografiar(): void {
    this.encolar(this.nuevo('foto', '', { ...this.foto(), fps: Math.round(this.fps) }))
  }

  foto(): Foto {
    let f: Foto
    try {
      f = { ...this.estado() }
    } catch (e) {
      f = { err: mensajeDe(e) }
    }
    const bytes = this.en.memoria()
    if (bytes !== undefined) f.mem = Math.round(bytes / 1048576)
    const info = this.dibujante?.info
    if (info) {
      f.draw = info.render.calls
      f.tris = info.render.triangles
      f.geos = info.memory.geometries
      f.texs = info.memory.textures
    }
    return f
  }

  /** Every `TIC` ms from a timer: tells a stalled page from one whose drawing the browser has paused. */
  tic(): void {
    this.tics++
  }

  /** The page came back into view. */
  aparecer(): void {
    this.visibleDesde = this.en.ahora()
  }

  /** Visible, and for longer than `ms`. */
  visibleHace(ms: number): boolean {
    return !this.en.oculta() && this.en.ahora() - this.visibleDesde > ms
  }

  /** One drawn frame of `dt` real seconds. */
  cuadro(dt: number): void {
    this.en.sonda.cuadro(dt)
    const ms = dt * 1000
    if (ms > this.peor) this.peor = ms
    if (dt > 0) this.fps += (1 / dt - this.fps) * 0.05
    const tics = this.tics - this.ticsAntes
    this.ticsAntes = this.tics
    if (ms > 1000 && this.visibleHace(1500)) {
      if (tics >= (ms / TIC) * 0.5)
        this.log('info', `dibujo en pausa ${dt.toFixed(1)} s (ventana tapada o minimizada)`)
      else {
        this.trabones++
        this.log('trabon', `cuadro de ${dt.toFixed(1)} s`, this.foto())
      }
    } else if (ms > 100) this.tirones++
  }

  /** Posts the oldest records. `final`: the page is leaving or hidden and can't wait for an answer. */
  async enviar(final = false): Promise<void> {
    if (this.en.sonda.local) {
      this.cola = []
      return
    }
    if (!this.enviando || (!this.cola.length && !final)) return
    const lote = this.cola.splice(0, MAX_LOTE)
    const fr = {
      fps: Math.round(this.fps),
      peor: Math.round(this.peor),
      tirones: this.tirones,
      trabones: this.trabones,
    }
    const cabeza = { k: this.en.clave, sid: this.sid, t: this.segundos(), foto: this.foto(), fr }
    this.peor = 0
    const cuerpo = `${JSON.stringify(cabeza).slice(0, -1)},"eventos":[${lote.map(jsonDe).join()}]}`
    if (final && this.en.correo.baliza(cuerpo)) return
    try {
      const r = await this.en.correo.publicar(cuerpo, cuerpo.length < MAX_SOBREVIVE)
      this.ultimoEnvio = r.ok ? `ok ${new Date().toLocaleTimeString()}` : `error ${r.status}`
    } catch {
      this.ultimoEnvio = decir({ en: 'no connection', es: 'sin conexión' })
      this.cola.unshift(...lote.slice(-VUELVEN))
    }
  }

  private segundos(): number {
    return decimo((this.en.ahora() - this.inicio) / 1000)
  }

  private nuevo(tipo: string, msg: string, extra?: unknown): Registro {
    const r: Registro = { t: this.segundos(), tipo, msg: msg.slice(0, MAX_TEXTO) }
    if (extra !== undefined) r.x = extra
    return r
  }

  private encolar(r: Registro): void {
    this.cola.push(r)
    if (this.cola.length > MAX_COLA) this.cola.splice(0, this.cola.length - MAX_COLA)
  }
}
