// The witness: a doll on his round who is no enemy, but has eyes. Who shows himself startles him; who seizes him
// has him sit down and stay there.
//
// Options beside a doll's: `-l` how far he sees (mm) and half his angle; `-m` his motions when he is startled, held,
// sat down and struck down; `-q` the procedure when he has seen the player; `-g` the one when he can't go on, with 1
// when he lies; `-d` his voices for both.
import { Vector3 } from 'three'
import { RUIDO } from '../comun/ruidos'
import type { Actor } from '../comun/tipos_nivel'
import { numeros } from '../dinamicos'
import { ANG, type Jefes, MM } from '../jefes'
import type { ConoRadar } from '../juego'
import { AGARRE } from './agarre'
import { caer } from './marcha'
import { H, Muneco } from './muneco'
import { difAbs, vecDir } from './personaje'
import type { Sistema } from './sistema'

type Animo = 'ronda' | 'asombro' | 'preso' | 'rendido'

/** Ticks that he stares; that he wants no more trouble, and looks away; and between two looks. */
const ASOMBRO = 75
const APARTA = 450
const MIRA_CADA = 4
/** So near that he needn't look that way, mm; and how far above or below him he looks. */
const PEGADO = 600
const ALTO = 2000
/** A shout, as loud as a knock on a wall: soldiers come and look. */
const GRITO = { fuerza: RUIDO.LLAMA, dura: 16 } as const
/** Where a held one stands before the player, mm. */
const DELANTE = 300
const AL_LADO = 150
const FUNDE = 4
/** Kinds of blows after which he lies. */
const DISPARO = new Set([1, 2])

const ojos = new Vector3()
const yo = new Vector3()

export class Testigo extends Muneco {
  animo: Animo = 'ronda'
  /** The manager's frame until which he sees nobody. */
  private ciegoHasta = 0
  /** Ticks in this mood. */
  private enAnimo = 0
  private readonly vista: readonly [largo: number, angulo: number]
  private readonly movs: readonly number[]
  private cono: ConoRadar | null = null

  constructor(actor: Actor, mgr: Jefes, sis: Sistema) {
    super(actor, mgr, sis)
    const [largo = 7000, angulo = 420] = numeros(actor, 'l')
    this.vista = [largo, angulo]
    this.movs = numeros(actor, 'm')
  }

  override async iniciar(): Promise<void> {
    await super.iniciar()
    this.blanco = this.vivo
  }

  override cuadro(): void {
    const golpe = this.tomarDaño()
    if (golpe) this.rendirse(DISPARO.has(golpe.a_mode))
    if (this.animo === 'ronda' && this.ve()) this.asombrarse()
    if (this.animo === 'ronda' || this.msgs.includes(H.KILL)) {
      super.cuadro()
      return
    }
    this.msgs.length = 0
    this.enAnimo++
    if (this.animo === 'preso') this.seguirAlJugador()
    else this.actControl()
    this.actMotion()
    this.step.x = this.step.z = 0
    caer(this)
    if (this.animo === 'asombro') this.mirarlo()
  }

  private pasar(animo: Animo, mov: number): void {
    this.animo = animo
    this.enAnimo = 0
    const n = this.movs[mov]
    if (n !== undefined) this.motor?.accion(n, FUNDE)
    this.movActual = n ?? this.movActual
  }

  // ---- eyes

  /** The player stands before his eyes, and nothing hides him. */
  private ve(): boolean {
    const { J, mgr, mov, rot } = this
    const [largo, angulo] = this.vista
    if (mgr.frame < this.ciegoHasta || mgr.frame % MIRA_CADA) return false
    if (J.muerto || J.sigilo() || J.ctx.enDucto?.() || J.ctx.vuelo()) return false
    if (J.ctx.inventario?.enCaja && !J.ov.mov) return false
    this.orvek(yo)
    const dx = yo.x - mov.x
    const dz = yo.z - mov.z
    const lejos = Math.hypot(dx, dz)
    if (lejos > largo || Math.abs(yo.y - mov.y) > ALTO) return false
    if (lejos > PEGADO && difAbs(vecDir(dx, dz), rot) > angulo) return false
    ojos.copy(mov).multiplyScalar(MM).y += 0.6
    return J.libre(ojos, yo.multiplyScalar(MM))
  }

  private asombrarse(): void {
    const { J, o } = this
    this.pasar('asombro', 0)
    this.marca()
    if (o) J.setRuido(GRITO.fuerza, GRITO.dura, o.position)
    this.log('ve')
    this.decir(0)
    this.correr('q')
  }

  private mirarlo(): void {
    this.orvek(yo)
    this.turn = vecDir(yo.x - this.mov.x, yo.z - this.mov.z)
    if (this.enAnimo <= ASOMBRO) return
    this.ciegoHasta = this.mgr.frame + APARTA
    this.animo = 'ronda'
    this.movFn = 'quieto'
    this.movCuadros = 0
  }

  /** What the radar shows of his eyes. */
  override conoRadar(): ConoRadar | null {
    const { o, J } = this
    if (!o || this.animo !== 'ronda') return null
    const [largo, angulo] = this.vista
    this.cono ??= {
      p: o.position,
      r: 0,
      dis: largo * MM,
      mitad: angulo * ANG,
      estado: 'normal',
      color: 'celeste',
      alerta: false,
      alto: 0,
      enAltura: true,
      guardia: this.proxy,
    }
    this.cono.r = this.rot * ANG
    this.cono.alto = o.position.y - J.ctx.rig.position.y
    this.cono.enAltura = Math.abs(this.cono.alto) < ALTO * MM
    return this.cono
  }

  // ---- the player's hands

  override capturable(): boolean {
    return this.animo === 'ronda' || this.animo === 'asombro'
  }

  override capturar(modo: number): void {
    if (modo === 0) this.pasar('preso', 1)
    else this.rendirse(false)
  }

  private seguirAlJugador(): void {
    const { J, mov, sis } = this
    const que = sis.accionAgarre(this)
    if (que === AGARRE.nada || que === AGARRE.cuello) {
      this.rendirse(que === AGARRE.cuello)
      return
    }
    const dir = sis.dirOrvekRot()
    const [s, c] = [Math.sin(dir * ANG), Math.cos(dir * ANG)]
    const p = J.ctx.rig.position
    mov.x = Math.round(p.x / MM + DELANTE * s + AL_LADO * c)
    mov.z = Math.round(p.z / MM + DELANTE * c - AL_LADO * s)
    mov.y = Math.round(p.y / MM) + (this.motor?.altura ?? 0)
    this.rot = this.turn = dir
  }

  private rendirse(cae: boolean): void {
    if (this.animo === 'rendido') return
    if (this.J.agarrado === this.proxy) this.J.agarrado = null
    this.blanco = false
    this.pasar('rendido', cae ? 3 : 2)
    this.log('rendido', { cae })
    if (!cae) this.decir(1)
    this.correr('g', cae ? 1 : 0)
  }

  private decir(i: number): void {
    this.sis.voxStream(numeros(this.actor, 'd')[i] ?? 0)
  }

  private correr(letra: string, ...args: number[]): void {
    const proc = this.procDe(letra)
    if (proc > 0) this.execProc(proc, args)
  }
}
