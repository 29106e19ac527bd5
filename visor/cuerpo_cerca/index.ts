// The player's body near the camera: hidden for a first-person view and still casting its shadow, or faded
// so that only its outer layer shows.
import { DoubleSide, type Material, Mesh, MeshBasicMaterial, type Object3D, type Texture } from 'three'
import { mallaGemela } from '../comun/gemela'

/** Twins are drawn after all that is opaque, in stage and characters. */
export const ORDEN_GEMELA = 950

/** Marks every mesh as the player's own: no collision, no rays, never culled. */
export function prepararCuerpo<T extends Object3D>(o: T): T {
  o.traverse(m => {
    if (!(m instanceof Mesh)) return
    m.userData.cuerpo = true
    m.userData.sinColision = true
    m.frustumCulled = false
  })
  return o
}

/** The materials of a mesh, as a list. */
export const materialesDe = (m: Mesh): readonly Material[] =>
  Array.isArray(m.material) ? m.material : [m.material]

/** A mesh of the model itself: no twin, and nothing merged from its parts, which follows them by itself. */
export const esParte = (o: Object3D): o is Mesh =>
  o instanceof Mesh && !o.userData.gemela && !o.userData.unidaPersonaje

/** A mesh of the player's body whose material is its own to change. */
export const esParteDeCuerpo = (o: Object3D): o is Mesh => esParte(o) && o.userData.cuerpo === true

/** Hides the body's colour and depth, or shows them; its meshes stay in the scene for the shadow maps. */
export function ocultarCuerpo(C: { obj: Object3D; oculto: boolean }, oculto: boolean): void {
  C.oculto = oculto
  C.obj.traverse(m => {
    if (!esParteDeCuerpo(m)) return
    for (const mat of materialesDe(m)) mat.colorWrite = mat.depthWrite = !oculto
  })
}

const profundidad = (): MeshBasicMaterial =>
  new MeshBasicMaterial({
    name: 'cuerpo_profundidad',
    colorWrite: false,
    side: DoubleSide,
    // A little behind the layer that is to be seen.
    polygonOffset: true,
    polygonOffsetFactor: 1,
    polygonOffsetUnits: 1,
  })

const lisa = profundidad()
/** For materials with holes: one of its own, with the same holes. */
const caladas = new WeakMap<Material, MeshBasicMaterial>()

const mapaDe = (m: Material): Texture | null => ('map' in m ? ((m.map as Texture | null) ?? null) : null)

function profundidadDe(m: Material): MeshBasicMaterial {
  const map = mapaDe(m)
  if (!map || m.alphaTest <= 0) return lisa
  let d = caladas.get(m)
  if (!d) {
    const nueva = profundidad()
    caladas.set(m, nueva)
    m.addEventListener('dispose', () => nueva.dispose())
    d = nueva
  }
  if (d.map !== map || d.alphaTest !== m.alphaTest) {
    d.map = map
    d.alphaTest = m.alphaTest
    d.needsUpdate = true
  }
  return d
}

/** The twin of each part; null for parts that can't have one. */
const gemelas = new WeakMap<Mesh, Mesh | null>()

function crearGemela(m: Mesh): Mesh | null {
  if (Array.isArray(m.material) || !m.geometry) return null
  const g = mallaGemela(m, lisa)
  g.name = `prof_${m.name}`
  g.renderOrder = ORDEN_GEMELA
  g.frustumCulled = false
  g.castShadow = g.receiveShadow = false
  g.raycast = () => {}
  g.visible = false
  g.userData = { propio: true, sinColision: true, gemela: true }
  m.add(g)
  return g
}

/** Writes the body's nearest depth before its see-through parts are drawn, or stops doing so. */
export function gemelasProfundidad(obj: Object3D | null, si: boolean, filtro: (m: Mesh) => boolean): void {
  const partes: Mesh[] = []
  obj?.traverse(m => {
    if (esParte(m) && filtro(m)) partes.push(m)
  })
  for (const m of partes) {
    let g = gemelas.get(m)
    if (g === undefined) {
      if (!si) continue
      gemelas.set(m, (g = crearGemela(m)))
    }
    if (!g) continue
    if (si && !Array.isArray(m.material)) g.material = profundidadDe(m.material)
    g.visible = si
  }
}

/** Full from this far; then thinner, and gone when the camera is inside the body. Metres, opacity. */
const LEJOS = 1.2
const MEDIO = 0.5
const CERCA = 0.35
const ALFA_MEDIO = 0.25

/** Opacity of the body by the camera's distance to the point it looks at. */
export function alfaPorDistancia(d: number | null): number {
  if (d === null || d >= LEJOS) return 1
  if (d >= MEDIO) return ALFA_MEDIO + ((d - MEDIO) / (LEJOS - MEDIO)) * (1 - ALFA_MEDIO)
  return d <= CERCA ? 0 : ((d - CERCA) / (MEDIO - CERCA)) * ALFA_MEDIO
}
