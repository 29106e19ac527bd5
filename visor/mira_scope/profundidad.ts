// How much of the stage stands at which distance before the eye: what the bars of the binoculars show.
import {
  type Camera,
  Frustum,
  type Material,
  Matrix4,
  Mesh,
  type Object3D,
  type Scene,
  Sphere,
  Vector3,
} from 'three'

export const BANDAS = 16
/** Depth of a band, m. */
const BANDA = 4.096
/** Corners looked at for the whole scene, and for one mesh. */
const MUESTRAS = { todas: 12_000, malla: 64 } as const
/** Smaller things count whole, in the band of their middle; m. */
const CHICO = 3

const vista = new Frustum()
const ojo = new Matrix4()
const esfera = new Sphere()
const p = new Vector3()
let quedan = 0

const banda = (metros: number) => Math.floor(metros / BANDA)

function sumar(barras: number[] | Float64Array, b: number, peso: number): void {
  if (b >= 0 && b < BANDAS) barras[b] += peso
}

const sinColor = (m: Material | Material[]) => !Array.isArray(m) && (!m.colorWrite || !m.visible)

function contar(o: Object3D, cam: Camera, barras: number[] | Float64Array): void {
  if (!(o instanceof Mesh) || sinColor(o.material)) return
  const { geometry: g, matrixWorld } = o
  const { position } = g.attributes
  if (!position) return
  if (!g.boundingSphere) g.computeBoundingSphere()
  if (!g.boundingSphere) return
  esfera.copy(g.boundingSphere).applyMatrix4(matrixWorld)
  if (!vista.intersectsSphere(esfera)) return
  const triangulos = (g.index ?? position).count / 3
  // Two of them make one face of the console's models.
  const peso = triangulos / 2
  if (esfera.radius < CHICO || quedan <= 0) {
    sumar(barras, banda(-p.copy(esfera.center).applyMatrix4(cam.matrixWorldInverse).z), peso)
    return
  }
  const n = Math.min(MUESTRAS.malla, Math.ceil(triangulos), quedan)
  quedan -= n
  for (let i = 0; i < n; i++) {
    const t = Math.floor((i * triangulos) / n) * 3
    p.fromBufferAttribute(position, g.index ? g.index.getX(t) : t).applyMatrix4(matrixWorld)
    p.applyMatrix4(cam.matrixWorldInverse)
    const metros = -p.z
    p.applyMatrix4(cam.projectionMatrix)
    if (Math.abs(p.x) <= 1 && Math.abs(p.y) <= 1 && Math.abs(p.z) <= 1) sumar(barras, banda(metros), peso / n)
  }
}

/** Faces in each of 16 bands of 4.096 m; written into `barras` where one is given. */
export function histogramaProfundidad<T extends number[] | Float64Array = number[]>(
  escena: Scene | Object3D | null | undefined,
  cam: Camera | null | undefined,
  barras?: T,
): T | number[] {
  const sale = barras ?? new Array<number>(BANDAS).fill(0)
  sale.fill(0)
  if (!escena || !cam) return sale
  ojo.multiplyMatrices(cam.projectionMatrix, cam.matrixWorldInverse)
  vista.setFromProjectionMatrix(ojo)
  quedan = MUESTRAS.todas
  escena.traverseVisible(o => contar(o, cam, sale))
  return sale
}
