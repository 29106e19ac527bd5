// What the doll's hair is made of, and what it reads of the doll. Millimetres, 4096ths of a turn, percent.
import type { Object3D } from 'three'
import type { Punto3 } from '../comun/tipos_nivel'

export interface DatosPelo {
  modelo: string
  /** `OSTRELHAIR` is a chain of rings, everything else mixes shapes. */
  tipo: string
  offset: Punto3
  /** Bone from which mixed hair hangs; −1 for the body. */
  hueso: number
  /** For each mesh, the source of each vertex: object × 256 + index. */
  mapa: readonly (readonly number[])[]
  /** x, y, z of the source's vertices at rest. */
  base: readonly number[]
  /** Other shapes of the same vertices. */
  juegos: readonly (readonly number[])[]
  /** Rings: how many, and for each one its count and its vertices. */
  l: readonly number[]
  /** Spheres that push: how many, and for each one bone, x, y, z and radius. */
  h: readonly number[]
}

/** On whose head it grows. */
export interface Portador {
  /** Positions are measured in it. */
  readonly grupo: Object3D
  /** Heading; not wrapped. */
  readonly ctrl: { readonly giro: number }
  /** How far the doll was pushed back in this tick. */
  readonly correccion: readonly [x: number, y: number, z: number]
  readonly huesos: readonly (Object3D | undefined)[]
  /** Number of the pose that plays. */
  readonly poseN: number
}

export interface Pelo {
  /** False: its data don't fit its model, and it never moves. */
  readonly ok: boolean
  /** One tick, when the doll's bones stand where they will be drawn. */
  cuadro(): void
}
