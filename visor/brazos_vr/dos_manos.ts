// Tells when the other hand supports a long weapon, and where both hands point it.
import { Matrix4, type Object3D, Quaternion, Vector3 } from 'three'

export interface DatosAgarre {
  /** The ray of the hand that holds the weapon, and that of the other one. */
  principal: Object3D | null
  apoyo: Object3D | null
  /** A weapon for two hands is held, and nothing else uses the controllers. */
  puede: boolean
  /** Seconds. */
  dt?: number
}

const cosDe = (grados: number) => Math.cos((grados * Math.PI) / 180)
/** Between the hands in m, and off the weapon's own direction. It is easier to keep hold than to take it. */
const TOMAR = { min: 0.12, max: 0.75, cos: cosDe(50) } as const
const TENER = { min: 0.08, max: 0.85, cos: cosDe(70) } as const
/** Shares of the way that are left after a second: e^−k. */
const SIGUE = 30
const CUADRO = 1 / 72

const mano = new Vector3()
const linea = new Vector3()
const adelante = new Vector3()
const arriba = new Vector3()
const eje = { x: new Vector3(), y: new Vector3(), z: new Vector3() }
const giro = new Matrix4()
const q = new Quaternion()

export class DosManos {
  activa = false
  /** In the world: −z runs along the weapon, to the supporting hand. */
  readonly q = new Quaternion()
  readonly dir = new Vector3(0, 0, -1)
  alCambiar: ((si: boolean) => void) | null = null

  /** Once in every frame; true while both hands hold the weapon. */
  actualizar({ principal, apoyo, puede, dt = CUADRO }: DatosAgarre): boolean {
    const si = puede && !!principal?.visible && !!apoyo?.visible && this.medir(principal, apoyo)
    if (si) {
      if (this.activa) this.q.slerp(q, 1 - Math.exp(-SIGUE * dt))
      else this.q.copy(q)
      this.dir.set(0, 0, -1).applyQuaternion(this.q)
    }
    if (si !== this.activa) {
      this.activa = si
      this.alCambiar?.(si)
    }
    return si
  }

  /** Leaves in `q` where the hands point; false when they are no grip. */
  private medir(principal: Object3D, apoyo: Object3D): boolean {
    principal.getWorldPosition(mano)
    apoyo.getWorldPosition(linea).sub(mano)
    principal.getWorldQuaternion(q)
    adelante.set(0, 0, -1).applyQuaternion(q)
    arriba.set(0, 1, 0).applyQuaternion(q)
    const lejos = linea.length()
    const cos = lejos > 1e-4 ? linea.dot(adelante) / lejos : -1
    const limite = this.activa ? TENER : TOMAR
    if (lejos <= limite.min || lejos >= limite.max || cos <= limite.cos) return false
    const { x, y, z } = eje
    z.copy(linea).divideScalar(-lejos)
    x.crossVectors(arriba, z).normalize()
    y.crossVectors(z, x)
    q.setFromRotationMatrix(giro.makeBasis(x, y, z))
    return true
  }
}
