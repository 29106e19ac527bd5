// All parts of a character lie in one place, so they share the matrices of the first one: it alone works them out.
import { type Object3D, SkinnedMesh } from 'three'

export const juntas = (a: Object3D, b: Object3D): boolean =>
  a.parent === b.parent &&
  a.position.equals(b.position) &&
  a.quaternion.equals(b.quaternion) &&
  a.scale.equals(b.scale)

/** A part, or a merged mesh, that lies where the character's first part lies and shares its matrices. */
export class Compartida {
  constructor(
    readonly malla: SkinnedMesh,
    private readonly primera: SkinnedMesh,
  ) {
    malla.matrixWorld = primera.matrixWorld
    malla.bindMatrixInverse = primera.bindMatrixInverse
    if (malla.bindMatrix.equals(primera.bindMatrix)) malla.bindMatrix = primera.bindMatrix
    malla.updateMatrixWorld = () => {
      if (this.separar()) return
      for (const h of malla.children) h.updateMatrixWorld(true)
    }
  }

  /** Once somebody has moved it, it has matrices of its own again. */
  separar(): boolean {
    const { malla, primera } = this
    if (malla.matrixWorld !== primera.matrixWorld) return true
    if (juntas(malla, primera)) return false
    malla.matrixWorld = malla.matrixWorld.clone()
    malla.bindMatrixInverse = malla.bindMatrixInverse.clone()
    malla.updateMatrixWorld = SkinnedMesh.prototype.updateMatrixWorld
    malla.updateMatrixWorld(true)
    return true
  }
}
