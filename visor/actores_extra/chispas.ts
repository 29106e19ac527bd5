// A burst of sparks: short streaks that fly out of a cone, slow down and fall.
import {
  AdditiveBlending,
  BufferAttribute,
  BufferGeometry,
  DynamicDrawUsage,
  LineBasicMaterial,
  LineSegments,
  type Quaternion,
  Vector3,
} from 'three'
import { MM } from '../comun/unidades'
import type { ActoresExtra } from './actores_extra'
import { marcarPropio, soltar } from './consola'
import { SE } from './constantes'
import { eulerYXZ, randS, randU } from './opciones'
import type { Efecto } from './tipos'

const N = 32
const DURA = 32 // ticks
/** mm a tick, every tick: of each streak, and of their common point. */
const CAE = 3
const BAJA = 16

const v = new Vector3()

/** Two ends a streak. */
export function lineas(pos: Float32Array): LineSegments<BufferGeometry, LineBasicMaterial> {
  const g = new BufferGeometry()
  g.setAttribute('position', new BufferAttribute(pos, 3).setUsage(DynamicDrawUsage))
  const m = new LineBasicMaterial({
    blending: AdditiveBlending,
    transparent: true,
    depthWrite: false,
    fog: false,
  })
  m.userData.propio = true
  const l = new LineSegments(g, m)
  l.frustumCulled = false
  marcarPropio(l)
  return l
}

export class Chispas implements Efecto {
  private t = DURA
  private readonly base: Vector3
  /** Three numbers a streak, mm. */
  private readonly vel = new Float32Array(N * 3)
  private readonly cabeza = new Float32Array(N * 3)
  private readonly cola = new Float32Array(N * 3)
  private readonly pos = new Float32Array(N * 6)
  private readonly lineas = lineas(this.pos)

  constructor(E: ActoresExtra, p: Vector3, escala = 1, q?: Quaternion) {
    this.base = p.clone()
    const eje = q ?? eulerYXZ(randU(2048), randU(4096), 0)
    for (let i = 0; i < N; i++) {
      v.set(0, 0, (randU(256) + 64) * escala)
        .applyQuaternion(eulerYXZ(randS(512), randS(512), 0))
        .applyQuaternion(eje)
      v.toArray(this.vel, i * 3)
      v.toArray(this.cabeza, i * 3)
      v.multiplyScalar(0.25).toArray(this.cola, i * 3)
    }
    this.escribir()
    E.agregar(this.lineas)
    E.sonido(SE.CHISPAS, p)
  }

  cuadro(): boolean {
    if (--this.t <= 0) return false
    const { vel, cabeza } = this
    this.cola.set(cabeza)
    for (let i = 0; i < vel.length; i++) {
      cabeza[i] += vel[i]
      vel[i] -= Math.trunc(vel[i] / 4) + (i % 3 === 1 ? CAE : 0)
    }
    this.base.y -= BAJA * MM
    this.escribir()
    return true
  }

  private escribir(): void {
    const b = Math.min(255, 16 * this.t + 50) / 255
    this.lineas.material.color.setRGB(b, b / 2, b / 2)
    for (let i = 0; i < N * 3; i++) {
      const k = Math.floor(i / 3) * 6 + (i % 3)
      const o = this.base.getComponent(i % 3)
      this.pos[k] = o + this.cabeza[i] * MM
      this.pos[k + 3] = o + this.cola[i] * MM
    }
    this.lineas.geometry.attributes.position.needsUpdate = true
  }

  quitar(): void {
    soltar(this.lineas)
  }
}
