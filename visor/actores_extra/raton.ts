// A shy mouse on a route: it stares at whoever comes near, then runs, and is gone at the route's end.
//
// Options: `-r` number of the route, `-X` its squeak, where another one of the stage has that number.
import { type Object3D, Quaternion, Vector3 } from 'three'
import { todas } from '../comun/sonoras'
import type { Actor, Punto3 } from '../comun/tipos_nivel'
import { MM } from '../comun/unidades'
import type { ActoresExtra } from './actores_extra'
import { MODO, mallaQuads, materialDeConsola, type Quads } from './consola'
import { modelo } from './modelo'
import { eulerYXZ, num, randU } from './opciones'
import { Pose } from './pose'
import { avanzar, mirarA } from './rumbos'
import type { ActorExtra } from './tipos'

export const MODELO_RATON = 'actores/raton.glb'
const MAX_PUNTOS = 31
const SE_CHILLA = 183
const SE_HUSMEA = 29

/** mm: it is frightened, it takes no notice. */
const CERCA = 2000
const LEJOS = 4000
/** mm a tick; the first one where it has fallen through the floor. */
const CAE = 200
const CORRE = 80
/** Ticks for which it stares. */
const MIRA = 40

/**
 * Swing of the body over eight ticks. The values add up to 0, so it sways about its course; times
 * 64, the widest is 128 of 4096, about 11 degrees.
 */
const MUEVE = [0, 1, 2, 1, 0, -1, -2, -1]
/** Half the size of the dark patch under it, mm. */
const SOMBRA = [48, 96] as const

const giro = new Quaternion()
const v = new Vector3()

/**
 * `andar` decides once a tick, in a fixed order: falling, staring, running, and only then how near
 * the player is. It works in mm on `p` and `r`; `pose` takes these over in metres, and `dibujar`
 * shows a state between two ticks. Reaching the last point of the route ends it.
 */
export class Raton implements ActorExtra {
  static readonly efectos = [SE_CHILLA]
  static readonly sonoras = { X: todas }
  readonly objs: Object3D[] = []
  muerto?: boolean
  /** All in mm. */
  private ruta: Vector3[] = []
  private readonly p = new Vector3()
  private readonly orvek = new Vector3()
  private readonly r: Punto3 = [0, 0, 0]
  private sig = 1
  private c = 0
  private mira = -1
  private corre = 0
  private espera = 128 + randU(256)
  private sombra: Quads | null = null
  private readonly pose = new Pose(new Vector3(), [0, 0, 0])

  constructor(
    readonly E: ActoresExtra,
    readonly a: Actor,
  ) {}

  async iniciar(): Promise<void> {
    const { E, a } = this
    const puntos = (await E.ctx.ruta?.(a.mapa, num(a, 'r', 0)).catch(() => [])) ?? []
    // A route that can't be loaded counts as empty, and the mouse never appears. Two points are
    // the least, since it starts at the first and heads for the second.
    if (puntos.length < 2 || puntos.length > MAX_PUNTOS) {
      this.muerto = true
      return
    }
    this.ruta = puntos.map(n => new Vector3(...n.p))
    this.p.copy(this.ruta[0])
    mirarA(this.r, this.p, this.ruta[1])
    const o = await modelo(E, MODELO_RATON)
    o.traverse(m => {
      m.userData.sinColision = true
    })
    this.sombra = mallaQuads(1, materialDeConsola(E.tex('shadow'), MODO.resta, [80, 80, 80], { subir: 4 }))
    this.objs.push(E.agregar(o), E.agregar(this.sombra))
    this.pose.seguir(this.p, this.r)
    // Twice on purpose: the first call leaves the origin as the earlier pose, the second makes
    // both the same, so the mouse doesn't slide in from there.
    this.pose.seguir(this.p, this.r)
    this.dibujar()
  }

  cuadro(): void {
    this.andar()
    if (!this.muerto) this.pose.seguir(this.p, this.r)
  }

  private andar(): void {
    const { E, p, r, orvek } = this
    const j = E.jugador()
    if (j) orvek.copy(j).divideScalar(MM)
    const lejos = j ? orvek.distanceTo(p) : Infinity
    this.c++
    let paso = 0
    if (p.y < -50) paso = CAE
    else if (this.mira >= 0) {
      // The old value is compared, then lowered: the sound comes two ticks before the last one of
      // the stare.
      if (this.mira-- === 2) this.sonar(SE_HUSMEA)
      if (j) mirarA(r, p, orvek)
      // An eighth of a turn off the player. With a player there, the heading has just been set
      // anew, so this doesn't add up.
      r[1] -= 512
      return
    } else if (this.corre > 0) {
      paso = CORRE
      this.corre--
    } else if (lejos < CERCA) {
      E.sonido(num(this.a, 'X', SE_CHILLA))
      this.mira = MIRA
      // Set now but used only after the stare, because `mira` is asked before `corre`.
      this.corre = 25 + randU(32)
    } else if (lejos > LEJOS) {
      if (randU(512) === 0) {
        this.sonar(SE_HUSMEA)
        r[1] += MUEVE[this.c % 8] * 32
      }
      return
    } else {
      // Between 2 and 4 m it waits, then makes a short dash: this tick with a small step, the next
      // few with the full one, through `corre`.
      if (--this.espera >= 0) return
      this.sonar(SE_HUSMEA)
      this.espera = 256 + randU(512)
      this.corre = 2 + randU(4)
      paso = 8 + randU(8)
    }
    this.seguir(paso)
  }

  private sonar(id: number): void {
    this.E.sonido(id, this.p.clone().multiplyScalar(MM))
  }

  private seguir(paso: number): void {
    const { p, r, ruta } = this
    const meta = ruta[this.sig]
    // Nearer than one step, it is put right on the point instead of running past it. The next tick
    // heads for the following one.
    if (meta.distanceTo(p) < paso) {
      p.copy(meta)
      if (++this.sig >= ruta.length) {
        this.E.matar(this)
        return
      }
    } else {
      mirarA(r, p, meta)
      avanzar(p, r, paso)
    }
    r[1] += MUEVE[this.c % 8] * 64
  }

  dibujar(): void {
    const [o] = this.objs
    const { sombra } = this
    this.pose.mostrar(o, this.E.fraccion)
    if (!sombra) return
    // The patch turns only about the upright axis, so it stays flat. Each corner is turned first
    // and moved to where the mouse is shown afterwards; the other way round it would circle the
    // origin. It lies 2 mm above the mouse's own height.
    eulerYXZ(0, this.r[1], 0, giro)
    for (let k = 0; k < 4; k++) {
      v.set((k & 1 ? -1 : 1) * SOMBRA[0] * MM, 2 * MM, (k < 2 ? 1 : -1) * SOMBRA[1] * MM)
      v.applyQuaternion(giro)
        .add(o.position)
        .toArray(sombra.pos, k * 3)
    }
    sombra.mover()
  }
}
