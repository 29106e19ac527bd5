// The rules of one loaded stage: guards, alert, fight, the player's life. This class is their table of
// contents; each subject stands in a file of its own. Other parts of the engine replace operations on the
// instance, so the rules themselves always call each other through it.
import { Mesh, type Object3D, Raycaster, Vector3 } from 'three'
import { RUIDO } from '../comun/ruidos'
import type { Actor, ValoresMensaje } from '../comun/tipos_nivel'
import { FPS, MM } from '../comun/unidades'
import * as acciones from './acciones'
import * as alerta from './alerta'
import * as apartar from './apartar'
import * as balas from './balas'
import * as colisiones from './colisiones'
import * as comandante from './comandante'
import * as combate from './combate'
import { ALT_ORVEK, O2_MAX, type Patron } from './constantes'
import * as efectos from './efectos'
import * as guardia from './guardia'
import * as heridas from './heridas'
import * as huellas from './huellas'
import * as marcas from './marcas'
import * as movimiento from './movimiento'
import { Muros } from './muros'
import * as orvek from './orvek'
import * as patrulla from './patrulla'
import * as peligros from './peligros'
import * as pensar from './pensar'
import * as percepcion from './percepcion'
import * as pisadas from './pisadas'
import { recogerItems } from './recoger'
import * as sospecha from './sospecha'
import type {
  Accion,
  Comandante,
  ContextoJuego,
  Destello,
  EstadoOrvek,
  Guardia,
  Modo,
  OpcionesClip,
  Piso,
  ReglasVR,
  Ruido,
  Segmento,
} from './tipos'
import * as variantes from './variantes'
import { Navegador } from './zonas'

/** Steps that one frame may run; the rest of a long frame is dropped. */
const MAX_PASOS = 4
const PASO = 1 / FPS

// biome-ignore format: one operation a line
/** The zone operations (`zonaDe`, `direccion`, `navegar`, `distZona` …) come from `Navegador`. */
export class Juego extends Navegador {
  declare readonly ctx: ContextoJuego

  /** False makes the player a spectator of the guards. */
  activo = true
  modo: Modo = 0
  /** For the screen: 0..99.99 in an alert, seconds left in evasion. */
  tiempo = 0
  private parteDeVida = 1
  muerto = false
  /** Pistol for stages without a weapons module. */
  arma = { nombre: 'Tervik', balas: 12, cargador: 12, reserva: 36, recargando: 0 }
  /** Whom the player holds. */
  agarrado: Guardia | null = null
  /** Seconds not yet stepped. */
  acum = 0
  /** Steps since the start. */
  frame = 0
  gvTime = 0

  balas: balas.Bala[] = []
  granadasE: balas.GranadaE[] = []
  ruido: Ruido = { p: 0, len: 0, pos: new Vector3() }
  ov: EstadoOrvek = orvek.nuevoOrvek()
  o2 = O2_MAX
  o2s: peligros.AreaO2[] = []
  aguas: peligros.AreaAgua[] = []
  alientos: peligros.Aliento[] = []
  camionesCaja: peligros.CamionCaja[] = []
  /** Runs a procedure of the stage script for the hazards. */
  proc: peligros.CorrerProc | null = null
  huellas: pisadas.AnilloHuellas = pisadas.nuevasHuellas()
  sangres: efectos.Sangre[] = []
  vahos: peligros.Vaho[] = []
  /** m/s; 0 until the player's motions have loaded. */
  velArrastre = 0
  /** Yaw to which a punch turned the player, radians. */
  giroGolpe: number | null = null
  destellos: Destello[] = []

  segs: Segmento[] = []
  /** Invisible walls for rays: what stops sight, the player, the guards. */
  vista: Mesh = new Mesh()
  paredCol: Mesh = new Mesh()
  paredColG: Mesh = new Mesh()
  ray = new Raycaster()
  pisos: Piso[] = []
  grilla = new Map<number, number[]>()
  trampas: colisiones.Trampas = colisiones.sinTrampas()
  /** The grid behind `chocar`, `libre` and `rayo`. */
  muros = new Muros()
  com!: Comandante
  /** The live guards of this step, and the one whose turn it is to look. */
  vivos: Guardia[] = []
  turno: Guardia | null = null

  // Filled by others; empty means that nothing happens.
  alDañoOrvek?: (modo: number) => void
  /** A guard kicked the box off the player. */
  alCajaPateada?: (g: Guardia) => void
  modeloArma?: (clave: string) => Object3D | null
  alExplosionVisual?: (p: Vector3) => void
  reglasVR: ReglasVR | null = null
  rutaNodo?: (g: Guardia, ruta: number) => void
  seVR?: (id: number, p: Vector3) => void
  golpeObjeto?: (p: Vector3, frente: Vector3, modo: number) => void
  padVR: boolean | number = false
  primeraPersonaVR?: () => boolean
  rumboOrvekVR?: () => number | null
  pisadaMystery?: (g: Guardia, pie: 1 | 2) => void
  __jefes?: unknown
  __zakos?: unknown

  private readonly control = new Vector3()
  private readonly alBoton = () => this.botonOrvek()

  constructor(ctx: ContextoJuego) {
    super(ctx)
    if (typeof window !== 'undefined') {
      window.addEventListener('keydown', this.alBoton)
      window.addEventListener('pointerdown', this.alBoton)
    }
    combate.medirArrastre(this)
    this.preparar()
  }

  /** The player's life, 0..1 of its maximum. It counts in whole points: sums of shares would leave him a trace. */
  get vida(): number {
    return this.parteDeVida
  }
  set vida(v: number) {
    const max = orvek.vidaMax(this)
    this.parteDeVida = Math.round(v * max) / max
  }

  // ---- the step

  /** `dt` in seconds; 0 while the game pauses. */
  update(dt: number): void {
    this.acum += dt
    const n = Math.min(MAX_PASOS, Math.floor((this.acum + 1e-9) / PASO))
    for (let i = 0; i < n; i++) {
      this.acum -= PASO
      this.ov.pasos = i === 0 ? n : 0
      this.cuadro()
    }
    this.ov.pasos = 1
    if (n === MAX_PASOS) this.acum = 0
  }

  /** One step of 1/30 s. */
  cuadro(): void {
    this.frame++
    this.gvTime++
    const espectador = !this.activo || this.ctx.vuelo() || this.muerto
    const pies = this.ctx.rig.position
    this.puntoOrvek(this.control)
    efectos.cuadroRecarga(this)
    percepcion.gastarRuido(this)
    this.cuadroOrvek(espectador)
    this.comandanteAntes()
    this.vivos = this.activos()
    this.turno = percepcion.aQuienToca(this, this.vivos)
    for (const g of this.vivos) this.cuadroGuardia(g, espectador)
    this.turno = null
    this.comandanteDespues()
    marcas.cuadroDestellos(this)
    this.balasCuadro(pies)
    this.cuadroGranadas()
    if (!espectador) recogerItems(this, pies, this.control)
    if (this.vida <= 0 && !this.muerto && !this.ctx.inventario?.racionAuto()) {
      this.muerto = true
      this.ctx.gameOver?.()
    }
  }

  private cuadroGuardia(g: Guardia, espectador: boolean): void {
    marcas.cuadroMarca(g)
    if (g.tCombo > 0 && --g.tCombo === 0) g.combo = 0
    this.mover(g)
    if (g.accion !== 'muerto') {
      this.vision(g, this.control, espectador)
      this.flagsPercepcion(g)
      this.nivelAlerta(g)
      this.pensar(g)
    }
    this.actuar(g)
  }

  /** Builds walls, floors, zones and the commander from `ctx.hz`, and sets up every guard. */
  preparar(): void {
    colisiones.prepararColisiones(this)
    this.ponerZonas(this.ctx.hz?.zonas ?? [])
    this.com = comandante.nuevoComandante(this)
    // An alert ends with the map in which it began: music and script are told.
    if (this.modo !== 0) this.ctx.alModo?.((this.modo = 0))
    for (const g of this.ctx.guardias) if (!guardia.estaCaido(g)) this.prepararGuardia(g)
  }

  destruir(): void {
    if (typeof window !== 'undefined') {
      window.removeEventListener('keydown', this.alBoton)
      window.removeEventListener('pointerdown', this.alBoton)
    }
    marcas.quitarMarcas(this)
    balas.quitarBalas(this)
    heridas.quitarEstrellas(this)
    efectos.quitarSangre(this)
    pisadas.quitarHuellas(this)
    peligros.quitarAlientos(this)
    colisiones.quitarColisiones(this)
  }

  // ---- who and where

  /** Guards that are in play: a new list. */
  activos(): Guardia[] {
    return this.ctx.guardias.filter(g => !g.inactivo && !g.faseout)
  }
  /** 0 standing, 1 crouched, 2 prone. */
  postura(): number {
    return this.ctx.postura?.() ?? 0
  }
  /** The player's control point, metres. */
  puntoOrvek(p = new Vector3()): Vector3 {
    p.copy(this.ctx.rig.position)
    p.y += (ALT_ORVEK[this.postura()] ?? ALT_ORVEK[0]) * MM
    return p
  }

  // ---- walls and floors
  alturaPiso(x: number, z: number, y: number) { return colisiones.alturaPiso(this, x, z, y) }
  libre(desde: Vector3, hasta: Vector3) { return colisiones.libre(this, desde, hasta) }
  chocar(p: Vector3, r: number, bit = 1) { this.muros.empujar(p, r, bit) }
  enTrampa(nombre: string, mm: Vector3) { return colisiones.enTrampa(this, nombre, mm) }
  movOrvek(mm = new Vector3()) { return colisiones.movOrvek(this, mm) }
  movGuardia(g: Guardia, mm = new Vector3()) { return colisiones.movGuardia(g, mm) }
  noHidden() { return colisiones.noHidden(this) }

  // ---- guards
  prepararGuardia(g: Guardia) { guardia.prepararGuardia(this, g) }
  reanudarRuta(g: Guardia) { guardia.reanudarRuta(this, g) }
  liberarNodo(g: Guardia) { guardia.liberarNodo(g) }
  distOrvek(g: Guardia) { return guardia.distOrvek(this, g) }
  ponerMarca(g: Guardia, k: number) { marcas.ponerMarca(this, g, k) }
  fingirMuerto(g: Guardia) { variantes.fingirMuerto(this, g) }
  despertarMystery(g: Guardia) { variantes.despertarMystery(this, g) }

  // ---- commander
  comandanteAntes() { comandante.comandanteAntes(this) }
  comandanteDespues() { comandante.comandanteDespues(this) }
  ponerModo(m: Modo) { comandante.ponerModo(this, m) }
  voz(g: Guardia, codigo: number) { comandante.voz(this, g, codigo) }
  alertaExterna(v: number) { this.com.top = Math.max(this.com.top, v) }
  puntoComandante(p: Vector3, esOrvek: boolean) { comandante.puntoComandante(this, p, esOrvek) }
  gopointOrvek() { this.puntoComandante(this.com.orvekPos, true) }

  // ---- perception
  vision(g: Guardia, punto: Vector3, espectador: boolean) { percepcion.vision(this, g, punto, espectador) }
  flagsPercepcion(g: Guardia) { percepcion.flagsPercepcion(this, g) }
  nivelAlerta(g: Guardia) { percepcion.nivelAlerta(this, g) }
  setRuido(p: number, len: number, pos: Vector3) { percepcion.setRuido(this, p, len, pos) }
  ruidoPared(pos: Vector3) { this.setRuido(RUIDO.LLAMA, 16, pos) }
  sigilo() { return percepcion.sigilo(this) }

  // ---- brain: steering, rounds, suspicion
  pensar(g: Guardia) { pensar.pensar(this, g) }
  paso(g: Guardia, t3: number) { pensar.paso(g, t3) }
  navegarA(g: Guardia, p: Vector3, teletransporte = false) { return pensar.navegarA(this, g, p, teletransporte) }
  directo(g: Guardia, p: Vector3, r: number) { return pensar.directo(this, g, p, r) }
  cerca(g: Guardia, p: Vector3, r: number) { return pensar.cerca(g, p, r) }
  mirarAlrededor(g: Guardia) { return pensar.mirarAlrededor(this, g) }
  thinkReset2(g: Guardia) { pensar.thinkReset2(this, g) }
  siguienteNodo(g: Guardia) { patrulla.siguienteNodo(g) }
  comandoNodo(g: Guardia, prof = 0): boolean { return patrulla.comandoNodo(this, g, prof) }
  thPatrulla(g: Guardia) { patrulla.thPatrulla(this, g) }
  entrarRuido(g: Guardia) { sospecha.entrarRuido(this, g) }
  thRuido(g: Guardia) { sospecha.thRuido(this, g) }
  entrarGolpeado(g: Guardia) { sospecha.entrarGolpeado(this, g) }
  thGolpeado(g: Guardia) { sospecha.thGolpeado(this, g) }
  thVolver(g: Guardia) { sospecha.thVolver(this, g) }
  entrarHuellas(g: Guardia) { huellas.entrarHuellas(this, g) }
  thHuellas(g: Guardia) { huellas.thHuellas(this, g) }
  entrarCaja(g: Guardia) { huellas.entrarCaja(this, g) }
  thCaja(g: Guardia) { huellas.thCaja(this, g) }
  /** Slot of the nearest footprint that the guard can follow, or −1. */
  huellaCercana(g: Guardia, punto: Vector3) { return huellas.huellaCercana(this, g, punto) }
  siguienteHuella(i: number, desde: Vector3) { return huellas.siguienteHuella(this, i, desde) }

  // ---- brain: discovery, alert, search
  descubrir(g: Guardia) { alerta.descubrir(this, g) }
  thDescubrir(g: Guardia) { alerta.thDescubrir(this, g) }
  entrarAlerta(g: Guardia) { alerta.entrarAlerta(this, g) }
  thPerseguir(g: Guardia) { alerta.thPerseguir(this, g) }
  thAtacar(g: Guardia) { alerta.thAtacar(this, g) }
  quiereGranada(g: Guardia) { return alerta.quiereGranada(this, g) }
  thIrPunto(g: Guardia) { alerta.thIrPunto(this, g) }
  entrarEvasion(g: Guardia) { alerta.entrarEvasion(this, g) }
  prioridadesEvasion(g: Guardia) { return alerta.prioridadesEvasion(this, g) }
  thEvasionIr(g: Guardia) { alerta.thEvasionIr(this, g) }
  elegirZonaBusqueda(g: Guardia) { return alerta.elegirZonaBusqueda(this, g) }
  thBuscar(g: Guardia) { alerta.thBuscar(this, g) }

  // ---- body
  actuar(g: Guardia) { acciones.actuar(this, g) }
  /** `idx`: position in the guards' animation set. */
  ponerClip(g: Guardia, idx: number, op?: OpcionesClip) { return acciones.ponerClip(this, g, idx, op) }
  superponer(g: Guardia, bit: number) { acciones.superponer(this, g, bit) }
  quitarSuperpuesta(g: Guardia) { acciones.quitarSuperpuesta(g) }
  cambiar(g: Guardia, accion: Accion, idx: number | null = null, op?: OpcionesClip) {
    acciones.cambiar(this, g, accion, idx, op)
  }
  cuadrosClip(idx: number) { return acciones.cuadrosClip(this, idx) }
  chocarPared(g: Guardia) { variantes.chocarPared(this, g) }
  mover(g: Guardia) { movimiento.mover(this, g) }
  /** Keeps him half a metre from the others; walls have to be asked after it. */
  apartar(g: Guardia, otros: readonly Guardia[] = this.vivos) { apartar.apartar(this, g, otros) }
  deslizarPared(g: Guardia, dir: number) { movimiento.deslizarPared(this, g, dir) }
  caerVR(g: Guardia, piso: number) { movimiento.caerVR(this, g, piso) }
  pasosGuardia(g: Guardia) { movimiento.pasosGuardia(this, g) }
  apuntarBrazo(g: Guardia) { movimiento.apuntarBrazo(this, g) }
  ajusteMezclador(g: Guardia) { movimiento.ajusteMezclador(this, g) }
  ajustarHuesos(g: Guardia) { movimiento.ajustarHuesos(g) }

  // ---- guards' bullets and grenades
  bala(g: Guardia) { balas.bala(this, g) }
  balasCuadro(pies: Vector3) { balas.balasCuadro(this, pies) }
  /** The player's hip above his feet, and his head in the world; metres. */
  alturasOrvek() { return balas.alturasOrvek(this) }
  nuevaGranadaMano(g: Guardia) { balas.nuevaGranadaMano(this, g) }
  objGranada() { return balas.objGranada(this) }
  soltarGranadaMano(g: Guardia) { balas.soltarGranadaMano(this, g) }
  manoGuardia(g: Guardia, p: Vector3) { return balas.manoGuardia(g, p) }
  /** Bits of `gatillo`: 1 in the hand, 2 high throw, 4 low throw. */
  cuadroGranadaMano(g: Guardia, gatillo: number) { balas.cuadroGranadaMano(this, g, gatillo) }
  cuadroGranadas() { balas.cuadroGranadas(this) }
  explosionGranada(p: Vector3, todos: boolean) { balas.explosionGranada(this, p, todos) }

  // ---- how guards are hurt and come back
  /** `modo` says how: see `MODO`. */
  dañar(g: Guardia, cuanto: number, modo = 1) { heridas.dañar(this, g, cuanto, modo) }
  aturdir(g: Guardia, normal: boolean) { return heridas.aturdir(this, g, normal) }
  morir(g: Guardia) { heridas.morir(this, g) }
  refuerzos() { heridas.refuerzos(this) }
  reaparecer(g: Guardia) { heridas.reaparecer(this, g) }
  estrellas(g: Guardia) { heridas.estrellas(this, g) }

  // ---- radar, pistol, blood, vibration
  disparar(o: Vector3, d: Vector3) { return efectos.disparar(this, o, d) }
  recargar() { efectos.recargar(this) }
  conosRadar() { return efectos.conosRadar(this) }
  sangre(p: Vector3, modo = 1) { efectos.sangre(this, p, modo) }
  cuadroSangre() { efectos.cuadroSangre(this) }
  vibrar(patron: Patron | null | undefined) { efectos.vibrar(this, patron) }

  // ---- the player's fists and grips
  golpear(pos: Vector3, frente: Vector3) { return combate.golpear(this, pos, frente) }
  guardiaGolpe(o: Vector3, f: Vector3, cerca: number, lejos: number, lado: number, salvo?: Guardia | null) {
    return combate.guardiaGolpe(this, o, f, cerca, lejos, lado, salvo)
  }
  cuadroCombo() { combate.cuadroCombo(this) }
  botonAgarre(apretado: boolean) { combate.botonAgarre(this, apretado) }
  /** Whom that button would take hold of now. */
  aMano(paso?: number) { return combate.aMano(this, paso) }
  agarrar() { return combate.agarrar(this) }
  apretar() { combate.apretar(this) }
  tirarGuardia() { return combate.tirarGuardia(this) }
  cuadroTiroVR(g: Guardia) { combate.cuadroTiroVR(this, g) }
  soltar() { combate.soltar(this) }
  velAgarre() { return combate.velAgarre(this) }

  // ---- the player's body
  dañable() { return orvek.dañable(this) }
  /** `fuerza` in mm a step. True when the player was hurt. */
  dañoOrvek(cuanto: number, modo = 1, fuerza?: { x: number; z: number } | null, punto?: Vector3 | null) {
    return orvek.dañoOrvek(this, cuanto, modo, fuerza, punto)
  }
  reaccionOrvek() { return orvek.reaccionOrvek(this) }
  orvekBloqueado() { return orvek.orvekBloqueado(this) }
  botonOrvek() { this.ov.boton = true }
  botonMando() { return orvek.botonMando(this) }
  cuadroOrvek(espectador: boolean) { orvek.cuadroOrvek(this, espectador) }
  cuadroResfrio() { orvek.cuadroResfrio(this) }
  cuadroCigarrillos() { orvek.cuadroCigarrillos(this) }
  cuadroHuellas() { pisadas.cuadroHuellas(this) }
  ponerHuella(edad: number) { pisadas.ponerHuella(this, edad) }
  limpiarHuellas() { pisadas.limpiarHuellas(this) }

  // ---- hazards of the stage
  actoresJuego(actores: readonly Actor[], op: { proc?: peligros.CorrerProc | null } = {}) {
    peligros.actoresJuego(this, actores, op)
  }
  mensaje(destino: number, valores: ValoresMensaje) { return peligros.mensaje(this, destino, valores) }
  cuadroAgua() { peligros.cuadroAgua(this) }
  cuadroO2() { peligros.cuadroO2(this) }
  cuadroCamion() { peligros.cuadroCamion(this) }
  cuadroAliento() { peligros.cuadroAliento(this) }
  /** Air 0..1 while it isn't full, else null. */
  o2Hud() { return peligros.o2Hud(this) }
}
