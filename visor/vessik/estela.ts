// The glowing trail that a blade leaves in the air.
import {
  AdditiveBlending,
  BufferAttribute,
  BufferGeometry,
  DoubleSide,
  DynamicDrawUsage,
  Mesh,
  MeshBasicMaterial,
  type Object3D,
  type Vector3,
} from 'three'

/** Places that it remembers, and seconds for which each one glows. */
const N = 20
const VIDA = 0.16
/** Of the outer edge, near white, and of the inner one, dark red; they fade with the square of their age. */
const COLOR = { punta: [1, 0.72, 0.34], mano: [0.4, 0.09, 0.01] } as const

export class Estela {
  private readonly malla: Mesh<BufferGeometry, MeshBasicMaterial>
  private readonly pos = new BufferAttribute(new Float32Array(N * 6), 3).setUsage(DynamicDrawUsage)
  private readonly color = new BufferAttribute(new Float32Array(N * 6), 3).setUsage(DynamicDrawUsage)
  private readonly edad = new Float32Array(N).fill(VIDA)
  private hay = 0

  constructor(mundo: Object3D) {
    const geo = new BufferGeometry()
    geo.setAttribute('position', this.pos)
    geo.setAttribute('color', this.color)
    const indices: number[] = []
    for (let i = 0; i + 1 < N; i++) {
      const v = i * 2
      indices.push(v, v + 1, v + 2, v + 1, v + 3, v + 2)
    }
    geo.setIndex(indices)
    this.malla = new Mesh(
      geo,
      new MeshBasicMaterial({
        vertexColors: true,
        blending: AdditiveBlending,
        transparent: true,
        depthWrite: false,
        fog: false,
        side: DoubleSide,
        forceSinglePass: true,
      }),
    )
    this.malla.frustumCulled = this.malla.visible = false
    this.malla.userData.propio = this.malla.userData.sinColision = true
    this.malla.raycast = () => {}
    mundo.add(this.malla)
  }

  /** Once in every frame, in seconds; the blade's two ends while it cuts. */
  cuadro(dt: number, mano?: Vector3, punta?: Vector3): void {
    const { edad, pos, color } = this
    for (let i = 0; i < this.hay; i++) edad[i] += dt
    while (this.hay > 0 && edad[this.hay - 1] >= VIDA) this.hay--
    if (mano && punta) {
      // The newest comes first.
      pos.array.copyWithin(6, 0, (N - 1) * 6)
      edad.copyWithin(1, 0, N - 1)
      edad[0] = 0
      pos.setXYZ(0, mano.x, mano.y, mano.z)
      pos.setXYZ(1, punta.x, punta.y, punta.z)
      this.hay = Math.min(N, this.hay + 1)
    }
    this.malla.visible = this.hay > 1
    if (!this.malla.visible) return
    for (let i = 0; i < this.hay; i++) {
      const k = (1 - edad[i] / VIDA) ** 2
      const { punta: p, mano: m } = COLOR
      color.setXYZ(i * 2, m[0] * k, m[1] * k, m[2] * k)
      color.setXYZ(i * 2 + 1, p[0] * k, p[1] * k, p[2] * k)
    }
    this.malla.geometry.setDrawRange(0, (this.hay - 1) * 6)
    pos.needsUpdate = color.needsUpdate = true
  }

  soltar(): void {
    this.malla.removeFromParent()
    this.malla.geometry.dispose()
    this.malla.material.dispose()
  }
}
