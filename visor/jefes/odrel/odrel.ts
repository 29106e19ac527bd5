// Odrel in the stage: his body, what he says and sounds like, and how blows go back and forth. What he does is
// decided in `pelea.ts`, how his plant looks in `vista.ts`.
//
// Options beside those of `planta.ts`: `o` places of the wheels' spindles (x, y, z), `w` their model, `s` effects in
// the order of `SE`, `h` voices in the order of `VOZ`, `m` songs of the fight, of the peace after it and of the dark,
// `e` the procedure that hears what happens: see `SUCESO`.
import { Vector3 } from 'three'
import { CODIGO } from '../../comun/codigos_sonido'
import { rutaSegura } from '../../comun/leer'
import { todas } from '../../comun/sonoras'
import type { ValoresMensaje } from '../../comun/tipos_nivel'
import { FPS } from '../../comun/unidades'
import { decir, type Frase } from '../../idioma'
import { MODO } from '../../juego'
import { apoyo } from '../apoyo'
import { cargarModelo } from '../cuerpo'
import type { BarraJefe } from '../hud'
import { Jefe } from '../jefe'
import type { Jefes } from '../jefes'
import { dir4096, MM } from '../numeros'
import type { ActorJefe } from '../tipos'
import { MENSAJE_ODREL, SUCESO } from './mensajes'
import { MOVIMIENTO as M } from './movimientos'
import { FASE, type Fase, type Hace, type Mal, type Oyente, Pelea, VIDA } from './pelea'
import { type Lugar, leerPlanta } from './planta'
import { Rueda, Vista } from './vista'

const SE = [
  'silba',
  'vapor',
  'bocina',
  'agua',
  'raspa',
  'golpe',
  'rueda',
  'muda',
  'apaga',
  'paso',
  'late',
] as const
type Sonido = (typeof SE)[number]
const VOZ = ['empieza', 'agua', 'oscuro', 'vapor', 'mojado', 'libro'] as const

/** Body, and steps in which it blends into the last motion. */
const CUERPO: Record<Hace, readonly [movimiento: number, funde: number]> = {
  mira: [M.quieto, 9],
  tira: [M.tira, 12],
  sopla: [M.baja, 3],
  gira: [M.gira, 9],
  corre: [M.baja, 6],
  arrodilla: [M.arrodillado, 7],
  apaga: [M.tira, 9],
  persigue: [M.camina, 6],
  alza: [M.alza, 10],
  pega: [M.pega, 2],
  saca: [M.saca, 5],
}

/** Points that a blow takes, by difficulty from very easy on. */
const FUERZA = [56, 72, 96, 120, 144]
/** How far it throws the player, mm a step. */
const EMPUJE = { vapor: 90, agua: 190, llave: 130 } as const
const CAUSA = { vapor: 'vapor', agua: 'agua', llave: 'golpe' } as const

/** What weapons do to him: parts of a bullet and of a blast, and blows of the hand. */
const HIERE = { bala: 0.25, onda: 0.6, maximo: VIDA / 6, puño: 10, patada: 26 } as const
/** How he is beaten. */
const PISTA = new Map<Fase, Frase>([
  [
    FASE.vapor,
    { en: 'The wheel that shakes has pressure: turn it', es: 'La rueda que tiembla tiene presión: girala' },
  ],
  [
    FASE.agua,
    {
      en: 'Out of the channels! The wheel that shakes sends his water back',
      es: '¡Fuera de los canales! La rueda que tiembla le devuelve el agua',
    },
  ],
  [
    FASE.llave,
    {
      en: 'Every wheel has steam now: lure him onto its grate',
      es: 'Ahora todas las ruedas tienen vapor: atraelo a su reja',
    },
  ],
])

/** Steps that he flinches, and the bones that do: all above the hip. */
const SACUDE = 9
const TRONCO = 0x3fe
/** From the last blow to the end of the fight, steps. */
const FINAL = 45
const PISADA = 15
const PECHO = { hueso: 1, lugar: { x: 0, y: 225, z: 270 } } as const
/**
 * Between LIFE and the menu's button, which a small window puts below it; and `largo` eighths of a unit long: on an
 * upright phone the radar begins where it ends, and that shows the wheels.
 */
const BARRA = { y: 30, largo: 768, nombre: 'ODREL', izq: [143, 60, 16], der: [244, 176, 64] } as const

export class Odrel extends Jefe implements Oyente {
  static readonly sonoras = { s: todas }
  readonly lucha: Pelea
  private vista: Vista | null = null
  private ruedas: Vector3[] = []
  private hacia: Hace | null = null
  private sacude = 0
  private final = 0
  /** The phase whose hint was given. */
  private enseñada: Fase = FASE.espera
  /** Effects of this step, and where. */
  private readonly suenan = new Map<Sonido, Vector3 | null>()
  private readonly callar: () => void
  private readonly pies = { x: 0, y: 0, z: 0 }
  private readonly empuje = { x: 0, z: 0 }
  private readonly pecho = new Vector3()
  private readonly delante = new Vector3()
  private readonly barra: BarraJefe = {
    y: BARRA.y,
    rest: BARRA.largo,
    now: BARRA.largo,
    max: BARRA.largo,
    visible: false,
    conf: { nombre: BARRA.nombre, izq: BARRA.izq, der: BARRA.der },
  }

  constructor(actor: ActorJefe, mgr: Jefes) {
    super(actor, mgr)
    this.lucha = new Pelea(leerPlanta(this.opts), this)
    this.radio = 0.4
    this.solido = 0.75
    this.barras = [this.barra]
    this.piso = actor.p[1]
    this.mov.set(this.lucha.p.x, this.piso, this.lucha.p.z)
    this.callar = apoyo(mgr).escuchar(actor.nombre, v => this.oir(v))
  }

  /** For diagnostics. */
  get fase(): Fase {
    return this.lucha.fase
  }

  async iniciar(): Promise<void> {
    const { actor, ctx, opts } = this
    const rueda = rutaSegura(opts.w?.[0])
    const donde = (opts.o ?? []).filter(v => typeof v === 'number')
    this.ruedas = this.lucha.planta.ruedas.map((r, i) => {
      const [x = r.x, y = 0, z = r.z] = donde.slice(i * 3, i * 3 + 3)
      return new Vector3(x, y, z).multiplyScalar(MM)
    })
    const [, ...modelos] = await Promise.all([
      this.cargarCuerpo(actor.modelo ?? 'personajes/odrel.glb', actor.anims ?? 'odrel'),
      ...(rueda ? this.ruedas.map(() => cargarModelo(ctx, rueda)) : []),
    ])
    if (!this.vivo || !this.o) return
    for (const m of modelos) ctx.teñir?.(m)
    this.vista = new Vista(
      this.mgr.mundo,
      this.lucha,
      modelos.map((m, i) => new Rueda(m, this.ruedas[i])),
    )
    this.moverCuerpo('mira')
    this.apoyar()
  }

  private oir([que, n = 0]: ValoresMensaje): boolean {
    const { lucha } = this
    if (que === MENSAJE_ODREL.empieza) lucha.empezar()
    else if (que === MENSAJE_ODREL.oye) lucha.escucharia = true
    else if (que === MENSAJE_ODREL.gira) this.girar(n)
    else if (que === MENSAJE_ODREL.vete) this.destruir()
    else return false
    return true
  }

  cambioDeMano(): void {
    this.lucha.despistar()
  }

  private girar(i: number): void {
    const hizo = this.lucha.girar(i, Math.round((this.ctx.aguante?.() ?? 0) * FPS))
    this.suena(hizo ? 'rueda' : 'muda', this.ruedas[i])
    if (hizo) this.vista?.girar(i)
  }

  // ---------------------------------------------------------------- what the fight tells

  avisa(que: Mal, i: number): void {
    if (que === 'vapor') this.suena('silba', this.enReja(i))
    else if (que === 'agua') this.suena('bocina', this.enCanal(i))
    else this.suena('raspa', this.o?.position)
  }
  abre(que: Mal, i: number): void {
    if (que === 'vapor') this.suena('vapor', this.enReja(i))
    else if (que === 'agua') {
      this.suena('agua', this.enCanal(i))
      this.contar(SUCESO.abreCompuerta, i)
    } else this.suena('golpe', this.o?.position)
  }
  cierra(i: number): void {
    this.contar(SUCESO.cierraCompuerta, i)
  }
  presion(rueda: number, si: boolean): void {
    if (!si) return
    this.suena('late', this.ruedas[rueda])
    this.enseñar()
  }
  alcanzado(que: 'vapor' | 'agua'): void {
    this.suena(que, this.o?.position)
    this.decir(this.lucha.escucharia ? 'libro' : que === 'vapor' ? 'vapor' : 'mojado')
  }
  alPasar(f: Fase): void {
    if (f === FASE.vapor) {
      this.barra.visible = true
      this.cancion(0)
      this.contar(SUCESO.empieza)
      this.decir('empieza')
    } else if (f === FASE.agua) this.decir('agua')
    else if (f === FASE.llave) {
      this.suena('apaga')
      this.cancion(2)
      this.decir('oscuro')
      this.enseñar()
    } else this.final = FINAL
  }
  apartar(p: Lugar): void {
    const { delante } = this
    delante.set(p.x, this.piso, p.z).multiplyScalar(MM)
    this.J.chocar(delante, this.radio)
    p.x = delante.x / MM
    p.z = delante.z / MM
  }

  // ---------------------------------------------------------------- a step

  override cuadro(): void {
    const { lucha, J, pies } = this
    const p = J.ctx.rig.position
    pies.x = p.x / MM
    pies.y = p.y / MM
    pies.z = p.z / MM
    // Whoever dies after the last blow has lost all the same.
    const sigue = this.gameOverTimer() === 0
    if (sigue) {
      this.recibir()
      lucha.paso(pies)
      this.golpear()
    }
    this.blanco = lucha.sigue && lucha.hace !== 'apaga'
    if (sigue && this.final > 0 && --this.final === 0) this.acabar()
    this.mover()
    this.sonar()
    this.barra.now = (lucha.vida / VIDA) * BARRA.largo
    this.barra.rest = Math.max(this.barra.now, this.barra.rest - 4)
  }

  private recibir(): void {
    const d = this.tomarDaño()
    if (!d) return
    const { bala, onda, maximo, puño, patada } = HIERE
    const puntos = [0, d.daño * bala, d.daño * onda, puño, patada][d.a_mode] ?? 0
    this.lucha.herir(Math.min(maximo, puntos))
    if (!this.sacude) this.motor?.override(M.golpeado, 2, TRONCO)
    this.sacude = SACUDE
    if (this.o) this.sangre(this.puntoHueso(PECHO.hueso))
  }

  private golpear(): void {
    const { lucha, J, pies, empuje } = this
    const mal = lucha.alcanza(pies)
    if (!mal) return
    const [dx, dz] = mal === 'agua' ? [0, 1] : [pies.x - lucha.p.x, pies.z - lucha.p.z]
    const d = Math.hypot(dx, dz) || 1
    empuje.x = (dx / d) * EMPUJE[mal]
    empuje.z = (dz / d) * EMPUJE[mal]
    const fuerza = FUERZA[this.dificultad() + 1] ?? FUERZA[2]
    if (J.dañoOrvek(fuerza, MODO.derribo, empuje)) J.ov.causa = CAUSA[mal]
  }

  private acabar(): void {
    this.barra.visible = false
    this.cancion(1)
    // After the scene he is where it shows him.
    const { p, planta } = this.lucha
    const abajo = planta.camino.at(-1) ?? p
    p.x = abajo.x
    p.z = abajo.z
    this.piso = 0
    const suceso = this.lucha.fase === FASE.hablado ? SUCESO.hablado : SUCESO.vencido
    this.mgr.victoriaProc(this, {
      jefe: this.actor.tipo,
      proc: this.procId('e'),
      args: [suceso, 0],
      demos: [],
    })
  }

  // ---------------------------------------------------------------- his body

  private moverCuerpo(hace: Hace): void {
    this.hacia = hace
    const [m, funde] = CUERPO[hace]
    this.motor?.accion(m, funde)
  }

  private mover(): void {
    const { lucha, mov, motor } = this
    const suelto = lucha.hace === 'persigue' || lucha.hace === 'mira'
    const anda = suelto && Math.hypot(lucha.p.x - mov.x, lucha.p.z - mov.z) > 5
    const hace = suelto ? (anda ? 'persigue' : 'mira') : lucha.hace
    const fin = lucha.fase >= FASE.vencido
    if (fin && this.hacia !== 'arrodilla') {
      this.hacia = 'arrodilla'
      motor?.accion(lucha.fase === FASE.hablado ? M.habla : M.arrodillado, 12)
    } else if (!fin && hace !== this.hacia) this.moverCuerpo(hace)
    if (anda && this.mgr.frame % PISADA === 0) this.suena('paso', this.o?.position)
    if (this.sacude > 0 && --this.sacude === 0) motor?.override(M.golpeado, 4, 0)
    motor?.tick()
    mov.x = lucha.p.x
    mov.z = lucha.p.z
    this.turn = dir4096(lucha.mira.x - mov.x, lucha.mira.z - mov.z)
    this.control(QUIETO)
  }

  override dibujar(): void {
    super.dibujar()
    const { vista, o } = this
    if (!vista || !o) return
    this.puntoHueso(PECHO.hueso, PECHO.lugar, this.pecho)
    this.delante.set(0, 0, 1).applyQuaternion(o.quaternion).multiplyScalar(0.9).add(o.position)
    vista.dibujar(this.pecho, this.delante)
  }

  override destruir(): void {
    this.callar()
    this.vista?.soltar(this.ctx.soltar)
    this.vista = null
    super.destruir()
  }

  // ---------------------------------------------------------------- voice, sounds, story

  /** Two grates that open at once would add up: each effect sounds once a step, where it is nearest to the player. */
  private suena(que: Sonido, p: Vector3 | null = null): void {
    const orvek = this.J.ctx.rig.position
    const antes = this.suenan.get(que)
    if (!antes || !p || p.distanceTo(orvek) < antes.distanceTo(orvek)) this.suenan.set(que, p)
  }
  private sonar(): void {
    for (const [que, p] of this.suenan) {
      const id = this.opts.s?.[SE.indexOf(que)]
      if (typeof id === 'number' && id > 0) this.mgr.se(id, p, p ? 'bomba' : null)
    }
    this.suenan.clear()
  }
  private decir(que: (typeof VOZ)[number]): void {
    const id = this.opts.h?.[VOZ.indexOf(que)]
    if (typeof id === 'number') apoyo(this.mgr).hablar(id)
  }
  /** Once for each of his ways to fight. */
  private enseñar(): void {
    const { fase } = this.lucha
    const pista = PISTA.get(fase)
    if (!pista || this.enseñada === fase) return
    this.enseñada = fase
    this.ctx.pista?.(decir(pista))
  }
  private cancion(i: 0 | 1 | 2): void {
    const n = this.opts.m?.[i]
    if (typeof n === 'number') this.ctx.musica?.(CODIGO.cancion | n)
  }
  private contar(suceso: number, n = 0): void {
    this.mgr.correrProc(this.procId('e'), [suceso, n])
  }
  private enReja(i: number): Vector3 {
    const { x, z } = this.lucha.planta.rejas[i]
    return new Vector3(x, 0, z).multiplyScalar(MM)
  }
  private enCanal(i: number): Vector3 {
    const { x } = this.lucha.planta.canales[i]
    return new Vector3(x, 0, this.pies.z).multiplyScalar(MM)
  }
}

const QUIETO = { x: 0, z: 0 }
