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
  Vector3,
} from 'three'
import { texturaPlasma } from './cinta'

const N = 7

export interface OpcionesArco {
  color?: number
  /** Size of its sparks, and how far it leaves the line; m. */
  tam?: number
  ruido?: number
}

const base = new Vector3()

export class ArcoPlasma {
  private readonly grupo = new Group()
  private readonly puntos = new BufferAttribute(new Float32Array(N * 3), 3)
  private readonly luces: Sprite[]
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
    this.grupo.traverse(o => {
      o.frustumCulled = false
      o.userData.sinColision = o.userData.propio = true
      o.raycast = () => {}
    })
    mundo.add(this.grupo)
  }

  actualizar(a: Vector3, b: Vector3): void {
    const { puntos, luces, tam, ruido } = this
    luces.forEach((s, i) => {
      const e = i === 0 || i === N - 1 ? 0 : ruido
      const azar = () => (Math.random() - 0.5) * 2 * e
      base.lerpVectors(a, b, i / (N - 1))
      s.position.set(base.x + azar(), base.y + azar(), base.z + azar())
      s.scale.setScalar(tam * (0.6 + 0.8 * Math.random()))
      puntos.setXYZ(i, s.position.x, s.position.y, s.position.z)
    })
    puntos.needsUpdate = true
  }

  quitar(): void {
    this.grupo.removeFromParent()
    this.linea.geometry.dispose()
    this.linea.material.dispose()
    this.material.dispose()
  }
}
