// Runs the level script of the stage that is being played. The class holds the state and names the
// operations; others replace them on the instance, so everything calls them through the object.
import type { Actor, Nivel, NodoRuta, Punto3, ValorOpcion } from '../comun/tipos_nivel'
import {
  type Argumento,
  type Bloque,
  type Cuerpo,
  comandoBase,
  Guion,
  type Orden,
  pedirJSON,
  type Salida,
  SIN_ARGS,
  type Valor,
  VarsZSL,
  type Zonas,
} from '../vocast_zsl'
import { armarActor, cmdChara, crearVivo, resolver, rutaDe } from './actores'
import { COMANDOS } from './comandos'
import { cmdCamera, cmdFunc, cmdMap, cmdSound } from './escena'
import { cargarEscenario, correrMain, despuesDelMain, indexar, precargar, prepararNivel } from './escenario'
import { cmdDemo, cmdLoad, cmdMesg, cmdTrampa, demosTerminadas } from './mensajes'
import { H } from './nombres'
import * as partida from './partida'
import { alerta, catIn, catInYa, type EntradaCorte, eventoActor, saltarCortes } from './sucesos'
import type {
  ActorGuion,
  AtaduraViva,
  EntradaEscenario,
  EsperaViva,
  Jugador,
  OpcionesVivo,
  Origen,
  PasoDemo,
  Punto,
  Rastreado,
  Trazo,
  UltimaCarga,
} from './tipos'
import { condicion, eventoTrampa, IndiceZonas, trampaDePie, trampas } from './trampas'

const TRAZA_MAX = 400
const NADIE: readonly Rastreado[] = []

const caduca = (e: EsperaViva): boolean => e.delay === true && !e.g

/** Trace values: large numbers are hashes. */
const textoDeDato = (v: unknown): string =>
  typeof v === 'number' && v > 255 ? `#${(v & 0xffff).toString(16)}` : String(JSON.stringify(v))

export class GuionVivo extends Guion {
  declare readonly op: OpcionesVivo
  declare binds: AtaduraViva[]
  declare cola: EsperaViva[]

  /** The save point. */
  readonly sv = new VarsZSL()
  /** The stage's level record, when the script's list of actors matches it. */
  nivel: Nivel | null = null
  /** Every `chara` statement, and the level actor that serves it as a template, by statement number. */
  nodos = new Map<number, Orden>()
  plantillas = new Map<number, Actor>()
  /** How many actors of the level record stand for a statement: at the start, and still. */
  presupuestoBase = new Map<number, number>()
  presupuesto = new Map<number, number>()
  /** Statements that have an event actor in the level record. */
  conEvento = new Set<number>()
  /** Statements that the script serves itself, on entry too. */
  delegados = new Set<number>()
  creaTodo = false
  fase: 'quieto' | 'entrada' | 'juego' = 'quieto'
  origen: Origen | null = null
  mapa: number | null = null
  mapasActuales: number[] = []
  /** Actors that the script made in this run. */
  creados: ActorGuion[] = []
  /** Records whose route isn't in yet. */
  readonly esperanRuta = new WeakSet<ActorGuion>()
  /** What nobody could serve, and how often. */
  sinSoporte: Record<string, number> = {}
  traza: Trazo[] = []

  /** Entry scenes by sector: played by the page, already over, waited for, asked for by the script. */
  demosVisor = new Map<number, number>()
  demosHechas = new Map<number, number>()
  esperandoDemo = new Map<number, { proc: number; origen: Origen }[]>()
  demosPedidas = new Set<number>()

  zonasSalida = new Set<number>()
  /** The zones that everybody was in at the last check. */
  adentro = new Map<number, Set<number>>()
  orvek: Jugador | null = null
  historial: number[] = []
  canciones: [normal: number, alerta: number] = [0, 0]
  cancionFijada = false
  /** What the next restart runs in place of `main`, and what asked for it. */
  procReinicio = -1
  origenReinicio: Origen | null = null
  procsSinGuardias: number[] = []
  alertaArg = 0
  ultimaCarga: UltimaCarga | null = null
  /** Destination of a load in this tick: it beats a restart of the same tick. */
  cargaDelTic: string | null = null
  vozActual: { id: number; proc: number; cancelada: boolean } | null = null
  cortes = new Map<number, EntradaCorte>()
  /** Answers a photo that shows the point. */
  fotoFantasma: { codigo: number; pos: Punto3 } | null = null
  nombreEscenario: Valor = ''
  /** Rises with every stage entry, and with every run of `main`: late results of an older one are dropped. */
  entradas = 0
  corridas = 0
  precarga: { st: string; url: string; doc: Promise<unknown> } | null = null
  /** Collision files asked for because of a route. */
  rutas = new Map<string, Promise<unknown>>()
  readonly indice = new IndiceZonas()
  private zonasDeMapa: Zonas | null = null
  private botones = 0
  private readonly jugadorTic: Jugador = {
    pos: { x: 0, y: 0, z: 0 },
    dir: 0,
    estado: 0,
    botones: 0,
    primeraPersona: false,
  }

  constructor(op: OpcionesVivo = {}) {
    super(op, 'assets/guion/')
  }

  // ---- Stage

  override cargarEscenario(st: string, entrada: EntradaEscenario = {}): Promise<boolean> {
    return cargarEscenario(this, st, entrada)
  }
  /** Call it as soon as the stage is known, so that the script doesn't queue behind the models. */
  precargar(st: string): Promise<unknown> {
    return precargar(this, st)
  }
  urlGuion(st: string): string {
    return this.op.rutaGuion?.(st) || `${this.base}st/${st}.json`
  }
  leerJSON(url: string): Promise<unknown> {
    return this.op.cargarJSON ? this.op.cargarJSON(url) : pedirJSON(url)
  }
  indexar(b: Bloque): void {
    indexar(this, b)
  }
  prepararNivel(nivel: Nivel | null): void {
    prepararNivel(this, nivel)
  }
  reiniciarPresupuesto(): void {
    this.presupuesto = new Map(this.presupuestoBase)
  }
  override limpiarEscenario(): void {
    super.limpiarEscenario()
    this.mapa = null
    this.mapasActuales = []
    this.procsSinGuardias = []
    this.cortes.clear()
  }
  override correrMain(): void {
    this.anidarMain(() => correrMain(this))
  }
  protected override avisarBucle(): void {
    this.anotar('aviso', { motivo: 'restart en bucle' })
  }
  despuesDelMain(reinicio: boolean): void {
    despuesDelMain(this, reinicio)
  }

  // ---- Frame

  /** `dt`: game seconds, 0 in pause. `otros`: everybody else who sets off trap zones. */
  actualizar(dt: number, orvek: Jugador | null, otros: readonly Rastreado[] = []): void {
    this.orvek = orvek
    if (orvek && orvek.botones & 0xff) {
      saltarCortes(this)
      if (dt > 0) this.botones |= orvek.botones
    }
    this.sumarTiempo(dt)
    while (this.acum >= 1) this.tic(orvek, otros)
  }

  /** Runs what is due, then tests the zones: on ticks, so that a fast display doesn't fire a trap more often. */
  protected override tic(orvek: Jugador | null = null, otros: readonly Rastreado[] = NADIE): void {
    this.cargaDelTic = null
    this.reinicioDiferido = true
    try {
      if (this.cola.some(caduca) && this.enGameOver()) this.cortarEsperas()
      super.tic()
      if (orvek && this.script) this.trampas(this.jugadorDelTic(orvek), otros)
    } finally {
      this.reinicioDiferido = false
    }
    if (!this.reiniciar) return
    if (this.cargaDelTic !== null) {
      this.reiniciar = false
      this.anotar('restart-descartado', { por: this.cargaDelTic })
    } else this.hacerReinicio()
  }

  /** The player with all that was pressed since the last tick. */
  private jugadorDelTic(orvek: Jugador): Jugador {
    const j = Object.assign(this.jugadorTic, orvek)
    j.botones = this.botones
    this.botones = 0
    return j
  }

  private enGameOver(): boolean {
    try {
      return this.op.gameOverEnCurso?.() ?? false
    } catch {
      return false
    }
  }

  /** A game over drops what `delay` queued, but for what was queued to survive it. */
  private cortarEsperas(): void {
    const antes = this.cola.length
    this.cola = this.cola.filter(e => !caduca(e))
    this.anotar('delay-game-over', { cortados: antes - this.cola.length })
  }

  protected override correrEspera(e: EsperaViva): void {
    // A delay that queues the next one counts once: such loops run for hours.
    const desde = e.origen?.tipo === 'delay' ? e.origen.desde : e.origen
    this.ejecutarDesde({ tipo: 'delay', desde }, () => this.cuerpo(e, e.a ?? SIN_ARGS, 'delay'))
  }

  // ---- Trap zones

  /** The boxes in force. Whoever takes the table may also change it: it is read anew at the next check. */
  override get zonas(): Zonas {
    this.indice.caduco = true
    return this.zonasVigentes()
  }
  /** Zones of the maps in use, where maps replace one another; they stand in for the document's. */
  get zonasMapa(): Zonas | null {
    this.indice.caduco = true
    return this.zonasDeMapa
  }
  set zonasMapa(z: Zonas | null) {
    this.indice.caduco = true
    this.zonasDeMapa = z
  }
  zonasVigentes(): Zonas {
    return this.zonasDeMapa ?? this.script?.zonas ?? {}
  }

  trampas(orvek: Jugador, otros: readonly Rastreado[] = []): void {
    trampas(this, orvek, otros)
  }
  /** `modo`: 1 has just entered, 2 is inside, 0 has left. Answers how many bindings fired. */
  eventoTrampa(zona: number, quien: number, modo: 0 | 1 | 2, orvek: Jugador | null, pos?: Punto): number {
    return eventoTrampa(this, zona, quien, modo, orvek, pos)
  }
  condicion(b: AtaduraViva, orvek: Jugador | null): boolean {
    return condicion(b, orvek)
  }
  /** True when the crouched player stands where a trap would fire if he stood up. */
  trampaDePie(orvek: Jugador): boolean {
    return trampaDePie(this, orvek)
  }
  override trampa(zona: number, evento: number = H.ENTRAR, chara: number = H.ORVEK): number {
    return this.eventoTrampa(zona, chara, evento === H.ENTRAR ? 1 : 0, this.orvek, this.orvek?.pos)
  }

  // ---- Runs and where they come from

  override correrProc(pid: number, args: readonly Valor[] = SIN_ARGS): number {
    this.ejecutarDesde(this.origen ?? { tipo: 'externo' }, () => this.proc(pid, args, 'externo'))
    return this.vars.resultado
  }

  override gameOver(): number {
    this.ejecutarDesde({ tipo: 'externo' }, () => super.gameOver())
    return this.gameOverVox
  }

  ejecutarDesde(origen: Origen, f: () => unknown): void {
    const antes = this.origen
    this.origen = origen
    try {
      this.ejecutar(f)
    } finally {
      this.origen = antes
    }
  }

  /** The trap that led here. A restart, a scene or a system procedure in between cuts the chain. */
  enTrampa(o: Origen | null | undefined): Origen | null {
    for (; o; o = o.desde) {
      if (o.tipo === 'trampa') return o
      if (o.tipo === 'reinicio' || o.tipo === 'demo' || o.tipo === 'sistema') return null
    }
    return null
  }

  trasDemo(o: Origen | null | undefined): boolean {
    for (; o; o = o.desde) if (o.tipo === 'demo') return true
    return false
  }

  /** Runs after everything that runs now, before the next frame. */
  luego(c: Cuerpo, args: readonly Valor[], origen: Origen): void {
    const entrada = this.entradas
    queueMicrotask(() => {
      if (entrada === this.entradas) this.ejecutarDesde(origen, () => this.cuerpo(c, args, 'luego'))
    })
  }

  // ---- Trace

  anotar(que: string, datos: Record<string, unknown> = {}): Trazo {
    const trazo: Trazo = { t: this.t, que, ...datos }
    this.traza.push(trazo)
    if (this.traza.length > TRAZA_MAX) this.traza.splice(0, this.traza.length - TRAZA_MAX)
    if (this.op.registro)
      this.log('vivo', que, ...Object.entries(datos).map(([k, v]) => `${k}=${textoDeDato(v)}`))
    return trazo
  }

  sinSop(clave: string): void {
    this.sinSoporte[clave] = (this.sinSoporte[clave] ?? 0) + 1
  }

  // ---- Commands

  override comando(s: Orden, args: readonly Valor[], ctx: string): Salida {
    const c = COMANDOS.get(s.cmd)
    return c ? c(this, s, args, ctx) : comandoBase(this, s, args, ctx)
  }
  cmdChara(s: Orden, args: readonly Valor[], ctx: string): null {
    return cmdChara(this, s, args, ctx)
  }
  resolver(v: readonly Argumento[], args: readonly Valor[] = SIN_ARGS): ValorOpcion[] {
    return resolver(this, v, args)
  }
  armarActor(
    k: number,
    tipo: string,
    nombre: number | null,
    opts: Record<string, ValorOpcion[] | undefined>,
    ctx: string,
  ): ActorGuion {
    return armarActor(this, k, tipo, nombre, opts, ctx)
  }
  /** Points of a guard's route; empty when the map has none. */
  rutaDe(mapa: number | null | undefined, ruta: number): Promise<NodoRuta[]> {
    return rutaDe(this, mapa, ruta)
  }
  crearVivo(a: ActorGuion): ActorGuion {
    return crearVivo(this, a)
  }
  cmdMesg(s: Orden, args: readonly Valor[]): null {
    return cmdMesg(this, s, args)
  }
  cmdTrampa(s: Orden, args: readonly Valor[]): null {
    return cmdTrampa(this, s, args)
  }
  cmdDemo(s: Orden, args: readonly Valor[]): null {
    return cmdDemo(this, s, args)
  }
  cmdLoad(s: Orden, args: readonly Valor[]): 'fin' {
    return cmdLoad(this, s, args)
  }
  cmdMap(s: Orden, args: readonly Valor[]): null {
    return cmdMap(this, s, args)
  }
  cmdSound(s: Orden, args: readonly Valor[]): null {
    return cmdSound(this, s, args)
  }
  cmdCamera(s: Orden, args: readonly Valor[]): null {
    return cmdCamera(this, s, args)
  }
  cmdFunc(s: Orden, args: readonly Valor[]): null {
    return cmdFunc(this, s, args)
  }

  // ---- What happens in the stage

  /** The page played or skipped these entry scenes; a step is a sector or a record that names it. */
  demosTerminadas(pasos: readonly (number | PasoDemo)[]): void {
    demosTerminadas(this, pasos)
  }
  /** The guards' mode changed: 0 normal, 1 alert, 2 evasion. */
  alerta(modo: unknown): void {
    alerta(this, modo)
  }
  /** Runs the code that the actor's statement names under an option; true when there was some. */
  eventoActor(a: Actor, letra: string, args: readonly Valor[] = SIN_ARGS): boolean {
    return eventoActor(this, a, letra, args)
  }
  alTomarItem(a: Actor): boolean {
    return this.eventoActor(a, 'x') || this.eventoActor(a, 'e')
  }
  /** `hash`: one of `ASCENSOR`. */
  alElevador(a: Actor, hash: number): boolean {
    return this.eventoActor(a, 'p', [hash])
  }
  catIn(a: ActorGuion): void {
    catIn(this, a)
  }
  catInYa(nombre: number): boolean {
    return catInYa(this, nombre)
  }
  cambioArma(id: number): void {
    this.procDeSistema('w', id)
  }
  cambioItem(id: number): void {
    this.procDeSistema('i', id)
  }
  /** Runs a `system` procedure when the script has named one. */
  procDeSistema(cual: 'a' | 'c' | 'w' | 'i', arg: number, reset?: true): boolean {
    const pid = this.procSistema[cual]
    if (pid === undefined) return false
    const origen: Origen = reset ? { tipo: 'sistema', cual, reset } : { tipo: 'sistema', cual }
    this.ejecutarDesde(origen, () => this.proc(pid, [arg], 'sistema'))
    return true
  }
  /** No guard is left in sight of the commander. Answers how many procedures ran. */
  sinGuardias(): number {
    const procs = this.procsSinGuardias
    this.procsSinGuardias = []
    for (const p of procs) this.ejecutarDesde({ tipo: 'actor' }, () => this.proc(p, SIN_ARGS, 'actor'))
    return procs.length
  }
  /** Cuts the script's voice; the procedure that waits for its end won't run. */
  cancelarVoz(): void {
    if (this.vozActual) this.vozActual.cancelada = true
    this.vozActual = null
    this.intentar('pararVozJuego', () => this.vocast?.pararVozJuego())
  }

  // ---- Save state

  guardarPunto(): void {
    partida.guardarPunto(this)
  }
  restaurarPunto(): void {
    partida.restaurarPunto(this)
  }
  /** Go on after a game over. */
  continuar(): void {
    this.procDeSistema('c', 0)
    this.restaurarPunto()
  }
  exportarPartida(): partida.PartidaGuion {
    return partida.exportarPartida(this)
  }
  /** Load the stage afterwards with the entry `partida`. False when there is no record. */
  importarPartida(x: unknown): boolean {
    return partida.importarPartida(this, x)
  }
  resumen() {
    return partida.resumen(this)
  }
}
