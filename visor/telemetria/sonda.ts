// The developers' probe: counts what happens in play and sends it in small batches, but only to a local
// server that asks for it. Everywhere else it stays off.

/** One event; `t` (seconds since the page began) is put in front when it is queued. */
export interface Evento {
  tipo: string
  [campo: string]: unknown
}

export interface EstadoSonda {
  modo?: string
  esc?: string
  xr?: boolean
  mem?: number
  geos?: number
  texs?: number
}

/** What others add to the probe; each may be absent. */
export interface Observadores {
  /** Reads a log record for what it tells about the game. */
  leer?(tipo: string, msg: string): void
  /** Queues summaries of the period that ends now. */
  resumir?(): void
  /** Takes a snapshot of what the player sees. */
  marcar?(motivo: string, extra?: Record<string, unknown>): void
  /** More about the moment, for the summary of the frames. */
  situacion?(): Record<string, unknown>
  /** Describes the device, for the first event. */
  aparato?(): unknown
}

export interface EntornoSonda {
  local: boolean
  /** Milliseconds. */
  ahora(): number
  /** True when the receiver wants events. */
  preguntar(): Promise<boolean>
  /** Rejects when the receiver can't be reached. */
  publicar(cuerpo: string, sobreviveALaPagina: boolean): Promise<unknown>
  /** False where there is no such service. */
  baliza(cuerpo: string): boolean
}

const MAX_COLA = 600
const MAX_POR_TIPO = 60
/** A text that comes back more often than this is only counted. */
const MAX_REPETIDO = 5
const MAX_ERRORES_MARCADOS = 5
/** Events of a batch that return to the queue when the receiver can't be reached. */
const VUELVEN = 100
const MAX_SOBREVIVE = 60_000

/** The page looks like one that a developer serves on this machine or network. */
export function esLocal(l: { protocol: string; port: string; hostname: string } | undefined): boolean {
  if (!l || !/^https?:$/.test(l.protocol)) return false
  return (
    l.port !== '' || /^(localhost|127\.|10\.|192\.168\.|172\.(1[6-9]|2\d|3[01])\.|\[?::1)/.test(l.hostname)
  )
}

/** A copy of an extra value that fits into a batch. */
export function recortar(x: unknown): unknown {
  try {
    const t = JSON.stringify(x)
    return t.length > 1500 ? t.slice(0, 1500) : JSON.parse(t)
  } catch {
    return String(x).slice(0, 300)
  }
}

const dos = (v: number) => Math.round(v * 100) / 100

export class Sonda {
  estado: 'preguntando' | 'prendida' | 'apagada'
  cola: Evento[] = []
  readonly observadores: Observadores = {}
  leerEstado: () => EstadoSonda = () => ({})
  ultimoError: { t: number; msg: string } | null = null
  /** Headset refresh rate, 0 outside it. */
  hz = 0
  /** Called once, when the probe is on and the renderer exists. */
  alArrancar: (() => void) | null = null

  private readonly inicio: number
  private porTipo: Record<string, number> = {}
  private omitidos: Record<string, number> = {}
  private readonly veces = new Map<string, number>()
  private repetidos = new Map<string, number>()
  private readonly marcados = new Set<string>()
  private cuadros = { n: 0, suma: 0, peor: 0, lentos: 0, muyLentos: 0 }
  private seOculto = false
  private iniciada = false

  constructor(
    private readonly en: EntornoSonda,
    readonly sid: string,
  ) {
    this.inicio = en.ahora()
    this.estado = en.local ? 'preguntando' : 'apagada'
    if (!en.local) return
    en.preguntar()
      .catch(() => false)
      .then(si => {
        this.estado = si ? 'prendida' : 'apagada'
        if (!si) this.cola = []
        else if (this.iniciada) this.arrancar()
      })
  }

  iniciar(estado: () => EstadoSonda): void {
    this.leerEstado = estado
    const primera = !this.iniciada
    this.iniciada = true
    if (primera && this.estado === 'prendida') this.arrancar()
  }

  /** A record of the debug log. */
  evento(tipo: string, msg: unknown, x?: unknown): void {
    if (this.estado === 'apagada') return
    const texto = String(msg ?? '').slice(0, 400)
    const e: Evento = { tipo, msg: texto }
    if (tipo !== 'error' && tipo !== 'aviso') {
      if (x !== undefined) e.x = recortar(x)
      this.poner(e)
      try {
        this.observadores.leer?.(tipo, texto)
      } catch {
        // a reader that stumbles loses only its own event
      }
      return
    }
    const clave = `${tipo}|${texto}`
    const veces = (this.veces.get(clave) ?? 0) + 1
    this.veces.set(clave, veces)
    if (veces > MAX_REPETIDO) {
      this.repetidos.set(clave, (this.repetidos.get(clave) ?? 0) + 1)
      return
    }
    if (typeof x === 'string') e.pila = x.slice(0, 900)
    else if (x !== undefined) e.x = recortar(x)
    e.esc = this.escenario()
    this.poner(e)
    if (tipo !== 'error') return
    this.ultimoError = { t: this.segundos(), msg: texto }
    if (this.marcados.has(texto) || this.marcados.size >= MAX_ERRORES_MARCADOS) return
    this.marcados.add(texto)
    setTimeout(() => this.observadores.marcar?.('error', { error: texto.slice(0, 200) }), 0)
  }

  /** Queues an event. Frequent types are counted beyond their limit, errors never. */
  poner(e: Evento): void {
    if (this.estado === 'apagada') return
    const n = (this.porTipo[e.tipo] = (this.porTipo[e.tipo] ?? 0) + 1)
    if (n > MAX_POR_TIPO && e.tipo !== 'error') {
      this.omitidos[e.tipo] = (this.omitidos[e.tipo] ?? 0) + 1
      return
    }
    this.cola.push({ t: this.segundos(), ...e })
    if (this.cola.length > MAX_COLA) this.cola.splice(0, this.cola.length - MAX_COLA)
  }

  /** The page went out of sight: its next frame carries all that time and isn't counted. */
  ocultar(): void {
    this.seOculto = true
  }

  /** One drawn frame. Answers false when the probe is off. */
  cuadro(dt: number): boolean {
    if (this.estado !== 'prendida' || dt <= 0) return false
    if (this.seOculto) {
      this.seOculto = false
      return true
    }
    const c = this.cuadros
    const ms = dt * 1000
    c.n++
    c.suma += dt
    if (ms > c.peor) c.peor = ms
    if (ms > 1500 / (this.hz || 60)) c.lentos++
    if (ms > 100) c.muyLentos++
    return true
  }

  /** Every five seconds: the summaries, then the batch. `mandos`: what was pressed meanwhile. */
  cadaPeriodo(mandos: Evento | null = null): void {
    if (this.estado !== 'prendida') return
    try {
      this.resumirCuadros()
      if (mandos) this.poner(mandos)
      this.observadores.resumir?.()
    } catch {
      // the rest of the summaries is skipped, the batch still goes
    }
    void this.enviar()
  }

  /** The text of one sending; events that were never queued get their time here. */
  carta(ev: readonly Evento[], foto?: string): string {
    const t = this.segundos()
    return JSON.stringify({ sid: this.sid, tl: t, ev: ev.map(e => ({ t, ...e })), foto })
  }

  async enviar(final = false): Promise<void> {
    if (this.estado !== 'prendida') return
    const t = this.segundos()
    for (const [clave, n] of this.repetidos) {
      const corte = clave.indexOf('|')
      this.cola.push({ t, tipo: clave.slice(0, corte), msg: clave.slice(corte + 1), n, repetido: true })
    }
    this.repetidos = new Map()
    if (Object.keys(this.omitidos).length) this.cola.push({ t, tipo: 'omitidos', por: this.omitidos })
    this.omitidos = {}
    this.porTipo = {}
    if (!this.cola.length) return
    const ev = this.cola
    this.cola = []
    const cuerpo = this.carta(ev)
    if (final && this.en.baliza(cuerpo)) return
    try {
      await this.en.publicar(cuerpo, cuerpo.length < MAX_SOBREVIVE)
    } catch {
      if (!final) this.cola.unshift(...ev.slice(-VUELVEN))
    }
  }

  private arrancar(): void {
    this.poner({ tipo: 'inicio', aparato: this.observadores.aparato?.() })
    this.alArrancar?.()
    void this.enviar()
  }

  escenario(): string | undefined {
    try {
      return this.leerEstado().esc
    } catch {
      return undefined
    }
  }

  private resumirCuadros(): void {
    const c = this.cuadros
    this.cuadros = { n: 0, suma: 0, peor: 0, lentos: 0, muyLentos: 0 }
    if (!c.n) return
    const { esc, modo, xr = false, mem, geos, texs } = this.leerEstado()
    this.poner({
      tipo: 'fps',
      fps: dos(c.n / c.suma),
      peor: Math.round(c.peor),
      lentos: c.lentos,
      muyLentos: c.muyLentos,
      cuadros: c.n,
      esc,
      modo,
      xr,
      hz: this.hz || undefined,
      mem,
      geos,
      texs,
      ...this.situacion(),
    })
  }

  private situacion(): Record<string, unknown> {
    try {
      return this.observadores.situacion?.() ?? {}
    } catch {
      return {}
    }
  }

  private segundos(): number {
    return Math.round((this.en.ahora() - this.inicio) / 100) / 10
  }
}
