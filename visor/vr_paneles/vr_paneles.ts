// Every screen in the headset: 2D canvases as panels in the room, worked by the rays and buttons of the controllers.
// This class holds the state and names the operations; the rules stand in the files beside it. Outside a session
// it does nothing.
import { type Camera, Matrix4, PerspectiveCamera, Scene, Vector3, type WebGLRenderer } from 'three'
import { mensajeDe, registrarError } from '../comun/registro'
import { limitar } from '../comun/unidades'
import { adaptadorRenderer } from './adaptador'
import { Barras } from './barras'
import { Apretados, type Destino, escucharPellizcos, leerBotones, soltarTodo } from './botones'
import { type AguaCine, Cine } from './cine'
import {
  colocarPanel,
  type Disposicion,
  disposicion,
  type Lugar,
  leerCabeza,
  puntoDe,
  type TipoPanel,
} from './colocar'
import { conectar, conectarFinal, type Pantallas, type PantallasFinales } from './conexiones'
import type { CartelMundo } from './conexiones/rotulos'
import { dibujar, Fondo } from './dibujo'
import type { Entradas } from './entradas'
import { estado } from './estado'
import { medir, opacar, panelNuevo } from './lienzos'
import { type DefinicionMenu, MenuCasco } from './menu'
import { type OpcionesPantalla, PantallaJuego } from './pantalla'
import { echarRayos, Mano } from './rayos'
import { MAPA_XR } from './tablas'
import type {
  AdaptadorCasco,
  Boton,
  Cabeza,
  DefinicionPanel,
  FuenteCasco,
  FuenteVelo,
  Lado,
  MapaMandos,
  Panel,
  Pieza,
  SesionCasco,
} from './tipos'
import { esferaNueva, ponerVelos } from './velos'
import { decidir, ocultarTodos, responde } from './visibles'

export interface OpcionesPaneles {
  renderer?: WebGLRenderer
  /** Its parent is the rig, whose origin lies on the floor. */
  camara?: Camera
  xr?: AdaptadorCasco
  mapa?: MapaMandos
  disposicion?: Partial<Record<TipoPanel, Partial<Lugar>>>
}

/** What the panels tell their owner. */
interface Eventos {
  /** A button that no panel takes. */
  boton: [n: Boton, abajo: boolean, lado: Lado]
}
type Oyente<K extends keyof Eventos> = (...v: Eventos[K]) => void

/** The scene that plays; a button skips it. */
export interface Escena {
  saltear(): void
}

/** Seconds that one frame may bring. */
const CUADRO_MAX = 0.25
/** Frames that a scene outlives its last drawing. */
const CINE_DURA = 2
/** m in one frame: nobody walks so fast. */
const SALTO = 2

const esMenu = (p: Panel): boolean => p.exclusivo && p.tipo === 'centro'

const antes = new Matrix4()
const paso = new Vector3()

export class VRPaneles {
  readonly R: WebGLRenderer | null
  readonly cam: Camera | null
  readonly xr: AdaptadorCasco
  mapa: MapaMandos
  readonly disp: Disposicion

  /** In the order of their registration; none ever leaves. */
  readonly paneles: Panel[] = []
  private readonly porId = new Map<string, Panel>()
  readonly escena = new Scene()
  readonly fondo = new Fondo()
  readonly velos: FuenteVelo[] = []
  /** Who else writes over things of the game, in the inventory's letters; asked in every frame. */
  readonly carteles: ((ver: (c: CartelMundo) => void) => void)[] = []
  readonly esferas = { negro: esferaNueva(), tinte: esferaNueva() }
  /** What else takes part in the frame. */
  readonly piezas: Pieza[] = []

  readonly cab: Cabeza = { pos: new Vector3(0, 1.6, 0), yaw: 0, pitch: 0, valida: false }
  /** Where the rig stood when the panels were placed. */
  readonly base = new Matrix4()
  frame = 0
  /** Seconds of this frame. */
  dt = 0
  activo = false
  readonly mostrados: Panel[] = []
  /** Who has all buttons. */
  captura: Panel | null = null

  readonly manos: Record<Lado, Mano> = { left: new Mano(), right: new Mano() }
  manoActiva: Lado = 'right'
  /** 0..1 */
  intensidadVibra = 1
  /** The point at which the ray has chosen last. */
  readonly sobre = { panel: null as Panel | null, x: 0, y: 0 }
  /** Held in the last frame; the other one is written in this frame. */
  apretados = new Apretados()
  otros = new Apretados()
  readonly receptores = new Map<Boton, Destino>()
  readonly pellizcan = new Set<FuenteCasco>()
  private sesion: SesionCasco | null = null
  private readonly oyentes: { [K in keyof Eventos]: Oyente<K>[] } = { boton: [] }

  /** The session's menus leave out what needs a page. */
  partida: { modoVR: boolean } | null = null
  demo: Escena | null = null
  /** Frame in which a scene was drawn last. */
  private cineEn = Number.NEGATIVE_INFINITY
  menuCasco: MenuCasco | null = null
  readonly cine: Cine
  /** The picture of a scene whose camera is under water. */
  aguaCine: AguaCine | null = null
  readonly pantalla: PantallaJuego
  readonly barras: Barras
  /** Strength of the black bars that a scene of the game's script asks for, 0..1. */
  barrasCine: (() => number) | null = null

  constructor(op: OpcionesPaneles = {}) {
    this.R = op.renderer ?? null
    this.cam = op.camara ?? null
    this.xr = op.xr ?? adaptadorRenderer(this.R, this.cam)
    this.mapa = op.mapa ?? MAPA_XR
    this.disp = disposicion(op.disposicion)
    this.escena.name = 'vr_paneles'
    const { left, right } = this.manos
    this.escena.add(left.marca, left.rayo, right.marca, right.rayo, this.esferas.negro, this.esferas.tinte)
    this.cine = new Cine(this)
    this.pantalla = new PantallaJuego(this)
    this.barras = new Barras(this)
    this.piezas.push(this.cine, this.pantalla, this.barras)
  }

  // ---------------------------------------------------------------- panels

  agregar(def: DefinicionPanel): Panel {
    const p = panelNuevo(def)
    this.paneles.push(p)
    this.porId.set(p.id, p)
    this.escena.add(p.pivote)
    if (p.velo) this.velos.push(() => (responde(p, 'visible') ? p.velo?.() : null))
    return p
  }

  panel(id: string): Panel | null {
    return this.porId.get(id) ?? null
  }

  /** The world point of a panel's logical pixel; null where there is no such panel. */
  puntoDe(p: Panel | string, x: number, y: number, en?: Vector3): Vector3 | null {
    const panel = typeof p === 'string' ? this.panel(p) : p
    return panel && puntoDe(panel, x, y, en)
  }

  /** The page's screens, once they exist; each may be missing. */
  conectar(s: Pantallas): this {
    conectar(this, s)
    return this
  }

  conectarFinal(s: PantallasFinales): this {
    conectarFinal(this, s)
    return this
  }

  // ---------------------------------------------------------------- a frame

  /** Once in every frame, before anything can end it; `dt` in seconds. */
  update(dt = 0): void {
    this.dt = limitar(dt || 0, 0, CUADRO_MAX)
    this.frame++
    for (const p of this.piezas) p.empezar?.()
    const activo = this.xr.activo()
    if (this.partida) this.partida.modoVR = activo
    if (activo !== this.activo) {
      if (activo) this.entrar()
      else this.salir()
      this.activo = activo
    }
    if (activo) this.cuadro()
  }

  private cuadro(): void {
    const { dt } = this
    this.seguirRig()
    leerCabeza(this)
    // A screen may look at its own strength to say whether it shows.
    for (const p of this.paneles) if (p.opacidad) p.alfa = p.opacidad(dt)
    decidir(this)
    for (const p of this.mostrados) {
      if (!p.malla) medir(p)
      colocarPanel(this, p, dt)
      if (p.opacidad) opacar(p, limitar(p.alfa, 0, 1))
    }
    for (const p of this.piezas) p.colocar?.(dt)
    ponerVelos(this)
    this.escena.updateMatrixWorld()
    echarRayos(this)
    leerBotones(this)
  }

  /**
   * The room goes with the player as the game moves him, or he would run into what stands before him. Who was put
   * elsewhere finds everything before his eyes again. False: he is where he was.
   */
  seguirRig(): boolean {
    const rig = this.cam?.parent
    if (!rig) return false
    rig.updateWorldMatrix(true, false)
    if (rig.matrixWorld.equals(this.base)) return false
    // How far his head went: a turn on the spot moves the rig, and not him.
    const { pos } = this.cab
    paso.copy(pos).applyMatrix4(antes.copy(this.base).invert())
    this.base.copy(rig.matrixWorld)
    paso.applyMatrix4(this.base).sub(pos)
    if (paso.length() > SALTO) this.olvidarLugares()
    else {
      for (const p of this.mostrados) p.seg?.pos.add(paso)
      for (const p of this.piezas) p.seg?.pos.add(paso)
    }
    return true
  }

  /** He looks elsewhere now without having turned his head: everything shows before his eyes again. */
  olvidarLugares(): void {
    for (const p of this.paneles) p.seg = null
    for (const p of this.piezas) p.olvidar?.()
  }

  private entrar(): void {
    this.olvidarLugares()
    const sesion = this.xr.sesion?.() ?? null
    if (sesion && sesion !== this.sesion) escucharPellizcos(sesion, this.pellizcan)
    this.sesion = sesion
  }

  private salir(): void {
    soltarTodo(this)
    ocultarTodos(this)
    for (const p of this.piezas) p.salir?.()
  }

  /** After the game's frame, over it. False: nothing was drawn. */
  dibujar(R = this.R, cam = this.cam): boolean {
    return dibujar(this, R, cam, false)
  }

  /** Instead of the game: black with a floor, and the panels. */
  dibujarSolo(R = this.R, cam = this.cam): boolean {
    return dibujar(this, R, cam, true)
  }

  // ---------------------------------------------------------------- what others ask

  /** The game reads neither sticks nor buttons. */
  get ocupaMandos(): boolean {
    return this.captura !== null || this.cineActivo
  }
  /** A hand points at a panel. */
  get apuntando(): boolean {
    return this.manos.left.panel !== null || this.manos.right.panel !== null
  }
  /** The session's menus show: the game doesn't run. */
  get conPartida(): boolean {
    return this.panel('partida')?.mostrado ?? false
  }
  /** A menu takes the player's whole eye. */
  get hayMenu(): boolean {
    return this.mostrados.some(esMenu)
  }
  /** For diagnosis. */
  estado() {
    return estado(this)
  }

  on<K extends keyof Eventos>(evento: K, f: Oyente<K>): this {
    this.oyentes[evento].push(f)
    return this
  }
  emit<K extends keyof Eventos>(evento: K, ...v: Eventos[K]): void {
    for (const f of this.oyentes[evento]) {
      try {
        f(...v)
      } catch (e) {
        registrarError('vr_paneles', `${evento}: ${mensajeDe(e)}`)
      }
    }
  }

  // ---------------------------------------------------------------- scenes

  /** A scene plays in this frame: no panel shows, and the buttons skip it. */
  marcarCine(demo = this.demo): void {
    this.demo = demo
    this.cineEn = this.frame
  }
  get cineActivo(): boolean {
    return this.demo !== null && this.frame - this.cineEn <= CINE_DURA
  }
  saltear(): void {
    this.demo?.saltear()
  }
  /** A frame of a scene on the cinema screen, over black. False outside the headset: nothing was drawn. */
  dibujarCine(R = this.R, cam = this.cam, demo = this.cine.demo): boolean {
    if (!R || !cam || !demo || !this.activo || !this.xr.activo()) return false
    // Whoever plays it may have said himself how it is skipped.
    if (this.cineEn !== this.frame) this.marcarCine(demo)
    this.cine.proyectar(R, demo)
    return this.dibujarSolo(R, cam)
  }

  // ---------------------------------------------------------------- the game on a screen

  /**
   * In the place of the game's own frame; `dibujar` follows. The camera stands where the game has put it, not in the
   * player's head. False where the game is to be drawn as usual.
   */
  dibujarPantalla(
    R = this.R,
    cam = this.cam,
    escena: Scene | null = null,
    op: OpcionesPantalla = {},
  ): boolean {
    if (!R || !(cam instanceof PerspectiveCamera) || !escena) return false
    if (!this.activo || !this.xr.activo() || this.cineActivo) return false
    this.pantalla.proyectar(R, cam, escena, op)
    return true
  }
  /** The big screen has been drawn in this frame or the last one. */
  get pantallaActiva(): boolean {
    return this.frame - this.pantalla.en <= 1
  }

  // ---------------------------------------------------------------- the menu

  /** What the menu holds; a later call replaces it. */
  menu(def: DefinicionMenu): this {
    if (this.menuCasco) this.menuCasco.def = def
    else this.menuCasco = new MenuCasco(this, def)
    return this
  }
  get menuAbierto(): boolean {
    return this.menuCasco?.abierto ?? false
  }
  /** A scene, or a screen that stands in front of it, hides the menu or would hide it. */
  get menuTapado(): boolean {
    const prio = this.menuCasco?.prio ?? 0
    return this.cineActivo || this.mostrados.some(p => p.exclusivo && p.prio > prio)
  }
  /** False where there is nothing to choose, or it is open already. */
  abrirMenu(): boolean {
    return this.menuCasco?.abrir() ?? false
  }
  cerrarMenu(): void {
    this.menuCasco?.cerrar()
  }
  /** Another list in the open menu, under a title of its own if it has one. */
  submenu(entradas: Entradas, titulo?: string): void {
    this.menuCasco?.submenu(entradas, titulo)
  }
}
