// What the player carries. One object for the whole life of the page: each stage's rules are connected to it.
// This class is its table of contents; each subject stands in a file of its own.
import { Vector3 } from 'three'
import { leerArchivo } from '../comun/archivo'
import { IT, VIDA_LLENA, WP } from '../comun/equipo'
import { Ticks } from '../comun/ticks'
import type { Foto } from '../fotos'
import { disposicionHud } from '../hud'
import { alCambiarIdioma } from '../idioma'
import * as aparatos from './aparatos'
import { Arte } from './arte'
import * as caja from './caja'
import * as carteles from './carteles'
import * as consumir from './consumir'
import * as cosas from './cosas'
import { leerEquipo } from './datos'
import * as dedos from './dedos'
import { Descripciones } from './descripciones'
import * as dibujo from './dibujo'
import * as entrada from './entrada'
import * as estado from './estado'
import * as letras from './letras'
import { bases, Lienzo } from './lienzo'
import * as lugar from './lugar'
import * as menus from './menus'
import * as puertas from './puertas'
import * as recoger from './recoger'
import * as reloj from './reloj'
import * as sueltos from './sueltos'
import type * as T from './tipos'

/** Ticks that one frame may run: the menus keep up even on a slow machine. */
const MAX_TICKS = 8
/** Seconds that one frame may bring. */
const MAX_CUADRO = 0.25

// biome-ignore format: one operation a line
export class Inventario {
  /** What the page hands over. */
  readonly o: T.OpcionesInventario
  juego: T.JuegoInventario | null = null

  // ---- what he has. −1: not held

  /** Ammunition by weapon id; 0 is held and empty. */
  armas: number[] = Array<number>(10).fill(-1)
  armasMax: number[] = Array<number>(10).fill(0)
  /** By item id: a count, the card's level, or 1. */
  items: number[] = Array<number>(24).fill(-1)
  /** Maxima of ration, medicine, sedative. */
  itemsMax: number[] = [0, 0, 0]
  /** In hand. */
  arma: number = WP.NINGUNA
  item: number = IT.NINGUNO
  /** Rounds in the magazine, and its size; the weapons keep them. */
  cargador = 0
  cargadorMax = 0
  vidaMax: number = VIDA_LLENA
  /** Life while no rules are connected. */
  vidaPropia: number = VIDA_LLENA

  // ---- what passes with time: ticks, unless a line says otherwise

  /** Calm hands left. */
  calvedin = 0
  resfriado = false
  /** Temperature of the place, set by the script; 0 is neutral. */
  ambiente = 0
  /** −7200..0. */
  racionTemp = 0
  congeladas = false
  /** Seconds left of the timed bomb. */
  bomba = 0
  /** Form of the key: 0 neutral, 1 hot, 2 cold. */
  teskEstado: 0 | 1 | 2 = 0
  teskTemp = 0
  teskMax = 9000
  teskMin = -9000

  // ---- what keeps him from using it

  /** His equipment was taken away. */
  equipoApagado = false
  /** Bits by weapon and by item id. */
  deshabilitadas = 0
  deshabilitados = 0
  misilEnVuelo = false
  chaff = false
  /** The stage jams the weapons menu. */
  jamming = false
  agachado = false
  ducto = false
  /** The character without weapons is played. */
  sinArmas = false

  /** Rations eaten. */
  usoRaciones = 0
  fotos: Foto[]
  dificultad: number
  /** 1..9: whose maxima apply. */
  nivelHistoria = 1
  /** The pack's own names and maxima are in force. */
  datos: Promise<void> = Promise.resolve()
  /** Of this stage, by the door actor's name. */
  puertas = new Map<number, T.PuertaTarjeta>()

  // ---- things in the stage

  sueltos: T.Suelto[] = []
  textos: T.CartelSuelto[] = []
  fijos = new Map<T.EntradaItem, T.CartelFijo>()

  // ---- menus and input

  lados: [T.Lado, T.Lado] = [menus.nuevoLado(0), menus.nuevoLado(1)]
  /** Open menu: −1 none, 0 items, 1 weapons. */
  menu: -1 | T.IdLado = -1
  /** How far it has unfolded, 0..256. */
  zoom = 0
  pad = { status: 0, press: 0, prev: 0 }
  /** Bits that the menus must not see. */
  mascaraPad = 0
  /** A recorded pad takes the place of the player's. */
  padExterno: number | null = null
  /** The last pad word, before the mask. */
  padCrudo = 0
  /** All that was down in the ticks of the last frame that had any: a tap may begin and end between two frames. */
  padCuadro = 0
  /** Bits held by touch or headset, and those let go since the last look. */
  toque = 0
  toqueSuelto = 0
  /** Codes of the keys that are held, and of those let go since the last look. */
  readonly teclasPuestas = new Set<string>()
  readonly teclasSueltas = new Set<string>()
  /** Ticks since the start. */
  cuadro = 0

  // ---- drawing

  readonly arte: Arte
  readonly descripciones = new Descripciones()
  /** Null without a page. */
  lienzo: Lienzo | null = null
  private dedos: dedos.Dedos | null = null
  /** Others draw on the canvas, too. */
  extras: T.DibujoExtra[] = []
  /** Somebody else shows what belongs to the whole view: then the canvas holds boxes and menus alone. */
  aparte: (() => boolean) | null = null
  /** What the last picture showed. */
  readonly firma = new dibujo.Firma()

  /** The player moved in the last step of the rules: so did the box over him. */
  seMovio = false
  readonly piesAntes = new Vector3()

  private readonly ticks = new Ticks(MAX_TICKS)
  private readonly visto = { arma: -1, item: -1 }
  private readonly quitar: (() => void)[] = []

  constructor(o: T.OpcionesInventario = {}) {
    this.o = o
    this.dificultad = o.dificultad ?? 2
    this.fotos = o.fotos?.leer() ?? []
    this.aplicarMaximos(o.nivelHistoria ?? 1)
    this.arte = new Arte(o.tema)
    if (typeof document === 'undefined') return
    this.datos = this.cargarDatos()
    const padre = o.contenedor === undefined ? document.body : o.contenedor
    if (padre) {
      this.crearLienzo(padre)
      void this.cargar()
      void this.cargarDescripciones()
      this.quitar.push(alCambiarIdioma(papel => papel === 'texto' && void this.cargarDescripciones()))
    }
    if (o.teclado !== false) this.quitar.push(this.conectarTeclado())
  }

  private async cargarDatos(): Promise<void> {
    leerEquipo(await leerArchivo('hud/equipo.json'))
    this.aplicarMaximos(this.nivelHistoria)
  }

  // ---- derived

  /** −1 very easy, 0 easy, 1 normal, 2 hard, 3 extreme. */
  get nivelJuego(): number { return this.dificultad - 1 }
  get abierto(): boolean { return this.menu >= 0 }
  get ladoAbierto(): T.Lado | null { return this.menu < 0 ? null : this.lados[this.menu === 0 ? 0 : 1] }
  /** Card level, never below 0. */
  get tarjeta(): number { return Math.max(0, this.items[IT.CARD]) }
  /** −1 not held, 0 on the pistol, above 0 not fitted yet. */
  get silenciador(): number { return this.items[IT.SUPPR] }
  /** He stands in a box. */
  get enCaja(): boolean { return caja.enCaja(this) }
  /** Worn goggles. */
  get filtro(): 'nvg' | 'termica' | null { return aparatos.filtro(this) }

  // ---- what the headset needs to show the canvas on panels of its own

  get cv(): HTMLCanvasElement | null { return this.lienzo?.cv ?? null }
  /** All pictures are there. */
  get listo(): boolean { return this.arte.listo }
  get tactil(): boolean { return this.o.tactil ?? false }
  /** It stands on the page now. */
  get visible(): boolean { return this.lienzo !== null && !this.lienzo.raiz.hidden }
  /** Rises with each picture. */
  get version(): number { return this.lienzo?.version ?? 0 }
  get conLetras(): boolean { return this.arte.letras.size > 0 }
  /** The boxes stand above, and their menus open downwards. */
  get abreAbajo(): boolean { return disposicionHud().abreAbajo }
  /** Pixels of the canvas for a unit of the layout. */
  readonly k = 1
  /** The boxes of item and weapon, in pixels of the canvas. */
  get base() { return bases() }
  /** 0 standing, 1 crouched, 2 prone. */
  postura(): number { return this.o.postura?.() ?? 0 }

  // ---- time

  /** Every displayed frame, in pauses too: `dt` is real time in seconds. */
  update(dt: number, pausaJuego = false): void {
    let n = this.ticks.pasar(Math.min(dt, MAX_CUADRO))
    if (n > 0) this.padCuadro = 0
    for (; n > 0; n--) this.tick(pausaJuego)
    const { visto, arma, item } = this
    if (arma !== visto.arma || item !== visto.item) {
      this.o.alCambiar?.(arma, item, visto.arma, visto.item)
      visto.arma = arma
      visto.item = item
    }
    this.dibujar()
  }

  /** 1/30 s. */
  tick(pausaJuego = false): void {
    this.cuadro++
    this.leerPad()
    this.tickMenus()
    if (this.abierto) return
    carteles.envejecer(this)
    if (!pausaJuego) this.reloj()
  }

  // ---- the record

  /** The rules of the stage from now on. What lay about in the last one is gone. */
  conectarJuego(juego: T.JuegoInventario | null) {
    sueltos.quitarSueltos(this, true)
    this.textos.length = 0
    this.fijos.clear()
    this.juego = juego
  }
  getVida() { return estado.getVida(this) }
  setVida(v: number) { estado.setVida(this, v) }
  aplicarMaximos(nivel: number) { estado.aplicarMaximos(this, nivel) }
  aplicarEstado(e: T.EstadoEntrada | null | undefined) { estado.aplicarEstado(this, e) }
  /** What he carries now, to be given back by `reponer`. */
  equipaje() { return estado.equipaje(this) }
  reponer(e: estado.Equipaje) { estado.reponer(this, e) }
  /** Card levels of a stage's doors. `aplicar`: the player starts with what the file gives him. */
  cargarPuertas(id: string, aplicar = true) { return puertas.cargarPuertas(this, id, aplicar) }
  /** Everything, full. */
  darTodo() { estado.darTodo(this) }
  itemDeshabilitado(id: number) { return estado.itemDeshabilitado(this, id) }
  armaDeshabilitada(id: number) { return estado.armaDeshabilitada(this, id) }
  /** From outside; −1 puts it away. False when he can't. */
  equiparArma(id: number) { return estado.equiparArma(this, id) }
  equiparItem(id: number) { return estado.equiparItem(this, id) }

  // ---- things in the stage

  /** What a thing is when picked up; null when it is nothing. */
  tipoItem(e: T.EntradaItem) { return cosas.memoria(this, e).tipo }
  /** 1 taken, 0 full, 2 no weapon for it. */
  agregar(t: T.TipoItem) { return cosas.agregar(this, t) }
  /** One tick of all things that lie about; answers what he took. */
  cuadroItems(lista: readonly T.EntradaItem[], pies: Vector3, espectador = false) {
    return recoger.cuadroItems(this, lista, pies, espectador)
  }
  soltarItem(info: T.InfoSuelto, pos: Vector3) { return sueltos.soltarItem(this, info, pos) }
  cuadroSuelto(s: T.Suelto) { sueltos.cuadroSuelto(this, s) }
  soltarDeGuardia(g: sueltos.GuardiaCaido, modoAlerta: number) { return sueltos.soltarDeGuardia(this, g, modoAlerta) }

  // ---- use

  /** One unit; true if it was used. */
  usar(id: number) { return consumir.usar(this, id) }
  /** At zero life: true if a ration saved him. */
  racionAuto() { return consumir.racionAuto(this) }
  /** What the armour leaves of a bullet. */
  dañoBala(d: number) { return consumir.dañoBala(this, d) }
  reloj() { reloj.reloj(this) }
  /** What a guard makes of the player's box. */
  cajaVista(g: { o: { position: Vector3 } }, ver: number, jugador: Vector3, rumbo: number, modo: number) {
    return caja.cajaVista(this, g, ver, jugador, rumbo, modo)
  }
  olvidarCaja(g: object) { caja.olvidarCaja(g) }
  /** `puerta`: the door, or its name. */
  puedeAbrir(puerta: T.PuertaTarjeta | number | null | undefined, esOrvek = true) {
    return puertas.puedeAbrir(this, puerta, esOrvek)
  }
  minasRadar(minas: readonly T.Mina[]) { return aparatos.minasRadar(this, minas) }
  /** The picture as the worn goggles show it; null shows it as it is. */
  aplicarFiltro(el: HTMLElement, f = this.filtro) { aparatos.aplicarFiltro(el, f) }
  /** Takes a photo of what `captura` gives. */
  foto(captura: aparatos.Captura, fantasma = 0) { return aparatos.foto(this, captura, fantasma) }

  // ---- menus

  tickMenus() { menus.tickMenus(this) }
  abrir(k: T.IdLado) { return menus.abrir(this, k) }
  cerrarLado(L: T.Lado) { menus.cerrarLado(this, L) }
  /** The quick button of that side would do something. */
  puedeAlternar(k: T.IdLado) { return menus.puedeAlternar(this, k) }
  alternar(k: T.IdLado) { menus.alternar(this, k) }
  armarLista(k: T.IdLado) { return menus.armarLista(this, k) }
  reposicionar(L: T.Lado) { menus.reposicionar(L) }
  iniciarMov(L: T.Lado, dir: 1 | -1, cuadros: number) { menus.iniciarMov(this, L, dir, cuadros) }
  pasoMov(L: T.Lado) { return menus.pasoMov(this, L) }
  navegar(L: T.Lado) { menus.navegar(this, L) }
  sincronizar(L: T.Lado) { menus.sincronizar(this, L) }

  // ---- input

  conectarTeclado() { return entrada.conectarTeclado(this) }
  leerPad() { entrada.leerPad(this) }
  /** Touch controls and headset hold or release a button. */
  botonVR(bit: number, abajo: boolean) { entrada.botonVR(this, bit, abajo) }
  /** The cell at a point of the canvas, in its units; −1 none. */
  casillaEn(x: number, y: number) { return lugar.casillaEn(this, x, y) }
  /** A headset's ray clicks there. True if it hit a cell. */
  tocarVR(x: number, y: number) { return dedos.tocarVR(this, x, y) }
  tocar(e: PointerEvent) { dedos.tocar(this, e) }
  acomodarTactil() { this.dedos?.acomodar() }

  // ---- drawing

  cargar() { return this.arte.cargar() }
  cargarDescripciones() { return this.descripciones.cargar() }
  crearLienzo(padre: HTMLElement) {
    this.lienzo = new Lienzo(padre)
    this.dedos = new dedos.Dedos(this, this.lienzo)
  }
  /** Scenes, the title and rooms without an inventory don't show it. */
  ocultar(si: boolean) { dibujo.ocultar(this, si) }
  dibujar() { dibujo.dibujar(this) }
  dibujarLista(x: CanvasRenderingContext2D, L: T.Lado) { dibujo.dibujarLista(this, x, L) }
  panel(x: CanvasRenderingContext2D, L: T.Lado, c: T.Casilla, px: number, py: number) { dibujo.panel(this, x, L, c, px, py) }
  icono(x: CanvasRenderingContext2D, cual: number, px: number, py: number, claro: boolean) {
    dibujo.icono(this, x, cual, px, py, claro)
  }
  /** Where a place of the L stands, in units of the canvas; written into `p`. */
  posPanel(L: T.Lado, pos: number, p: lugar.Punto = { x: 0, y: 0 }) { return lugar.posPanel(this, L, pos, p) }
  /** Each text that floats over a thing now. */
  verTextos(ver: (c: T.Cartel) => void) { carteles.verTextos(this, ver) }
  dibujarTextos(x: CanvasRenderingContext2D) { carteles.dibujarTextos(this, x) }
  /** The text of the chosen cell; empty while there is none to show. */
  textoDescripcion() { return this.descripciones.vigente(this) }
  dibujarDescripcion(x: CanvasRenderingContext2D, L: T.Lado, texto: string) { this.descripciones.dibujar(this, x, L, texto) }
  /** Small text: `alin` 0 left, 1 right, 2 centred. Answers where it ends; when right, where it starts. */
  letra(x: CanvasRenderingContext2D, px: number, py: number, texto: string, color: T.Color = 'texto', alin = 0) {
    return letras.letra(this.arte, x, px, py, texto, color, alin)
  }
  /** Large digits: `alin` 0 left, 1 right. */
  numero(x: CanvasRenderingContext2D, px: number, py: number, n: number, color: T.Color = 'num', alin = 0) {
    return letras.numero(this.arte, x, px, py, n, color, alin)
  }
  numero2(x: CanvasRenderingContext2D, px: number, py: number, n: number, total: number) {
    return letras.numero2(this.arte, x, px, py, n, total)
  }
  cargadorBalas(x: CanvasRenderingContext2D, px: number, py: number) { letras.cargadorBalas(this, x, px, py) }

  /** Leaves nothing on the page or in the scene. */
  destruir(): void {
    for (const fn of this.quitar.splice(0)) fn()
    this.lienzo?.destruir()
    this.dedos?.destruir()
    this.lienzo = this.dedos = null
    sueltos.quitarSueltos(this, true)
  }
}
