// The prints of a case: what each suspect's boots leave where the floor takes them, and the trails that were there
// before the player came.
import {
  type Box3,
  Color,
  type InstancedMesh,
  Matrix4,
  type Object3D,
  Quaternion,
  SRGBColorSpace,
  Vector3,
} from 'three'
import { mallaHuellas } from '../juego'

/** A pair of boots: how dark their prints are (0..1), and how wide beside a common one. */
export interface Suela {
  oscura: number
  ancha: number
}
export const SUELA: Suela = { oscura: 0.35, ancha: 1 }

/** Trails stay. Of each walker's prints only the last are seen: a round walked again and again would turn black. */
const MAX_RASTRO = 320
const CAMINADAS = 14
/** From the middle of the body to each foot, and above the floor; m. */
const PIE = { lado: 0.1, alto: 0.012 } as const
/** Boots of grown men, seen from above as well. */
const TALLA = 1.6

const marco = new Matrix4()
const donde = new Vector3()
const giro = new Quaternion()
const escala = new Vector3()
const ARRIBA = new Vector3(0, 1, 0)
const color = new Color()
const punto = new Vector3()

export class HuellasCaso {
  private readonly malla: InstancedMesh
  private fijas = 0
  /** How many each walker has left. */
  private readonly dadas: number[]

  /** For so many walkers. `zonas`: where the floor takes prints; without any it does everywhere. */
  constructor(
    grupo: Object3D,
    cuantos: number,
    private readonly zonas: readonly Box3[],
  ) {
    this.malla = mallaHuellas(MAX_RASTRO + cuantos * CAMINADAS)
    this.dadas = Array.from({ length: cuantos }, () => 0)
    grupo.add(this.malla)
  }

  private poner(i: number, p: Vector3, rumbo: number, pie: 1 | 2, { oscura, ancha }: Suela): void {
    const lado = pie === 1 ? PIE.lado : -PIE.lado
    donde.set(p.x + Math.cos(rumbo) * lado, p.y + PIE.alto, p.z - Math.sin(rumbo) * lado)
    marco.compose(donde, giro.setFromAxisAngle(ARRIBA, rumbo + Math.PI), escala.set(TALLA * ancha, 1, TALLA))
    this.malla.setMatrixAt(i, marco)
    this.malla.setColorAt(i, color.setRGB(oscura, oscura, oscura, SRGBColorSpace))
    this.malla.instanceMatrix.needsUpdate = true
    if (this.malla.instanceColor) this.malla.instanceColor.needsUpdate = true
  }

  private toma(p: Vector3): boolean {
    return this.zonas.length === 0 || this.zonas.some(z => z.containsPoint(p))
  }

  /** `rumbo`: where he goes, in radians about the vertical. */
  pisar(quien: number, p: Vector3, rumbo: number, pie: 1 | 2, suela: Suela): void {
    const n = this.dadas[quien]
    if (n === undefined || !this.toma(p)) return
    this.poner(MAX_RASTRO + quien * CAMINADAS + (n % CAMINADAS), p, rumbo, pie, suela)
    this.dadas[quien] = n + 1
  }

  /**
   * Somebody has walked along these places. His boots dry on the way: from `suela` to
   * `fin`.
   */
  rastro(lugares: readonly Vector3[], paso: number, suela: Suela, fin = suela.oscura): void {
    const largo = lugares.slice(1).reduce((l, b, i) => l + b.distanceTo(lugares[i] ?? b), 0)
    const esta = { ...suela }
    let pie: 1 | 2 = 1
    let antes = 0
    let s = 0
    for (const [i, a] of lugares.entries()) {
      const b = lugares[i + 1]
      if (!b) break
      const tramo = a.distanceTo(b)
      const rumbo = Math.atan2(b.x - a.x, b.z - a.z)
      for (; s < antes + tramo && this.fijas < MAX_RASTRO; s += paso) {
        punto.lerpVectors(a, b, (s - antes) / tramo)
        pie = pie === 1 ? 2 : 1
        esta.oscura = suela.oscura + (fin - suela.oscura) * (s / largo)
        if (this.toma(punto)) this.poner(this.fijas++, punto, rumbo, pie, esta)
      }
      antes += tramo
    }
  }

  soltar(): void {
    this.malla.removeFromParent()
    this.malla.geometry.dispose()
    for (const m of [this.malla.material].flat()) m.dispose()
    this.malla.dispose()
  }
}
