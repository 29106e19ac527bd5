// Runs in a blank page: merges models of many small primitives, as map pieces are.
import {
  BoxGeometry,
  DataTexture,
  Group,
  Mesh,
  MeshBasicMaterial,
  SRGBColorSpace,
  WebGLRenderer,
} from 'three'
import { unirMallas } from '../../visor/rendimiento'

const VECES = 9
const LADO = 64

/**
 * Every mesh gets its own geometry, material and texture, so nothing is shared before the merge.
 */
function modelo(n: number): Group {
  const g = new Group()
  for (let i = 0; i < n; i++) {
    const map = new DataTexture(new Uint8Array(LADO * LADO * 4).fill(i), LADO, LADO)
    map.colorSpace = SRGBColorSpace
    const forma = new BoxGeometry(1, 1, 1, 6, 6, 6)
    // A box comes with six groups, one for each side; without them each mesh is a single
    // primitive.
    forma.clearGroups()
    g.add(new Mesh(forma, new MeshBasicMaterial({ map })))
  }
  return g
}

let R: WebGLRenderer | null = null

/** Median of several models, ms. */
export async function medirUnion(n: number): Promise<number> {
  R ??= new WebGLRenderer()
  const tiempos: number[] = []
  for (let i = 0; i < VECES; i++) {
    // Built anew each time and off the clock, because merging changes the model.
    const m = modelo(n)
    const t = performance.now()
    const quedan = await unirMallas(m, R)
    tiempos.push(performance.now() - t)
    // A time only counts if everything was merged into one mesh.
    if (quedan !== 1) throw new Error(`${quedan} meshes are left`)
  }
  return tiempos.sort((a, b) => a - b)[VECES >> 1]
}
