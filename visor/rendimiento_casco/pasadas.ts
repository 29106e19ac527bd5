// A two-sided transparent surface is drawn twice, its back and then its front, and each of them looks for its shader
// anew. Where the order can't be seen, once is enough.
import {
  AdditiveBlending,
  type Blending,
  type BufferGeometry,
  DoubleSide,
  Material,
  Mesh,
  MultiplyBlending,
  type Object3D,
  SkinnedMesh,
  SubtractiveBlending,
  type WebGLRenderer,
} from 'three'
import { CASCO, CUENTA } from './interruptores'
import { esPlana } from './plana'

/** Their sum is the same in any order. */
const CONMUTA: ReadonlySet<Blending> = new Set([AdditiveBlending, SubtractiveBlending, MultiplyBlending])

export function unaPasadaDaIgual(m: Material, g: BufferGeometry | null, o: Object3D): boolean {
  if (!(o instanceof Mesh) || ('wireframe' in m && m.wireframe) || m.stencilWrite || m.alphaToCoverage)
    return false
  if (CONMUTA.has(m.blending) && !m.depthWrite) return true
  const suelta = !(o instanceof SkinnedMesh || 'isInstancedMesh' in o || 'isBatchedMesh' in o)
  return suelta && g !== null && esPlana(g)
}

/** Materials that are drawn once because this module said so. */
const nuestros = new WeakSet<Material>()

const deDosCaras = (m: Material): boolean => m.transparent && m.side === DoubleSide

function poner(m: Material, una: boolean): void {
  m.forceSinglePass = una
  m.needsUpdate = true
  if (una) nuestros.add(m)
  else nuestros.delete(m)
}

/** For a two-sided transparent material, before this object is drawn with it. */
export function decidir(m: Material, g: BufferGeometry | null, o: Object3D): void {
  // Somebody else knows better.
  if (m.forceSinglePass && !nuestros.has(m)) return
  const una = unaPasadaDaIgual(m, g, o)
  if (una !== m.forceSinglePass) poner(m, una)
  CUENTA[una ? 'unaPasada' : 'dosPasadas']++
}

function decidirEn(o: Object3D): void {
  if (!(o instanceof Mesh)) return
  const mats: readonly Material[] = Array.isArray(o.material) ? o.material : [o.material]
  for (const m of mats) if (deDosCaras(m)) decidir(m, o.geometry, o)
}

/** What is compiled ahead are the programs that will really be used. */
export function decidirAlCompilar(R: Pick<WebGLRenderer, 'compile'>): void {
  const { compile } = R
  R.compile = (escena, ...resto) => {
    try {
      escena.traverse(decidirEn)
    } catch {
      // it is decided when it is drawn
    }
    return compile.call(R, escena, ...resto)
  }
}

/** Materials with an `onBeforeRender` of their own call the prototype's in it. */
export function engancharMateriales(): void {
  const antes = Material.prototype.onBeforeRender
  Material.prototype.onBeforeRender = function (R, escena, camara, g, o, grupo) {
    if (deDosCaras(this)) {
      if (CASCO.transparentes) decidir(this, g, o)
      else if (nuestros.has(this)) poner(this, false)
    }
    antes.call(this, R, escena, camara, g, o, grupo)
  }
}
