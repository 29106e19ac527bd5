// Plays what the script shows instead of the game or over it: videos, credit cards and the credit roll. Whatever is
// missing, it ends by itself, so that no script waits for ever.

import type { LineaVoz } from '../audio_consola'
import { CODIGO } from '../comun/codigos_sonido'
import { hex4 } from '../comun/hash'
import { mensajeDe } from '../comun/registro'
import { FPS } from '../comun/unidades'
import { B, mando } from '../controles'
import { idioma } from '../idioma'
import { sonido } from '../sonido'
import { Subtitulo } from '../subtitulos'
import type { Vocast } from '../vocast'
import { type ActorEscena, MAX_CUADRO, numeroDe } from './boton'
import { armarCapa, type Capa, ponerEnBanda, ponerNegro, ponerSalto } from './capa'
import { type Creditos, pedirCreditos, pedirLineas, pedirVideo, type Video } from './datos'
import { soltarVideo, tomarVideo } from './elemento'
import { enganchar, type Interprete } from './enganches'
import { Rodillo } from './rodillo'
import { escribir } from './subtitulos'
import { Tarjetas } from './tarjetas'
import { dibujarVR } from './vr'

/** Seconds: longest load, and how long black stands where there is nothing to show. */
const MAX_CARGA = 60
const NEGRO = 2
/** Frames of a fade that a video has in any case. */
const FUNDIDO = 11
/** Higher pictures fill the frame. */
const BANDA = 200

export interface OpcionesMovie {
  /** The page's own curtain. */
  negro?(si: boolean): void
  alTerminar?(actor: ActorEscena): void
  /** Another data folder. */
  base?: string
  /** The player may end a credit roll, too. */
  cortable?: boolean
}

export interface ContextoMovie {
  guion?(): Interprete | null
  vocast?(): Vocast | null
}

/** What a kind of credits does within the player. */
export interface Clase {
  /** One frame of 1/30 s. */
  cuadro(): void
  /** After the frames of one drawing. */
  dibujado?(): void
  /** The media waits for its moment: a pause must not start it. */
  readonly espera?: boolean
  saltar?(): void
  mensaje?(v: readonly number[]): void
}

export class Movie {
  readonly base: string
  /** Data folder of this run. */
  b: string
  activo = false
  tipo = 'MOVIE'
  estado: 'cargando' | 'reproduciendo' | 'sin-video' = 'cargando'
  /** Seconds of this run without its pauses. */
  t = 0
  pausado = false
  op: OpcionesMovie = {}
  actor: ActorEscena | null = null
  info: Video | null = null
  completo = false
  capa: Capa | null = null
  media: HTMLMediaElement | null = null
  lienzo: HTMLCanvasElement | null = null
  clase: Clase | null = null
  /** What is said in the video, or over the credits. */
  readonly subtitulo = new Subtitulo()
  registro: { t: number; e: string }[] = []
  /** Seconds that the roll takes for its clock; for trials. */
  tRodillo: number | null = null
  /** Identifies a start: what an older one asked for comes too late. */
  ficha: object = {}
  /** Released with the media. */
  blob: string | null = null

  /** Its sound was refused for want of a touch. */
  private muda = false
  /** The element serves the next film, too: this one's listeners go with it. */
  private oyentes = new AbortController()

  private creditos: { base: string; leidos: Promise<Creditos | null> } | null = null
  private saltar: (() => void) | null = null
  private quitarSalto: (() => void) | null = null
  private padAntes = true
  private acum = 0
  private tNegro = 0
  private inicioFin = 0
  private finInicio = 0
  private vr: HTMLCanvasElement | null = null

  constructor(
    { base = 'assets/' }: { base?: string } = {},
    readonly ctx: ContextoMovie = {},
  ) {
    this.base = this.b = base
  }

  iniciar(actor: ActorEscena, op: OpcionesMovie = {}): true {
    this.cortar()
    Object.assign(this, { actor, op, b: op.base ?? this.base, activo: true, estado: 'cargando' })
    this.tipo = actor.tipo ?? 'MOVIE'
    this.t = 0
    this.pausado = false
    this.padAntes = true
    this.registro = []
    op.negro?.(true)
    sonido.codigo(CODIGO.calla)
    const guion = this.ctx.guion?.()
    if (guion) enganchar(guion, 'movie', (d, v) => this.mensaje(d, v))
    Object.assign(globalThis, { __movie: this })
    this.ficha = {}
    const empezar =
      this.tipo === 'ED_TELOP'
        ? Tarjetas.empezar(this, actor)
        : this.tipo === 'ENDINGROLL'
          ? Rodillo.empezar(this, actor)
          : this.empezarVideo(actor)
    const { ficha } = this
    empezar.catch((e: unknown) => {
      if (this.vigente(ficha)) this.nada(mensajeDe(e))
    })
    return true
  }

  vigente(ficha: object): boolean {
    return this.activo && this.ficha === ficha
  }

  anotar(e: string, mas: Record<string, unknown> = {}): void {
    const r = { t: Number(this.t.toFixed(2)), e, ...mas }
    this.registro.push(r)
    const pagina: unknown = Reflect.get(globalThis, '__qvr')
    if (typeof pagina === 'object' && pagina && 'debugMovie' in pagina && pagina.debugMovie)
      console.log('[movie]', r)
  }

  /** There is nothing to show: black for a moment, then the end. */
  nada(e: string, mas?: Record<string, unknown>): void {
    this.anotar(e, mas)
    this.estado = 'sin-video'
  }

  /** The game's time stands still; the player's own goes on. */
  get congela(): boolean {
    return this.activo && this.tipo === 'MOVIE'
  }

  // ---------------------------------------------------------------- videos

  /** The video in the player's languages: voice and picture of one, subtitles of the other. */
  private async describir(id: string): Promise<Video | null> {
    await idioma.iniciar()
    const { voz, texto } = idioma
    const traducido = (k: string) => k !== 'en' && this.b === this.base
    const [base, deVoz, deTexto] = await Promise.all([
      pedirVideo(this.b, id),
      traducido(voz) ? pedirVideo(idioma.carpeta(voz), id) : null,
      texto !== voz && traducido(texto) ? pedirLineas(idioma.carpeta(texto), id) : null,
    ])
    const v = base && deVoz ? { ...base, ...deVoz } : base
    const sub = deTexto ?? (texto !== voz && texto === 'en' ? base?.sub : null)
    return v && sub ? { ...v, sub } : v
  }

  private async empezarVideo(actor: ActorEscena): Promise<void> {
    const { ficha } = this
    const id = hex4(actor.nombre)
    const info = await this.describir(id)
    if (!this.vigente(ficha)) return
    this.info = info
    if (!info) {
      this.nada('sin video', { id })
      return
    }
    this.inicioFin = FUNDIDO + numeroDe(actor, 'i', 0)
    this.finInicio = info.cuadros - FUNDIDO - numeroDe(actor, 'o', 0)
    this.completo = info.h > BANDA
    this.capa = armarCapa(this.completo, 1)
    this.tomarMedia(
      () => this.terminar('fin'),
      () => {
        this.nada('error del video')
        this.quitarCapa()
      },
    )
    this.ponerVideo(info)
    this.ponerSalto()
    this.estado = 'reproduciendo'
    this.reproducir()
    const { cuadros, fps, sub } = info
    this.anotar('video', {
      id,
      cuadros,
      fps,
      fundidos: [this.inicioFin, this.finInicio],
      sub: sub?.length ?? 0,
    })
  }

  /** What plays this film's picture or voice, and what happens at its end and when it can't be had. */
  tomarMedia(fin: () => void, error: () => void): HTMLMediaElement {
    const m = tomarVideo(() => this.alTocar())
    this.oyentes = new AbortController()
    const { signal } = this.oyentes
    m.addEventListener('ended', fin, { signal })
    m.addEventListener('error', error, { signal })
    this.media = m
    return m
  }

  /** Shows `archivo` in the picture band. */
  ponerVideo({ archivo }: Video, css = ''): void {
    const { media, capa } = this
    if (!media) return
    media.src = this.b + archivo
    sonido.monoElemento(media)
    if (capa) ponerEnBanda(capa, media, `object-fit:fill;${css}`)
  }

  /** Browsers refuse sound before the first touch: then it plays without, until there is one. */
  reproducir(): void {
    const { media: m, ficha } = this
    if (!m) return
    // It doesn't go through the page's own sound, which the player may have switched off. Phones ignore the volume.
    const callado = !(sonido.volumen > 0)
    m.volume = callado ? 0 : 1
    m.muted = callado || this.muda
    m.play().catch((e: unknown) => {
      if (!(e instanceof DOMException) || e.name !== 'NotAllowedError' || m.muted || !this.vigente(ficha))
        return
      this.muda = true
      this.anotar('sin sonido (falta un toque)')
      this.reproducir()
    })
  }

  private alTocar(): void {
    if (!this.muda) return
    this.muda = false
    this.reproducir()
    // The touch counts all the same.
    if (this.pausado) this.media?.pause()
  }

  private cuadroVideo(): void {
    const { info, media, capa } = this
    if (!info || !media || !capa) return
    const t = media.currentTime
    const n = Math.floor(t * info.fps) + 1
    const fin = info.cuadros - 1
    let negro = 0
    if (n < this.inicioFin) negro = (this.inicioFin - n) / this.inicioFin
    else if (n > this.finInicio) negro = Math.min(1, (n - this.finInicio) / Math.max(1, fin - this.finInicio))
    ponerNegro(capa, negro)
    this.subtitular(info.sub ?? [], t)
    if (n >= fin && t > 0) this.terminar('fin')
  }

  /** Shows the line of second `t`. */
  subtitular(lineas: readonly LineaVoz[], t: number): void {
    this.subtitulo.mostrar(lineas, t)
    if (this.capa) escribir(this.capa, this.subtitulo)
  }

  // ---------------------------------------------------------------- every frame

  /** `dt`: real seconds, 0 while the game is paused. */
  actualizar(dt: number): void {
    if (!this.activo) return
    this.t += dt
    if (this.estado === 'cargando') {
      if (this.t > MAX_CARGA) this.nada('no cargó en 60 s')
      return
    }
    if (this.estado === 'sin-video') {
      this.tNegro += dt
      if (this.tNegro >= NEGRO) this.terminar('sin video')
      return
    }
    this.seguirPausa(dt)
    if (dt === 0) return
    this.leerPad()
    if (!this.activo) return
    const { clase } = this
    if (!clase) {
      this.cuadroVideo()
      return
    }
    this.acum += Math.min(dt, MAX_CUADRO) * FPS
    for (; this.acum >= 1 && this.activo; this.acum--) clase.cuadro()
    if (this.activo) clase.dibujado?.()
  }

  private seguirPausa(dt: number): void {
    const { media } = this
    if (!media || this.clase?.espera) return
    if (dt === 0 && !media.paused) {
      media.pause()
      this.pausado = true
    } else if (dt > 0 && this.pausado) {
      this.pausado = false
      this.reproducir()
    }
  }

  // ---------------------------------------------------------------- the player's skip

  ponerSalto(): void {
    if (!this.capa) return
    this.saltar = () => {
      if (!this.activo || this.estado !== 'reproduciendo') return
      if (this.clase) {
        this.clase.saltar?.()
        return
      }
      this.anotar('cortado')
      this.terminar('cortado')
    }
    this.quitarSalto = ponerSalto(this.capa, this.saltar)
  }

  /** A button that was held already has to be let go first. */
  private leerPad(): void {
    if (this.tipo === 'ED_TELOP') return
    const botones = mando()?.buttons
    const ahora = !!(botones?.[B.CRUZ]?.pressed || botones?.[B.START]?.pressed)
    const aprieta = ahora && !this.padAntes
    this.padAntes = ahora
    if (aprieta) this.saltar?.()
  }

  /** The headset's skip; true when there was something to skip. */
  saltarVR(): boolean {
    if (!this.activo || !this.saltar || !(this.tipo === 'MOVIE' || this.op.cortable)) return false
    this.saltar()
    return true
  }

  // ---------------------------------------------------------------- others

  /** The frame as the headset and the recorder draw it: 320 × 224, `k` times as large. */
  lienzoVR(k = 2): HTMLCanvasElement | null {
    if (typeof document === 'undefined') return null
    this.vr ??= Object.assign(document.createElement('canvas'), { width: 320 * k, height: 224 * k })
    dibujarVR(this, this.vr)
    return this.vr
  }

  /** The credits of the data folder, read once. */
  cargarCreditos(): Promise<Creditos | null> {
    if (this.creditos?.base !== this.b) this.creditos = { base: this.b, leidos: pedirCreditos(this.b) }
    return this.creditos.leidos
  }

  /** A script message for the running credits; true when it was one. */
  mensaje(destino: number, v: readonly number[]): boolean {
    const { actor, tipo, clase } = this
    const mia = this.activo && tipo === 'ED_TELOP' && ((destino ^ (actor?.nombre ?? 0)) & 0xffff) === 0
    if (mia) clase?.mensaje?.(v)
    return mia
  }

  // ---------------------------------------------------------------- the end

  terminar(motivo: string): void {
    if (!this.activo) return
    this.anotar('termina', { motivo })
    const { op, actor } = this
    this.limpiar()
    op.negro?.(false)
    sonido.codigo(CODIGO.sigue)
    try {
      if (actor) op.alTerminar?.(actor)
    } catch (e) {
      console.warn(`movie: ${mensajeDe(e)}`)
    }
  }

  /** Stops without a word to the script. */
  cortar(): void {
    if (this.activo) {
      this.op.negro?.(false)
      sonido.codigo(CODIGO.sigue)
    }
    this.limpiar()
  }

  private limpiar(): void {
    this.activo = this.completo = false
    this.op = {}
    this.ficha = {}
    this.info = null
    this.quitarSalto?.()
    this.quitarSalto = this.saltar = null
    this.tNegro = this.acum = 0
    this.tRodillo = null
    this.quitarCapa()
    this.clase = null
  }

  /** Takes the picture and its sound away. */
  private quitarCapa(): void {
    if (this.media) {
      this.oyentes.abort()
      soltarVideo()
    }
    this.media = null
    this.muda = false
    if (this.blob) URL.revokeObjectURL(this.blob)
    this.blob = null
    this.capa?.quitar()
    this.capa = null
    this.lienzo = null
    this.subtitulo.callar()
  }
}
