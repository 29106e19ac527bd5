// The order in which opaque things are drawn: the renderer's own, but a merged mesh stands where its first
// member stood. Of faces that lie in one plane the later one is seen, so the order is part of the picture.
import type { Material } from 'three'

interface Dibujable {
  groupOrder: number
  renderOrder: number
  material: Material
  z: number
  id: number
}

/** Gives `m` the place of `como`. */
export function ordenarComo(m: Material, como: Material): void {
  m.userData.ordenMat = ordenDe(como)
}

const ordenDe = (m: Material): number => m.userData.ordenMat ?? m.id

export const ordenOpaco = (a: Dibujable, b: Dibujable): number =>
  a.groupOrder - b.groupOrder ||
  a.renderOrder - b.renderOrder ||
  ordenDe(a.material) - ordenDe(b.material) ||
  a.material.id - b.material.id ||
  a.z - b.z ||
  a.id - b.id
