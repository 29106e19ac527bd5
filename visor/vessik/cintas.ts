// Ribbons of light in the air, each between two edges, whose vertices take turns: one of this, one of that.
import {
  AdditiveBlending,
  BufferAttribute,
  BufferGeometry,
  DoubleSide,
  DynamicDrawUsage,
  Mesh,
  MeshBasicMaterial,
  type Object3D,
} from 'three'

/**
 * Its users write straight into `pos` and `color` and set `needsUpdate` themselves after each
 * change. The index is built once and stays.
 */
export class Cintas {
  readonly pos: BufferAttribute
  readonly color: BufferAttribute
  readonly malla: Mesh<BufferGeometry, MeshBasicMaterial>

  /** `vertices`: of each ribbon. It begins unseen. */
  constructor(mundo: Object3D, cuantas: number, vertices: number) {
    const atributo = () =>
      new BufferAttribute(new Float32Array(cuantas * vertices * 3), 3).setUsage(DynamicDrawUsage)
    this.pos = atributo()
    this.color = atributo()
    const indices: number[] = []
    for (let cinta = 0; cinta < cuantas; cinta++)
      for (let i = 0; i + 2 < vertices; i += 2) {
        // Four vertices make a quad of two triangles. With 20 to a ribbon, the last quad of the
        // first takes 16 to 19 and the second ribbon begins at 20, so nothing bridges the two. The
        // six indices to a quad, in order, let a draw range cut a ribbon short.
        const v = cinta * vertices + i
        indices.push(v, v + 1, v + 2, v + 1, v + 3, v + 2)
      }
    const geo = new BufferGeometry()
    geo.setAttribute('position', this.pos)
    geo.setAttribute('color', this.color)
    geo.setIndex(indices)
    this.malla = new Mesh(
      geo,
      new MeshBasicMaterial({
        vertexColors: true,
        blending: AdditiveBlending,
        transparent: true,
        depthWrite: false,
        fog: false,
        side: DoubleSide,
        forceSinglePass: true,
      }),
    )
    // The vertices move while the mesh stays put, so culling by a bounding sphere computed once
    // would hide it wrongly.
    this.malla.frustumCulled = this.malla.visible = false
    this.malla.userData.propio = this.malla.userData.sinColision = true
    this.malla.raycast = () => {}
    mundo.add(this.malla)
  }

  soltar(): void {
    this.malla.removeFromParent()
    this.malla.geometry.dispose()
    this.malla.material.dispose()
  }
}
