// The security devices of a stage: what they see, hear, do and show. This class is their table of contents; each
// kind of device stands in a file of its own, and so does what they share. Devices never talk to the rules, to the
// sound or to the script themselves: everything goes through here.
import { Group, type Mesh, type Texture, Vector3 } from 'three'
import { cargadorCompartido, texturaCompartida } from '../compartidos'
import { WP } from '../comun/equipo'
import { registrar } from '../comun/registro'
import { DURA_EXPLOSION, RUIDO } from '../comun/ruidos'
import type { Actor, Zqc } from '../comun/tipos_nivel'
import { FPS, MM } from '../comun/unidades'
import { elegirDispositivos, H, type TipoSensor } from '../guion_vivo'
import { type Guardia, sonido } from '../juego'
import { segmentoCaja } from './angulos'
import type { Aparato } from './aparato'
import * as balas from './balas'
import * as barreras from './barreras'
import { Camara } from './camara'
import { MASCARA, MEDIO, SE } from './constantes'
import * as efectos from './efectos'
import { Fennick } from './fennick'
import { GunCam } from './guncam'
import { Infrarrojo } from './infrarrojo'
import { aplicarLucesTmp, type Teñidos } from './luces'
import * as luz from './luz_reflector'
import * as orvek from './orvek'
import { Reflector } from './reflector'
import type {
  Bala,
  ContextoSensores,
  Daño,
  Efecto,
  EntradaRadar,
  Esquirla,
  GolpeAparato,
  InfoOrvek,
  ResumenAparato,
} from './tipos'
import { desvestir, dibujar, vestir } from './vestir'
import { ZonaPeligro } from './zona_peligro'

/** Ticks that one frame may run; the rest of a long frame is dropped. */
const MAX_TICKS = 4
const TICK = 1 / FPS
/** Half the side of a weapon's blast, as it reaches devices, mm. */
const BLAST = new Vector3(2000, 2000, 2000)
/** Ticks between two alarms, whoever raises them. */
const SILENCIO = 32
const ALARMA = 255
const DIFICULTAD = 2
/** How strongly their alarm shakes a pad, 0..255. */
const VIBRA = 200
const CHAFF = 300
/** Reach of a shot, m. */
const ALCANCE = 60

type Construir = (S: Sensores, a: Actor) => Aparato

const FILAS: Record<TipoSensor, Construir> = {
  CAMERA: (S, a) => new Camara(S, a, false),
  CAMERA2: (S, a) => new Camara(S, a, true),
  CAMERAGUN: (S, a) => new GunCam(S, a),
  FENNICK: (S, a) => new Fennick(S, a),
  CENSOR: (S, a) => new Infrarrojo(S, a),
  SEARCHLIGHT: (S, a) => new Reflector(S, a),
  DANGERZONE: (S, a) => new ZonaPeligro(S, a),
}
const CLASES: Readonly<Record<string, Construir>> = FILAS

const medio = new Vector3(MEDIO, MEDIO, MEDIO)
const desde = new Vector3()
const hasta = new Vector3()

// biome-ignore format: one operation a line
export class Sensores {
  /** In the order in which they were made: so they step, and so they are drawn. */
  lista: Aparato[] = []
  balas: Bala[] = []
  /** Shrapnel in the air. */
  esq: Esquirla[] = []
  fx: Efecto[] = []
  /** Seconds not yet stepped. */
  acum = 0
  /** Ticks so far. */
  cuadros = 0
  gvTime = 0
  /** Ticks for which chaff still jams them. */
  chaffT = 0

  // What the player carries; the page says so in each frame.
  termicos = false
  cigarrillos = false
  detectorMinas = false
  /** Mines that he took, where nobody else counts them. */
  fennicks = 0
  fennicksMax = 8

  /** One mine explodes at a time. */
  fennickExplotando: Aparato | null = null
  /** Ticks until a gun may sound its alarm again; one broke in this tick; how many broke so far. */
  guncamCd = 0
  guncamRota = false
  guncamRotas = 0

  dañoPend: Daño | null = null
  /** The devices' own alert, where no rules are. */
  modoLocal: 0 | 1 = 0
  alertaLocal = 0
  readonly sn: InfoOrvek = orvek.nuevaInfo()
  readonly tamGuardia = orvek.TAM_GUARDIA

  /** Obstacles by wall mask, and the collision record that they were built from. */
  readonly mallas = new Map<number, Mesh | null>()
  hzMallas: Zqc | null = null
  readonly teñidos: Teñidos = new Map()
  readonly grupo = efectos.propio(new Group())
  readonly texLuz = efectos.texRadial(255, 255, 255)
  readonly texFuego = efectos.texRadial(255, 150, 40)
  readonly texHumo = efectos.texRadial(120, 120, 120)
  readonly texMarca = typeof document === 'undefined' ? null : texturaCompartida('assets/hud/b_mark.png')
  /** Draws the beams of searchlights in the air. */
  static conoReflector = false
  get conHaz(): boolean { return Sensores.conoReflector }
  /** The stage has gone: models that come now are late. */
  suelta = false
  /** An alert that the commander hasn't taken up yet, though a tick has passed. */
  private llamado = false
  private readonly conos: EntradaRadar[] = []

  constructor(readonly ctx: ContextoSensores) {
    this.grupo.name = 'sensores'
    ctx.mundo.add(this.grupo)
  }

  // ---- the stage's devices

  /** Builds what the level record holds. They run at once; their models come later. */
  async crear(): Promise<this> {
    const nuevos = elegirDispositivos(this.ctx.nivel, this.ctx.todos).flatMap(a => this.construir(a) ?? [])
    await Promise.all(nuevos.map(s => vestir(this, s)))
    registrar('sensores', nuevos.map(s => s.tipo).join(', ') || 'ninguno')
    return this
  }
  private construir(a: Actor): Aparato | null {
    if (!Object.hasOwn(CLASES, a.tipo)) return null
    const s = CLASES[a.tipo](this, a)
    this.lista.push(s)
    return s
  }
  /** A device that the script makes during play; null for actors of other types. */
  agregar(a: Actor): Aparato | null {
    const s = this.construir(a)
    if (!s) return null
    s.actor = a
    void vestir(this, s)
    return s
  }
  /** The script takes back what it made from this record. */
  quitar(a: Actor): void {
    for (const s of this.lista) if (s.actor === a) this.sacar(s)
    this.lista = this.lista.filter(s => s.actor !== a)
  }
  private sacar(s: Aparato): void {
    s.muerta = true
    if (this.fennickExplotando === s) this.fennickExplotando = null
    desvestir(this, s)
  }
  destruir(): void {
    this.suelta = true
    for (const b of this.balas) b.mesh?.removeFromParent()
    for (const { s } of this.fx) s.material.dispose()
    for (const s of this.lista) desvestir(this, s)
    this.grupo.removeFromParent()
    barreras.soltarMallas(this)
    for (const t of [this.texLuz, this.texFuego, this.texHumo]) t.dispose()
  }

  // ---- the step

  update(dt: number): void {
    this.acum += dt
    let n = 0
    while (this.acum >= TICK - 1e-9 && n < MAX_TICKS) {
      this.acum -= TICK
      this.cuadro()
      n++
    }
    if (n === MAX_TICKS || this.acum < 0) this.acum = 0
    aplicarLucesTmp(this)
  }
  paso(n = 1): void {
    for (let i = 0; i < n; i++) this.cuadro()
  }
  private cuadro(): void {
    this.cuadros++
    this.gvTime++
    if (this.chaffT > 0) this.chaffT--
    this.guncamRota = false
    this.llamado = (this.ctx.juego?.com.top ?? 0) >= ALARMA
    orvek.infoOrvek(this)
    // Procedures that devices run may add others: those wait for the next tick.
    const { lista } = this
    const n = lista.length
    for (let i = 0; i < n; i++) if (!lista[i].muerta) lista[i].cuadro()
    balas.balasCuadro(this)
    balas.esquirlasCuadro(this)
    orvek.aplicarDaño(this)
    if (this.lista.some(s => s.muerta)) {
      for (const s of this.lista) if (s.muerta) this.sacar(s)
      this.lista = this.lista.filter(s => !s.muerta)
    }
    for (const s of this.lista) this.dibujar(s)
    efectos.cuadroEfectos(this)
  }
  dibujar(s: Aparato): void { dibujar(s) }

  // ---- what reaches them

  /** Jams them for at least so many ticks more. */
  chaff(cuadros = CHAFF): void { this.chaffT = Math.max(this.chaffT, cuadros) }
  get chaffActivo(): boolean { return this.chaffT > 0 }

  /** A weapon's blast at `pos`, in metres: who makes its noise or its picture himself says so. */
  explosion(pos: Vector3, { ruido = true, efecto = true }: { ruido?: boolean; efecto?: boolean } = {}): void {
    const c = pos.clone().divideScalar(MM).round()
    orvek.golpear(this, c, BLAST, 2)
    if (ruido) this.ctx.juego?.setRuido(RUIDO.EXPLOSION, DURA_EXPLOSION, pos.clone())
    if (efecto) this.explotar(c, 1.6)
  }
  /** Whom a shot meets; it does him no harm. All in metres. */
  golpeBala(origen: Vector3, dir: Vector3, alcance = ALCANCE): GolpeAparato | null {
    const t = this.medir(origen, dir, alcance)
    if (t === null || !this.tocado) return null
    return { distancia: t, sensor: this.tocado, punto: origen.clone().addScaledVector(dir, t) }
  }
  /** Metres to the nearest device on a shot's way, or null. */
  tope(o: Vector3, d: Vector3, lejos: number): number | null { return this.medir(o, d, lejos) }
  private tocado: Aparato | null = null
  private medir(o: Vector3, d: Vector3, lejos: number): number | null {
    desde.copy(o).divideScalar(MM)
    hasta.copy(d).multiplyScalar(lejos / MM).add(desde)
    let mejor = 2
    this.tocado = null
    for (const s of this.lista) {
      if (!s.mov || s.dest > 0 || s instanceof Fennick) continue
      const t = segmentoCaja(desde, hasta, s.mov, medio)
      if (t < 0 || t >= mejor) continue
      mejor = t
      this.tocado = s
    }
    return this.tocado ? mejor * lejos : null
  }

  /** A script message to all devices of that name; 0 means every one. */
  mensaje(nombre: number, msg: number): void {
    const m = msg & 0xffff
    for (const s of this.lista) {
      if (nombre && s.nombre !== nombre) continue
      if (m === H.KILL) s.muerta = true
      else s.mensaje(m)
    }
  }
  zonaPeligro(activo: boolean, nombre = 0): void {
    for (const s of this.lista)
      if (s instanceof ZonaPeligro && (!nombre || s.nombre === nombre)) s.activo = activo
  }

  // ---- what others read

  /** The list and its entries are reused: read them at once. */
  conosRadar(): EntradaRadar[] {
    const { conos, sn } = this
    conos.length = 0
    for (const s of this.lista) {
      if (!s.mov || s.muerta || s.dest > 0 || !s.enRadar(s.mov.y - sn.hzd)) continue
      s.radar.p.copy(s.mov).multiplyScalar(MM)
      conos.push(s.radar)
    }
    return conos
  }
  estado(): ResumenAparato[] { return this.lista.map(s => s.resumen()) }

  // ---- services for the devices: places in mm

  son(id: number, pos: Vector3 | null = null): void {
    if (id) sonido(id, pos?.clone().multiplyScalar(MM))
  }
  vibrar(n: number): void { this.ctx.juego?.vibrar([[VIBRA, n]]) }
  dificultad(): number { return this.ctx.juego?.ctx.dificultad?.() ?? DIFICULTAD }
  /** 0 calm, 1 alert, 2 search. */
  modoTop(): number {
    const { juego } = this.ctx
    return juego ? (this.llamado ? 1 : juego.com.modo) : this.modoLocal
  }
  puntoConocido(): boolean { return this.ctx.juego?.com.tienePunto ?? false }
  /** Calls all guards; `conPunto` tells them where he is. */
  alerta(conPunto: boolean): void {
    const { juego } = this.ctx
    if (!juego) {
      this.modoLocal = 1
      this.alertaLocal = ALARMA
      return
    }
    juego.alertaExterna(ALARMA)
    if (conPunto) juego.gopointOrvek()
  }
  /** The "!" alarm; one sound, however many devices find him. */
  bikkuri(): void {
    const com = this.ctx.juego?.com
    if (!com) this.son(SE.SORPRESA)
    else if (com.bikkuri === 0) {
      com.bikkuri = SILENCIO
      sonido('!')
    }
  }
  marca(s: Aparato, t: number): void { s.marcaT = t }
  proc(id: number, s: Aparato, arg?: number): void {
    this.ctx.alProc?.(id, s, arg)
    registrar('sensores', `proc_${id.toString(16)} (${s.tipo})`)
  }
  /** Counts a mine as his; false when he can carry no more. */
  tomarMina(): boolean {
    const inv = this.ctx.inventario
    if (inv ? inv.armas[WP.FENNICK] >= inv.armasMax[WP.FENNICK] : this.fennicks >= this.fennicksMax) return false
    if (inv) inv.armas[WP.FENNICK] = Math.max(0, inv.armas[WP.FENNICK]) + 1
    else this.fennicks++
    return true
  }

  malla(mascara: number) { return barreras.malla(this, mascara) }
  rayo(o: Vector3, d: Vector3, largo: number, mascara: number) { return barreras.rayo(this, o, d, largo, mascara) }
  pared(a: Vector3, b: Vector3, mascara: number = MASCARA.ninguna) { return barreras.pared(this, a, b, mascara) }

  dañable(): boolean { return this.ctx.juego?.dañable() ?? false }
  /** True when he will feel it; `fuerza` pushes him, mm a tick. */
  dañarOrvek(n: number, modo: number, fuerza: Vector3 | null = null) { return orvek.dañarOrvek(this, n, modo, fuerza) }
  guardias() { return orvek.guardias(this) }
  cajaGuardia(g: Guardia) { return orvek.cajaGuardia(g) }
  poder(c: Vector3, s: Vector3, n: number, modo: number) { orvek.poder(this, c, s, n, modo) }

  bala(o: Vector3, dir: Vector3, daño: number, largo: number, vel: number) {
    balas.bala(this, o, dir, daño, largo, vel)
  }
  esquirlas(pos: Vector3, dir: Vector3, n: number) { balas.esquirlas(this, pos, dir, n) }

  /** Sizes in metres. */
  efecto(tex: Texture, pos: Vector3, t: number, tam0: number, tam1: number, color: number, aditivo = true) {
    efectos.efecto(this, tex, pos, t, tam0, tam1, color, aditivo)
  }
  explotar(p: Vector3, tam: number) { efectos.explotar(this, p, tam) }
  chispa(p: Vector3) { this.efecto(this.texLuz, p, 4, 0.08, 0.25, 0xffe080) }
  fogonazo(p: Vector3) { this.efecto(this.texLuz, p, 2, 0.25, 0.35, 0xffc060) }
  humo(p: Vector3, n: number) { efectos.humo(this, p, n) }
  cartel(s: Aparato, texto: string, color: string) { efectos.cartel(this, s, texto, color) }

  // ---- drawing

  cargar(ruta: string) {
    const cargar = this.ctx.cargar ?? cargadorCompartido()
    return cargar ? cargar(ruta) : Promise.reject(new Error('nobody loads models'))
  }
  /** Where the eye is that the player looks through, metres; null without one. */
  ojo(p = new Vector3()): Vector3 | null {
    return (this.ctx.camara ?? this.ctx.juego?.ctx.cam)?.getWorldPosition(p) ?? null
  }
  /** A point in a device's own frame; changes `p`. */
  localDe(s: Aparato, p: Vector3): Vector3 { return s instanceof Reflector ? s.local(p) : p }
  texReflector() { return luz.texturaLuz('lit_59fc.png') }
  texSombra() { return luz.texturaLuz('shadow.png') }
  sombraOrvek(s: Reflector) { luz.sombraOrvek(this, s) }
  luzOrvek(s: Reflector) { luz.luzOrvek(this, s) }
}
