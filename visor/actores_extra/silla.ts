// A chair that jumps and topples when it is hit, and then lies on its side.
//
// Options: `-e` procedure run with every hit that makes it jump: its heading and the side on which it will lie.
import { type Object3D, Vector3 } from 'three'
import type { Actor, Punto3 } from '../comun/tipos_nivel'
import { MM } from '../comun/unidades'
import { cajaPropia } from '../dinamicos'
import type { ActoresExtra } from './actores_extra'
import { SE } from './constantes'
import { esquinas, modelo } from './modelo'
import { eulerYXZ, giroDe, lugarDe, procDe, randS, randU, v3 } from './opciones'
import { Pose } from './pose'
import type { ActorExtra } from './tipos'

/** Speeds in mm a tick: of the jump, lost each tick, too slow to bounce. */
const SALTA = 128
const CAE = 16
const QUIETA = 32
/** Lying on one side and on the other, 4096ths. */
const LADOS = [1024, 3072] as const
const ladoDe = (z: number) => LADOS[z < 2048 ? 0 : 1]
/** Part of the way to its new turn that it takes in a tick. */
const GIRA = 0.35
/** A floor further below than the first isn't its own; then it stands the second below its place, m. */
const PISO = { hondo: 1.5, sin: 0.5 } as const

const v = new Vector3()

export class Silla implements ActorExtra {
  readonly objs: Object3D[] = []
  private readonly pose: Pose
  /** The turn that it aims at. */
  private readonly giro: Punto3
  private vel = 0
  private salta = false
  private piso = 0
  private puntas: Vector3[] = []

  constructor(
    readonly E: ActoresExtra,
    readonly a: Actor,
  ) {
    this.pose = new Pose(v3(lugarDe(a)), [...giroDe(a)])
    this.giro = [...giroDe(a)]
  }

  async iniciar(): Promise<void> {
    const { E, pose } = this
    const o = await modelo(E, 'actores/isu.glb')
    this.puntas = esquinas(cajaPropia(o))
    const { p } = pose
    const piso = E.piso(p, 0.2)
    this.piso = piso !== null && piso > p.y - PISO.hondo ? piso : p.y - PISO.sin
    p.y = this.piso + this.altura()
    pose.recordar()
    pose.mostrar(o, 1)
    this.objs.push(E.agregar(o))
    E.blanco(this, p, new Vector3(0.5, 0.5, 0.5), () => this.golpe())
  }

  /** How far its lowest point lies below its own, m. */
  private altura(): number {
    const q = eulerYXZ(...this.pose.r)
    let baja = 0
    for (const c of this.puntas) baja = Math.min(baja, v.copy(c).applyQuaternion(q).y)
    return -baja
  }

  private golpe(): void {
    if (this.salta) return
    this.salta = true
    const { E, a, giro } = this
    const parada = giro[2] === 0
    const lado = parada ? LADOS[randU(2)] : ladoDe(giro[2])
    giro[1] += randS(parada ? 256 : 128)
    // A chair that stood goes down past 60 degrees first.
    if (parada) giro[2] = (lado === LADOS[0] ? 724 : 3372) + randS(128)
    else giro[2] = lado + randS(256)
    E.proc(procDe(a, 'e'), [giro[1], lado])
    this.vel = SALTA
  }

  cuadro(): void {
    const { E, pose, giro } = this
    pose.recordar()
    if (this.salta) {
      const y = pose.p.y + this.vel * MM
      const suelo = this.piso + this.altura()
      if (y <= suelo && this.vel < 0) {
        pose.p.y = suelo
        this.vel = Math.trunc(-this.vel / 2)
        E.sonido(SE.SILLA, pose.p)
        const lado = ladoDe(giro[2])
        if (this.vel < QUIETA) {
          this.salta = false
          this.vel = 0
          giro[2] = lado
        } else giro[2] = Math.trunc((lado - giro[2]) / 2) + lado
      } else {
        pose.p.y = y
        this.vel -= CAE
      }
    }
    if (!this.inquieta()) return
    for (let i = 0; i < 3; i++) pose.r[i] += (giro[i] - pose.r[i]) * GIRA
    // It settles on the floor, not above it.
    if (!this.salta) pose.p.y = this.piso + this.altura()
  }

  private inquieta(): boolean {
    const { r } = this.pose
    return this.giro.some((g, i) => Math.abs(g - r[i]) > 0.1)
  }

  dibujar(): void {
    this.pose.mostrar(this.objs[0], this.E.fraccion)
  }
}
