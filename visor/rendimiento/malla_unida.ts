// Many primitives of a map piece in one mesh. Rays still meet the primitives themselves.
import {
  type BufferGeometry,
  type Intersection,
  type Material,
  Mesh,
  type Object3D,
  type Raycaster,
} from 'three'
import { parcheAtlas, tieneParche } from './parche_atlas'
import { mapaDe } from './textura'

export class MallaUnida extends Mesh {
  readonly isMallaUnida = true
  /** The members, in drawing order, with their own geometry and material; no longer in the scene. */
  partes: readonly Mesh[] = []

  constructor(geometry?: BufferGeometry, material?: Material, partes: readonly Mesh[] = []) {
    super(geometry, material)
    this.partes = partes
  }

  override copy(o: Object3D, recursive?: boolean): this {
    super.copy(o as Mesh, recursive)
    if (o instanceof MallaUnida) this.partes = o.partes
    return this
  }

  override raycast(rayo: Raycaster, golpes: Intersection[]): void {
    const lado = Array.isArray(this.material) ? null : this.material.side
    for (const parte of this.partes) {
      const antes = golpes.length
      // Camera rays make faces count from both sides for a moment.
      if (lado !== null && !Array.isArray(parte.material)) parte.material.side = lado
      parte.matrixWorld.copy(this.matrixWorld)
      parte.raycast(rayo, golpes)
      for (let i = antes; i < golpes.length; i++) golpes[i].object = this
    }
  }

  /** Somebody may have given the mesh a copy of its material, which lacks the patch. */
  override onBeforeRender(): void {
    const m = this.material
    if (!Array.isArray(m) && !tieneParche(m) && mapaDe(m)?.name.startsWith('atlas:')) parcheAtlas(m)
  }
}

export const esMallaUnida = (o: Object3D): o is MallaUnida => o instanceof MallaUnida
