// The tower's lift: a platform between two stops, with whoever rides, and a panel at which the player chooses.
// It tells the stage script at each stop when it leaves and when it has come. Lengths are in mm, times in ticks.
import { Group, Mesh, MeshBasicMaterial, type Object3D, PlaneGeometry, type Vector3 } from 'three'
import {
  and12,
  type CamaraJuego,
  copiar,
  nearExp2,
  nearExp4,
  poner,
  type Vec,
  vec,
  vecDir2,
} from '../camara_juego'
import { IT, WP } from '../comun/equipo'
import { PALABRA } from '../comun/palabras'
import { mensajeDe, registrar } from '../comun/registro'
import type { Actor } from '../comun/tipos_nivel'
import { ANG, limitar, MM } from '../comun/unidades'
import { type Juego, sonido } from '../juego'
import { type DatosAscensor, leerAscensor, procDe, valor, valores } from './datos'
import { BOTON, Mandos } from './mandos'
import { botonEn, crearPanel, pintarPanel, soltarPanel } from './panel'
import type { Torvane } from './torvane'
import { acercarAngulo, engancharVista } from './vista'

export interface ContextoAscensor {
  mundo: Object3D
  juego: Juego
  /** Floors of the player: the shared list. */
  pisos: Mesh[]
  recalcular(): void
  cargar?(ruta: string): Promise<Object3D>
  teñir?(o: Object3D): void
  correrProc?(proc: number, args: number[]): void
  /** The stage's camera of the moment. */
  camJuego(): CamaraJuego | null
  inventario(): { arma: number; item: number } | null
  /** Takes the player's pad and hides his body, or gives both back. */
  congelar(si: boolean): void
  /** Bits of `BOTON` that pads, fingers and the headset's hands hold. */
  botones?(): number
  /** Nothing lies over the game that wants the keys. */
  libre?(): boolean
  /** He sees through his own eyes already, and not through the stage's camera: that is no hindrance. */
  primeraPersonaMovil?(): boolean
}

export const EL = { abajo: 0, sube: 1, arriba: 2, baja: 3, panelAbajo: 4, panelArriba: 5 } as const
type Estado = (typeof EL)[keyof typeof EL]

/** Up, down, the same with somebody, open the panel below, above. */
const MENSAJES: readonly number[] = [
  PALABRA.SUBIR,
  PALABRA.BAJAR,
  PALABRA.SUBIR_CON,
  PALABRA.BAJAR_CON,
  PALABRA.PANEL_ABAJO,
  PALABRA.PANEL_ARRIBA,
]
const M = { sube: 0, baja: 1, subeCon: 2, bajaCon: 3, panelAbajo: 4, panelArriba: 5 } as const
/** What the script of a stop hears. */
export const PARADA = { sale: PALABRA.CIERRA, llega: PALABRA.ABRE } as const
const ORVEK = PALABRA.ORVEK
const SE = { abre: 21, mueve: 96 } as const

const ESPERA = 60
const VIAJE = 300
const APERTURA = 20
const DESLIZA = 15
/** From the panel he looks aside this far, and so quickly; 4096ths. */
const MIRAR = { hasta: 200, paso: 32 } as const
const CABEZA = 1499
/** The camera's eye is his own while it stays this near to him. */
const CERCA = { y: 2500, x: 600 } as const
const PANEL = [-600, 1650, 550, -750, 1500, 1750, 400, 600, 0]
/** Where the ride places him. */
const LUGAR = { x: 0.5, z: 0 } as const
const EVENTOS = 200

/** He has something before his eyes, or a box over his head. */
const ESTORBAN = {
  items: new Set<number>([IT.SCOPE, IT.BOX1, IT.BOX2, IT.BOX3, IT.CAMERA]),
  armas: new Set<number>([WP.HARPOOL, WP.OSTRID]),
}

const FASE = { abre: 0, elige: 1, cierra: 2 } as const
const RESULTADO = { anulado: -1, cerrado: 0, viaja: 1 } as const

const invisible = new MeshBasicMaterial({ visible: false })

export class TorvaneEl {
  estado: Estado = EL.baja
  /** Tick of the trip: 0 below, `largo` above. */
  cuadroViaje = 0
  readonly largo: number
  altura = 0
  /** Ticks until it leaves, and from its arrival until somebody may step off. */
  private demora = 0
  private llegada = ESPERA
  private lleva = false
  private pasajero: number | null

  /** Chosen button: the upper floor, the lower one, the lock. */
  sel = 1
  private fase: (typeof FASE)[keyof typeof FASE] = FASE.abre
  private tFase = 0
  private resultado: (typeof RESULTADO)[keyof typeof RESULTADO] = RESULTADO.cerrado

  /** The panel is before the player's eyes. */
  vista = false
  readonly ojo: Vec = vec()
  /** Where he looks: rotation and look aside. */
  readonly giro: Vec = vec()
  mirar = 0
  private readonly desp: Vec = vec()
  private readonly despFin: Vec
  private desliza = 0
  private retraso = 0
  private altoOjo = 0
  /** The same a tick ago, for pictures between two steps. */
  private readonly antes = { altura: 0, ojo: vec(), rumbo: 0 }
  private rumbo = 0

  /** What happened last. */
  readonly registro: { t: number; que: string; v: number }[] = []
  private t = 0

  private readonly base: Vec
  private readonly alto: number
  private readonly procs: readonly [abajo: number | null, arriba: number | null]
  private readonly medidas: readonly number[]
  private readonly datos: DatosAscensor
  private buzon: (readonly number[])[] = []
  private readonly mandos = new Mandos(
    e => this.tocar(e),
    () => this.ctx.botones?.() ?? 0,
    () => this.ctx.libre?.() ?? true,
  )
  private grupo: Group | null = null
  private piso: Mesh | null = null
  private botones: Mesh[] = []
  private camara: CamaraJuego | null = null
  private soltarCamara: (() => void) | null = null
  private vivo = true

  constructor(
    readonly actor: Actor,
    datos: DatosAscensor | null,
    private readonly ctx: ContextoAscensor,
    torre: Torvane | null,
  ) {
    this.datos = datos ?? leerAscensor(null)
    const [x = 0, y = 0, z = 0] = valores(actor, 'p')
    this.base = vec(x, y + (torre?.dy(0) ?? 0), z)
    this.alto = valor(actor, 'h') * 10
    this.largo = Math.max(1, valor(actor, 'c') || VIAJE)
    this.procs = [procDe(actor, 'u'), procDe(actor, 'o')]
    this.pasajero = valores(actor, 'w')[0] ?? null
    this.lleva = this.pasajero !== null
    const b = valores(actor, 'b')
    this.medidas = PANEL.map((v, i) => b[i] ?? v)
    this.despFin = vec(...this.medidas.slice(0, 3))
    const i = valores(actor, 'i')[0]
    if (i !== undefined) {
      this.cuadroViaje = limitar(Math.abs(Math.trunc(i)), 0, this.largo)
      this.estado = i < 0 ? EL.baja : EL.sube
    }
    this.altura = this.antes.altura = this.alturaDe()
  }

  private alturaDe(): number {
    return Math.trunc((this.alto * this.cuadroViaje) / this.largo)
  }

  /** Builds it: the stage may be gone before its model has come. */
  async armar(): Promise<this> {
    const { ctx, datos } = this
    const modelo = datos.modelo ? await ctx.cargar?.(datos.modelo).catch(() => null) : null
    if (!this.vivo) return this
    const g = new Group()
    g.name = 'TORVANE_EL'
    g.userData.actor = this.actor
    if (modelo) {
      modelo.traverse(m => {
        m.userData.sinColision = true
      })
      g.add(modelo)
      ctx.teñir?.(modelo)
    }
    this.botones = crearPanel(this.medidas.slice(3, 6), this.medidas.slice(6), datos.textura)
    g.add(...this.botones)
    const forma = new PlaneGeometry(2 * (datos.ux + 100) * MM, 2 * (datos.uz + 100) * MM).rotateX(
      -Math.PI / 2,
    )
    this.piso = new Mesh(forma, invisible)
    this.piso.userData = { sinColision: true }
    this.grupo = g
    ctx.mundo.add(g, this.piso)
    ctx.pisos.push(this.piso)
    this.colocar()
    pintarPanel(this.botones, this.sel)
    ctx.recalcular()
    return this
  }

  /** Middle of its floor, mm. */
  posMM(v: Vec = vec()): Vec {
    poner(v, this.base.x, this.base.y + this.altura, this.base.z)
    return v
  }

  /** Height of the platform under a point, m; null beside it. */
  pisoEn(x: number, z: number): number | null {
    const { base, datos } = this
    if (Math.abs(x / MM - base.x) > datos.ux + 100 || Math.abs(z / MM - base.z) > datos.uz + 100) return null
    return (base.y + this.altura) * MM
  }

  mensaje(v: readonly number[]): boolean {
    if (!MENSAJES.includes(v[0] & 0xffff)) return false
    this.buzon.push([...v])
    return true
  }

  private anotar(que: string, v = 0): void {
    this.registro.push({ t: this.t, que, v })
    if (this.registro.length > EVENTOS) this.registro.shift()
  }

  private avisar(parada: 0 | 1, codigo: number): void {
    this.anotar(codigo === PARADA.sale ? 'sale' : 'llega', parada)
    const proc = this.procs[parada]
    if (proc === null) return
    try {
      this.ctx.correrProc?.(proc, [codigo])
    } catch (e) {
      registrar('zako', `torvane_el: ${mensajeDe(e)}`)
    }
  }

  // ---------------------------------------------------------------- one tick

  cuadro(): void {
    this.t++
    Object.assign(this.antes, { altura: this.altura, rumbo: this.rumbo })
    copiar(this.antes.ojo, this.ojo)
    if (this.vista) this.mirarPor(this.ctx.camJuego())
    const [que, quien] = this.leerBuzon()
    if (que === M.panelAbajo && this.estado === EL.abajo) this.abrirPanel(EL.panelAbajo)
    else if (que === M.panelArriba && this.estado === EL.arriba) this.abrirPanel(EL.panelArriba)
    const { apretados, sueltos } = this.mandos.tomar()

    switch (this.estado) {
      case EL.abajo:
        if (que === M.sube || que === M.subeCon) this.salir(0, que === M.subeCon ? quien : null)
        this.sel = 1
        break
      case EL.arriba:
        if (que === M.baja || que === M.bajaCon) this.salir(1, que === M.bajaCon ? quien : null)
        this.sel = 0
        break
      case EL.sube:
      case EL.baja:
        this.viajar(this.estado === EL.sube ? 1 : 0)
        break
      default:
        this.panel(this.estado === EL.panelAbajo ? 0 : 1, apretados, sueltos)
    }

    const altura = this.alturaDe()
    if (this.lleva && altura !== this.altura) this.subirPasajero((altura - this.altura) * MM)
    this.altura = altura
    this.colocar()
    this.mirarPanel()
    pintarPanel(this.botones, this.sel)
  }

  private leerBuzon(): readonly [que: number, quien: number] {
    const v = this.buzon.at(-1)
    if (!v) return NADA
    this.buzon = []
    return [MENSAJES.indexOf(v[0] & 0xffff), v[1] ?? 0]
  }

  /** Leaves a stop; `quien` rides along. */
  private salir(parada: 0 | 1, quien: number | null): void {
    this.estado = parada ? EL.baja : EL.sube
    this.demora = this.llegada = ESPERA
    if (quien !== null) {
      this.pasajero = quien
      this.lleva = true
    }
    this.avisar(parada, PARADA.sale)
  }

  private viajar(hacia: 0 | 1): void {
    const fin = hacia ? this.largo : 0
    if (this.demora > 0) this.demora--
    else if (this.cuadroViaje !== fin) this.cuadroViaje += hacia ? 1 : -1
    else {
      if (this.llegada === ESPERA) {
        this.avisar(hacia, PARADA.llega)
        this.sel = hacia ? 0 : 1
      }
      if (this.llegada <= 0) {
        this.estado = hacia ? EL.arriba : EL.abajo
        this.lleva = false
        this.cerrarVista()
      }
      this.llegada--
    }
  }

  private subirPasajero(d: number): void {
    const { rig, guardias } = this.ctx.juego.ctx
    if (this.pasajero === ORVEK) rig.position.y += d
    else {
      const g = guardias.find(g => g.nombre === this.pasajero)
      if (g) g.o.position.y += d
    }
  }

  private colocar(): void {
    const { grupo, piso } = this
    if (!grupo || !piso) return
    const { x, y, z } = this.posMM(lugar)
    grupo.position.set(x, y, z).multiplyScalar(MM)
    piso.position.set(x, y + 1, z).multiplyScalar(MM)
    piso.updateMatrixWorld(true)
  }

  // ---------------------------------------------------------------- panel

  private abrirPanel(estado: Estado): void {
    this.estado = estado
    this.fase = FASE.abre
    this.tFase = 0
  }

  private impedido(): boolean {
    const { ctx } = this
    const inv = ctx.inventario()
    const propia = (ctx.camJuego()?.G.fp ?? 0) === 1 && !this.vista && !ctx.primeraPersonaMovil?.()
    const estorba = inv !== null && (ESTORBAN.items.has(inv.item) || ESTORBAN.armas.has(inv.arma))
    return propia || estorba || ctx.juego.orvekBloqueado()
  }

  private panel(parada: 0 | 1, apretados: number, sueltos: number): void {
    if (this.fase === FASE.abre) {
      if (this.tFase === 0) {
        if (this.impedido()) {
          this.resultado = RESULTADO.anulado
          this.fase = FASE.cierra
          return
        }
        this.resultado = RESULTADO.cerrado
        this.rumbo = this.antes.rumbo = this.rumboOrvek()
        this.abrirVista()
      }
      poner(this.giro, 0, this.rumboOrvek(), 0)
      if (++this.tFase >= APERTURA) this.fase = FASE.elige
    } else if (this.fase === FASE.elige) this.elegir(parada, apretados, sueltos)
    else this.terminarPanel(parada)
  }

  private elegir(parada: 0 | 1, apretados: number, sueltos: number): void {
    const paso = (apretados & BOTON.abajo ? 1 : 0) - (apretados & BOTON.arriba ? 1 : 0)
    const sel = limitar(this.sel + paso, 0, 2)
    if (sel !== this.sel) {
      this.sel = sel
      sonido(SE.mueve)
    }
    const bloqueado = this.ctx.juego.orvekBloqueado()
    if (sueltos & BOTON.ok && !bloqueado && this.sel === parada) {
      this.resultado = RESULTADO.viaja
      const p = this.ctx.juego.ctx.rig.position
      p.set(LUGAR.x, p.y, LUGAR.z)
    }
    if (sueltos & (BOTON.ok | BOTON.cancela) || bloqueado) this.fase = FASE.cierra
  }

  private terminarPanel(parada: 0 | 1): void {
    this.anotar('panel', this.resultado)
    if (this.resultado === RESULTADO.viaja) {
      this.salir(parada, ORVEK)
      return
    }
    this.estado = parada ? EL.arriba : EL.abajo
    this.cerrarVista()
  }

  /** Where the player faces, 4096ths. */
  private rumboOrvek(): number {
    return and12(Math.round((this.ctx.juego.ctx.yawOrvek?.() ?? 0) / ANG) + 2048)
  }
  /** Where the panel lies from the eye before it. */
  get rumboPanel(): number {
    const [ex, , ez, cx, , cz] = this.medidas
    return vecDir2(cx - ex, cz - ez)
  }

  private tocar(e: PointerEvent): boolean {
    const k = botonEn(this.botones, this.ctx.juego.ctx.cam, e)
    if (k >= 0 && this.estado >= EL.panelAbajo) this.sel = k
    return k >= 0
  }

  // ---------------------------------------------------------------- view

  private abrirVista(): void {
    const { ctx, desp } = this
    sonido(SE.abre)
    this.vista = true
    this.mirar = 0
    ctx.congelar(true)
    this.mirarPor(ctx.camJuego())
    this.mandos.escuchar(true)
    // From his own eyes.
    const { x, y, z } = this.posMM(lugar)
    const c = this.cabeza()
    poner(desp, c.x - x, c.y - y, c.z - z)
    this.desliza = DESLIZA
    this.retraso = 0
    this.altoOjo = c.y
    copiar(this.ojo, c)
    copiar(this.antes.ojo, c)
  }

  private cerrarVista(): void {
    if (!this.vista) return
    this.vista = false
    this.mandos.escuchar(false)
    this.ctx.congelar(false)
  }

  /** The player's eyes, as the stage's camera knows them while it follows him. */
  private cabeza(): Vec {
    const p = this.ctx.juego.ctx.rig.position
    const ojo = this.ctx.camJuego()?.S.pos
    const [x, y, z] = [Math.round(p.x / MM), Math.round(p.y / MM), Math.round(p.z / MM)]
    if (ojo && Math.abs(ojo.y - y) <= CERCA.y && Math.abs(ojo.x - x) <= CERCA.x)
      return vec(ojo.x, ojo.y, ojo.z)
    return vec(x, y + CABEZA, z)
  }

  private mirarPor(cam: CamaraJuego | null): void {
    if (cam === this.camara) return
    this.soltarCamara?.()
    this.camara = cam
    this.soltarCamara = cam && engancharVista(this, cam)
  }

  private mirarPanel(): void {
    if (!this.vista) return
    const { desp, despFin } = this
    if (this.desliza > 0) {
      this.desliza--
      poner(desp, nearExp4(desp.x, despFin.x), nearExp4(desp.y, despFin.y), nearExp4(desp.z, despFin.z))
    }
    const { x, y, z } = this.posMM(lugar)
    const alto = y + desp.y
    this.retraso = nearExp2(this.retraso, alto - this.altoOjo)
    this.altoOjo = alto
    poner(this.ojo, x + desp.x, alto + this.retraso, z + desp.z)
    const { tenidos } = this.mandos
    const lado = (tenidos & BOTON.izq ? MIRAR.paso : 0) - (tenidos & BOTON.der ? MIRAR.paso : 0)
    this.mirar = limitar(this.mirar + lado, -MIRAR.hasta, MIRAR.hasta)
    this.rumbo = acercarAngulo(this.rumbo, this.giro.y + this.mirar)
  }

  // ---------------------------------------------------------------- between two ticks

  /** Shows the platform on its way; `f`: part of the next tick that has passed. */
  dibujar(f: number): void {
    if (this.grupo) this.grupo.position.y = (this.base.y + entre(this.antes.altura, this.altura, f)) * MM
  }

  /** Where the player's eyes are and look, in metres, for views that aren't the stage camera's. */
  mirada(f: number, pos: Vector3, mira: Vector3): void {
    const { antes, ojo } = this
    pos.set(entre(antes.ojo.x, ojo.x, f), entre(antes.ojo.y, ojo.y, f), entre(antes.ojo.z, ojo.z, f))
    pos.multiplyScalar(MM)
    const giro = ((this.rumbo - antes.rumbo + 6144) & 4095) - 2048
    const a = (antes.rumbo + giro * f) * ANG
    mira.set(Math.sin(a), 0, Math.cos(a)).add(pos)
  }

  destruir(): void {
    if (!this.vivo) return
    this.vivo = false
    this.cerrarVista()
    this.mirarPor(null)
    const { grupo, piso, ctx } = this
    if (!grupo || !piso) return
    grupo.removeFromParent()
    soltarPanel(this.botones)
    piso.removeFromParent()
    piso.geometry.dispose()
    const i = ctx.pisos.indexOf(piso)
    if (i >= 0) ctx.pisos.splice(i, 1)
    ctx.recalcular()
  }
}

const NADA = [-1, 0] as const
const lugar = vec()
const entre = (a: number, b: number, f: number) => a + (b - a) * f
