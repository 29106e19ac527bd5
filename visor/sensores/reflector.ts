// Searchlights: they see whoever stands in the light that they throw on the ground, whatever walls stand between.
import { type Mesh, Vector3 } from 'three'
import type { Actor } from '../comun/tipos_nivel'
import { ANG } from '../comun/unidades'
import { and12, dentroDe, difAbs, difS, dirHacia, girar, randU, ratan2, volverA } from './angulos'
import { Aparato, hay, numero, vec } from './aparato'
import { MemoriaCaja } from './caja'
import * as luz from './luz_reflector'
import type { Sensores } from './sensores'

const MAX_ALTURA = 30000
const MAX_PITCH = 1000
const MAX_BARRIDO = 1024
const ANGULO = 300
/** Pitch from and to, heading, speed. */
const GIRO = [280, 330, 512, 4] as const
/** Ticks: wait at each end; from the alarm to the alert; between two looks; least length of the way home. */
const ESPERA = 60
const ALERTA = 14
const MIRADA = 64
const VUELTA = 96
const LENTO = 48
const VIBRA = 10
const MARCA = 30

const VIGILA = 0
const ALARMA = 1
const BUSCA = 2

const punto = new Vector3()

export class Reflector extends Aparato {
  override readonly mov: Vector3
  override readonly rot: Vector3
  readonly turn: Vector3
  readonly home: Vector3
  interp = 0
  override m2 = 2
  /** Height of the ground that it lights. */
  readonly altura: number
  /** Full angles of the light in which it sees, and of all that shows. */
  readonly angulo: number
  readonly cono: number
  readonly pMin: number
  readonly pMax: number
  readonly yaw: number
  readonly vel: number
  readonly xmax: number
  readonly caja = new MemoriaCaja()
  /** He stands in the part in which it sees; in the light at all. */
  adentro = false
  enLuz = false
  /** Angle between the light's middle and his feet. */
  f2A8 = 0

  /** Its beam shows in the air. */
  readonly haz: boolean
  manchaObj: Mesh | null = null
  sombraObj: Mesh | null = null
  conoObj: Mesh | null = null
  /** Top of what stands below the lamp; undefined until somebody looked for it. */
  apex: Vector3 | null | undefined

  constructor(S: Sensores, a: Actor) {
    super(S, a)
    this.mov = vec(a, 'p')
    this.rot = vec(a, 'd')
    this.turn = this.rot.clone()
    this.home = this.rot.clone().setX(Math.min(this.rot.x, MAX_PITCH))
    this.altura = Math.min(MAX_ALTURA, numero(a, 'h', 0))
    this.angulo = numero(a, 'a', ANGULO)
    this.cono = numero(a, 'l', 0) + this.angulo
    this.haz = hay(a, 'haz')
    const dado = (a.opts.t?.length ?? 0) >= 4
    const t = (i: number) => (dado ? numero(a, 't', 0, i) : GIRO[i])
    this.pMin = t(0)
    this.pMax = t(1)
    this.yaw = t(2)
    this.vel = t(3)
    this.xmax = dado ? this.yaw : Math.min(MAX_BARRIDO, numero(a, 'x', 0))
  }

  /** Turns `p` into the light's own frame, which looks along +z. */
  local(p: Vector3): Vector3 {
    p.sub(this.mov)
    const h = -this.rot.y * ANG
    const c = -this.rot.x * ANG
    const x = p.x * Math.cos(h) + p.z * Math.sin(h)
    const z = p.z * Math.cos(h) - p.x * Math.sin(h)
    return p.set(x, p.y * Math.cos(c) - z * Math.sin(c), p.y * Math.sin(c) + z * Math.cos(c))
  }

  private limitar(t: Vector3): void {
    t.x = Math.min(this.pMax, Math.max(this.pMin, t.x))
    t.y = dentroDe(this.home.y, t.y, this.yaw)
  }

  private medir(): void {
    const { sn } = this.S
    if (sn.sigilo || !sn.visible) {
      this.adentro = this.enLuz = false
      return
    }
    const q = this.local(punto.set(sn.mov.x, this.altura, sn.mov.z))
    this.f2A8 = and12(ratan2(Math.round(Math.hypot(q.x, q.y)), Math.round(q.z)))
    this.adentro = this.f2A8 <= this.angulo / 2
    this.enLuz = this.f2A8 < this.cono / 2
  }

  private ve(): boolean {
    const { S, caja } = this
    if (!this.adentro) return caja.olvidar()
    if (S.modoTop() !== 1 && S.sn.caja && caja.engaña(S.sn)) return false
    caja.visto = true
    return true
  }

  private seguir(): void {
    const { x, z } = this.S.sn.mov
    this.limitar(dirHacia(this.mov, punto.set(x, this.altura, z), this.turn))
  }

  private avisar(): void {
    this.S.bikkuri()
    this.S.vibrar(VIBRA)
    // Seen as well as heard.
    this.S.marca(this, MARCA)
  }

  private entrar(m1: number, m2: number): void {
    this.m1 = m1
    this.m2 = m2
    this.t = 0
  }

  override cuadro(): void {
    girar(this)
    this.medir()
    if (this.m1 === VIGILA) this.vigilar()
    else if (this.m1 === ALARMA) this.perseguir()
    else this.buscar()
  }

  private barrer(): void {
    const { home, turn, xmax } = this
    const signo = this.m2 === 2 ? 1 : -1
    if (this.t <= ESPERA) this.t++
    else {
      turn.y = and12(turn.y + signo * this.vel)
      if (difAbs(home.y, turn.y) > xmax) {
        turn.y = and12(home.y + signo * xmax)
        this.entrar(VIGILA, this.m2 === 2 ? 3 : 2)
      } else this.t++
    }
    turn.x = Math.min(this.pMax, Math.max(this.pMin, turn.x))
    if (this.ve()) this.entrar(VIGILA, 1)
  }

  private vigilar(): void {
    const { S } = this
    if (this.m2 !== 1) this.barrer()
    else {
      this.seguir()
      if (this.t === 0) this.avisar()
      if (this.t > ALERTA) {
        S.alerta(true)
        this.entrar(ALARMA, 4)
      } else this.t++
    }
    if (this.m1 === VIGILA && S.modoTop() === 1) this.entrar(ALARMA, S.puntoConocido() ? 4 : 0)
  }

  private perseguir(): void {
    const { S } = this
    if (this.m2 === 4) {
      this.seguir()
      if (this.ve()) S.alerta(true)
    } else if (this.ve()) this.m2 = 4
    if (S.modoTop() !== 1) this.entrar(BUSCA, 5)
  }

  private buscar(): void {
    const { S, turn, home, yaw } = this
    if (this.m2 === 5) {
      if (this.t % MIRADA === 0) {
        this.t += randU(16)
        this.interp = LENTO
        turn.y = and12(home.y - yaw + randU(2 * yaw))
        turn.x = randU(this.pMax)
        this.limitar(turn)
      }
      this.t++
      if (S.modoTop() === 0) this.entrar(BUSCA, 6)
    } else {
      turn.y = volverA(home.y, turn.y)
      turn.x = volverA(home.x, turn.x)
      if (difS(home.y, turn.y) === 0 && turn.x === home.x && this.t > VUELTA) this.entrar(VIGILA, 2)
      else this.t++
    }
    if (this.ve()) {
      S.alerta(true)
      this.avisar()
      this.entrar(ALARMA, 4)
    } else if (S.modoTop() === 1) this.entrar(ALARMA, 4)
  }

  override vestir(): void {
    luz.vestir(this.S, this)
  }

  override soltar(): void {
    luz.soltar(this)
  }

  override dibujar(): void {
    luz.dibujar(this.S, this)
  }
}
