// A second mesh on the geometry of a first, in another material: flat shadows, depth before see-through bodies.
import { type Material, Mesh, SkinnedMesh } from 'three'

/** It moves with the same bones, and hangs nowhere yet. */
export function mallaGemela(m: Mesh, material: Material): Mesh {
  if (!(m instanceof SkinnedMesh)) return new Mesh(m.geometry, material)
  const piel = new SkinnedMesh(m.geometry, material)
  piel.bindMode = m.bindMode
  piel.bind(m.skeleton, m.bindMatrix)
  return piel
}
