// Drums that blow up. One of them burns for a moment, flies, and comes to rest as a wreck; the other is gone at
// once. Their blasts set off whatever prop stands near, other drums among them.
//
// Options: `-e` procedure run when it blows up, `-f` speed with which it flies off, mm a tick (`DRUMCAN`);
// `-m` id of its model (`DRUMCAN2`).
import { Group, Matrix4, type Object3D, Quaternion, Vector3 } from 'three'
import type { Actor, Punto3 } from '../comun/tipos_nivel'
import { MM } from '../comun/unidades'
import { cajaPropia } from '../dinamicos'
import type { ActoresExtra } from './actores_extra'
import { GOLPE, MSG } from './constantes'
import { DAÑO } from './golpes'
import { cambiarModelo, modelo } from './modelo'
import { type ParedSegmentos, paredSegmentos, ponerPared, segmento } from './muros'
import { eulerYXZ, giroDe, lista, lugarDe, procDe, randS, randU, v3 } from './opciones'
import { Pose } from './pose'
import { modeloDeNivel } from './rompible'
import type { ActorExtra, Blanco } from './tipos'

const VITAL = 150
/** Last tick of the fire. */
const ARDE = 7
const EXPLOTADO = 8
/** mm a tick: lost each tick, too slow to bounce. */
const CAE = 20

/** Corners x, z of the wall round a drum that stands, mm. */
const DRUM_OCT = [
  [-500, -250],
  [-250, -500],
  [250, -500],
  [500, -250],
  [500, 250],
  [250, 500],
  [-250, 500],
  [-500, 250],
] as const
/** Corners of the walls that a flying or lying one takes along, mm. */
const DRUM_ACOSTADO = [
  [-250, -500, -250],
  [250, 500, -250],
  [-250, -500, 250],
  [250, 500, 250],
] as const

const siguiente = <T>(l: readonly T[], i: number): T => l[(i + 1) % l.length]

const UNO = new Vector3(1, 1, 1)
const marco = new Matrix4()
const giro = new Quaternion()

export class Tambor implements ActorExtra {
  readonly objs: Object3D[] = []
  blancos?: Blanco[]
  muerto?: boolean
  /** 0 whole, 1 to 7 burning, 8 has blown up. */
  private estado = 0
  private vital = VITAL
  private readonly raiz = new Group()
  private readonly pose: Pose
  /** How far the model reaches below its own point, m. */
  private abajo = 0
  private vuela = false
  private rebotes = 0
  private vel: Punto3 = [0, 0, 0]
  private gira: Punto3 = [0, 0, 0]
  private readonly parado = paredSegmentos()
  private acostado: ParedSegmentos | null = null

  constructor(
    readonly E: ActoresExtra,
    readonly a: Actor,
  ) {
    this.pose = new Pose(v3(lugarDe(a)), [...giroDe(a)])
  }

  async iniciar(): Promise<void> {
    const { E, raiz, pose, parado } = this
    const o = await modelo(E, 'actores/tambor.glb')
    const { min, max } = cajaPropia(o)
    this.abajo = -min.y
    raiz.add(o)
    pose.p.y += this.abajo
    pose.recordar()
    pose.mostrar(raiz, 1)
    raiz.updateMatrixWorld()
    const [y0, y1] = [min.y / MM, max.y / MM]
    parado.poner(
      DRUM_OCT.map(([x, z], i) => {
        const [sx, sz] = siguiente(DRUM_OCT, i)
        return segmento([x, y0, z], [sx, y1, sz], raiz.matrixWorld)
      }),
    )
    this.objs.push(E.agregar(raiz), E.agregar(parado))
    ponerPared(E, parado, true)
    E.blanco(this, pose.p, new Vector3(0.55, (max.y - min.y) / 2 + 0.01, 0.55), (modo, _d, _p, daño) =>
      this.golpe(modo, daño),
    )
  }

  homing(): Vector3 | null {
    return this.estado === 0 ? this.pose.p.clone() : null
  }

  private golpe(modo: number, daño: number = DAÑO.bala): void {
    if (this.estado !== 0) return
    if (modo === GOLPE.bala) this.vital -= daño
    if (this.vital >= 0 && modo !== GOLPE.explosion) return
    this.estado = 1
    for (const b of this.blancos ?? []) this.E.matarBlanco(b)
  }

  cuadro(): void {
    this.pose.recordar()
    if (this.estado > 0 && this.estado < ARDE) this.estado++
    else if (this.estado === ARDE) this.explotar()
    else if (this.vuela) this.volar()
  }

  private explotar(): void {
    const { E, a, pose, parado } = this
    this.estado = EXPLOTADO
    ponerPared(E, parado, false)
    const f = lista(a, 'f')
    this.vel = f.length >= 3 ? [f[0], f[1], f[2]] : [randS(128), 150 + randU(128), randS(128)]
    this.gira = [0, randS(128), randS(128)]
    this.vuela = true
    E.proc(procDe(a, 'e'))
    E.explotar(pose.p.clone())
    // Its own procedure may have taken it away.
    if (this.muerto) return
    this.acostado = E.agregar(paredSegmentos())
    this.objs.push(this.acostado)
    ponerPared(E, this.acostado, true)
    void this.romper()
  }

  private async romper(): Promise<void> {
    const { E, raiz, pose } = this
    const o = await cambiarModelo(E, raiz, 'actores/tambor_roto.glb', 'tambor roto')
    if (!o) return
    const abajo = -cajaPropia(o).min.y
    pose.p.y += abajo - this.abajo
    pose.recordar()
    this.abajo = abajo
    E.ctx.alCambiar?.()
  }

  private volar(): void {
    const { E, pose, vel, abajo } = this
    const { p, r } = pose
    for (let i = 0; i < 3; i++) r[i] += this.gira[i]
    const piso = E.piso(p, 0.3) ?? p.y - abajo
    if (p.y - abajo <= piso + MM && vel[1] < 0) {
      this.rebotes++
      this.vel = [Math.trunc(vel[0] / 2), Math.trunc(-vel[1] / 2), Math.trunc(vel[2] / 2)]
      if (this.vel[1] < CAE) this.vuela = false
    }
    this.vel[1] -= CAE
    // As a signed word of 16 bits.
    if (this.rebotes > 2) r[2] = (r[2] << 16) >> 16 > 2047 ? 3072 : 1024
    p.x += this.vel[0] * MM
    p.z += this.vel[2] * MM
    p.y = Math.max(p.y + this.vel[1] * MM, piso + abajo)
    if (!this.vuela) this.vel = [0, 0, 0]
    marco.compose(p, eulerYXZ(0, r[1], 0, giro), UNO)
    this.acostado?.poner(DRUM_ACOSTADO.map((q, i) => segmento(q, siguiente(DRUM_ACOSTADO, i), marco)))
  }

  dibujar(): void {
    this.pose.mostrar(this.raiz, this.E.fraccion)
  }

  morir(): void {
    const { E, parado, acostado } = this
    for (const o of this.objs) o.removeFromParent()
    ponerPared(E, parado, false)
    if (acostado) ponerPared(E, acostado, false)
  }
}

/** Damage that doesn't set it off. */
const AGUANTA = 20
/** Where its two blasts begin, mm in the model's own frame. */
const BOCAS: readonly Punto3[] = [
  [-875, 1000, 0],
  [875, 1000, 0],
]

export class Tambor2 implements ActorExtra {
  readonly objs: Object3D[] = []
  private reventado = false

  constructor(
    readonly E: ActoresExtra,
    readonly a: Actor,
  ) {}

  async iniciar(): Promise<void> {
    const { E, a } = this
    const ruta = a.modelo ?? modeloDeNivel(E, a, a.opts.m?.[0] ?? 0)
    if (!ruta) throw new Error('no model')
    const o = await modelo(E, ruta)
    const caja = cajaPropia(o)
    o.position.copy(v3(lugarDe(a)))
    eulerYXZ(...giroDe(a), o.quaternion)
    o.userData.actor = a
    this.objs.push(E.agregar(o))
    const medio = caja.getSize(new Vector3())
    for (let i = 0; i < 3; i++) medio.setComponent(i, Math.trunc(medio.getComponent(i) / MM / 4) * MM)
    const centro = o.position.clone().setY(o.position.y - caja.min.y)
    E.blanco(this, centro, medio, (modo, _d, _p, daño = DAÑO.bala) => {
      if (modo === GOLPE.explosion || daño > AGUANTA) this.explotar()
    })
  }

  mensaje(h: number): void {
    if (h === MSG.ROMPE) this.explotar()
  }

  private explotar(): void {
    if (this.reventado) return
    this.reventado = true
    const { E, a, objs } = this
    E.proc(procDe(a, 'e'))
    objs[0].updateWorldMatrix(true, false)
    const marco = objs[0].matrixWorld.clone()
    for (const b of BOCAS) E.explotar(v3(b).applyMatrix4(marco))
    E.matar(this)
  }

  morir(): void {
    for (const o of this.objs) o.removeFromParent()
    this.E.ctx.alCambiar?.()
  }
}
