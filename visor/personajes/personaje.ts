// The base of every scripted character: somebody with a body, a side and a behaviour of his own, who is no fight.
// Positions are mm, angles 4096ths of a turn, steps 1/30 s.
import { Box3, Mesh, type Object3D, Vector3 } from 'three'
import { mensajeDe, registrarError } from '../comun/registro'
import {
  type ActorJefe,
  ANG,
  aplicarPose,
  cargarModelo,
  difS,
  dir4096,
  esBlanco,
  Jefe,
  type Jefes,
  MM,
  nearExp4P,
  nearTimeP,
} from '../jefes'
import type { ConoRadar } from '../juego'
import type { Sistema } from './sistema'
import type { ContextoPersonajes } from './tipos'

/** 0..2048: how far two directions lie apart. */
export const difAbs = (a: number, b: number): number => Math.abs(difS(a, b))
/** The direction of a vector on the ground. */
export const vecDir = (dx: number, dz: number): number => dir4096(dx, dz)
/** Where a camera looks that is turned by `rot`, as a vector of that length. */
export function dirVec3(rot: { x: number; y: number }, len: number, en = new Vector3()): Vector3 {
  const plano = len * Math.cos(rot.x * ANG)
  const y = rot.y * ANG
  return en.set(
    Math.trunc(plano * Math.sin(y)),
    0 - Math.trunc(len * Math.sin(rot.x * ANG)),
    Math.trunc(plano * Math.cos(y)),
  )
}

const MANO_DERECHA = 4
/** Walls push no further than this, m. */
const RADIO_MAX = 0.45
/** The floor is looked for from this far above the feet, mm. */
const ESCALON = 500
const SIN_DIRECCION = 0xffff
/** Values of `rSphere` that aren't a radius. */
export const SIN_PAREDES = -1
export const SIN_SUELO = -2

const p = new Vector3()

export abstract class Personaje extends Jefe {
  declare readonly ctx: ContextoPersonajes
  override pelea = false
  /** Tells the script's clean-up that he is one of ours. */
  readonly dePersonajes = true
  /** Soldiers' bullets can hit the player's side; those of the player's side hit the enemy's. */
  lado: 'jugador' | 'enemigo' = 'jugador'
  blancoEnemigo = false
  /** Name hash, for those who hear messages. */
  nombre = 0

  /** His way in this step. */
  readonly step = new Vector3()
  /** Radius with which he keeps off the walls; `SIN_PAREDES`: the floor alone holds him; `SIN_SUELO`: nothing does. */
  rSphere = SIN_PAREDES
  /** 1 in a step in which the floor lifted him. */
  grounded: 0 | 1 = 0
  override interpCtrl = 4
  /** `adjust` shows in his pose. */
  adjOn = false
  arma: Object3D | null = null
  /** Half the sides of the box in which soldiers hit him. */
  tamBlanco: [x: number, y: number, z: number] | null = null
  private readonly caja = new Box3()

  // ---- who can be seized says so with these
  capturable?(): boolean
  /** `modo`: one of `CAPTURA`; `dir`: where the player faces. */
  capturar?(modo: number, dir: number): void
  /** Falls with every grab and squeeze. */
  faint = 0
  golpesAgarre = 0
  /** What the radar shows of him. */
  conoRadar?(): ConoRadar | null
  /** In place of `destruir`, when the script does without him. */
  quitar?(): void

  constructor(
    actor: ActorJefe,
    mgr: Jefes,
    readonly sis: Sistema,
  ) {
    super(actor, mgr)
  }

  // ---- the body

  /** Loads body and motions, and what he holds in his right hand. */
  async cargarCon(glb: string, anim: string, arma?: string | null): Promise<void> {
    try {
      await this.cargarCuerpo(glb, anim)
    } catch (e) {
      // Removed while he was on his way: no fault.
      if (!this.vivo) return
      throw e
    }
    if (arma) await this.armarse(arma)
    if (this.vivo) this.sis.personajes.push(this)
  }

  private async armarse(url: string): Promise<void> {
    try {
      const arma = await cargarModelo(this.ctx, url)
      if (!this.vivo) return
      this.huesos[MANO_DERECHA]?.add(arma)
      this.arma = arma
      this.ctx.teñir?.(arma)
      arma.traverse(o => {
        if (o instanceof Mesh) o.castShadow = true
      })
    } catch (e) {
      if (this.vivo) registrarError('personajes', `arma ${url}: ${mensajeDe(e)}`)
    }
  }

  /** The first frame of a motion, at once. */
  pose0(accion: number): void {
    const { motor } = this
    const clip = motor?.clip(accion)
    if (!motor || !clip) return
    motor.rots.forEach((r, j) => {
      for (let e = 0; e < 3; e++) r[e] = clip.rot[j * 3 + e] ?? 0
    })
    motor.altura = clip.altura[0] ?? 0
  }

  override dibujar(): void {
    const { o, mov, motor } = this
    if (!o) return
    const altura = motor?.altura ?? 0
    o.position.set(mov.x, mov.y - altura, mov.z).multiplyScalar(MM)
    o.rotation.y = this.rot * ANG
    if (motor) aplicarPose(this.huesos, this.padres, motor.rots, this.adjOn ? this.adjust : null, altura * MM)
  }

  override destruir(): void {
    const { agarrado } = this.J
    if (agarrado && esBlanco(agarrado) && agarrado.__jefe === this) this.J.agarrado = null
    super.destruir()
    if (this.arma) this.ctx.soltar?.(this.arma)
    const { personajes } = this.sis
    const i = personajes.indexOf(this)
    if (i >= 0) personajes.splice(i, 1)
  }

  // ---- one step

  /** Plays his motion on; its way becomes his. */
  actMotion(): void {
    const { motor, step } = this
    if (!motor) return
    motor.tick()
    const { x, z } = motor.paso
    const sen = Math.sin(this.rot * ANG)
    const cos = Math.cos(this.rot * ANG)
    step.x = Math.trunc(x * cos + z * sen)
    step.z = Math.trunc(z * cos - x * sen)
  }

  /** Walks, keeps off the walls, turns, and stands on the floor. */
  actControl(): void {
    const { mov, step, rSphere, J } = this
    const altura = this.motor?.altura ?? 0
    mov.x += step.x
    mov.z += step.z
    if (rSphere > 0) {
      p.set(mov.x, mov.y - altura, mov.z).multiplyScalar(MM)
      J.chocar(p, Math.min(rSphere * MM, RADIO_MAX))
      mov.x = Math.round(p.x / MM)
      mov.z = Math.round(p.z / MM)
    }
    if (this.interpCtrl === 0) this.rot = nearExp4P(this.rot, this.turn) & 0xfff
    else this.rot = nearTimeP(this.rot, this.turn, this.interpCtrl--) & 0xfff
    if (rSphere < SIN_PAREDES) {
      mov.y += step.y
      return
    }
    // The floor lifts, and never pulls down: falling is his own affair.
    const suelo = J.alturaPiso(mov.x * MM, mov.z * MM, (mov.y - altura + ESCALON) * MM)
    const de = (suelo === null ? this.piso : Math.round(suelo / MM)) + altura
    mov.y += step.y
    this.grounded = de > mov.y ? 1 : 0
    if (this.grounded) mov.y = de
    this.piso = mov.y - altura
  }

  // ---- points and boxes

  puntoHuesoMM(i: number, off?: { x: number; y: number; z: number }, en = new Vector3()): Vector3 {
    return this.puntoHueso(i, off, en).divideScalar(MM)
  }
  ejeHuesoMundo(i: number, eje: Vector3, en = new Vector3()): Vector3 {
    return this.ejeHueso(i, eje, en)
  }
  /** Where soldiers hit him, in metres; null: nowhere. The answer is reused. */
  cajaBlanco(): Box3 | null {
    const { tamBlanco, caja, mov } = this
    if (!tamBlanco) return null
    p.set(...tamBlanco).multiplyScalar(MM)
    caja.min.copy(mov).multiplyScalar(MM)
    caja.max.copy(caja.min).add(p)
    caja.min.sub(p)
    return caja
  }
  /** A soldier's bullet met the box; `pos` in metres. */
  golpeEnemigo(_golpe: { daño: number; pos: Vector3 }): void {}

  // ---- the player

  override orvek(en = new Vector3()): Vector3 {
    return this.sis.orvek(en)
  }
  /** Bits of `PLAYER`. */
  estadoOrvek(): number {
    return this.sis.estadoOrvek()
  }

  // ---- ways through the stage: an address names one zone or two

  v3m(q: Vector3, en = new Vector3()): Vector3 {
    return en.copy(q).multiplyScalar(MM)
  }
  /** `antes`: the address that he had; below 0 none. */
  addr(q: Vector3, antes = -1): number {
    return this.J.direccion(this.v3m(q, p), antes < 0 ? SIN_DIRECCION : antes)
  }
  /** 0 the same, 1 next to it, 2 through a neighbour, 3 out of reach. */
  reachTo(a: number, b: number): number {
    return this.J.alcance(a, b)
  }
  /** The zone to go to next. */
  navigate(a: number, b: number, q: Vector3): number {
    return this.J.navegarDir(a, b, this.v3m(q, p))
  }
  /** Middle of a zone. */
  zona(i: number): Vector3 | null {
    const z = this.J.zonas[i]
    return z ? z.p.clone().divideScalar(MM).round() : null
  }
  insideZone(q: Vector3, i: number): boolean {
    const z = this.J.zonas[i]
    return z !== undefined && this.J.dentroZona(z, this.v3m(q, p))
  }
  /** In steps of 50 mm. */
  zoneDistance(a: number, b: number): number {
    return this.J.distZona(a, b)
  }
  /** A route of the stage's collision file. */
  ruta(r: number): { p: Vector3; cmd: number }[] {
    return (this.J.ctx.hz?.rutas[r]?.puntos ?? []).map(n => ({ p: new Vector3(...n.p), cmd: n.cmd }))
  }

  // ---- the script

  execProc(pid: number, args: readonly number[] = []): boolean {
    return this.sis.proc(pid, args)
  }
  /** The procedure that the i-th value of an option names; −1 when it names none. */
  procDe(letra: string, i = 0): number {
    const v = this.opts[letra]?.[i]
    return typeof v === 'object' && v && 'proc' in v ? v.proc : -1
  }
}
