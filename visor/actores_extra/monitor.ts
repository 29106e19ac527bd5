// A screen that breaks: it hops, sparks and smokes.
//
// Options: `-b` not 0 begins broken, `-e` procedure run when it breaks.
import { Group, Vector3 } from 'three'
import type { Actor } from '../comun/tipos_nivel'
import { MM } from '../comun/unidades'
import type { ActoresExtra } from './actores_extra'
import { ANIME_PANEL } from './animes'
import { SE } from './constantes'
import { cambiarModelo, modelo } from './modelo'
import { eulerYXZ, giroDe, lugarDe, num, procDe, randU, v3 } from './opciones'
import { Pose } from './pose'
import type { ActorExtra } from './tipos'

const SANA = 'actores/pantalla.glb'
const ROTA = 'actores/pantalla_rota.glb'
/** Speeds in mm a tick: of the hop, lost each tick, too slow to bounce. */
const SALTA = 32
const CAE = 16
const QUIETA = 16
/** The model faces a quarter turn further than its record says. */
const CUARTO = 1024

export class Monitor implements ActorExtra {
  readonly objs: Group[] = []
  private readonly raiz = new Group()
  private readonly pose: Pose
  private readonly reposo: number
  private rota: boolean
  private salta = false
  private vel = 0

  constructor(
    readonly E: ActoresExtra,
    readonly a: Actor,
  ) {
    const [x, y, z] = giroDe(a)
    this.pose = new Pose(v3(lugarDe(a)), [x, y + CUARTO, z])
    this.reposo = this.pose.p.y
    this.rota = num(a, 'b', 0) !== 0
  }

  async iniciar(): Promise<void> {
    const { E, raiz, pose } = this
    raiz.add(await modelo(E, this.rota ? ROTA : SANA))
    pose.mostrar(raiz, 1)
    this.objs.push(E.agregar(raiz))
    E.blanco(this, pose.p.clone(), new Vector3(0.3, 0.4, 0.3), () => this.golpe())
  }

  private golpe(): void {
    if (this.rota) return
    this.rota = this.salta = true
    const { E, a, pose } = this
    E.sonido(SE.PANEL, pose.p)
    // Even if that can't be shown it counts as broken.
    void cambiarModelo(E, this.raiz, ROTA, 'MONITOR1 roto')
    const atras = -(128 + randU(128))
    pose.r[2] = atras
    this.vel = SALTA
    const q = eulerYXZ(atras, pose.r[1] - CUARTO, 0)
    E.chispas(pose.p, 1, q)
    const boca = new Vector3(0, 0, 0.35).applyQuaternion(q).add(pose.p).divideScalar(MM)
    const soplo = () => randU(4) - 2
    E.anime(ANIME_PANEL, { pos: boca.toArray(), speed: [soplo(), soplo(), soplo()] })
    E.proc(procDe(a, 'e'))
  }

  cuadro(): void {
    const { pose } = this
    pose.recordar()
    if (!this.salta) return
    if (pose.p.y < this.reposo) {
      pose.p.y = this.reposo
      this.vel = Math.trunc(-this.vel / 4)
      if (this.vel < QUIETA) {
        this.vel = 0
        this.salta = false
        pose.r[0] = 0
      }
    } else this.vel -= CAE
    pose.p.y += this.vel * MM
  }

  dibujar(): void {
    this.pose.mostrar(this.raiz, this.E.fraccion)
  }
}
