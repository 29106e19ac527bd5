// Surveillance cameras: they sweep, find the player, call the guards, follow him, search and go back to their round.
// The second kind is stricter: no suit and no box helps against it, but it switches itself off after a search.
import { Vector3 } from 'three'
import type { Actor } from '../comun/tipos_nivel'
import { ANG, MM } from '../comun/unidades'
import { H } from '../guion_vivo'
import { and12, dentroDe, difAbs, dirHacia, girar, randU, volverA } from './angulos'
import { Aparato, hay, numero, procDeAparato, vec } from './aparato'
import { MemoriaCaja } from './caja'
import { LED, MASCARA, MSJ, type Rgb, SE } from './constantes'
import type { Sensores } from './sensores'

/**
 * 45 degrees to each side of its line of sight.
 */
const MAX_ANGULO = 512
/**
 * A quarter turn to each side of its home.
 */
const MAX_BARRIDO = 1024
/** No camera looks further down, nor up at all. */
const MAX_PITCH = 768
/** The second kind turns as far as this from its home. */
const GIRO2 = 1024
/** A camera that hardly sweeps stands still. */
const QUIETA = 8
/**
 * Per tick: a sweep of 512 to each side takes 128 ticks from end to end, besides the wait.
 */
const PASO = 8
/** Ticks: wait at each end of a sweep; between alarm and alert; least length of the way home; between looks. */
const ESPERA = 60
const AVISO = 15
const ALERTA = 35
const VUELTA = 96
const MIRADA = 64
/** A look begins so slowly. */
const LENTO = 48
const MARCA = 30
const VIBRA = 10
/** Half ticks between two sounds of the sweep. */
const TIC = 13
/** A turn faster than this is heard. */
const RUIDOSO = 16
/** Ticks after its end: sparks from here on, every so often, and gone. */
const CHISPAS = { desde: 10, cada: 8, fin: 40 } as const
const BLAST = 2

/** Phases. */
const VIGILA = 0
/**
 * Follows the manager's mode 1; in this phase `m2` is 4 while he is in view and 0 while he isn't.
 */
const ALARMA = 1
const BUSCA = 2
/**
 * Jammed by chaff; the second kind doesn't enter it.
 */
const TRABADA = 3

/**
 * Scratch for `ve`, shared by all cameras: its value holds within one call.
 */
const dir = new Vector3()

/**
 * The logic of a tick writes the target `turn`, and `girar` brings `rot` nearer to it at the start
 * of the next one. `m1` is the phase, `m2` the step in it, and `t` the ticks spent there.
 */
export class Camara extends Aparato {
  override readonly mov: Vector3
  override readonly rot: Vector3
  readonly turn: Vector3
  readonly home: Vector3
  /**
   * `rot` when the noise of turning was last judged.
   */
  readonly prev: Vector3
  readonly armRot: Vector3
  /**
   * `girar` counts it down: from 48 each step covers a sixteenth of the rest, and larger parts
   * once fewer than 15 are left.
   */
  interp = 0
  override m2 = 1
  readonly l: number
  readonly w: number
  readonly x: number
  /** Walls block its view. */
  readonly h: boolean
  readonly proc: number
  /** A blast can break it. */
  blanco: boolean
  sonido = true
  /**
   * Half-tick time of the last sweep sound.
   */
  tick = 0
  readonly caja = new MemoriaCaja()
  /**
   * A copy, because `ponerLed` writes into this array and would otherwise change the shared
   * colour.
   */
  override led: Rgb = [...LED.verde]

  constructor(
    S: Sensores,
    a: Actor,
    private readonly segunda: boolean,
  ) {
    super(S, a)
    this.mov = vec(a, 'p').add(new Vector3(0, 25, 450))
    // Each rotation needs its own vector, since `rot`, `turn` and `prev` are changed in place
    // while `home` must stay.
    const d = vec(a, 'd')
    this.rot = d
    this.turn = d.clone()
    this.prev = d.clone()
    this.home = d.clone().setX(Math.min(d.x, 512))
    this.armRot = d.clone().setX(0)
    this.l = numero(a, 'l', 0)
    this.w = Math.min(MAX_ANGULO, numero(a, 'w', 0))
    this.x = Math.min(MAX_BARRIDO, numero(a, 'x', 0))
    this.h = segunda || hay(a, 'h')
    this.proc = procDeAparato(a)
    this.activo = !(segunda && hay(a, 'o'))
    // The second kind can't be broken until it has raised the alarm or joined one, unless it
    // starts switched off.
    this.blanco = !segunda || !this.activo
  }

  // ---------------------------------------------------------------- what it sees and where it turns

  private ve(): boolean {
    // Each test that fails also forgets the box, so its place is noted afresh when he next comes
    // into view. The box is asked about last, because `engaña` remembers what it is shown: the
    // first look fools the camera, and a box that is later 50 mm away or has turned is seen. In
    // mode 1 a box doesn't help.
    const { S, caja, rot, mov } = this
    const { sn } = S
    if (!sn.visible || (!this.segunda && sn.sigilo)) return caja.olvidar()
    if (mov.distanceTo(sn.mov) > this.l) return caja.olvidar()
    dirHacia(mov, sn.mov, dir)
    // Heading and pitch are compared separately, so the view is a square window and not a round
    // cone.
    if (difAbs(dir.x, rot.x) > this.w || difAbs(dir.y, rot.y) > this.w) return caja.olvidar()
    if (this.h && S.pared(mov, sn.mov, MASCARA.vista)) return caja.olvidar()
    if (!this.segunda && sn.caja && S.modoTop() !== 1 && caja.engaña(sn)) return false
    caja.visto = true
    return true
  }

  private limitar(t: Vector3): void {
    if (this.segunda) t.y = dentroDe(this.home.y, t.y, GIRO2)
    else {
      t.y = dentroDe(this.home.y, t.y, this.x)
      // A camera that stands still keeps its pitch as well as its heading.
      if (this.x < QUIETA) {
        t.x = this.home.x
        return
      }
    }
    if (t.x > MAX_PITCH) t.x = MAX_PITCH
  }

  private seguir(rapido: boolean): void {
    this.limitar(dirHacia(this.mov, this.S.sn.mov, this.turn))
    // Skips the gradual turn and faces him at once.
    if (rapido) this.rot.copy(this.turn)
  }

  private tic(): void {
    const k = 2 * this.S.cuadros
    // Asked on every fourth tick of a sweep: 8 half ticks are too few and 16 are enough, so it
    // sounds every eighth tick.
    if (k - this.tick < TIC) return
    if (this.sonido) this.S.son(SE.BARRIDO, this.mov)
    this.tick = k
  }

  /** True at the end of the sweep. */
  private barrer(paso: number): boolean {
    if (this.t <= ESPERA) {
      this.t++
      return false
    }
    if (!this.segunda && this.t % 4 === 0) this.tic()
    // `t` stops at 61 here, which isn't a multiple of 4, so a camera that stands still makes no
    // sweep sound either.
    if (!this.segunda && this.x < QUIETA) return false
    this.turn.y = and12(this.turn.y + paso)
    const d = difAbs(this.home.y, this.turn.y)
    // The step may overshoot the end by less than 8; the first step back brings it inside again,
    // so the sweep doesn't end twice.
    if (this.segunda ? d > this.x : d >= this.x) return true
    this.t++
    return false
  }

  /** Once begun it runs to its end, whether or not he hides. True when the guards know. */
  private descubrir(): boolean {
    // Relies on `entrar` having set `t` to 0: lens sound and red light at once, the warning at 15,
    // the alert at 35. For the first kind, chaff or mode 1 can still cut it short from `logica`.
    const { S } = this
    if (this.t === 0) {
      S.son(SE.LENTE, this.mov)
      this.ponerLed(LED.rojo)
    }
    this.seguir(false)
    if (this.t === AVISO) {
      this.avisar()
      this.seguir(true)
    }
    if (this.t === ALERTA) {
      S.alerta(!this.segunda)
      return true
    }
    this.t++
    return false
  }

  private avisar(): void {
    this.S.bikkuri()
    this.S.marca(this, MARCA)
    this.S.vibrar(VIBRA)
  }

  private mirarAzar(se: number): void {
    const { turn, home } = this
    // The throw shortens the look: with 10, the next one comes after 54 ticks instead of 64.
    // Entering with `t` at 0 makes the first look start at once.
    if (this.t % MIRADA === 0) {
      this.t += randU(16)
      this.interp = LENTO
      turn.y = and12(home.y + randU(2048) - 1024)
      turn.x = randU(MAX_PITCH)
      this.limitar(turn)
      this.prev.copy(this.rot)
    }
    this.oirGiro(se)
    this.t++
  }

  private oirGiro(se: number): void {
    const { rot, prev } = this
    // Compares with the tick before, so `prev` has to be renewed even when nothing is heard.
    const fuerte = difAbs(rot.x, prev.x) > RUIDOSO || difAbs(rot.y, prev.y) > RUIDOSO
    if (!this.segunda && this.sonido && fuerte) this.S.son(se, this.mov)
    prev.copy(rot)
  }

  /** True when it looks home again. */
  private volver(): boolean {
    const { turn, home } = this
    turn.y = volverA(home.y, turn.y)
    turn.x = volverA(home.x, turn.x)
    // `volverA` lands exactly on home once it is nearer than 10, so equality is reached. It is the
    // target that is compared; `rot` may still lag behind.
    if (turn.x === home.x && turn.y === home.y && this.t > VUELTA) return true
    this.oirGiro(SE.BARRIDO)
    this.t++
    return false
  }

  // ---------------------------------------------------------------- what it does

  private ponerLed(c: Readonly<Rgb>): void {
    for (let i = 0; i < 3; i++) this.led[i] = c[i]
  }

  /**
   * Every change of phase goes through here, as the waits and the first look depend on `t`
   * starting at 0.
   */
  private entrar(m1: number, m2: number, led?: Readonly<Rgb>): void {
    this.m1 = m1
    this.m2 = m2
    this.t = 0
    if (led) this.ponerLed(led)
  }

  /** Between its two ends; then he may come into view. */
  private vigilar(descubre: number): void {
    if (this.m2 === 1 && this.barrer(PASO)) this.entrar(VIGILA, 2)
    else if (this.m2 === 2 && this.barrer(-PASO)) this.entrar(VIGILA, 1)
    // Comes after the sweep, so being seen overrides a change of direction in the same tick.
    if (this.ve()) this.entrar(VIGILA, descubre)
  }

  /**
   * Later calls of `entrar` win over earlier ones in the same tick: mode 1 over a discovery, and
   * chaff over both. While on watch, steps 1 and 2 sweep, 5 is the discovery and 7 the way home.
   */
  private logica(): void {
    const { S } = this
    switch (this.m1) {
      case VIGILA:
        if (this.m2 === 5) {
          if (this.descubrir()) {
            this.entrar(ALARMA, 4)
            // Without this, the mode check below could set the step back to 0 although he has just
            // been seen.
            return
          }
        } else if (this.m2 === 7) {
          if (this.volver()) this.entrar(VIGILA, 1, LED.verde)
        } else this.vigilar(5)
        if (S.modoTop() === 1) this.entrar(ALARMA, 0, LED.rojo)
        break
      case ALARMA:
        if (this.m2 === 4) {
          this.seguir(false)
          S.alerta(true)
          if (!this.ve()) this.m2 = 0
        } else if (this.ve()) this.m2 = 4
        if (S.modoTop() !== 1) this.entrar(BUSCA, 6, LED.amarillo)
        break
      case BUSCA:
        this.mirarAzar(SE.BARRIDO)
        if (S.modoTop() === 0) this.entrar(VIGILA, 7)
        if (this.ve()) {
          S.alerta(true)
          this.avisar()
          this.seguir(true)
          this.entrar(ALARMA, 4, LED.rojo)
        } else if (S.modoTop() === 1) this.entrar(ALARMA, 0, LED.rojo)
        break
      default:
        this.trabada()
        // Must not reach the chaff check: entering the phase again on each tick would reset `t`
        // and start a new random look every time.
        return
    }
    if (S.chaffActivo) this.entrar(TRABADA, 6, LED.amarillo)
  }

  private trabada(): void {
    const { S } = this
    // When the chaff ends, the manager's mode decides the phase to go on with.
    if (S.chaffActivo) this.mirarAzar(SE.TRABADA)
    else if (S.modoTop() === 0) this.entrar(VIGILA, 7)
    else if (S.modoTop() === 1) this.entrar(ALARMA, 0, LED.rojo)
    else this.entrar(BUSCA, 6, LED.amarillo)
  }

  /**
   * Here 7 is the discovery, and the search has two steps: 5 looks about until the mode is 0, 6
   * turns home. Chaff isn't asked about.
   */
  private logica2(): void {
    const { S } = this
    if (this.m1 === VIGILA) {
      if (this.m2 === 7) {
        if (this.descubrir()) {
          this.blanco = true
          this.entrar(ALARMA, 4)
          return
        }
      } else this.vigilar(7)
      if (S.modoTop() !== 1) return
      this.blanco = true
      this.entrar(ALARMA, 0, LED.rojo)
    } else if (this.m1 === ALARMA) {
      if (this.m2 === 4) {
        this.seguir(false)
        if (!this.ve()) this.m2 = 0
      } else if (this.ve()) this.m2 = 4
      if (S.modoTop() !== 1) this.entrar(BUSCA, 5, LED.amarillo)
    } else {
      if (this.m2 === 5) {
        this.mirarAzar(0)
        if (S.modoTop() === 0) this.entrar(BUSCA, 6)
      } else if (this.volver()) {
        this.entrar(VIGILA, 1, LED.verde)
        // It is left at the start of a sweep. Switched off, it still turns and can still be
        // broken, since `cuadro` does both before it looks at `activo`.
        this.activo = false
        return
      }
      // Applies on the way home too: seeing him or mode 1 takes it back to the alarm.
      if (this.ve()) this.entrar(ALARMA, 4, LED.rojo)
      else if (S.modoTop() === 1) this.entrar(ALARMA, 0, LED.rojo)
    }
  }

  override cuadro(): void {
    if (this.dest === 0) {
      girar(this)
      const { golpe } = this
      // Cleared whether or not it breaks the camera, so a hit counts for one tick.
      this.golpe = null
      if (golpe === BLAST && this.blanco) this.romper()
    } else if (!this.quemarse()) return
    if (!this.activo) return
    if (this.segunda) this.logica2()
    else this.logica()
  }

  private romper(): void {
    const { S, mov } = this
    this.dest = 1
    // -1 stands for a record without a procedure.
    if (this.proc >= 0) S.proc(this.proc, this)
    S.explotar(mov, 0.6)
    S.humo(mov, 8)
  }

  private quemarse(): boolean {
    this.dest++
    this.ponerLed(LED.negro)
    // `dest` is 1 when it breaks, so sparks come at 16, 24, 32 and 40, and at 40 it also leaves
    // the list.
    if (this.dest >= CHISPAS.desde && this.dest % CHISPAS.cada === 0) this.S.chispa(this.mov)
    if (this.dest < CHISPAS.fin) return true
    this.muerta = true
    return false
  }

  override mensaje(msg: number): void {
    // Script messages have no effect on the second kind.
    if (this.segunda) return
    if (msg === H.ENTRAR) this.activo = true
    else if (msg === H.SALIR) this.activo = false
    else if (msg === MSJ.CON_SONIDO) this.sonido = true
    else if (msg === MSJ.SIN_SONIDO) this.sonido = false
  }

  override enRadar(dy: number): boolean {
    const { radar: r } = this
    r.r = this.rot.y * ANG
    r.mitad = this.w * ANG
    r.alerta = this.m1 === ALARMA
    if (this.segunda) {
      r.color = 'celeste'
      // Shown within 2 m above or below the player; the first kind from his height up to 6 m above
      // it.
      r.enAltura = dy >= -2000 && dy < 2000
      return true
    }
    r.dis = this.l * MM
    r.enAltura = dy >= 0 && dy < 6000
    return true
  }
}
