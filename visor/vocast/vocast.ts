// The radio screen: a dial, two portraits and a text, 320×224 pixels, stepped 30 times a second. This class is
// its table of contents. Whatever runs inside calls through it, so each operation may be replaced on the object.
import type { Mesh, Texture } from 'three'
import type { InfoVoz } from '../audio_consola'
import type { Registro } from '../comun/leer'
import { Ticks } from '../comun/ticks'
import { type FuenteVocast, Tablero } from '../letras'
import { Subtitulo } from '../subtitulos'
import { type EnlaceVocast, Guion } from '../vocast_zsl'
import type { LecturaPad } from './botones'
import * as capa from './capa'
import * as caras from './caras'
import { cargar } from './cargar'
import * as dibujo from './dibujo'
import * as entrantes from './entrante'
import * as estados from './estados'
import * as guardado from './guardado'
import * as letras from './letras_menu'
import type { Evento } from './llamada'
import * as mando from './mando'
import * as memoria from './memoria'
import * as pregunta from './pregunta'
import * as tarea from './tarea'
import type { Aviso, Entrante, EstadoLlamada, LlamadaExtra, OpcionesVocast } from './tipos'
import { Voces } from './voces'
import * as vozLlamada from './voz_llamada'
import * as vozSuelta from './voz_suelta'

const SIN_FUENTE: FuenteVocast = {
  ascii: [],
  zen: 0,
  zenY: 0,
  zenPaso: 12,
  europea: true,
  aw: 0,
  niv: new Uint8Array(),
}

/** A frame longer than this many seconds counts as so long, and runs no more than so many ticks. */
const CUADRO_MAX = 0.25
const TICKS_MAX = 8

export class Vocast implements EnlaceVocast {
  readonly base: string
  readonly guion: Guion
  readonly voces: Voces
  /** Pictures and fonts are there. Until then the radio neither opens nor rings. */
  listo = false
  abierto = false
  /** One of `ESTADO`. */
  estado = 0
  cont = 0
  frecuenciaMinima = 30000
  freq = this.frecuenciaMinima
  /** What the dial lights in this tick: 1 PTT, 2 MEMORY, 4 right arrow, 8 left arrow. */
  accion = 0
  /** The dial's key that is held, −1 to 1, and for how many ticks. */
  repDir = 0
  repCont = 0
  /** Ticks for which the dial won't call: a call has just ended. */
  calma = 0
  /** Ticks for which cross has been held in this call. */
  cruz = 0
  /** Ticks since the page began. */
  tiempo = 0
  /** Darkness from 0 to 255, and its change in each tick. */
  fadeCount = 0
  fadeStep = 0
  /** Strength from 0 to 9, and where it drifts. */
  señal = 0
  señalDir = 1
  cb: Aviso = { tipo: 0xf, freq: 0 }
  readonly entrante: Entrante = { freq: 0, code: 0, timer: 0, forzada: false }
  avisoVisible = false
  /** Text of the message box; null: no box. What it shows is `caja`. */
  mensaje: string | null = null
  /** The message board as it was last painted; it is centred by `tablero.maxW`. */
  caja: HTMLCanvasElement | null = null
  readonly tablero = new Tablero(SIN_FUENTE)
  readonly tabMem = new Tablero(SIN_FUENTE)
  fuente: FuenteVocast | null = null
  img: dibujo.Imagenes | null = null
  cs: EstadoLlamada = tarea.estadoNuevo()
  readonly pedidos: caras.Pedidos = caras.pedidosNuevos()
  voz: vozLlamada.VozLlamada | null = null
  /** The loose voice that plays now. */
  vozJuego: AudioBufferSourceNode | null = null
  /** The loose voice's lines, and the one of the moment. */
  subtitulado: vozSuelta.Subtitulado | null = null
  readonly subtitulo = new Subtitulo()
  /** How often loose voices were stopped: one that still loads then doesn't begin. */
  callada = 0
  mem: memoria.PaginaMemoria | null = null
  guardado: guardado.PaginaGuardado | null = null
  /** Generation of the call's task: another one ends it. */
  tareaId = 0
  readonly sueño: tarea.Sueño = { seguir: null, pendiente: false }
  timers: { quedan: number; listo: () => void }[] = []
  readonly pad: mando.EstadoPad = mando.padNuevo()
  /** Row of the portraits that the scan line has reached. */
  barrido = 0
  tintas: letras.Tintas | null = null
  readonly pantalla: dibujo.Lienzos | null = dibujo.lienzosNuevos()
  readonly dom: capa.Elementos | null
  /** The headset's panel and its picture, once they are asked for. */
  malla: Mesh | null = null
  textura: Texture | null = null
  private readonly ticks = new Ticks(TICKS_MAX)

  constructor(readonly op: OpcionesVocast = {}) {
    this.base = op.base ?? 'assets/vocast/'
    this.guion = op.guion ?? new Guion({ base: this.base })
    if (op.frecuenciaMinima !== undefined) this.ponerFrecuenciaMinima(op.frecuenciaMinima)
    this.voces = new Voces(this)
    this.guion.vocast = this
    this.dom = this.crearDOM()
    this.acomodar()
  }

  /** The screen, as the headset's panel shows it, too. */
  get canvas(): HTMLCanvasElement | null {
    return this.pantalla?.x.canvas ?? null
  }

  /** The banner of an incoming call. */
  get cvAviso(): HTMLCanvasElement | null {
    return this.dom?.aviso.canvas ?? null
  }
  /** The button that it names; it is drawn anew with another one. */
  get avisado(): string {
    return this.dom?.avisado ?? ''
  }

  ponerFrecuenciaMinima(freq: number): void {
    this.frecuenciaMinima = freq
    this.freq = freq
  }

  /** Loads pictures and fonts; false when the radio stays shut. */
  cargar(): Promise<boolean> {
    return cargar(this)
  }

  // ---- Time

  /** Once a display frame with the real frame time, also while closed. */
  update(dt: number): void {
    if (!this.listo) return
    this.verBoton()
    this.leerGamepad()
    const n = this.ticks.pasar(Math.min(dt, CUADRO_MAX))
    for (let i = 0; i < n; i++) this.paso()
    if (n) this.presentar()
  }

  private paso(): void {
    estados.paso(this)
  }

  /** Completes after n ticks. */
  cuadros(n: number): Promise<void> {
    return new Promise(listo => this.timers.push({ quedan: n, listo }))
  }

  // ---- Opening, ringing, closing

  /** The player's radio button; answers whether the screen opened. */
  abrir(): boolean {
    return entrantes.abrir(this)
  }

  pasoCerrado(forzarSelect: boolean, pad: LecturaPad): void {
    entrantes.pasoCerrado(this, forzarSelect, pad)
  }

  /** `tiempo` 0 rings and may be answered, 1 to 4 opens at once, 5 or more rings briefly, then opens. */
  llamadaEntrante(freq: number, code: number, tiempo = 0): void {
    entrantes.llamadaEntrante(this, freq, code, tiempo)
  }

  resetLlamada(): void {
    entrantes.resetLlamada(this)
  }

  /** A forced call rings: the player stands still until it opens. */
  get padTrabado(): boolean {
    return entrantes.padTrabado(this)
  }

  cortar(): void {
    entrantes.cortar(this)
  }
  cerrarDelTodo(): void {
    entrantes.cerrarDelTodo(this)
  }

  estadoVocast(pad: LecturaPad): void {
    estados.estadoVocast(this, pad)
  }

  /** Dials the frequency shown. */
  llamar(): void {
    estados.llamar(this)
  }

  /** Shows a text in the message box; null takes the box away. */
  imprimir(texto: string | null): void {
    this.mensaje = texto
    if (texto === null) return
    this.tablero.imprimir(texto)
    this.caja = this.tablero.volcar()
  }

  se(id: number): void {
    this.op.se?.(id)
  }

  // ---- The call

  iniciarLlamada(freq: number, code: number, extra: LlamadaExtra | null = null): Promise<void> {
    return tarea.iniciarLlamada(this, freq, code, extra)
  }

  cargaLista(): boolean {
    return this.cs.llamada !== null && !this.cs.llamada.cargando
  }

  arrancarTarea(): void {
    tarea.arrancarTarea(this)
  }

  dormir(): Promise<void> {
    return tarea.dormir(this)
  }

  /** `reset`: its request has been carried out. */
  despertarTarea(reset = false): void {
    tarea.despertarTarea(this, reset)
  }

  ejecutarBloque(eventos: readonly Evento[], id: number): Promise<void> {
    return tarea.ejecutarBloque(this, eventos, id)
  }

  comando(ev: Evento, id: number): Promise<void> | void {
    return tarea.comando(this, ev, id)
  }

  // ---- Voices

  iniciarVoz(id: number, eventos: readonly Evento[]): Promise<void> {
    return vozLlamada.iniciarVoz(this, id, eventos)
  }

  actualizarVoz(): void {
    vozLlamada.actualizarVoz(this)
  }

  /** Seconds into the call's voice, −1 without one. */
  tiempoVoz(): number {
    return vozLlamada.tiempoVoz(this)
  }

  subActual(): number | null {
    return vozLlamada.subActual(this)
  }

  pararVoz(): void {
    vozLlamada.pararVoz(this)
  }

  /** Mouth and eyes of a speaker. The blink is handed over: the next reading has none. */
  paku(chara: number): vozLlamada.Labios {
    return vozLlamada.paku(this, chara)
  }

  /** −1 without a voice, 0 while one loads, 2 while one plays. */
  estadoVoz(): number {
    return this.voz ? this.voz.estado : this.vozJuego ? 2 : -1
  }

  /** A voice outside any call. Completes when it has ended; false: there is no such voice. */
  reproducirVoz(id: number, op: vozSuelta.OpcionesVozSuelta = {}): Promise<boolean> {
    return vozSuelta.reproducirVoz(this, id, op)
  }

  pararVozJuego(): void {
    vozSuelta.pararVozJuego(this)
  }

  /** The loose voice's line now, for who draws it himself. */
  subtituloVoz(): Subtitulo {
    return vozSuelta.subtituloVoz(this)
  }

  textoVozJuego(): string {
    return this.subtituloVoz().linea?.[2] ?? ''
  }

  lienzoVozJuego(): HTMLCanvasElement | null {
    return this.subtituloVoz().lienzo
  }

  /** Times for talk lines that have none of their own. */
  repartirSub(sub: NonNullable<InfoVoz['sub']>, talks: readonly string[]): NonNullable<InfoVoz['sub']> {
    return vozLlamada.repartirSub(sub, talks)
  }

  // ---- Memory, question, save page

  abrirMemoria(): void {
    memoria.abrirMemoria(this)
  }

  /** 0 while the page is open, then the chosen frequency or −1. */
  pasoMemoria(pad: LecturaPad): number {
    return memoria.pasoMemoria(this, pad)
  }

  moverMemoria(d: number): void {
    memoria.moverMemoria(this, d)
  }

  dibujarMemoria(x: CanvasRenderingContext2D): void {
    memoria.dibujarMemoria(this, x)
  }

  /** True once an answer is chosen. */
  pasoPregunta(pad: LecturaPad): boolean {
    return pregunta.pasoPregunta(this, pad)
  }

  iniciarGuardado(): void {
    guardado.iniciarGuardado(this)
  }

  /** True when the page is done. */
  pasoGuardado(pad: LecturaPad): boolean {
    return guardado.pasoGuardado(this, pad)
  }

  dibujarGuardado(x: CanvasRenderingContext2D): void {
    guardado.dibujarGuardado(this, x)
  }

  /** What lies in the three slots; null for an empty or unreadable one. */
  static partidas(): (Registro | null)[] {
    return guardado.partidas()
  }

  // ---- Portraits

  /** `lado` 0 left, 1 right. `despertar`: the task goes on when the change is done. */
  pedirCara(lado: 0 | 1, chara: number, code: number, frames: number, despertar: boolean): void {
    caras.pedirCara(this, lado, chara, code, frames, despertar)
  }

  caras(x: CanvasRenderingContext2D): void {
    caras.caras(this, x)
  }

  abrirCaras(vel: number): void {
    caras.abrirCaras(this, vel)
  }

  cerrarCaras(anim: boolean): void {
    caras.cerrarCaras(this, anim)
  }

  carasCerradas(): boolean {
    return caras.carasCerradas(this)
  }

  // ---- Input

  tecla(bit: number, abajo: boolean): void {
    mando.tecla(this, bit, abajo)
  }

  leerPad(): LecturaPad {
    return mando.leerPad(this)
  }

  leerGamepad(): void {
    mando.leerGamepad(this)
  }

  leerXR(fuentes: Iterable<mando.FuenteXR>): void {
    mando.leerXR(this, fuentes)
  }

  boton(nombre: string, abajo: boolean): void {
    mando.boton(this, nombre, abajo)
  }

  // ---- Page and picture

  crearDOM(): capa.Elementos | null {
    return capa.crearDOM(this)
  }

  acomodar(): void {
    capa.acomodar(this)
  }

  /** Shows or hides the page layer and the headset's panel. */
  mostrarCapa(si: boolean): void {
    capa.mostrarCapa(this, si)
  }

  /** In every frame: the page's radio button is there only when the radio could open. */
  verBoton(): void {
    capa.verBoton(this)
  }

  /** It blinks while somebody calls. */
  mostrarBoton(): void {
    capa.mostrarBoton(this)
  }

  dibujarAviso(): void {
    capa.dibujarAviso(this)
  }

  presentar(): void {
    capa.presentar(this)
  }

  /** A texture made of `canvas`: uploaded whenever the picture changes. */
  usarTextura(t: Texture): void {
    this.textura = t
  }

  /** `lib`: the 3D library. */
  panelVR(lib: capa.Biblioteca, ancho = 0.9): Mesh | null {
    return capa.panelVR(this, lib, ancho)
  }

  dibujar(): void {
    dibujo.dibujar(this)
  }

  textoChico(
    x: CanvasRenderingContext2D,
    X: number,
    Y: number,
    s: string,
    color?: letras.Tinta,
    alinear?: letras.Alinear,
  ): void {
    letras.textoChico(this, x, X, Y, s, color, alinear)
  }

  textoGrande(
    x: CanvasRenderingContext2D,
    X: number,
    Y: number,
    s: string,
    color?: letras.Tinta,
    alinear?: letras.Alinear,
  ): void {
    letras.textoGrande(this, x, X, Y, s, color, alinear)
  }
}
