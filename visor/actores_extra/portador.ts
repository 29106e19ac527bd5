// A pack rat: it roams a route with something of the player's in its mouth, and drops it when it has been scared
// often enough.
//
// Options: `-r` its route, `-s` how fast it runs, mm a tick, `-f` scares until it lets go, `-h` what lays the thing
// down.
import { Vector3 } from 'three'
import type { Punto3 } from '../comun/tipos_nivel'
import type { ActoresExtra } from './actores_extra'
import { modelo } from './modelo'
import { num, procDe } from './opciones'
import { Pose } from './pose'
import { MODELO_RATON } from './raton'
import { avanzar, mirarA } from './rumbos'
import type { ActorExtra } from './tipos'

export const SE_CHILLA = 183
/** Who comes nearer than this scares it, m; and it takes this long to be scared again, ticks. */
const SUSTO = 1.6
const DESCANSO = 45
/** Half its size for shots, m; and how much bigger than a mouse it is. */
const MEDIO = 0.15
const TALLA = 1.8
/** Ticks for which it stays at a point of its route when nobody hunts it. */
const PARADA = 60
/** Height handed to the script, mm. */
const ALTO = 500

export class Portador {
  /** It has dropped the thing and reached a point where it can hide. */
  fin = false
  /** All in mm. */
  private ruta: Vector3[] = []
  private readonly p = new Vector3()
  private readonly r: Punto3 = [0, 0, 0]
  private sig = 1
  private sustos: number
  private descanso = 0
  private espera = PARADA
  private readonly vel: number
  private readonly centro = new Vector3()
  private readonly pose = new Pose(new Vector3(), [0, 0, 0])

  /** `dueño`: the prop whose objects and targets are its own. */
  constructor(
    private readonly E: ActoresExtra,
    private readonly dueño: ActorExtra,
  ) {
    this.vel = num(dueño.a, 's', 100)
    this.sustos = Math.max(1, num(dueño.a, 'f', 3))
  }

  /** False without a way to go. */
  async iniciar(): Promise<boolean> {
    const { E, dueño } = this
    const puntos = (await E.ctx.ruta?.(dueño.a.mapa, num(dueño.a, 'r', 0)).catch(() => [])) ?? []
    if (puntos.length < 2) return false
    this.ruta = puntos.map(n => new Vector3(...n.p))
    this.p.copy(this.ruta[0])
    const o = await modelo(E, MODELO_RATON).catch(() => null)
    if (!o) return false
    o.scale.multiplyScalar(TALLA)
    o.traverse(m => {
      m.userData.sinColision = true
    })
    dueño.objs.push(E.agregar(o))
    this.colocar()
    E.blanco(dueño, this.centro, new Vector3(MEDIO, MEDIO, MEDIO), () => this.asustar())
    return true
  }

  private asustar(): void {
    if (this.descanso > 0 || this.sustos <= 0) return
    const { E, p } = this
    this.descanso = DESCANSO
    this.espera = 0
    E.sonido(SE_CHILLA, this.centro)
    if (--this.sustos === 0) E.proc(procDe(this.dueño.a, 'h'), [...p.toArray().map(Math.round), ALTO])
  }

  cuadro(): void {
    const j = this.E.jugador()
    if (this.descanso > 0) this.descanso--
    else if (j && j.distanceTo(this.centro) < SUSTO) this.asustar()
    if (this.espera > 0) this.espera--
    else this.correr()
    this.colocar()
  }

  private correr(): void {
    const { p, r, ruta, vel } = this
    const meta = ruta[this.sig]
    if (meta.distanceTo(p) > vel) {
      mirarA(r, p, meta)
      avanzar(p, r, vel)
      return
    }
    p.copy(meta)
    this.sig = (this.sig + 1) % ruta.length
    this.fin = this.sustos <= 0
    if (this.descanso === 0) this.espera = PARADA
  }

  private colocar(): void {
    this.pose.seguir(this.p, this.r)
    this.centro.copy(this.pose.p)
  }

  dibujar(): void {
    this.pose.mostrar(this.dueño.objs[0], this.E.fraccion)
  }
}
