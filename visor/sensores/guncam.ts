// Gun cameras: they call nobody, they shoot. Only a blast breaks them.
import { Vector3 } from 'three'
import type { Actor } from '../comun/tipos_nivel'
import { ANG, MM } from '../comun/unidades'
import { and12, dentroDe, difAbs, difS, dirHacia, girar, randU, rotYXZ, rsin, volverA } from './angulos'
import { Aparato, hay, numero, procDeAparato, vec } from './aparato'
import { LED, MASCARA, MSJ, type Rgb, SE } from './constantes'
import type { Sensores } from './sensores'

/** Damage of a bullet by difficulty, and where there is none for it. */
const DAÑO: readonly number[] = [80, 80, 120, 120, 160]
/**
 * Used when the difficulty has no entry in the table, that is outside 0 to 4.
 */
const DAÑO_COMUN = 120
/** mm a tick. */
const VEL_BALA = 2000
const ALCANCE = 0xffff
const ANGULO = 512
/** Head before the arm's foot; muzzle before the head. */
const CABEZA = [0, 150, 400] as const
const BOCA = [0, 200, 900] as const

/** Ticks: wait at each end; from one look to the next; from one shot to the next; until it gives him up. */
const ESPERA = 60
const MIRA_CADA = 4
const TIRA_CADA = 4
const OLVIDA = 91
const VUELTA = 145
const MARCA = 30
const VIBRA = 10
/** Ticks after which another of them may sound the alarm. */
const SILENCIO = 90
const PASO = 8
/** Ticks after its end: a spark, and gone. */
const CHISPA = 19
const FIN = 20
const BLAST = 2

/**
 * Values of `m1`; `m2` refines them. In VIGILA, 2 sweeps with growing angle, 3 sweeps back and 4
 * stands still. In DISPARA, 5 has him in sight and any other value has lost him.
 */
const VIGILA = 0
const DISPARA = 1
const VUELVE = 2
const TRABADA = 3

/** All that were ever built: each looks in another tick than its neighbours. */
let construidas = 0

const dir = new Vector3()
const boca = new Vector3()

export class GunCam extends Aparato {
  override readonly mov: Vector3
  override readonly rot: Vector3
  readonly turn: Vector3
  readonly home: Vector3
  readonly armPos: Vector3
  readonly armRot: Vector3
  interp = 4
  readonly barre: boolean
  readonly l: number
  readonly w: number
  readonly x: number
  /** Shots, and pauses as long as one. */
  readonly rafaga: readonly [number, number]
  readonly radarOn: boolean
  readonly proc: number
  /** Ticks spent firing. */
  c348 = 0
  tiros = 0
  pausa = 0
  /** It fired in this tick. */
  retro = false
  /** −1 while nothing jams it. */
  chaffT = -1
  sonido = true
  vision = true
  /** The script stops it, and it has stopped. */
  parada = false
  fuera = false
  /**
   * Shifts the looks in `vigilar`: number 0 looks when `gvTime` is 0, 4, 8, number 1 when it is 3,
   * 7, 11.
   */
  readonly fase = construidas++
  override led: Rgb = [...LED.verde]
  private readonly ledObj: Rgb = [...LED.verde]

  constructor(S: Sensores, a: Actor) {
    super(S, a)
    this.armPos = vec(a, 'p')
    this.armRot = vec(a, 'd')
    this.mov = rotYXZ(this.armRot, new Vector3(...CABEZA)).add(this.armPos)
    const r = vec(a, 'r')
    this.home = new Vector3(this.armRot.x + r.x, this.armRot.y + r.y, this.armRot.z)
    // `rot` is where it points now, `turn` where it should point, `home` the middle of its range.
    // They must be separate vectors, because `turn` is written in place.
    this.rot = this.home.clone()
    this.turn = this.home.clone()
    this.barre = numero(a, 'm', 0) === 1
    this.l = numero(a, 'l', ALCANCE)
    this.w = numero(a, 'w', ANGULO)
    this.x = numero(a, 'x', ANGULO)
    const dada = a.opts.g?.length ?? 0
    // Without `g` this gives 1 shot and 30 pauses; with a single value, that many shots and 30
    // pauses.
    this.rafaga = [numero(a, 'g', dada > 0 ? 0 : 1), numero(a, 'g', dada > 1 ? 0 : 30, 1)]
    this.radarOn = !hay(a, 'n')
    this.proc = procDeAparato(a)
    this.m2 = !this.barre ? 4 : hay(a, 'v') ? 2 : alAzar()
  }

  /**
   * Cheap tests come first and the wall test last. The angles are measured from `rot`, not from
   * `turn`, so it sees only where it really points. Mask 0 lets no wall be looked through.
   */
  private ve(): boolean {
    const { S, mov, rot } = this
    const { sn } = S
    if (!this.vision || this.fuera || !sn.visible || sn.ducto || sn.sigilo) return false
    if (mov.distanceTo(sn.mov) > this.l) return false
    dirHacia(mov, sn.mov, dir, false)
    if (difAbs(dir.x, rot.x) > this.w || difAbs(dir.y, rot.y) > this.w) return false
    return !S.pared(mov, sn.mov, MASCARA.ninguna)
  }

  /**
   * Keeps the aim within `x` of `home` on both axes, so someone further round is followed only up
   * to that limit.
   */
  private limitar(): void {
    const { turn, home, x } = this
    turn.y = dentroDe(home.y, turn.y, x)
    turn.x = dentroDe(home.x, turn.x, x)
  }

  private disparar(): void {
    const { S, mov, rot } = this
    // The muzzle offset is turned by `rot` before the camera's place is added. `boca` and `dir`
    // are shared by all gun cameras and hold good only within this call; `ve` overwrites `dir`
    // too.
    rotYXZ(rot, boca.set(...BOCA)).add(mov)
    rotYXZ(rot, dir.set(0, 0, 1))
    S.bala(boca, dir, DAÑO[S.dificultad()] ?? DAÑO_COMUN, this.l, VEL_BALA)
    S.fogonazo(boca)
  }

  private suena(se: number): void {
    if (this.sonido) this.S.son(se, this.mov)
  }

  /**
   * Waits until `t` passes 60, then turns by `paso` each tick, and returns true once it is beyond
   * `x`. From `home`, with 512 and steps of 8, that is the 65th step: 520 > 512.
   */
  private barrer(paso: number): boolean {
    if (this.t > ESPERA) {
      this.suena(SE.BARRIDO)
      this.turn.y = and12(this.turn.y + paso)
      if (this.x < difAbs(this.home.y, this.turn.y)) return true
    }
    this.t++
    return false
  }

  private volver(): boolean {
    const { turn, home } = this
    turn.y = volverA(home.y, turn.y)
    turn.x = volverA(home.x, turn.x)
    // Being home isn't enough; `t` must have reached 145 as well. A camera that hardly moved
    // therefore stays in VUELVE just as long.
    if (difS(home.y, turn.y) === 0 && difS(home.x, turn.x) === 0 && this.t >= VUELTA) return true
    this.t++
    return false
  }

  /**
   * Sets `t` to 0, so a caller that wants another start must set it afterwards. Without `led` the
   * lamp keeps its goal: after he is given up it stays red until the way home is done.
   */
  private entrar(m1: number, m2: number, led?: Readonly<Rgb>): void {
    this.m1 = m1
    this.m2 = m2
    this.t = 0
    if (led) this.ponerLed(led)
  }

  private ponerLed(c: Readonly<Rgb>): void {
    // Copied number by number, since `temblar` writes into `ledObj` and must not change the shared
    // colours.
    for (let i = 0; i < 3; i++) this.ledObj[i] = c[i]
  }

  private logica(): void {
    if (this.m1 === VIGILA) this.vigilar()
    else if (this.m1 === DISPARA) this.tirar()
    else if (this.m1 === VUELVE) {
      this.interp = 4
      if (this.volver()) this.entrar(VIGILA, this.barre ? alAzar() : 4, LED.verde)
      // Tested after `volver`, so seeing him wins over having arrived. Here it fires again without
      // the mark, alarm or vibration of `vigilar`.
      if (this.ve()) this.entrar(DISPARA, 5, LED.rojo)
    } else this.temblar()
  }

  private vigilar(): void {
    const { S, home, turn, x } = this
    this.interp = 4
    if (this.m2 === 2 && this.barrer(PASO)) {
      this.entrar(VIGILA, 3)
      // Shortens the next wait by a random part, so that sweeps drift apart. It must follow
      // `entrar`, and `turn.y` is put exactly on the limit that the last step overshot.
      this.t = randU(32)
      turn.y = and12(home.y + x)
    } else if (this.m2 === 3 && this.barrer(-PASO)) {
      this.entrar(VIGILA, 2)
      this.t = randU(32)
      turn.y = and12(home.y - x)
    }
    if ((S.gvTime + this.fase) % MIRA_CADA !== 0 || !this.ve()) return
    S.marca(this, MARCA)
    if (S.guncamCd <= 0) {
      S.guncamCd = SILENCIO
      if (this.sonido) S.son(SE.SORPRESA)
    }
    this.entrar(DISPARA, 5, LED.rojo)
    S.vibrar(VIBRA)
  }

  private tirar(): void {
    this.interp = 0
    // Out of sight it holds its aim and counts up to 91 before it turns home. If he shows up
    // earlier, it aims again from the next tick.
    if (this.m2 !== 5) {
      this.retro = false
      if (++this.t >= OLVIDA) this.entrar(VUELVE, 7)
      else if (this.ve()) this.m2 = 5
      return
    }
    dirHacia(this.mov, this.S.sn.mov, this.turn, false)
    this.limitar()
    this.retro = false
    // Acts on each fourth tick of firing. With the burst 1 and 30, one shot and thirty pauses make
    // 31 turns, so a shot comes every 124 ticks. The counters outlive a loss of sight, and the
    // burst goes on where it stopped.
    if (++this.c348 % TIRA_CADA === 0) {
      const [tiros, pausa] = this.rafaga
      if (this.tiros < tiros) {
        this.tiros++
        this.disparar()
        this.suena(SE.TIRO_GUNCAM)
        this.retro = true
      } else if (++this.pausa >= pausa) this.tiros = this.pausa = 0
    }
    if (!this.ve()) this.entrar(DISPARA, 1)
  }

  /** Chaff: it shakes, and its lamp flickers in all colours. */
  private temblar(): void {
    const { S, turn, ledObj } = this
    this.interp = 4
    // `chaffT` is drawn at random when the jamming starts, so cameras jammed together don't shake
    // in step.
    const tt = this.chaffT + S.gvTime
    if (randU(16) === 0) this.suena(SE.TRABADA)
    if (!S.chaffActivo) {
      this.chaffT = -1
      this.entrar(VUELVE, 7, LED.verde)
      return
    }
    turn.y = and12(turn.y + vaiven(64 * tt, 31 * tt, 231 * tt))
    turn.x = and12(turn.x + vaiven(23 * tt, 45 * tt, 245 * tt))
    this.limitar()
    ledObj[0] = Math.abs(Math.trunc(rsin(95 * tt) / 16))
    ledObj[1] = Math.abs(Math.trunc(rsin(154 * tt) / 16))
    ledObj[2] = Math.abs(Math.trunc(rsin(43 * tt) / 16))
  }

  override cuadro(): void {
    const { S, led, ledObj } = this
    if (S.guncamCd > 0) S.guncamCd--
    // The first tick of a stop still runs through and sends it to VUELVE; from the second on
    // nothing moves. When the script lets it go, it therefore first finishes its way home.
    if (this.parada && this.fuera) return
    this.fuera = this.parada
    // A sixteenth of the way to the goal each tick, cut to whole numbers: from 0 towards 255 it
    // goes 15, 30 and so on, and settles at 240.
    for (let i = 0; i < 3; i++) led[i] = Math.trunc((led[i] * 15 + ledObj[i]) / 16)
    if (this.fuera) {
      this.chaffT = -1
      this.retro = false
      this.entrar(VUELVE, 7, LED.verde)
    } else if (S.chaffActivo && this.chaffT === -1) {
      this.chaffT = randU(4096)
      this.retro = false
      this.entrar(TRABADA, 7)
    }
    if (this.dest === 0) {
      girar(this)
      const { golpe } = this
      // Cleared whether it counts or not, so a hit that breaks nothing isn't kept for a later
      // tick.
      this.golpe = null
      if (golpe === BLAST && !S.guncamRota) this.romper()
    } else if (!this.quemarse()) return
    this.logica()
  }

  /** Only the first that a blast reaches breaks in a tick. */
  private romper(): void {
    const { S, mov } = this
    S.guncamRota = true
    S.guncamRotas++
    this.suena(SE.CHISPAS)
    this.dest = 1
    S.explotar(mov, 0.35)
    S.humo(mov, 2)
  }

  /** Every second one of a stage goes at once, and takes with it whoever still burns. */
  private quemarse(): boolean {
    const { S } = this
    this.dest++
    if (this.dest === CHISPA) S.chispa(this.mov)
    this.ponerLed(LED.negro)
    for (let i = 0; i < 3; i++) this.led[i] = 0
    // `romper` left `dest` at 1. With an odd count the spark comes at 19 and the end at 20; with
    // an even one it ends on the first call. Until then it returns true and `logica` goes on.
    if (this.dest < FIN && S.guncamRotas % 2 !== 0) return true
    if (this.proc >= 0) S.proc(this.proc, this)
    this.muerta = true
    S.guncamRota = false
    return false
  }

  override mensaje(msg: number): void {
    if (msg === MSJ.CON_SONIDO) this.sonido = true
    else if (msg === MSJ.SIN_SONIDO) this.sonido = false
    else if (msg === MSJ.VE) this.vision = true
    else if (msg === MSJ.CIEGA) this.vision = false
    else if (msg === MSJ.SIGUE) this.parada = false
    else if (msg === MSJ.PARA) this.parada = true
  }

  /**
   * A blind or stopped camera stays on the radar, but in another colour, with no reach and another
   * band of heights. `alerta` also holds while it has lost him and not yet given up.
   */
  override enRadar(dy: number): boolean {
    const { radar: r } = this
    const mira = this.vision && !this.parada
    r.r = this.rot.y * ANG
    r.mitad = this.w * ANG
    r.alerta = this.m1 === DISPARA
    r.color = mira ? 'amarillo' : 'celeste'
    r.dis = mira && this.radarOn ? this.l * MM : 0
    r.enAltura = mira ? dy >= 0 && dy < 6000 : dy >= -2000 && dy < 2000
    return true
  }
}

/**
 * This and `vaiven` are constants below the class, so no gun camera can be built before the module
 * has run to its end.
 */
const alAzar = (): 2 | 3 => (randU(2) ? 3 : 2)

/**
 * One wave less half of two others at different speeds, so the shaking doesn't look like a plain
 * swing. Each part is cut to whole angle units.
 */
const vaiven = (a: number, b: number, c: number): number =>
  Math.trunc((rsin(a) - Math.trunc(rsin(b) / 2) - Math.trunc(rsin(c) / 2)) / 16)
