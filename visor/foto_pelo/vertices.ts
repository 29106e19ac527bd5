// Writes the places that a solver has found into the hair's model.
import type { Object3D } from 'three'
import { desprender, mallasDe } from '../comun/mallas'
import { MM } from '../comun/unidades'

export class Vertices {
  /** Each mesh has a map, and each of its vertices an entry there. */
  readonly ok: boolean
  private readonly mallas

  constructor(
    modelo: Object3D,
    private readonly mapa: readonly (readonly number[])[],
  ) {
    this.mallas = mallasDe(modelo).map(m => {
      const posicion = desprender(m, 'position')
      return { geometria: m.geometry, posicion }
    })
    this.ok =
      this.mallas.length === mapa.length &&
      this.mallas.every(({ posicion }, i) => posicion.count === mapa[i].length)
  }

  /** Whether `n` source vertices are all that the maps ask for. */
  caben(n: number): boolean {
    return this.mapa.every(m => m.every(v => v >> 8 !== 0 || v < n))
  }

  /** x, y, z in mm of each source vertex. Those of other objects stay where they are. */
  escribir(xyz: ArrayLike<number>): void {
    if (!this.ok) return
    for (let k = 0; k < this.mallas.length; k++) {
      const { posicion, geometria } = this.mallas[k]
      const mapa = this.mapa[k]
      const a = posicion.array
      for (let i = 0; i < mapa.length; i++) {
        if (mapa[i] >> 8 !== 0) continue
        const de = (mapa[i] & 255) * 3
        a[i * 3] = xyz[de] * MM
        a[i * 3 + 1] = xyz[de + 1] * MM
        a[i * 3 + 2] = xyz[de + 2] * MM
      }
      posicion.needsUpdate = true
      geometria.computeBoundingSphere()
    }
  }

  soltar(): void {
    for (const { geometria } of this.mallas) geometria.dispose()
  }
}
