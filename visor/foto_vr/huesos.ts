// The doll's bones through a pose: from rotations of their own to those in the doll's frame, blended there with the pose
// before, and back.
import { type Object3D, Quaternion, Vector3 } from 'three'

const NOMBRE = /^hueso_(\d{1,3})$/
const arriba = new Vector3(0, 1, 0)
const vuelta = new Quaternion()

export class Huesos {
  /** By number. */
  readonly nodos: (Object3D | undefined)[] = []
  /** Each one's own rotation, as the pose gives it. */
  readonly locales: Quaternion[] = []
  private readonly globales: Quaternion[] = []
  private readonly guardadas: Quaternion[] = []
  /** Number of the bone from which each one hangs; −1 for none. */
  private readonly padres: number[] = []
  private hayPostura = false
  private peso = 0
  private ticks = 0

  tomar(cuerpo: Object3D): void {
    const numeros = new Map<Object3D, number>()
    cuerpo.traverse(o => {
      const n = NOMBRE.exec(o.name)?.[1]
      if (n === undefined || this.nodos[Number(n)]) return
      this.nodos[Number(n)] = o
      numeros.set(o, Number(n))
    })
    for (let i = 0; i < this.nodos.length; i++) {
      const nodo = this.nodos[i]
      this.padres[i] = (nodo?.parent && numeros.get(nodo.parent)) ?? -1
      // Bones of which a pose says nothing stay as they are.
      this.locales[i] = nodo?.quaternion.clone() ?? new Quaternion()
      this.globales[i] = new Quaternion()
      this.guardadas[i] = new Quaternion()
    }
  }

  /** The next pose begins at the one that is shown, and leaves it within the ticks. */
  guardar(ticks: number): void {
    this.ticks = ticks
    this.peso = ticks > 0 && this.hayPostura ? 4096 : 0
    for (let i = 0; i < this.globales.length; i++) this.guardadas[i].copy(this.globales[i])
  }

  /** What was kept, seen from a doll that has turned by `giro` radians. */
  girarGuardadas(giro: number): void {
    vuelta.setFromAxisAngle(arriba, -giro)
    for (const q of this.guardadas) q.premultiply(vuelta)
  }

  poner(): void {
    const { globales, locales, padres, nodos } = this
    for (let i = 0; i < nodos.length; i++) {
      globales[i].copy(locales[i])
      if (padres[i] >= 0) globales[i].premultiply(globales[padres[i]])
    }
    if (this.ticks > 0 && this.hayPostura) {
      this.peso -= Math.trunc(this.peso / this.ticks)
      this.ticks--
      for (let i = 0; i < globales.length; i++) globales[i].slerp(this.guardadas[i], this.peso / 4096)
    }
    for (let i = 0; i < nodos.length; i++) {
      const q = nodos[i]?.quaternion
      if (!q) continue
      if (padres[i] >= 0) q.copy(globales[padres[i]]).invert().multiply(globales[i])
      else q.copy(globales[i])
    }
    this.hayPostura = true
  }
}
