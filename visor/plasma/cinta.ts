// The ribbon that electric arcs are drawn with: 16 quads through 17 points about a line. Points are given by their
// turn about the line, their way along it and their distance from it; how those change, each kind of arc says itself.
import {
  AdditiveBlending,
  BufferAttribute,
  BufferGeometry,
  DoubleSide,
  DynamicDrawUsage,
  Mesh,
  MeshBasicMaterial,
  type Object3D,
  Quaternion,
  type Texture,
  Vector3,
} from 'three'
import { texturaCompartida } from '../compartidos'
import type { Punto3 } from '../comun/tipos_nivel'
import { ANG, MM } from '../comun/unidades'

export const N = 16
/** The points that move by themselves, but for the ends; those between follow them. */
export const CLAVES = [4, 8, 12] as const

/** One picture for all arcs, read when the first one is made. */
export const texturaPlasma = (): Texture => texturaCompartida('assets/personajes/plasma.png')

export interface Control {
  /** 4096ths of a turn. */
  giro: number
  /** 4096 is the whole length. */
  largo: number
  /** In the unit of the arc's kind. */
  radio: number
}

/** Corners of each quad's two triangles, as points of the ribbon: `1` the next one, `2` the other edge. */
const ESQUINAS = [0, 1, 2, 1, 3, 2] as const
const UV = [0, 1, 1, 1, 0, 0, 1, 1, 1, 0, 0, 0]

const giro = new Quaternion()
const v = new Vector3()
const eje = new Vector3(1, 0, 0)
const ARRIBA = new Vector3(0, 1, 0)

export class Cinta extends Mesh<BufferGeometry, MeshBasicMaterial> {
  readonly controles = Array.from({ length: N + 1 }, (): Control => ({ giro: 0, largo: 0, radio: 0 }))
  private readonly puntos = new Float32Array((N + 1) * 3)
  private readonly pos = new BufferAttribute(new Float32Array(N * 18), 3).setUsage(DynamicDrawUsage)

  /** `luz`: plain factors of the picture. */
  constructor(mundo: Object3D, luz: Punto3) {
    const uv = new Float32Array(N * 12)
    for (let i = 0; i < N; i++) uv.set(UV, i * 12)
    const material = new MeshBasicMaterial({
      map: texturaPlasma(),
      blending: AdditiveBlending,
      transparent: true,
      depthWrite: false,
      fog: false,
      side: DoubleSide,
      forceSinglePass: true,
    })
    material.color.setRGB(...luz)
    super(new BufferGeometry(), material)
    this.geometry.setAttribute('position', this.pos)
    this.geometry.setAttribute('uv', new BufferAttribute(uv, 2))
    this.frustumCulled = false
    this.visible = false
    this.userData.propio = this.userData.sinColision = true
    this.raycast = () => {}
    this.controles[N].largo = 4096
    mundo.add(this)
  }

  /**
   * Places the points about the line from `a` in the direction of the two angles. `y` and `z`: millimetres that a
   * control's way and distance stand for.
   */
  tender(
    a: Punto3,
    inclina: number,
    rumbo: number,
    y: (c: Control) => number,
    z: (c: Control) => number,
  ): void {
    giro.setFromAxisAngle(ARRIBA, rumbo * ANG)
    giro.multiply(otro.setFromAxisAngle(eje, inclina * ANG))
    for (let i = 0; i <= N; i++) {
      const c = this.controles[i]
      const r = z(c)
      v.set(Math.sin(c.giro * ANG) * r, y(c), Math.cos(c.giro * ANG) * r).applyQuaternion(giro)
      for (let e = 0; e < 3; e++) this.puntos[i * 3 + e] = Math.trunc(a[e] + v.getComponent(e))
    }
  }

  /** `o`: from one edge of the ribbon to the other, mm. */
  escribir(o: Punto3): void {
    const { puntos, pos } = this
    for (let i = 0; i < N; i++)
      for (let k = 0; k < ESQUINAS.length; k++) {
        const c = ESQUINAS[k]
        const de = (i + (c & 1)) * 3
        const borde = c & 2 ? 1 : 0
        pos.setXYZ(
          i * 6 + k,
          (puntos[de] + o[0] * borde) * MM,
          (puntos[de + 1] + o[1] * borde) * MM,
          (puntos[de + 2] + o[2] * borde) * MM,
        )
      }
    pos.needsUpdate = true
    this.visible = true
  }

  quitar(): void {
    if (!this.parent) return
    this.removeFromParent()
    this.geometry.dispose()
    this.material.dispose()
  }
}

const otro = new Quaternion()

/** Fills in the points between those that move: first every second one, then the rest. */
export function interpolar(c: readonly Control[], medio: (m: Control, a: Control, b: Control) => void): void {
  for (const paso of [2, 1]) for (let i = paso; i < N; i += 2 * paso) medio(c[i], c[i - paso], c[i + paso])
}
