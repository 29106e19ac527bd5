// One soldier of a squad. His body is an ordinary guard of the rules, so weapons, radar, doors and script treat him as
// one; what he adds is a mind of his own. This class is his table of contents.
import { type Object3D, Vector3 } from 'three'
import type { Actor } from '../comun/tipos_nivel'
import type { Guardia, Juego, Navegador, Zona } from '../juego'
import * as ataques from './ataques'
import * as cerebro from './cerebro'
import type { Comandante, Paradero } from './comandante'
import * as cuerpo from './cuerpo'
import { FAMILIAS, type Familia } from './familias'
import * as iniciar from './iniciar'
import type { MapaZako } from './mapas'
import * as percibir from './percibir'
import { type ContextoZako, LEJOS, letra, SIN_DIRECCION, SOLDADOS, type TipoSoldado } from './tipos'
import * as vida from './vida'
import type { Zakos } from './zakos'

/** An option of 0 counts as missing. */
const positivo = (v: number | undefined, si: number) => (v ? v : si)

// biome-ignore format: one operation a line
export class Zako {
  readonly J: Juego
  readonly ctx: ContextoZako
  readonly tipo: string
  readonly nombre: number
  readonly def: TipoSoldado
  /** Null for those who think with the rules' own brain. */
  readonly familia: Familia | null
  readonly propio: boolean
  readonly vida: number
  readonly desmayo: number
  readonly daño: number
  readonly ruta: number
  /** A zone number; 255 is none. */
  siguiente: number
  readonly area: number

  /** Settles when he has come into being; null when he couldn't. */
  cargando: Promise<Zako | null> = Promise.resolve(null)
  /** Created, and stepping. */
  listo = false
  /** Dead, and waiting to return. */
  muerto = false
  /** Parked where nobody is. */
  oculto = false
  g: Guardia | null = null
  mapaZ: MapaZako | null = null
  /** His place in the squad; −1 without one. */
  indice = -1

  // ---- senses
  /** 0..255. */
  alerta = 0
  /** 0 doesn't see the player, 1 sees him beyond `vision.len`, 2 within. */
  vista: 0 | 1 | 2 = 0
  /** Distance to the player in mm, and the direction. */
  ovDis = LEJOS
  ovDir = 0

  // ---- mind: mode, its parts, and the steps in the present one
  t1 = 0
  t2 = 0
  t3 = 0
  c3 = 0
  /** The commander's flag that he acted on last. */
  gameflag = 0
  /** How he shows on the radar below a full alert: 0 calm, 1 alert, 2 searching. */
  humor: 0 | 1 | 2 = 0
  /** Of the model, in 4096ths. */
  escala = 4096
  /** Zone addresses: where he is, for which goal he planned, what comes next, and where he was. */
  cur = SIN_DIRECCION
  lastAddr = -1
  nextAddr = SIN_DIRECCION
  c34 = -1
  readonly nextPos = new Vector3()
  readonly target: Paradero = { addr: SIN_DIRECCION, pos: new Vector3(), map: 0 }
  /** Whether he gets on: where he was, steps since then, steps of a way round; nothing lies before him. */
  readonly avance = { p: new Vector3(), parado: 0, rodea: 0, recto: false }
  /** Where he throws his next grenade. */
  objGranada: Vector3 | null = null
  granadaFin = false
  /** Procedure of the stage script for his death; −1 none. */
  procMuerte = -1

  // ---- body
  /** What squads do beyond a guard's actions, and the steps in it. */
  accion: 'barrido' | 'granada' | null = null
  tAccion = 0
  espoleta = 0
  tiros = 0
  muertes = 0
  cayo = false
  yPaso = 0
  /** Life, faint and capture as he last reported them. */
  readonly dicho = { vital: 0, faint: 0, capturado: false }
  ropa: { poner(camuflado: boolean): void } | null = null
  /** He is seen through thermal goggles now. */
  termicas = false

  constructor(readonly actor: Actor, readonly mgr: Zakos) {
    const def = SOLDADOS[actor.tipo]
    if (!def) throw new Error(`${actor.tipo}: no soldier`)
    this.J = mgr.J
    this.ctx = mgr.ctx
    this.tipo = actor.tipo
    this.nombre = actor.nombre
    this.def = def
    this.familia = FAMILIAS.get(def.familia) ?? null
    this.propio = this.familia !== null
    this.vida = positivo(letra(actor, 'l'), def.vida)
    this.desmayo = letra(actor, 'f') ?? def.desmayo
    this.daño = positivo(letra(actor, 'z'), def.daño)
    this.ruta = letra(actor, 'r') ?? 0
    this.siguiente = letra(actor, 'n') ?? 255
    this.area = letra(actor, 'a') ?? 65
  }

  get comandante(): Comandante | null { return this.mgr.comandanteDe(this.tipo) }
  get o(): Object3D | null { return this.g?.o ?? null }
  /** Takes his place in the squad, once. */
  registrar(): number {
    if (this.indice < 0) this.indice = this.comandante?.registrar(this) ?? -1
    return this.indice
  }
  iniciar() { return iniciar.iniciar(this) }

  // ---- one step
  cuadro() { vida.cuadro(this) }
  ver() { percibir.ver(this) }
  nivelAlerta() { percibir.nivelAlerta(this) }
  pensar() { this.familia?.pensar(this) }
  mover() { cuerpo.mover(this) }
  cuerpo() { cuerpo.cuerpo(this) }
  barrido() { cuerpo.barrido(this) }
  lanzarGranada() { cuerpo.lanzarGranada(this) }
  bala() { cuerpo.bala(this) }
  revisarDaño() { vida.revisarDaño(this) }

  // ---- the place around him
  posControl(p: Vector3) { return percibir.posControl(this, p) }
  piso(p: Vector3) { return cuerpo.piso(this, p) }
  chocar(p: Vector3, r: number) { cuerpo.chocar(this, p, r) }
  despejado(p: Vector3) { return cuerpo.despejado(this, p) }
  libre(a: Vector3, b: Vector3) { return percibir.libre(this, a, b) }

  // ---- there, away, dead and back
  ocultar() { vida.ocultar(this) }
  mostrar(p?: Vector3) { vida.mostrar(this, p) }
  alMorir() { vida.alMorir(this) }
  esperarRevivir() { vida.esperarRevivir(this) }
  destruir(motivo = '') { vida.destruir(this, motivo) }

  // ---- for the families' brains: the way
  nav(): Navegador { return cerebro.nav(this) }
  hacia(p: Vector3) { return cerebro.hacia(this, p) }
  objetivoJugador() { cerebro.objetivoJugador(this) }
  objetivoZona(z: number) { cerebro.objetivoZona(this, z) }
  /** Any place that he can walk to. */
  objetivoPunto(p: Vector3) { cerebro.objetivoPunto(this, p) }
  dentroZona(z: Zona) { return this.nav().dentroZona(z, this.g!.o.position) }
  navegar() { return cerebro.navegar(this) }
  avanzar() { return cerebro.avanzar(this) }
  /** The same, planned anew all the time. */
  avanzarSiempre() { return cerebro.avanzarSiempre(this) }
  cerca() { return cerebro.cerca(this) }
  directo(r: number) { return cerebro.directo(this, r) }
  marcaSorpresa(conBrillo: boolean) { return cerebro.marcaSorpresa(this, conBrillo) }
  a3(t3: number) { this.t3 = t3; this.c3 = 0 }
  reiniciarCerebro() { cerebro.reiniciarCerebro(this) }
  get parado() { return this.J.postura() === 0 }
  get agachadoOCaja() { return this.J.postura() > 0 || this.J.ctx.inventario?.enCaja === true }

  // ---- and attacks: one step each, true when finished. Whoever begins one sets `c3` to 0.
  rafaga() { return ataques.rafaga(this) }
  rafagaZ() { return ataques.rafagaZ(this) }
  rafagaCorta() { return ataques.rafagaCorta(this) }
  rafagaCortaZ() { return ataques.rafagaCortaZ(this) }
  /** Kneels and sweeps once; `rumbo` where he looks. */
  guardiaAgachado(rumbo?: number) { return ataques.guardiaAgachado(this, rumbo) }
  culatazo() { return ataques.culatazo(this) }
  apuntarEsperar() { return ataques.apuntarEsperar(this) }
  apuntarZ() { return ataques.apuntarZ(this) }
  apuntarSesenta() { return ataques.apuntarSesenta(this) }
  tiro() { return ataques.tiro(this) }
  acercarse() { return ataques.acercarse(this) }
  /** The same, for brains whose attacks are those with a Z. */
  acercarseZ() { return ataques.acercarse(this) }
}
