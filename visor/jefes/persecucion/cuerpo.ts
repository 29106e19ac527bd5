// The body of somebody who takes part in a chase: a copy of a model, moved by whole steps.
import { Group, Mesh, type Object3D, Vector3 } from 'three'
import type { ConjuntoAnim } from '../../anim'
import { aplicarPose } from '../cuerpo'
import { Motor } from '../motor'
import { type Giro, MM } from '../numeros'
import { MJ, type V, V3 } from './numeros'
import type { Recursos } from './recursos'

const MAX_HUESOS = 24
const CERO: Readonly<V> = V3()
const punto = new Vector3()

export class Cuerpo {
  /** What its owner moves. */
  readonly raiz = new Group()
  readonly o: Object3D | null
  readonly datos: ConjuntoAnim | null
  readonly huesos: Object3D[] = []
  /** Each bone's parent by number; −1 none. */
  readonly padres: number[] = []
  readonly motor: Motor | null = null
  readonly adjust: Giro[] = []
  accion = -1

  constructor(rec: Recursos, modelo: string, anim: string | null, padre: Object3D | null) {
    this.raiz.name = `jeep_${modelo}`
    padre?.add(this.raiz)
    this.o = rec.nuevo(modelo)
    this.datos = anim === null ? null : rec.anim(anim)
    if (!this.o) return
    this.raiz.add(this.o)
    this.o.traverse(m => {
      if (m instanceof Mesh) m.castShadow = true
    })
    for (let i = 0; i < MAX_HUESOS; i++) {
      const h = this.o.getObjectByName(`hueso_${i}`)
      if (!h) break
      this.huesos.push(h)
      this.padres.push(Number(/^hueso_(\d+)$/.exec(h.parent?.name ?? '')?.[1] ?? -1))
    }
    if (!this.datos) return
    const n = this.datos.huesos
    this.motor = new Motor(this.datos, n)
    this.adjust = Array.from({ length: n }, (): Giro => [0, 0, 0])
  }

  /** Starts a motion, blended over `interp` + 1 steps. */
  config(a: number, interp = 4): void {
    this.accion = a
    this.motor?.accion(a, interp)
  }
  get isEnd(): number {
    return this.motor?.isEnd ?? 1
  }
  /** Of the hip, in the model's own mm. */
  get altura(): number {
    return this.motor?.altura ?? 0
  }
  tick(): void {
    this.motor?.tick()
  }
  pose(): void {
    const { motor, huesos } = this
    if (motor && huesos.length) aplicarPose(huesos, this.padres, motor.rots, this.adjust, motor.altura * MM)
  }

  /** A place on a bone in the scene; `off` in the model's own mm. */
  punto(i: number, off: V = CERO, en = new Vector3()): Vector3 {
    const h = this.huesos[i]
    if (!h) return this.raiz.getWorldPosition(en)
    this.raiz.updateWorldMatrix(true, true)
    return en.set(off.x, off.y, off.z).multiplyScalar(MM).applyMatrix4(h.matrixWorld)
  }
  /** The same in the chase. */
  puntoMundo(i: number, off: V = CERO): V {
    const { x, y, z } = this.punto(i, off, punto)
    return V3(Math.round(x / MJ), Math.round(y / MJ), Math.round(z / MJ))
  }

  visible(si: boolean): void {
    this.raiz.visible = si
  }
  destruir(): void {
    this.raiz.removeFromParent()
  }
}
