// The console draws a polygon only when it faces the camera, but for models marked as double-sided. A file in
// each stage's folder tells which meshes those are, so that the camera looks through the far side of a wall.
import { BackSide, DoubleSide, Mesh, type Object3D, SkinnedMesh } from 'three'
import { Ausente, traerArchivo } from '../comun/archivo'
import { mapaDe, numero, numeros, registro } from '../comun/leer'

interface Caras {
  /** Static meshes that the model must have. */
  primitivas: number
  /** Those that are seen from both sides, in the order of the tree. */
  dobles: ReadonlySet<number>
}

type Carpeta = ReadonlyMap<string, Caras>

const CARPETA = /^(niveles\/[^/]+|vr\/(?:disco\/)?[^/]+)\/([^/]+)\.glb$/

const carpetas = new Map<string, Promise<Carpeta | null>>()

const leer = (v: unknown): Carpeta =>
  mapaDe(v, c => {
    const { primitivas, dobles } = registro(c)
    return Number.isInteger(primitivas) && Array.isArray(dobles)
      ? { primitivas: numero(primitivas), dobles: new Set(numeros(dobles)) }
      : null
  })

/** A folder without the file draws its models from both sides. */
function traer(carpeta: string): Promise<Carpeta | null> {
  const hay = carpetas.get(carpeta)
  if (hay) return hay
  const c = traerArchivo(`${carpeta}/caras.json`).then(leer, e => {
    // What failed for another reason is asked for again by the next model.
    if (!(e instanceof Ausente)) carpetas.delete(carpeta)
    return null
  })
  carpetas.set(carpeta, c)
  return c
}

/** Sets the faces of a freshly loaded model; `url` is relative to `assets/`. False when it stays as it is. */
export async function carasConsola(raiz: Object3D, url: string): Promise<boolean> {
  const [, carpeta, nombre] = CARPETA.exec(url) ?? []
  if (!carpeta || !nombre || carpeta.endsWith('/comun')) return false
  const caras = (await traer(carpeta))?.get(nombre)
  if (!caras) return false
  const mallas: Mesh[] = []
  raiz.traverse(o => {
    if (o instanceof Mesh && !(o instanceof SkinnedMesh)) mallas.push(o)
  })
  if (mallas.length !== caras.primitivas) return false
  mallas.forEach((malla, i) => {
    const side = caras.dobles.has(i) ? DoubleSide : BackSide
    for (const m of Array.isArray(malla.material) ? malla.material : [malla.material]) m.side = side
  })
  return true
}
