// Joins the primitives of a freshly loaded map piece: one mesh for each run of like ones, their textures in an
// atlas. What is seen, in which order, and what rays meet stay the same.
import {
  type BufferGeometry,
  InstancedMesh,
  type Material,
  Mesh,
  type MeshBasicMaterial,
  type MeshStandardMaterial,
  type Object3D,
  SkinnedMesh,
  type Texture,
  type WebGLRenderer,
} from 'three'
import { armarAtlases, clasificar, type EnAtlas } from './atlas'
import { firmaGeo, unirGeos } from './geometria'
import { MallaUnida } from './malla_unida'
import { ordenarComo } from './orden'
import { CUENTA, REND } from './rend'
import type { Tanda } from './tanda'
import { corre, esTranslucido, mapaDe, tamañoDe, uvCabe } from './textura'

type ConMapa = MeshBasicMaterial | MeshStandardMaterial
export type MallaSimple = Mesh<BufferGeometry, ConMapa>

const esMalla = (o: Object3D): o is Mesh => o instanceof Mesh

export const simple = (m: Mesh): m is MallaSimple => !Array.isArray(m.material) && 'map' in m.material

/** Stands where its parent stands, and carries nothing. */
function suelta({ position: p, quaternion: q, scale: s, children }: Mesh): boolean {
  const uno = (v: number) => Math.abs(v - 1) < 1e-9
  return (
    p.lengthSq() < 1e-12 && Math.abs(q.w) > 1 - 1e-9 && uno(s.x) && uno(s.y) && uno(s.z) && !children.length
  )
}

/** Meshes with the same key can be drawn together; null for those that must stay alone. */
export function claveUnion(m: Mesh): string | null {
  if (m instanceof SkinnedMesh || m instanceof InstancedMesh || !m.parent || !simple(m) || !suelta(m))
    return null
  const { geometry: g, material: mat } = m
  const { map } = mat
  if (!map || corre(map) || !tamañoDe(map) || esTranslucido(mat) || g.groups.length || !uvCabe(g, map))
    return null
  return aspecto(m)
}

/** What two meshes must have in common to be drawn together, besides their texture. */
export function aspecto(m: MallaSimple): string {
  const { geometry: g, material: mat } = m
  return [
    mat.type,
    mat.side,
    mat.alphaTest,
    mat.color.getHexString(),
    mat.vertexColors,
    mat.depthWrite,
    mat.depthTest,
    mat.blending,
    mat.opacity,
    mat.polygonOffset,
    mat.map?.colorSpace,
    mat.map?.magFilter,
    mat.map?.minFilter,
    firmaGeo(g),
    m.renderOrder,
    m.castShadow,
    m.receiveShadow,
    m.layers.mask,
    m.visible,
    m.frustumCulled,
  ].join('|')
}

/** Runs of two or more neighbours with one key. */
function tramosDe(mallas: readonly Mesh[], claves: readonly (string | null)[]): MallaSimple[][] {
  const tramos: MallaSimple[][] = []
  let clave: string | null = null
  mallas.forEach((m, i) => {
    if (claves[i] && simple(m)) {
      const actual = tramos.at(-1)
      if (actual && clave === claves[i] && actual[0].parent === m.parent) actual.push(m)
      else tramos.push([m])
    }
    clave = claves[i]
  })
  return tramos.filter(t => t.length > 1)
}

/** Cuts a run where the next texture lies in another atlas, or in none. */
export function porAtlas<T>(tramo: readonly T[], lugarDe: (t: T) => EnAtlas | undefined): T[][] {
  const partes: T[][] = []
  let atlas: Texture | undefined
  for (const m of tramo) {
    const suyo = lugarDe(m)?.atlas
    if (suyo && suyo === atlas) partes.at(-1)?.push(m)
    else if (suyo) partes.push([m])
    atlas = suyo
  }
  return partes.filter(p => p.length > 1)
}

/** The first one's material, drawing from the atlas. */
function materialUnido(m: Material, atlas: Texture): Material {
  const unido = m.clone()
  if ('map' in unido) unido.map = atlas
  unido.name = `unido_${m.name || m.id}`
  ordenarComo(unido, m)
  return unido
}

function unirTramo(
  miembros: readonly MallaSimple[],
  lugares: ReadonlyMap<Texture, EnAtlas>,
): MallaUnida | null {
  const [primero] = miembros
  const { parent } = primero
  const lugarDe = ({ material }: MallaSimple) => (material.map ? lugares.get(material.map) : undefined)
  const lugar = lugarDe(primero)
  if (!parent || !lugar) return null
  let geo: BufferGeometry
  try {
    const partes = miembros.map(m => ({ geo: m.geometry, lugar: lugarDe(m) }))
    geo = unirGeos(partes, Object.keys(primero.geometry.attributes), false).geo
  } catch {
    return null
  }
  const unida = new MallaUnida(geo, materialUnido(primero.material, lugar.atlas), miembros)
  unida.name = `unida_${miembros.length}`
  unida.renderOrder = primero.renderOrder
  unida.castShadow = primero.castShadow
  unida.receiveShadow = primero.receiveShadow
  unida.layers.mask = primero.layers.mask
  unida.frustumCulled = primero.frustumCulled
  unida.visible = primero.visible

  const en = parent.children.indexOf(primero)
  parent.remove(...miembros)
  for (const m of miembros) m.updateMatrixWorld(true)
  parent.add(unida)
  // The order of the tree is the order of drawing.
  parent.children.pop()
  parent.children.splice(en, 0, unida)
  return unida
}

/** The geometries that draw from each atlas. */
const vivas = new WeakMap<Texture, Set<BufferGeometry>>()

/** The model cache frees the geometries of a model that it lets go; an atlas goes with its last one. */
function soltarConGeometrias(unidas: readonly MallaUnida[], lugares: ReadonlyMap<Texture, EnAtlas>): void {
  for (const atlas of new Set([...lugares.values()].map(l => l.atlas))) {
    const suyas = vivas.get(atlas) ?? new Set()
    vivas.set(atlas, suyas)
    for (const { geometry: g } of unidas) {
      suyas.add(g)
      g.addEventListener('dispose', () => {
        if (suyas.delete(g) && !suyas.size) atlas.dispose()
      })
    }
  }
}

export type Compartir = (m: ConMapa) => void

/**
 * Merges what can be merged below `raiz`. `nombre` is the model's path; `compartir` puts the textures of other
 * models in place of equal ones; `tanda` are models that share their atlases. Answers how many meshes are left, or null
 * when nothing was merged.
 */
export async function unirMallas(
  raiz: Object3D | null,
  R: WebGLRenderer | null,
  nombre = '',
  compartir: Compartir | null = null,
  tanda: Tanda | null = null,
): Promise<number | null> {
  if (!REND.activo || !REND.unir || !R || !raiz) return null
  let inicio = performance.now()
  const mallas: Mesh[] = []
  raiz.traverse(o => {
    if (esMalla(o)) mallas.push(o)
  })
  if (compartir) for (const m of mallas) if (simple(m)) compartir(m.material)
  const claves = mallas.map(claveUnion)
  const tramos = tramosDe(mallas, claves)
  if (!tramos.length) return null

  const mapas = tramos.flat().flatMap(m => mapaDe(m.material) ?? [])
  let ms = performance.now() - inicio
  const lugares = (await tanda?.reunir(nombre, mapas)) ?? (await armarAtlases(clasificar(mapas), R, nombre))
  inicio = performance.now()
  const unidas = tramos
    .flatMap(t => porAtlas(t, m => (m.material.map ? lugares.get(m.material.map) : undefined)))
    .flatMap(t => unirTramo(t, lugares) ?? [])
  if (!unidas.length) return null
  soltarConGeometrias(unidas, lugares)

  let quedan = 0
  raiz.traverse(o => {
    if (esMalla(o)) quedan++
  })
  ms += performance.now() - inicio
  CUENTA.piezas++
  CUENTA.primitivasAntes += mallas.length
  CUENTA.mallasUnidas += quedan
  CUENTA.sueltas += claves.filter(c => c === null).length
  CUENTA.ms += ms
  return quedan
}

/**
 * Models that the stage's own record doesn't name as map pieces, but that move or hide only as wholes: paths
 * below `assets/`.
 */
const SIEMPRE: readonly RegExp[] = [/^(actores|armas(\/suelo)?|modelos)\/[\w-]+\.glb$/]

export const unirSiempre = (ruta: string): boolean => SIEMPRE.some(r => r.test(ruta))
