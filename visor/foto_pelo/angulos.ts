// Angles in 4096ths of a turn, and rotations that turn about y first, then x, then z.
import { Euler, type Matrix3, Matrix4, type Object3D, type Vector3 } from 'three'
import { ANG, MM } from '../comun/unidades'

export const CUARTO = 0x400
export const MEDIA = 0x800

export const envolver = (v: number): number => v & 0xfff

/** −2047 to 2048. */
export function conSigno(v: number): number {
  const w = v & 0xfff
  return w > MEDIA ? w - 4096 : w
}

export const diferencia = (de: number, a: number): number => conSigno(a - de)
export const distancia = (de: number, a: number): number => Math.abs(conSigno(a - de))
export const arcoTangente = (y: number, x: number): number => envolver(Math.round(Math.atan2(y, x) / ANG))

export const acercar = (v: number, a: number, paso: number): number =>
  Math.abs(a - v) <= paso ? a : v + Math.sign(a - v) * paso

/** The short way round; not wrapped. */
export function acercarAngulo(v: number, a: number, paso: number): number {
  const d = diferencia(v, a)
  return Math.abs(d) <= paso ? v + d : v + Math.sign(d) * paso
}

export interface Angulos {
  x: number
  y: number
  z: number
}

/** Below it the rotation looks straight up or down, and y and z can't be told apart. */
const LLANO = 0x80

/** The same rotation by other angles. */
export function otraLectura(a: Angulos): void {
  a.x = envolver(MEDIA - a.x)
  a.y = envolver(a.y + MEDIA)
  a.z = envolver(a.z + MEDIA)
}

/** Of the two readings the one that rolls less. */
export function angulosYXZ({ elements: e }: Matrix3, a: Angulos): Angulos {
  // Columns first: row 1 of column 2 is e[7].
  const i1 = -e[7] * 4096
  const i2 = Math.sqrt(Math.max(0, 4096 ** 2 - i1 ** 2))
  if (i2 < LLANO) {
    a.x = i1 <= 0 ? 0xc00 : 0x400
    a.y = arcoTangente(-e[2], e[0])
    a.z = 0
  } else {
    a.x = arcoTangente(i1, i2)
    a.y = arcoTangente(e[6], e[8])
    a.z = arcoTangente(e[1], e[4])
  }
  if (Math.abs(conSigno(a.z)) > CUARTO) otraLectura(a)
  return a
}

const euler = new Euler()
const cuatro = new Matrix4()

export const rotYXZ = (x: number, y: number, z: number, m: Matrix3): Matrix3 =>
  m.setFromMatrix4(cuatro.makeRotationFromEuler(euler.set(x * ANG, y * ANG, z * ANG, 'YXZ')))

/** By the rotation the other way round. */
export function porInversa(v: Vector3, { elements: e }: Matrix3): Vector3 {
  const { x, y, z } = v
  return v.set(e[0] * x + e[1] * y + e[2] * z, e[3] * x + e[4] * y + e[5] * z, e[6] * x + e[7] * y + e[8] * z)
}

/** Where an object stands in the group: its rotation, and its place in mm. */
export function enGrupo(o: Object3D, grupo: Object3D, giro: Matrix3, lugar: Vector3): void {
  cuatro.copy(grupo.matrixWorld).invert().multiply(o.matrixWorld)
  giro.setFromMatrix4(cuatro)
  lugar.setFromMatrixPosition(cuatro).divideScalar(MM)
}

/**
 * A head that leans back over the top reads as one that has turned round. Takes the other reading when the turn is one
 * that the doll as a whole hasn't made.
 */
export function seguirLectura(a: Angulos, antes: number, rumbo: number, rumboAntes: number): void {
  const SALTO = 0x600
  if (distancia(a.y, antes) <= SALTO) return
  if (distancia(rumbo, rumboAntes) < 0x3ff || distancia(a.y, rumbo) > SALTO) otraLectura(a)
}

/** The mean of the last eight movements. */
export class Historia {
  private readonly v = new Float64Array(8)
  private i = 0

  anotar(n: number): void {
    this.v[this.i] = n
    this.i = (this.i + 1) % this.v.length
  }

  /** Their sum through `entre`, without its fraction. */
  media(entre: number): number {
    let s = 0
    for (const n of this.v) s += n
    return Math.trunc(s / entre)
  }
}
