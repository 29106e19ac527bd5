// The scene player: one object for the page, which plays one recorded scene at a time. While it is `ocupada` the
// main loop calls `update` and `render` instead of running and drawing the game. What names with an underscore
// hold is read by those who show a scene in their own way: the headset's cinema, the recorder.

import {
  type Camera,
  type Group,
  Mesh,
  OrthographicCamera,
  PerspectiveCamera,
  PlaneGeometry,
  Scene,
  type Texture,
  type WebGLRenderer,
  type WebGLRenderTarget,
} from 'three'
import type { LineaVoz } from '../audio_consola'
import { nuevoSuelo } from '../comun/suelos'
import type { Actor } from '../comun/tipos_nivel'
import type { Dinamicos } from '../dinamicos'
import { decir } from '../idioma'
import type { MiraScope } from '../mira_scope'
import { Subtitulo } from '../subtitulos'
import * as capa from './capa'
import type { InfoDemo, MapaTiempo, ModeloDemo, TramoEfecto } from './datos'
import { dibujarEscena, dibujarFundidos, render } from './dibujo'
import * as efectos from './efectos'
import type { Dueno } from './elemento'
import { ASPECTO, ajustar, cajaDe } from './encuadre'
import * as entrada from './entrada'
import { type Estela, soltarEstela } from './estela'
import { matFundido } from './fundido'
import { aplicarCuadro, type Proyeccion, proyectar } from './pose'
import { preparar } from './preparar'
import * as reloj from './reloj_audio'
import * as curso from './reproduccion'
import { actualizarSombras } from './sombras'
import * as letras from './subtitulos'
import type {
  Antiparras,
  Caja,
  Conmutado,
  Encuadre,
  Estado,
  FinDemo,
  Fundido,
  ModeloVivo,
  Nodo,
  OpcionesDemo,
  OpcionesJugar,
  OpcionesPreparar,
  OpcionesReproducir,
  Revelado,
  Sombra,
  Telop,
  Ventana,
  Visor,
} from './tipos'

export class Demo implements Dueno {
  readonly base: string
  encuadre: Encuadre
  barras: boolean
  volumen: number
  vibrar: boolean
  unaCara: boolean
  unaCaraPersonajes: boolean

  // ---- Hooks of the host

  /** Another model for a scene's model, or null: he wears something else tonight. */
  reemplazoModelo: ((m: ModeloDemo) => string | null) | null = null
  /** The renderer's canvas. */
  lienzo: HTMLCanvasElement | null = null
  /** Drawn into instead of the screen. */
  _destino: WebGLRenderTarget | null = null
  /** A chain of scenes runs: the screen stays ours between two of them. */
  _enCadena = false
  /** Tells more in the log. */
  verbose = false

  // ---- The scene

  /** A failed preparation leaves "cargando" until the next one, or `destruir`. */
  estado: Estado = 'vacia'
  /** Playing, also while paused and while a cut darkens. */
  activa = false
  pausada = false
  sector: number | null = null
  info: InfoDemo | null = null
  /** Frames, values of one, and all of them. */
  n = 0
  stride = 0
  datos: Int16Array | null = null
  /** The frame that is shown, from 1 on. */
  cuadro = 0
  /** Seconds on the picture's clock. */
  tiempo = 0
  /** Of the loading, 0..1. */
  progreso = 0
  /** In the header's order. */
  modelos: ModeloVivo[] = []
  /** Everything that the scene has put into its 3D scene. */
  grupo: Group | null = null
  /** Where it is drawn: the host's scene, or `propia`. */
  escena: Scene | null = null
  propia: Scene | null = null
  readonly camara = new PerspectiveCamera(50, ASPECTO, 0.05, 3000)
  subtitulos: LineaVoz[] = []
  /** Actors of the stage around the scene: the page finds its water among them. */
  aguaNivel: Actor[] | null = null
  _pisos = nuevoSuelo()
  /** Sky and snow of that stage. */
  _din: Dinamicos | null = null

  // ---- Its course

  _alTerminar: ((fin: FinDemo) => void) | null = null
  /** The cut, in seconds. */
  _salida: { t: number; dur: number } | null = null
  /** The last frame whose effects were stepped. */
  _ultimoPaso = 0
  /** Counts preparations and playbacks: what arrives for an earlier one is dropped. */
  _pedido = 0
  _funcion = 0

  // ---- Effects

  _porCuadro: (TramoEfecto[] | undefined)[] = []
  readonly _nodos = new Map<number, Nodo>()
  readonly _fundidos: Fundido[] = []
  readonly _telops: Telop[] = []
  readonly _sombras: Sombra[] = []
  /** Screen effects that are on, by their number. */
  _conm: Record<number, Conmutado | null | undefined> = {}
  _visor: Visor | null = null
  _mira: MiraScope | null = null
  readonly avisados = new Set<number>()
  _ultimaVibracion = Number.NEGATIVE_INFINITY
  _texturaSombra: Texture | null = null

  // ---- Picture

  _caja: Caja | null = null
  _ventana: Ventana | null = null
  /** The shape and the framing that the projection was made for. */
  _aspecto = ASPECTO
  _modoPuesto: Exclude<Encuadre, 'auto'> | null = null
  readonly _matNegro = matFundido(false)
  readonly _matBlanco = matFundido(true)
  readonly _mallaFundido = new Mesh(new PlaneGeometry(2, 2), this._matNegro)
  readonly _escenaFundido = new Scene()
  readonly _camOrto = new OrthographicCamera(-1, 1, 1, -1, 0, 1)
  _estela: Estela | null = null
  /** The trail holds a picture. */
  _rtListo = false

  // ---- Sound

  /** The page's one element for scenes, while it is ours. */
  _audio: HTMLAudioElement | null = null
  _cargaAudio: AbortController | null = null
  _audioOk = false
  /** The clock follows the sound; else the page. */
  _conAudio = false
  _relojAudio = false
  /** It is meant to be heard. */
  _sonando = false
  _audioPendiente = false
  _esperando = false
  _esperaAudio = 0
  _ultimaTa = -1
  _sinAvance = 0
  _reintento = false
  _mapaAudio: MapaTiempo | null = null

  // ---- Page layer and input

  _ui: capa.Capa | null = null
  /** What is being said, as of the last `update`. */
  readonly subtitulo = new Subtitulo(letras.GRISES)
  /** The line is placed in the frame, not at the bottom. */
  subJa = false
  _cuentaMira = 0
  /** The filter on the canvas: ours, null while it is the host's; and the host's. */
  _filtro: string | null = null
  _filtroHost = ''
  _entrada: AbortController | null = null
  _pausaPagina = false
  _pad = false
  _tBoton = 0
  _tAyuda = 0

  constructor(readonly o: OpcionesDemo = {}) {
    this.base = o.base ?? 'assets/'
    this.encuadre = o.encuadre ?? 'juego'
    this.barras = o.barras ?? true
    this.volumen = o.volumen ?? 1
    this.vibrar = o.vibrar ?? true
    this.unaCara = o.unaCara ?? true
    this.unaCaraPersonajes = o.unaCaraPersonajes ?? false
    this.camara.name = 'camara_demo'
    this._mallaFundido.frustumCulled = false
    this._escenaFundido.add(this._mallaFundido)
  }

  /** True while the host must call `render` instead of drawing its own picture. */
  get ocupada(): boolean {
    return this.estado !== 'vacia' || this._enCadena
  }
  /** Nobody sees it now. */
  get oculta(): boolean {
    return this.o.oculta?.() ?? document.hidden
  }
  /** The framing in effect. */
  get modo(): Exclude<Encuadre, 'auto'> {
    return this.encuadre === 'auto' ? 'cine' : this.encuadre
  }

  /** Loads a scene and leaves it on frame 1. Fails when its header or its frames can't be read. */
  preparar(sector: number, op: OpcionesPreparar = {}): Promise<InfoDemo> {
    return preparar(this, sector, op)
  }
  /** Starts the prepared scene. */
  reproducir(op: OpcionesReproducir = {}): void {
    curso.reproducir(this, op)
  }
  /** Loads and plays; completes when the scene ends. */
  async jugar(sector: number, op: OpcionesJugar = {}): Promise<FinDemo> {
    await this.preparar(sector, op)
    return new Promise(alTerminar => this.reproducir({ alTerminar, sinAudio: op.sinAudio }))
  }
  /** One call for each display frame, in seconds; `render` follows. */
  update(dt: number): void {
    curso.update(this, dt)
  }
  render(R: WebGLRenderer): void {
    render(this, R)
  }
  /** Cuts the scene: it darkens for a second, then ends. */
  saltear(): void {
    curso.saltear(this)
  }
  pausar(si = true): void {
    curso.pausar(this, si)
  }
  /** Shows one frame, still and silent, with all that has led to it. */
  irA(cuadro: number): void {
    curso.irA(this, cuadro)
  }
  detener(): void {
    curso.detener(this)
  }
  /** Stops and unloads. */
  destruir(): void {
    curso.destruir(this)
  }
  /** Stops, unloads, and takes the page layer away for good. */
  liberar(): void {
    this.destruir()
    this._ui?.raiz.remove()
    this._ui = null
    soltarEstela(this)
    this._mallaFundido.geometry.dispose()
    this._matNegro.dispose()
    this._matBlanco.dispose()
  }
  aplicarCuadro(c: number): void {
    aplicarCuadro(this, c)
  }
  proyectar(): Proyeccion {
    return proyectar(this)
  }

  // ---- Effects

  _pasoCuadro(f: number): void {
    efectos.pasoCuadro(this, f)
  }
  _reiniciarEfectos(): void {
    efectos.reiniciarEfectos(this)
  }
  _matarTipo(tipo: number): void {
    efectos.matarTipo(this, tipo)
  }
  /** How dark the fades leave the picture, 0..1. */
  _fundidoFinal(): number {
    return efectos.fundidoFinal(this._fundidos)
  }
  get filtroAntiparras(): Antiparras | null {
    return efectos.antiparrasDe(this)
  }
  get revelado(): Revelado | null {
    return efectos.reveladoDe(this)
  }
  /** The binoculars while they are seen. */
  get miraHud(): MiraScope | null {
    return this._mira?.visible ? this._mira : null
  }
  _actualizarSombras(): void {
    actualizarSombras(this)
  }

  // ---- Picture

  /** The picture's box on a canvas of this size, written into `en` where one is given. */
  caja(W: number, H: number, en?: Caja | null): Caja {
    return cajaDe(this.modo, W, H, en)
  }
  /** The camera's projection for a picture of this shape. */
  _ajustar(aspecto: number): void {
    ajustar(this, aspecto)
  }
  _dibujarFundidos(R: WebGLRenderer): void {
    dibujarFundidos(this, R)
  }
  _dibujarEscena(R: WebGLRenderer, camara: Camera = this.camara): void {
    dibujarEscena(this, R, camara)
  }

  // ---- Sound

  _avanzarReloj(dt: number): void {
    reloj.avanzarReloj(this, dt)
  }
  get esperaGesto(): boolean {
    return this._audioPendiente && this.activa && !this.pausada && !this._salida
  }
  _reengancharAudio(): void {
    reloj.reenganchar(this)
  }
  _soltarAudio(): void {
    reloj.soltarAudio(this)
  }

  // ---- Page layer and input

  _armarUI(): void {
    if (typeof document !== 'undefined') this._ui ??= capa.armarCapa(this)
  }
  _mostrarCarga(si: boolean): void {
    capa.mostrarCarga(this, si)
  }
  _textoCarga(f: number): void {
    if (this._ui) this._ui.carga.textContent = `${decir(capa.CARGANDO)} ${Math.round(100 * f)}%`
  }
  _mostrarAyuda(): void {
    entrada.mostrarAyuda(this)
  }
  _engancharEntrada(si: boolean): void {
    entrada.engancharEntrada(this, si)
  }
  _leerPad(): void {
    entrada.leerPad(this)
  }
  _dibujarOverlay(t: number): void {
    capa.dibujarOverlay(this, t)
  }
  _firmaTelops(): string {
    return capa.firmaTelops(this)
  }
  _pintarTelops(en: CanvasRenderingContext2D, lugar: capa.LugarTelops): void {
    capa.pintarTelops(this, en, lugar)
  }
  _limpiarOverlay(): void {
    capa.limpiarOverlay(this)
  }
  _filtroCanvas(f: string | null): void {
    capa.filtroCanvas(this, f)
  }
  _subNormal(): void {
    letras.subNormal(this)
  }
}
