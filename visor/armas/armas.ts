// The player's weapons in one stage. This class is their table of contents; each kind stands in a file of its
// own. Other parts of the engine replace operations on the instance, so the rules call each other through it.
import { type Camera, Group, type Object3D, Vector3 } from 'three'
import { IT, WP } from '../comun/equipo'
import { FPS } from '../comun/unidades'
import type { Guardia, Juego } from '../juego'
import * as caja from './caja'
import * as cargas from './cargas'
import * as chaff from './chaff'
import { BLAST, CARGADOR } from './constantes'
import * as explosion from './explosion'
import * as fuego from './fuego'
import * as gatillo from './gatillo'
import * as granadas from './granadas'
import * as harpool from './harpool'
import * as lugar from './lugar'
import * as minas from './minas'
import * as mira from './mira'
import * as modelos from './modelos'
import type * as T from './tipos'
import * as wendrel from './wendrel'

/** Steps that one frame may run; the rest of a long frame is dropped. */
const MAX_PASOS = 4
const PASO = 1 / FPS
/** Further than this in a step he was put there. */
const SALTO = 1

// biome-ignore format: one operation a line
export class Armas {
  /** Where all that the weapons make is put. */
  readonly escena: Object3D
  /** Seconds not yet stepped. */
  acum = 0
  /** Steps since the start. */
  frame = 0

  // ---- the weapon in hand

  /** Last equipped; −2 until the first step. */
  actual = -2
  /** Steps of the reload: left, and in all. */
  recargando = 0
  recargaDur = 0
  /** The fire button is held. */
  gatillo = false
  /** Steps since it was let go. */
  tSuelto = 99
  /** Step of the burst; steps in which the button was seen up meanwhile. */
  tBrannoc = 0
  sinBoton = 0
  /** The pistol has its suppressor, and is raised: it fires when the button comes up. */
  silenciada = false
  tervikListo = false
  /** Aim of the last press. */
  readonly origen = new Vector3()
  readonly dir = new Vector3()
  gesto: T.Gesto | null = null
  /** Steps for which the hand stays empty. */
  tManoVacia = 0

  // ---- what is on its way, or lies about

  granadaMano: T.GranadaMano | null = null
  granadas: T.Granada[] = []
  plaxet: T.Carga[] = []
  /** Steps until the charges go off. */
  detonando = 0
  minas: T.Mina[] = []
  trazadoras: T.Trazadora[] = []
  misil: T.Misil | null = null
  /** Steering of the guided missile; only its sign counts. */
  mandoMisil = 0
  readonly misilHarpool: T.MisilHarpool[] = []
  /** Steps until the next homing launch; of the kick after one. */
  recargaHarpool = 0
  patadaHarpool = 0
  /** The homing launcher's target, how long it has had it, and the slack of its test. */
  fijado: T.Fijable | null = null
  tFijado = 0
  holguraFijado = 1
  /** Steps of jamming left; since the last hiss. */
  chaff = 0
  chaffSon = 0
  nube: T.Nube | null = null
  nubeVel = new Float32Array(0)
  fx: T.Efecto[] = []

  // ---- sights: 320 is the plain view

  zoom = 320
  /** Steps of aiming the scoped rifle. */
  tApunta = 0
  /** Steps since the hands last swayed; step of the sway, 0 when they don't. */
  tebure = 0
  tTebure = 0
  latido = 0
  latidoPend = 0
  tebureRot: T.Temblor | null = null
  zoomItem = 320
  zoomPedido = 320

  /** The box that he wears, and one that was kicked off him. */
  caja: Object3D | null = null
  cajaVolando: T.CajaVolando | null = null

  // ---- last results: encounters read them

  ultimaExplosion: T.ResultadoExplosion | null = null
  ultimaGranada: T.Granada | null = null
  ultimaMina: Guardia[] = []
  ultimoAturdidos: Guardia[] = []

  /** Pending loads by file. */
  readonly modelos = new Map<string, Promise<Object3D | null>>()
  readonly destellos: explosion.Destellos
  posPrev: Vector3 | null = null
  /** The player's way in the last step. */
  readonly velOrvek = new Vector3()
  /** The player moves once a frame: steps over which his way is spread, 0 after the frame's first. */
  private pasos = 1
  private readonly registro = gatillo.nuevoRegistro()
  private readonly quitar: (() => void)[] = []

  constructor(
    readonly juego: Juego | null,
    readonly inv: T.InventarioArmas,
    readonly ctx: T.ContextoArmas = {},
  ) {
    this.escena = ctx.escena ?? juego?.ctx.mundo ?? new Group()
    this.destellos = new explosion.Destellos(this.escena)
    this.quitar.push(harpool.conectarHud(this), ...lugar.conectarJuego(this), mira.conectarZoom(this))
    mira.leerTemblor(this)
  }

  // ---- the step

  /** After the rules. `dt` in seconds; 0 while the game waits. */
  update(dt: number): void {
    this.acum += dt
    const n = Math.min(MAX_PASOS, Math.floor((this.acum + 1e-9) / PASO))
    for (let i = 0; i < n; i++) {
      this.acum -= PASO
      this.pasos = i === 0 ? n : 0
      this.cuadro()
    }
    this.pasos = 1
    if (n === MAX_PASOS) this.acum = 0
    caja.llevarCaja(this)
  }

  /** One step of 1/30 s. */
  cuadro(): void {
    const { inv } = this
    this.frame++
    this.medirPaso()
    if (inv.arma !== this.actual) this.equipar(inv.arma)
    // Just picked up: it goes on the pistol.
    if (inv.arma === WP.TERVIK && inv.items[IT.SUPPR] > 0) this.equipar(inv.arma)
    gatillo.cuadroRecarga(this)
    gatillo.cuadroGatillo(this)
    if (this.fijado) this.tFijado++
    this.cuadroTrazadoras()
    this.cuadroGranadas()
    this.cuadroPlaxet()
    this.cuadroMinas()
    this.cuadroWendrel()
    this.cuadroHarpool()
    this.cuadroChaff()
    this.cuadroMira()
    this.cuadroZoomItem()
    this.cuadroCaja()
    this.cuadroBandana()
    this.cuadroEfectos()
  }

  private medirPaso(): void {
    const p = this.posOrvek()
    if (this.posPrev && this.pasos > 0) {
      this.velOrvek.subVectors(p, this.posPrev).divideScalar(this.pasos)
      if (this.velOrvek.length() > SALTO) this.velOrvek.set(0, 0, 0)
    }
    this.posPrev = (this.posPrev ?? new Vector3()).copy(p)
  }

  private cuadroEfectos(): void {
    for (let i = 0; i < this.fx.length; ) {
      const e = this.fx[i]
      e.t++
      e.fn?.(e.t)
      if (e.t < e.dur) i++
      else {
        this.fx.splice(i, 1)
        e.fin?.()
      }
    }
  }

  /** With the headband on, ammunition never ends. */
  cuadroBandana(): void {
    const { inv } = this
    const max = inv.armasMax[inv.arma] ?? 0
    if (inv.item !== IT.BANDANA || max <= 0) return
    inv.armas[inv.arma] = max
    if (CARGADOR[inv.arma]) inv.cargador = Math.min(inv.cargadorMax, max)
  }

  /** Before the rules are taken down: nothing of the weapons stays in the scene. */
  destruir(): void {
    for (const fn of this.quitar.splice(0)) fn()
    for (const e of this.fx.splice(0)) e.fin?.()
    const { granadas, plaxet, minas, misilHarpool, misil, nube, caja, cajaVolando, trazadoras } = this
    for (const x of [...granadas, ...plaxet, ...minas, ...misilHarpool]) x.obj.removeFromParent()
    for (const x of trazadoras) x.mesh?.removeFromParent()
    for (const o of [misil?.obj, nube, caja, cajaVolando?.obj]) o?.removeFromParent()
    for (const lista of [granadas, plaxet, minas, misilHarpool, trazadoras]) lista.length = 0
    nube?.geometry.dispose()
    this.destellos.soltar()
    this.misil = this.nube = this.caja = this.cajaVolando = this.granadaMano = this.fijado = null
    this.chaff = this.detonando = 0
    this.inv.misilEnVuelo = this.inv.chaff = false
  }

  // ---- who and where
  /** The player's feet: read them at once. */
  posOrvek() { return lugar.posOrvek(this) }
  postura() { return this.ctx.postura?.() ?? this.juego?.postura() ?? 0 }
  enPrimera() { return this.ctx.primeraPersona?.() ?? true }
  /** Live guards: a new list. */
  guardias() { return lugar.guardias(this) }
  pies(g: Guardia) { return g.o.position.y - (g.altCtrl ?? 0) }
  centroGuardia(g: Guardia, p?: Vector3) { return lugar.centroGuardia(this, g, p) }
  piso(p: Vector3) { return lugar.piso(this, p) }
  /** First wall on the way; `malla` is the sight mesh unless told. */
  pared(o: Vector3, d: Vector3, lejos: number, malla?: Object3D | null) { return lugar.pared(this, o, d, lejos, malla) }
  ruido(p: number, len: number, pos: Vector3) { this.juego?.setRuido(p, len, pos) }
  se(id: number, pos?: Vector3) { this.ctx.se?.(id, pos) }
  /** A group in the scene that its model, or `respaldo`, joins as soon as it is known which. */
  modelo(clave: string, respaldo?: () => Object3D, colocar?: modelos.Colocar) { return modelos.modelo(this, clave, respaldo, colocar) }
  bolita(color: number, r?: number) { return modelos.bolita(color, r) }

  // ---- the weapon in hand
  /** The answer is reused: read it at once. */
  get arma(): T.RegistroArma { return gatillo.llenarRegistro(this, this.registro) }
  equipar(id: number) { gatillo.equipar(this, id) }
  /** Somebody or something else has the player's hands. */
  bloqueado() { return gatillo.bloqueado(this) }
  /** The fire button goes down … */
  disparar(origen: Vector3, dir: Vector3) { return gatillo.disparar(this, origen, dir) }
  /** … and comes up. Without an aim that of the press holds. */
  soltar(origen?: Vector3, dir?: Vector3) { return gatillo.soltar(this, origen, dir) }
  recargar() { return gatillo.recargar(this) }
  recargaAuto() { gatillo.recargaAuto(this) }
  /** The answer is reused: read it at once. */
  estadoAnim() { return gatillo.estadoAnim(this) }
  manoVacia() { return gatillo.manoVacia(this) }

  // ---- firearms
  tiroPistola(o: Vector3, d: Vector3) { return fuego.tiroPistola(this, o, d) }
  cuadroBrannoc(o: Vector3, d: Vector3) { return fuego.cuadroBrannoc(this, o, d) }
  tiroRifle(o: Vector3, d: Vector3) { return fuego.tiroRifle(this, o, d) }
  /** `tipo`: see `BALA`. `rango`: another reach than that one's, m. */
  bala(o: Vector3, d: Vector3, tipo: 1 | 2, daño: number, rango?: number) { return fuego.bala(this, o, d, tipo, daño, rango) }
  guardiaEn(o: Vector3, d: Vector3, lejos: number, radio?: number) { return fuego.guardiaEn(this, o, d, lejos, radio) }
  trazadora(o: Vector3, d: Vector3) { return fuego.trazadora(this, o, d) }
  cuadroTrazadoras() { fuego.cuadroTrazadoras(this) }

  // ---- thrown
  sacarSeguro(id: number) { return granadas.sacarSeguro(this, id) }
  /** `seCae`: it drops from the hand. */
  tirarGranada(o: Vector3, d: Vector3, seCae = false) { return granadas.tirarGranada(this, o, d, seCae) }
  cuadroGranadas() { granadas.cuadroGranadas(this) }
  estallar(id: number, p: Vector3) { granadas.estallar(this, id, p) }

  // ---- blasts
  /** The one blast of the game. `arma`: what exploded, for those who wrap this. */
  explosion(p: Vector3, daño: number = BLAST.normal, _arma: number = WP.NINGUNA) { return explosion.explosion(this, p, daño) }
  visualExplosion(p: Vector3, escala = 1) { explosion.visualExplosion(this, p, escala) }
  aturdir(p: Vector3) { return explosion.aturdir(this, p) }
  tirarChaff(p: Vector3) { chaff.tirarChaff(this, p) }
  cuadroChaff() { chaff.cuadroChaff(this) }

  // ---- placed
  ponerPlaxet(o: Vector3, d: Vector3) { return cargas.ponerPlaxet(this, o, d) }
  /** The remote control: true when the charges are about to go off. */
  detonar() { return cargas.detonar(this) }
  cuadroPlaxet() { cargas.cuadroPlaxet(this) }
  ponerMina(o: Vector3, d: Vector3) { return minas.ponerMina(this, o, d) }
  crearMina(p: Vector3, rot: number, propia: boolean) { return minas.crearMina(this, p, rot, propia) }
  /** Somebody `alto` tall with his feet at `q` stands before the mine. */
  dentroZona(m: T.Mina, q: Vector3, alto: number) { return minas.dentroZona(m, q, alto) }
  cuadroMinas() { minas.cuadroMinas(this) }
  dispararMina(m: T.Mina) { minas.dispararMina(this, m) }

  // ---- missiles
  lanzarWendrel(o: Vector3, d: Vector3) { return wendrel.lanzarWendrel(this, o, d) }
  cuadroWendrel() { wendrel.cuadroWendrel(this) }
  /** Positive turns right. */
  girarMisil(signo: number) { wendrel.girarMisil(this, signo) }
  /** Towards a view's yaw, radians. */
  rumboMisil(rad: number) { wendrel.rumboMisil(this, rad) }
  terminarWendrel(explota: boolean) { wendrel.terminarWendrel(this, explota) }
  /** The answer is reused: read it at once. */
  vistaMisil() { return wendrel.vistaMisil(this) }
  actualizarFijado(cam: Camera | null) { return harpool.actualizarFijado(this, cam) }
  lanzarHarpool(o: Vector3, d: Vector3) { return harpool.lanzarHarpool(this, o, d) }
  cuadroHarpool() { harpool.cuadroHarpool(this) }
  get misilS(): T.MisilHarpool[] { return this.misilHarpool }
  dibujarHud(x: CanvasRenderingContext2D, W: number, _H: number) { harpool.dibujarHud(this, x, W) }

  // ---- sights and the box
  cuadroMira() { mira.cuadroMira(this) }
  cuadroZoomItem() { mira.cuadroZoomItem(this) }
  itemConZoom() { return mira.itemConZoom(this) }
  /** The view's angle is divided by this. */
  fovFactor() { return (this.itemConZoom() ? this.zoomItem : this.zoom) / 320 }
  /** Radians that the hands add to the view. The answer is reused. */
  balanceo() { return mira.balanceo(this) }
  cuadroCaja() { caja.cuadroCaja(this) }
  /** A guard kicks the box off him. */
  cajaVuela(g: Guardia) { caja.cajaVuela(this, g) }
  /** The player was hit: he lets go of what he holds. */
  alDañoOrvek() { lugar.alDañoOrvek(this) }
}
