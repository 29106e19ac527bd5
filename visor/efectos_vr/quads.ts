// Loose quads in one geometry, rewritten in place: corners 0 and 1 above, 2 and 3 below.
import {
  BufferAttribute,
  BufferGeometry,
  type Camera,
  DynamicDrawUsage,
  Mesh,
  type Texture,
  Vector3,
} from 'three'
import { muestra } from '../comun/muestras'
import { ANG, MM } from '../comun/unidades'
import { materialConsola } from './material'

export class Quads extends BufferGeometry {
  private readonly pos: BufferAttribute
  private readonly uv: BufferAttribute
  private readonly col: BufferAttribute

  constructor(readonly n: number) {
    super()
    const atributo = (tam: number) => new BufferAttribute(new Float32Array(n * 4 * tam), tam)
    this.pos = atributo(3).setUsage(DynamicDrawUsage)
    this.uv = atributo(2)
    this.col = atributo(3).setUsage(DynamicDrawUsage)
    this.setAttribute('position', this.pos)
    this.setAttribute('uv', this.uv)
    this.setAttribute('col', this.col)
    const indice = new Uint16Array(n * 6)
    for (let i = 0; i < n; i++) {
      const v = i * 4
      indice.set([v, v + 1, v + 2, v + 1, v + 3, v + 2], i * 6)
    }
    this.setIndex(new BufferAttribute(indice, 1))
  }

  /** For all quads: u and v of each corner. */
  textura(uv: readonly number[]): this {
    for (let i = 0; i < this.n; i++) this.uv.array.set(uv, i * 8)
    return this
  }

  esquina(i: number, k: number, x: number, y: number, z: number): void {
    this.pos.setXYZ(i * 4 + k, x, y, z)
  }

  color(i: number, r: number, g: number, b: number): void {
    for (let k = i * 4; k < i * 4 + 4; k++) this.col.setXYZ(k, r, g, b)
  }

  /** Without area it isn't drawn. */
  vaciar(i: number): void {
    this.pos.array.fill(0, i * 12, i * 12 + 12)
  }

  /** A square with half the side `h` that faces the camera. */
  hacia(i: number, c: Vector3, h: number, camara: Camera): void {
    derecha.setFromMatrixColumn(camara.matrixWorld, 0).setLength(h)
    arriba.setFromMatrixColumn(camara.matrixWorld, 1).setLength(h)
    for (let k = 0; k < 4; k++) {
      const r = k & 1 ? 1 : -1
      const u = k < 2 ? 1 : -1
      this.esquina(
        i,
        k,
        c.x + r * derecha.x + u * arriba.x,
        c.y + r * derecha.y + u * arriba.y,
        c.z + r * derecha.z + u * arriba.z,
      )
    }
  }

  /** Once after all quads were rewritten. */
  subir(): void {
    this.pos.needsUpdate = this.col.needsUpdate = true
    this.computeBoundingSphere()
  }
}

const derecha = new Vector3()
const arriba = new Vector3()

export const quads = (n: number): Quads => new Quads(n)

/** The whole picture, upright. */
export const ENTERA = [0, 1, 1, 1, 0, 0, 1, 0] as const

/** The way of a pitch and a yaw in 4096ths of a turn; a negative pitch points up. */
export function direccion(rx: number, ry: number, d: Vector3): Vector3 {
  const llano = Math.cos(rx * ANG)
  return d.set(Math.sin(ry * ANG) * llano, -Math.sin(rx * ANG), Math.cos(ry * ANG) * llano)
}

export type MallaQuads = Mesh<Quads, ReturnType<typeof materialConsola>>

/** Quads in millimetres that light up what lies behind them. */
export function mallaQuads(forma: Quads, textura: Texture | null): MallaQuads {
  const m = new Mesh(forma, materialConsola(textura))
  m.frustumCulled = false
  m.raycast = () => {}
  m.userData.sinColision = true
  return m
}

muestra(() => {
  const m = mallaQuads(quads(1), null)
  m.scale.setScalar(MM)
  return m
})
