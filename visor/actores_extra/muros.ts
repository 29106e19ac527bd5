// Walls that props put into the stage's list: the player walks against them, and shots end there.
import {
  BufferAttribute,
  BufferGeometry,
  DoubleSide,
  type Matrix4,
  Mesh,
  MeshBasicMaterial,
  Vector3,
} from 'three'
import { MM } from '../comun/unidades'
import type { ActoresExtra } from './actores_extra'
import { marcarPropio } from './consola'

/** A wall over a line on the ground: its ends, its foot, its height; metres. */
export type Segmento = readonly [x0: number, z0: number, x1: number, z1: number, y: number, alto: number]

export const invisible = new MeshBasicMaterial({ side: DoubleSide, visible: false })

/** Two triangles a wall. */
export function triangulosDe(segmentos: readonly Segmento[]): Float32Array {
  const pos = new Float32Array(segmentos.length * 18)
  segmentos.forEach(([x0, z0, x1, z1, y, h], i) => {
    pos.set([x0, y, z0, x1, y, z1, x1, y + h, z1, x0, y, z0, x1, y + h, z1, x0, y + h, z0], i * 18)
  })
  return pos
}

/** An invisible mesh for rays, from nine numbers a triangle in metres. */
export function mallaInvisible(pos: Float32Array): Mesh {
  const g = new BufferGeometry()
  g.setAttribute('position', new BufferAttribute(pos, 3))
  const m = new Mesh(g, invisible)
  m.frustumCulled = false
  m.userData.extra = true
  marcarPropio(m)
  return m
}

/** Walls that can be set anew at any time, also in every tick. */
export class ParedSegmentos extends Mesh {
  constructor() {
    super(new BufferGeometry(), invisible)
    this.frustumCulled = false
    this.userData.extra = true
    marcarPropio(this)
    this.poner([])
  }

  poner(segmentos: readonly Segmento[]): void {
    const nueva = triangulosDe(segmentos)
    const { position } = this.geometry.attributes
    if (position?.array.length === nueva.length) {
      position.array.set(nueva)
      position.needsUpdate = true
    } else this.geometry.setAttribute('position', new BufferAttribute(nueva, 3))
    this.geometry.computeBoundingSphere()
    this.geometry.computeBoundingBox()
  }
}

export const paredSegmentos = (): ParedSegmentos => new ParedSegmentos()

const a = new Vector3()
const b = new Vector3()

/** The wall between two points in mm, as high as they differ; `marco` places them, in metres. */
export function segmento(p: readonly number[], q: readonly number[], marco?: Matrix4): Segmento {
  a.fromArray(p).multiplyScalar(MM)
  b.fromArray(q).multiplyScalar(MM)
  if (marco) {
    a.applyMatrix4(marco)
    b.applyMatrix4(marco)
  }
  return [a.x, a.z, b.x, b.z, Math.min(a.y, b.y), Math.abs(a.y - b.y)]
}

/** Puts a wall into the stage's list, or takes it out. */
export function ponerPared(E: ActoresExtra, m: Mesh, si: boolean): void {
  const { paredes } = E.din
  if (!paredes || paredes.includes(m) === si) return
  for (const lista of [paredes, E.muros]) {
    if (si) lista.push(m)
    else lista.splice(lista.indexOf(m), 1)
  }
  E.din.alCambiarParedes?.()
}
