// The glowing trail that a blade leaves in the air.
import type { Object3D, Vector3 } from 'three'
import { Cintas } from './cintas'

/** Places that it remembers, and seconds for which each one glows. */
const N = 20
const VIDA = 0.16
/** Of the outer edge, near white, and of the inner one, dark red; they fade with the square of their age. */
const COLOR = { punta: [1, 0.72, 0.34], mano: [0.4, 0.09, 0.01] } as const

export class Estela {
  private readonly cinta: Cintas
  private readonly edad = new Float32Array(N).fill(VIDA)
  private hay = 0

  constructor(mundo: Object3D) {
    this.cinta = new Cintas(mundo, 1, N * 2)
  }

  /** Once in every frame, in seconds; the blade's two ends while it cuts. */
  cuadro(dt: number, mano?: Vector3, punta?: Vector3): void {
    const { edad } = this
    const { pos, color, malla } = this.cinta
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
    malla.visible = this.hay > 1
    if (!malla.visible) return
    for (let i = 0; i < this.hay; i++) {
      const k = (1 - edad[i] / VIDA) ** 2
      const { punta: p, mano: m } = COLOR
      color.setXYZ(i * 2, m[0] * k, m[1] * k, m[2] * k)
      color.setXYZ(i * 2 + 1, p[0] * k, p[1] * k, p[2] * k)
    }
    malla.geometry.setDrawRange(0, (this.hay - 1) * 6)
    pos.needsUpdate = color.needsUpdate = true
  }

  soltar(): void {
    this.cinta.soltar()
  }
}
