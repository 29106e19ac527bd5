// A glow between two points of a body, in metres: whoever shows it moves it in every frame.
import {
  AdditiveBlending,
  BufferAttribute,
  BufferGeometry,
  Group,
  Line,
  LineBasicMaterial,
  type Object3D,
  Sprite,
  SpriteMaterial,
  type Vector3,
} from 'three'
import { texturaPlasma } from './cinta'

/**
 * Sparks, and equally corners of the line: both ends and five between.
 */
const N = 7

export interface OpcionesArco {
  color?: number
  /** Size of its sparks, and how far it leaves the line; m. */
  tam?: number
  ruido?: number
}

/** Up to `e` to either side. */
const azar = (e: number) => (Math.random() - 0.5) * 2 * e

/**
 * Seven sparks strung on a line, scattered afresh by each `actualizar`. Until its first call all
 * points lie at the origin of `mundo`.
 */
export class ArcoPlasma {
  private readonly grupo = new Group()
  private readonly puntos = new BufferAttribute(new Float32Array(N * 3), 3)
  private readonly luces: Sprite[]
  /**
   * One for all the sparks, so `quitar` disposes of it once.
   */
  private readonly material: SpriteMaterial
  private readonly linea: Line<BufferGeometry, LineBasicMaterial>
  private readonly tam: number
  private readonly ruido: number

  constructor(mundo: Object3D, { color = 0x9696fa, tam = 0.09, ruido = 0.05 }: OpcionesArco = {}) {
    this.tam = tam
    this.ruido = ruido
    const luz = { color, blending: AdditiveBlending, transparent: true, depthWrite: false, fog: false }
    this.material = new SpriteMaterial({ ...luz, map: texturaPlasma() })
    this.luces = Array.from({ length: N }, () => new Sprite(this.material))
    const g = new BufferGeometry().setAttribute('position', this.puntos)
    this.linea = new Line(g, new LineBasicMaterial(luz))
    this.grupo.add(...this.luces, this.linea)
    // The points move without new bounds being worked out, so culling by old ones could hide the
    // arc. Rays pass through it too.
    this.grupo.traverse(o => {
      o.frustumCulled = false
      o.userData.sinColision = o.userData.propio = true
      o.raycast = () => {}
    })
    mundo.add(this.grupo)
  }

  actualizar(a: Vector3, b: Vector3): void {
    const { puntos, luces, tam, ruido } = this
    for (let i = 0; i < N; i++) {
      const { position: p, scale } = luces[i]
      p.lerpVectors(a, b, i / (N - 1))
      // The ends stay exactly on `a` and `b`; only the inner points stray, up to `ruido` along
      // each axis.
      if (i > 0 && i < N - 1) p.set(p.x + azar(ruido), p.y + azar(ruido), p.z + azar(ruido))
      // Between 0.6 and 1.4 times `tam`: 0.054 to 0.126 m by default.
      scale.setScalar(tam * (0.6 + 0.8 * Math.random()))
      puntos.setXYZ(i, p.x, p.y, p.z)
    }
    puntos.needsUpdate = true
  }

  /**
   * Frees what this arc made itself. The picture stays, because other arcs share it.
   */
  quitar(): void {
    this.grupo.removeFromParent()
    this.linea.geometry.dispose()
    this.linea.material.dispose()
    this.material.dispose()
  }
}
