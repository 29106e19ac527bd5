// Mines of the stage: they throw shrapnel at whoever walks in front of them, and belong to whoever crawls up to them.
import { Vector3 } from 'three'
import type { Actor } from '../comun/tipos_nivel'
import { ANG, MM } from '../comun/unidades'
import { and12, choca, rotYXZ } from './angulos'
import { Aparato, procDeAparato, vec } from './aparato'
import { SE } from './constantes'
import type { Sensores } from './sensores'
import type { ResumenAparato } from './tipos'

const BLAST = { daño: 128, modo: 2 } as const
const ESQUIRLAS = 8
/** He takes it from so near, mm. */
const ALCANCE = 800
/**
 * Bit of `sn.estado`. He can take the mine only while it is set, and his own touch doesn't set the
 * mine off then.
 */
const REPTA = 0x40
/** Soldiers' fence round it stands this near to its box, mm. */
const CERCO = 150
/** Ticks: the caption shows, rises, and the model goes. */
const CARTEL = 45
const SUBE = 16
const GRIS = '#c8c8c8'
const ROJO = '#ff3030'
/** What its procedure is told: it is gone, he has it. */
const ARG = { explota: 1, tomada: 2 } as const

const punto = new Vector3()

/**
 * LEVANTA ends with the mine gone or in LLENO, and LLENO falls back to ARMADA. The order of the
 * numbers counts: `enRadar` hides each state from LEVANTA up.
 */
const ARMADA = 0
const LEVANTA = 2
const LLENO = 3

export class Fennick extends Aparato {
  override readonly mov: Vector3
  override readonly rot: Vector3
  /** Aim of the shrapnel. */
  readonly dirEsq: Vector3
  /** The box before it. */
  readonly centro: Vector3
  readonly tam: Vector3
  readonly proc: number
  readonly radarDir: number
  estado = ARMADA
  override f130 = 64
  esq = ESQUIRLAS
  explota = false
  levantada = false
  lleno = false
  visible = false
  arg = 0

  constructor(S: Sensores, a: Actor) {
    super(S, a)
    this.mov = vec(a, 'p')
    this.dirEsq = vec(a, 'd')
    this.rot = new Vector3(-1024, and12(this.dirEsq.y + 1024), this.dirEsq.z)
    // This offset turns with the mine. The 500 below is added after the turn, so it goes straight
    // along y however the mine is aimed.
    this.centro = rotYXZ(this.rot, new Vector3(-500, -250, 750)).add(this.mov)
    this.centro.y += 500
    this.tam = (a.opts.t?.length ?? 0) >= 3 ? vec(a, 't') : new Vector3(500, 200, 500)
    this.proc = procDeAparato(a)
    // Takes off the 1024 that `rot.y` got above, so the radar shows the direction of the shrapnel.
    this.radarDir = and12(this.rot.y - 1024)
  }

  cerca(): boolean {
    const { sn } = this.S
    return sn.visible && (sn.estado & REPTA) !== 0 && !this.explota && this.mov.distanceTo(sn.mov) < ALCANCE
  }

  /**
   * The one way out, whether burst or taken. It frees `fennickExplotando` only if this mine holds
   * it, and does so before the procedure runs. With the default box the fence opens within 500 +
   * 150 = 650 mm of the centre.
   */
  private irse(arg: number): void {
    this.muerta = true
    this.arg = arg
    this.S.ctx.juego?.muros.abrir(punto.copy(this.centro).multiplyScalar(MM), (this.tam.x + CERCO) * MM)
    if (this.S.fennickExplotando === this) this.S.fennickExplotando = null
    if (this.proc >= 0) this.S.proc(this.proc, this, arg)
  }

  /**
   * While it is being lifted `vigilar` doesn't run, so nobody sets it off. LLENO holds it back
   * too, until `sigueLleno` says no; then it watches again in that same tick.
   */
  override cuadro(): void {
    if (this.estado === LEVANTA) {
      this.levantar()
      return
    }
    if (this.estado === LLENO && this.sigueLleno()) return
    this.vigilar()
  }

  private levantar(): void {
    const { S, mov } = this
    if (++this.f130 < CARTEL) {
      // `vigilar` left `f130` at 0, so this holds just once per attempt, and `tomarMina` is asked
      // a single time. Its answer decides the sound, the caption's colour and how the attempt
      // ends.
      if (this.f130 === 1) {
        this.levantada = S.tomarMina()
        this.lleno = !this.levantada
        S.son(this.levantada ? SE.ITEM : SE.LLENO, mov)
      }
      S.cartel(this, 'FENNICK', this.levantada ? GRIS : ROJO)
      if (this.levantada && this.f130 === SUBE) this.visible = false
    } else if (this.levantada) this.irse(ARG.tomada)
    else {
      this.estado = LLENO
      this.f130 = 0
    }
  }

  private sigueLleno(): boolean {
    // Time alone isn't enough: he must also have moved off or stopped crawling. Otherwise the mine
    // would go straight back to LEVANTA and ask again.
    if (++this.f130 < CARTEL || this.cerca()) {
      this.S.cartel(this, 'FULL', ROJO)
      return true
    }
    this.estado = ARMADA
    this.f130 = 0
    return false
  }

  private vigilar(): void {
    const { S } = this
    this.visible = S.termicos
    const pisa = S.sn.visible && choca(S.sn.mov, S.sn.tam, this.centro, this.tam)
    if (!this.explota && (pisa || this.pisaGuardia())) {
      // This one hasn't burst yet, so it is another mine that holds the place. This one then goes
      // without blast or shrapnel of its own.
      if (S.fennickExplotando) {
        this.irse(ARG.explota)
        return
      }
      // Who crawls isn't noticed, nor who can't be hurt now.
      if (pisa && ((S.sn.estado & REPTA) !== 0 || !S.dañable())) return
      this.estallar()
    }
    // Starts in the tick of the blast itself. `esq` is passed as 8, 7 and so on down to 1, one
    // call a tick, and after the eighth the mine leaves.
    if (this.explota) {
      S.esquirlas(this.mov, this.dirEsq, this.esq)
      if (--this.esq <= 0) {
        this.irse(ARG.explota)
        return
      }
    }
    if (!this.cerca()) return
    this.estado = LEVANTA
    this.visible = true
    this.f130 = 0
  }

  private pisaGuardia(): boolean {
    const { S } = this
    for (const g of S.guardias())
      if (choca(S.cajaGuardia(g), S.tamGuardia, this.centro, this.tam)) return true
    return false
  }

  private estallar(): void {
    const { S } = this
    S.fennickExplotando = this
    this.explota = true
    this.visible = true
    S.poder(this.centro, this.tam, BLAST.daño, BLAST.modo)
  }

  override dibujar(): void {
    if (this.cuerpo) this.cuerpo.visible = this.visible
  }

  override enRadar(dy: number): boolean {
    // Without the detector it stays off the radar. The reach below is in metres, the heights are
    // in mm.
    if (!this.S.detectorMinas || this.estado >= LEVANTA) return false
    const { radar: r } = this
    r.r = this.radarDir * ANG
    r.dis = 2
    r.mitad = 512 * ANG
    r.enAltura = dy > -2750 && dy < 2000
    return true
  }

  override resumen(): ResumenAparato {
    const { estado, explota, visible } = this
    return { ...super.resumen(), estado, explota, visible }
  }
}
