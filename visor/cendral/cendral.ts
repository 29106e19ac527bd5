// The challenge rooms: short timed drills on top of the game. This class is their table of contents: it holds the
// state, and each subject stands in a file of its own. Nothing here knows the page, which hands over a context and
// listens to what happens.
import type { Group, Mesh, Object3D, PerspectiveCamera, Texture, Vector3 } from 'three'
import type { Blancos } from '../blancos_vr'
import type { CamaraJuego, EntradaOrvek } from '../camara_juego'
import type { Registro } from '../comun/leer'
import { Ticks } from '../comun/ticks'
import type { Actor, Punto3 } from '../comun/tipos_nivel'
import type { Chispas, Materializacion, Warp } from '../efectos_vr'
import type { FondoVR } from '../fondo_vr'
import type { SesionFoto } from '../foto_vr'
import type { GuionDisco } from '../guion_disco'
import type { Inventario } from '../inventario'
import type { Guardia, Juego } from '../juego'
import type { MenuVR } from '../menu_vr'
import type { MenuDisco, Mision as MisionCatalogo } from '../menu_vr_disco'
import type { ActorEscena } from '../paddemo'
import { type ClearVR, Fuente, type HudVR, type OverVR, type PausaVR } from '../pantallas_vr'
import type { TituloDisco } from '../titulo_vr_disco'
import { iniciar as iniciarTextos } from '../vr_textos'
import type { ActorSala } from './actor_sala'
import * as actores from './actores'
import * as camara from './camara'
import type { DatosSala } from './camara_datos'
import * as carga from './carga'
import * as catalogo from './catalogo'
import * as fin from './clear'
import type { ContenidoSalas } from './contenido'
import * as cuadro from './cuadro'
import * as demo from './demo'
import * as derrota from './derrota'
import * as dibujo from './dibujo'
import * as entrada from './entrada'
import * as foto from './foto'
import * as ganchos from './ganchos'
import * as guion from './guion'
import * as intro from './intro'
import * as inventario from './inventario'
import { crearLienzos } from './lienzos'
import { type Escala, escala, marco } from './marco'
import * as menus from './menus'
import { leerProgreso, leerRecords, leerTodo } from './registros'
import type { Marca, Mision, Reglas, Ventana } from './reglas'
import * as ronda from './ronda'
import * as sonido from './sonido'
import { emit, type Oyentes, on } from './sucesos'
import type { Causa, Cita, ContextoCendral, EstadoSalas, Fundido, Marco, Sucesos, Toma } from './tipos'
import * as ventana from './ventana'
import * as vigilancia from './vigilancia'

// biome-ignore format: one operation a line
export class Cendral {
  readonly base: string
  readonly ev: Oyentes = {}
  estado: EstadoSalas = 'off'

  /** The mode's picture, and light that is added to the 3D picture below it. */
  readonly cv: HTMLCanvasElement
  readonly g: CanvasRenderingContext2D
  readonly cvSuma: HTMLCanvasElement
  readonly gs: CanvasRenderingContext2D

  /** Whoever builds rooms of another kind fills its places. */
  readonly contenido: ContenidoSalas = {}

  readonly ticks = new Ticks(8)
  /** Ticks since the room was loaded. */
  f = 0
  /** A line over everything, for the ticks that `t` counts down. */
  aviso: { texto: string; t: number } | null = null
  fade: Fundido | null = null
  /** For whoever builds rooms: nothing moves, the picture stays. */
  pausaDepuracion = false

  // ---- what was reached
  records: Map<string, Marca> = leerRecords()
  progreso = leerProgreso()
  todo: boolean
  /** Keys of cleared missions; read when first asked for. */
  listaSuperadas: string[] | null = null

  // ---- menus
  datosMenu: menus.DatosMenu | null = null
  /** Pictures by name. */
  readonly img = new Map<string, HTMLImageElement | HTMLCanvasElement | null>()
  fuente = new Fuente(null)
  /** The failed screen's lines. */
  logoOver: number[] = []
  readonly texEf: Record<string, Texture | null | undefined> = {}
  imgLente: HTMLImageElement | null = null
  fondoMenu: FondoVR | null = null
  menuVR: MenuVR | null = null
  /** The catalogue, and the bonus title. */
  menuD: MenuDisco | null = null
  tituloD: TituloDisco | null = null
  /** The catalogue's voices by name. */
  vocesDisco: ReadonlyMap<string, string> = new Map()
  volverDisco = false
  pilaDisco: { sel: number; ini: number }[] | null = null
  menuDDesde: 'vr1' | 'titulo' = 'vr1'
  volverTitulo: number | null = null
  /** A choice that waits for its fade. */
  agendaMenu: { t: number; fn: () => void } | null = null
  preparando: Promise<void> | null = null
  /** Rises when the player turns to something else: what was begun before then ends by itself. */
  ordenes = 0
  /** Loads come one after the other. */
  cola = Promise.resolve()
  /** See `infoFondo`. */
  pedidoFondo: Promise<unknown> | null = null

  // ---- the room
  /** Its level record, as it came. */
  datos: Registro | null = null
  vr: Reglas | null = null
  st = ''
  modo = 0
  /** Key of the mission, where it is one. */
  mision: string | null = null
  /** Its rules; the page frees them with the stage. */
  J: Juego | null = null
  guardias: readonly Guardia[] = []
  /** Everything of the room that isn't the stage's own. */
  grupo: Group | null = null
  fondo: FondoVR | null = null
  meta: { o: Object3D; visible: boolean } | null = null
  blancos: Blancos | null = null
  chispas: Chispas | null = null
  materia: Materializacion | null = null
  warp: Warp | null = null
  camarasV: vigilancia.CamaraV[] = []
  reflectores: vigilancia.Reflector[] = []
  drops: ronda.Municion[] = []
  /** What goes on from room to room of a run, and how it stood when this room began. */
  carrera: carga.Carrera | null = null
  carreraEntrada: carga.Carrera | null = null
  carreraD: carga.CarreraMisiones | null = null
  carreraDEntrada: carga.CarreraMisiones | null = null

  // ---- the player's things
  /** The inventory while a room has put its own things into it. */
  invDisco: Inventario | null = null
  invGuardado: inventario.Guardado | null = null

  // ---- the round
  tiempo = 0
  limite: number | null = null
  relojCorre = false
  relojPausa = false
  metaLista = false
  /** Ticks of the entry, since the end of the round, and since the player may move. */
  fi = 0
  fc = 0
  fCtrl = 0
  agendaIntro: Cita[] = []
  mensajesTarde: { t: number; a: number; que: number }[] = []
  /** Procedures that have run. */
  procTiro = false
  procBlancos = false
  procClay = false
  /** Guards and targets that count. */
  cuenta = 0
  cuentaVista = 0
  cuentaT = 0
  cuentaRojo = 0
  /** Ticks for which nothing is left that breaks targets. */
  tSinNada = 0
  nombresCuenta = new Set<number>()
  vr2: vigilancia.Puntos | null = null
  /** Ticks for which the room's script has held the player. */
  padT = 0

  // ---- how it ended
  resultado: fin.Resultado | null = null
  opsClear: fin.OpcionesClear = [null, null, null]
  clearInput = false
  agendaLista: Cita[] = []
  causa: Causa | null = null
  visto: derrota.Visto | null = null
  esperaOver = 0
  vozOver: string | null = null

  // ---- screens
  win: ventana.VentanaAbierta | null = null
  ventanaTr: { proc: string | undefined } | null = null
  hud: HudVR | null = null
  pausa: PausaVR | null = null
  clear: ClearVR | null = null
  over: OverVR | null = null

  // ---- a photo session in place of a round
  foto: SesionFoto | null = null
  /** How the last one ended. */
  causaFoto: 'tiempo' | 'salida' | null = null
  /** The player's field of view while a session has changed it. */
  fovAntes: number | null = null

  // ---- its script
  guion: GuionDisco | null = null
  zonasT: guion.ZonaTrampa[] = []
  /** By actor and zone: whether he was in it at the last look. */
  readonly dentro = new Map<number, boolean>()
  paredesGuion: { nombre: number; pared: Mesh }[] = []
  colgados: Object3D[] = []
  cinema: guion.Cinema | null = null
  camEscena = new Set<number>()
  /** mm. */
  camMira: Punto3 | null = null
  hudOculto = false

  // ---- its camera
  cj: CamaraJuego | null = null
  cjPropia: CamaraJuego | null = null
  cjCuadros = 0
  camDatos: DatosSala | null = null
  dirOrvek = 0
  enEscenaCam = false
  ultimaToma: camara.TomaEscena | null = null
  mezcla: camara.Mezcla | null = null

  // ---- sound, demonstration
  voz: HTMLAudioElement | null = null
  ultimaVoz: string | null = null
  demoTec: demo.DemoTec | null = null
  /** Single ones of the bonus title, and the next of them. */
  demosTitulo: demo.DemoTitulo[] = []
  sigDemo = 0

  constructor(readonly ctx: ContextoCendral) {
    this.base = ctx.base ?? 'assets/'
    this.todo = ctx.desbloquearTodo ?? leerTodo()
    const l = crearLienzos(this)
    this.cv = l.cv
    this.g = l.g
    this.cvSuma = l.cvSuma
    this.gs = l.gs
    iniciarTextos(this.base)
  }

  // ---------------------------------------------------------------- what the page reads

  get activo(): boolean { return this.estado !== 'off' }
  /** The player neither moves nor fires. */
  get bloqueaControl(): boolean { return this.estado !== 'off' && this.estado !== 'juego' }
  /** Nothing else of the game steps. */
  get congelado(): boolean { return cuadro.congelado(this) }
  /** Its picture covers the window. */
  get tapa(): boolean { return this.estado === 'menu' || this.estado === 'cargando' }
  get ocultaHud(): boolean { return this.activo }
  get conInventario(): boolean { return inventario.conInventario(this) }
  /** The room that comes puts its own things into the player's hands. */
  get daInventario(): boolean { return inventario.queDa(this) !== null }
  /** The player photographs: his camera's frame belongs to the picture. */
  get conCamara(): boolean { return this.foto !== null && this.estado === 'juego' }
  get enCasco(): boolean { return this.ctx.renderer?.xr.isPresenting ?? false }
  get orden(): readonly string[] { return this.datosMenu?.orden ?? [] }
  /** Which menu shows, its choice, and what else changes its picture. */
  get menu() { return menus.menu(this) }
  get superadas(): string[] { return fin.superadas(this) }
  get balasTotales(): number { return inventario.balasTotales(this) }
  get demoActiva(): boolean { return this.demoTec !== null && this.estado !== 'menu' && this.estado !== 'off' }
  /** How far the black bars of a room's scene are in, 0..1. */
  get barrasCine(): number { return guion.barrasCine(this) }
  get manejaCamara(): boolean { return camara.manejaCamara(this) }
  /** A scene of the room's script holds the camera. */
  get escenaCam(): boolean { return camara.escenaCam(this) }

  on<K extends keyof Sucesos>(nombre: K, fn: (que: Sucesos[K]) => void): this { on(this, nombre, fn); return this }
  emit<K extends keyof Sucesos>(nombre: K, que: Sucesos[K]): void { emit(this, nombre, que) }

  // ---------------------------------------------------------------- time and picture

  /** Once in every frame, with the game's time in seconds. */
  actualizar(dt: number): void { cuadro.actualizar(this, dt) }
  /** One tick. */
  cuadro(): void { cuadro.cuadro(this) }
  /** Ends the mode, whatever runs of it. */
  cerrar(): void { cuadro.cerrar(this) }
  dibujar(): void { dibujo.dibujar(this) }
  /** `margen`: what the window shows on each side of the frame, in its pixels. */
  dibujarArma(x: CanvasRenderingContext2D, margen: number): void { dibujo.dibujarArma(this, x, margen) }
  dibujarCuenta(x: CanvasRenderingContext2D): void { dibujo.dibujarCuenta(this, x) }
  texto(...a: dibujo.Texto): void { dibujo.texto(...a) }
  escala(): Escala { return escala() }
  marco(): Marco { return marco(this) }
  /** The effects in the world, between two ticks too. */
  animar3D(dt: number): void { camara.animar3D(this, dt) }

  // ---------------------------------------------------------------- keys, sounds

  /** True when the mode has used the key. */
  entrada(codigo: string): boolean { return entrada.entrada(this, codigo) }
  soltar(codigo: string): void { entrada.soltar(this, codigo) }
  /** A point of the window. */
  clic(px: number, py: number): void { entrada.clic(this, px, py) }
  sonar(id: number | null | undefined, vol?: number): void { sonido.sonar(this, id, vol) }
  reproducirVoz(id: string | null): void { sonido.reproducirVoz(this, id) }
  avisar(texto: string): void { this.aviso = { texto, t: 90 } }

  // ---------------------------------------------------------------- menus

  /** What the menus need, fetched when it is first asked for. Rejects without the menu's own file. */
  get listo(): Promise<void> { return menus.listo(this) }
  prepararMenu(): Promise<void> { return menus.prepararMenu(this) }
  abrirMenu(): Promise<void> { return menus.abrirMenu(this) }
  elegirMenu(n: number): void { menus.elegirMenu(this, n) }
  prepararCatalogo(): Promise<void> { return catalogo.prepararCatalogo(this) }
  /** False without a catalogue. */
  abrirDisco(op: { desde?: 'vr1' | 'titulo' } = {}): boolean { return catalogo.abrirDisco(this, op) }
  salirTitulo(): void { catalogo.salirTitulo(this) }
  sonidoTitulo(): void { catalogo.sonidoTitulo(this) }
  /** A mission's ranking; null until it has come, and where there is none. */
  recordsDisco(m: MisionCatalogo): Marca[] | null { return catalogo.recordsDisco(this, m) }
  /** How many missions are cleared, as the catalogue counts them. */
  cuentaDisco(): number { return catalogo.cuentaDisco(this) }
  /** A film of the catalogue's own folder; false where nothing can play it. */
  reproducirDisco(actor: ActorEscena, op: catalogo.ComoPelicula): boolean { return catalogo.reproducirDisco(this, actor, op) }

  // ---------------------------------------------------------------- a room comes

  cargarSala(st?: string, modo?: number, op: carga.OpcionesCarga = {}): Promise<void> { return carga.cargarSala(this, st, modo, op) }
  cargarMision(clave: string, op: carga.OpcionesCarga = {}): Promise<void> { return carga.cargarMision(this, clave, op) }
  calcularLimite(): number | null { return carga.calcularLimite(this) }
  engancharJuego(J: Juego): void { ganchos.engancharJuego(this, J) }
  devolverInventario(): void { inventario.devolverInventario(this) }
  /** What the pack says of the rooms' backdrops, asked for once; null where it says nothing. */
  infoFondo(): Promise<unknown> { return actores.infoFondo(this) }
  armarFondo(): Promise<void> { return actores.armarFondo(this) }
  armarMeta(): Promise<void> { return actores.armarMeta(this) }
  armarVigilancia(lista: readonly ActorSala[]): Promise<void> { return actores.armarVigilancia(this, lista) }
  armarBlancos(blancos: readonly ActorSala[], vidrios: readonly ActorSala[]): Promise<void> { return actores.armarBlancos(this, blancos, vidrios) }
  cargarGuion(m: Mision): Promise<void> { return guion.cargarGuion(this, m) }
  sonidoDisco(s: NonNullable<Mision['sonido']>): void { sonido.sonidoDisco(this, s) }
  /** Releases all that the room had in the world. */
  limpiar3D(): void { actores.limpiar3D(this) }

  // ---------------------------------------------------------------- its briefing and entry

  armarVentana(W: Ventana): void { ventana.armarVentana(this, W) }
  cuadroVentana(): void { ventana.cuadroVentana(this) }
  cerrarVentana(): void { ventana.cerrarVentana(this) }
  abrirVentanaTrampa(): void { ventana.abrirVentanaTrampa(this) }
  cerrarVentanaTrampa(): void { ventana.cerrarVentanaTrampa(this) }
  dibujarVentana(x: CanvasRenderingContext2D): void { ventana.dibujarVentana(this, x) }
  dibujarMaterializacion(xs: CanvasRenderingContext2D, M: Marco): void { ventana.dibujarMaterializacion(this, xs, M) }
  empezarIntro(): void { intro.empezarIntro(this) }
  materializar(t: number, color: Punto3): void { intro.materializar(this, t, color) }
  tomarControl(): void { intro.tomarControl(this) }

  // ---------------------------------------------------------------- play

  cuadroJuego(): void { ronda.cuadroJuego(this) }
  mostrarMeta(conSonido: boolean): void { ronda.mostrarMeta(this, conSonido) }
  /** `proc`: hexadecimal text. */
  correrProcVR(proc: string): void { ronda.correrProcVR(this, proc) }
  alRomper(rotos: number): void { ronda.alRomper(this, rotos) }
  cuadroVR2(): void { vigilancia.cuadroVR2(this) }
  cuadroVigilancia(): void { vigilancia.cuadroVigilancia(this) }
  alMorir(g: Guardia): void { vigilancia.alMorir(this, g) }
  alertar(): void { vigilancia.alertar(this) }
  moverHaces(): void { vigilancia.moverHaces(this) }
  /** What the devices look for. */
  puntoOrvek(): Vector3 { return vigilancia.puntoOrvek(this) }
  /** Turns a light towards a point, by at most `v`. */
  apuntar(r: vigilancia.Reflector, punto: Vector3, v: number): void { vigilancia.apuntar(r, punto, v) }
  ejeReflector(r: vigilancia.Reflector): Vector3 { return vigilancia.ejeReflector(r) }

  // ---------------------------------------------------------------- its camera

  /** The page's game camera. */
  camaraApp(): CamaraJuego | null { return this.ctx.camJuego?.() ?? null }
  /** What the room's camera is told of the player. */
  infoCam(): EntradaOrvek { return camara.infoCam(this) }
  prepararCamara(datos: DatosSala | null): void { camara.prepararCamara(this, datos) }
  cuadroCamara(): void { camara.cuadroCamara(this) }
  sincronizarCamara(): void { camara.sincronizarCamara(this) }
  /** The shot that the page must show in this frame. */
  camaraEspecial(): Toma | null { return camara.camaraEspecial(this) }
  /** What the view from above shows while pictures are taken. */
  camaraFoto(): Toma | null { return foto.tomaSet(this) }
  restaurarFov(): void { foto.restaurarFov(this) }
  /** After the page has placed its camera: slides back to the player's view after a scene. */
  mezclarSalida(cam: PerspectiveCamera, conCamaraSala: boolean, dt: number): void { camara.mezclarSalida(this, cam, conCamaraSala, dt) }

  // ---------------------------------------------------------------- it ends

  ganar(): void { fin.ganar(this) }
  /** What was due by `fc`. */
  agenda(): void { fin.agenda(this) }
  elegirClear(op: number): void { fin.elegirClear(this, op) }
  descubierto(quien: derrota.Visto['quien'], desde: derrota.Visto['desde']): void { derrota.descubierto(this, quien, desde) }
  perder(causa: Causa): void { derrota.perder(this, causa) }
  cuadroDerrota(): void { derrota.cuadroDerrota(this) }
  /** The player turns to a point of the world. */
  girarHacia(p: Vector3): void { derrota.girarHacia(this, p) }
  crearOver(): void { derrota.crearOver(this) }
  reintentar(op: { mantenerTiempo?: boolean } = {}): void { derrota.reintentar(this, op) }
  reintentarPausa(): void { derrota.reintentarPausa(this) }

  // ---------------------------------------------------------------- its script, demonstrations

  cuadroTrampas(): void { guion.cuadroTrampas(this) }
  cuadroCinema(): void { guion.cuadroCinema(this) }
  dibujarCinema(x: CanvasRenderingContext2D, M: Marco): void { guion.dibujarCinema(this, x, M) }
  /** What the room's script makes, plays and holds. */
  charaGuion(tipo: string, nombre: number, opts: guion.Opts): void { guion.charaGuion(this, tipo, nombre, opts) }
  musicaGuion(op: Registro): void { guion.musicaGuion(this, op) }
  padGuion(quita: boolean): void { guion.padGuion(this, quita) }
  camaraGuion(_ojo: readonly number[], mira: readonly number[]): void { guion.camaraGuion(this, mira) }
  /** A message of the room's script, or for it. */
  mesgGuion(a: number, que: number, resto: readonly number[] = []): void { guion.mesgGuion(this, a, que, resto) }
  cambiarRuta(nombre: number, valores: readonly number[]): void { guion.cambiarRuta(this, nombre, valores) }
  /** Runs an actor's own procedure; false when the room has none for it. */
  procActor(actor: Pick<Actor, 'opts'>, letra: string): boolean { return guion.procActor(this, actor, letra) }
  empezarDemoTitulo(): boolean { return demo.empezarDemoTitulo(this) }
  empezarDemo(i: number): void { demo.empezarDemo(this, i) }
  engancharCorteDemo(): void { demo.engancharCorteDemo(this) }
  cuadroDemoTec(): void { demo.cuadroDemoTec(this) }
  salirDemo(): void { demo.salirDemo(this) }
}
