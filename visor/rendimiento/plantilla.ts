// What a character's copies share: all parts in one geometry for the shadow maps, and runs of like parts in one
// for the picture, their textures in an atlas. Made once for each downloaded model.
import {
  type BufferGeometry,
  type Material,
  type MeshBasicMaterial,
  type MeshStandardMaterial,
  type Object3D,
  type Skeleton,
  SkinnedMesh,
  type Texture,
  type WebGLRenderer,
} from 'three'
import { mensajeDe } from '../comun/registro'
import { armarAtlases, clasificar, type EnAtlas } from './atlas'
import { firmaGeo, type Tramo, unirGeos } from './geometria'
import { Traje } from './material_cuerpo'
import { CUENTA, REND } from './rend'
import { esTranslucido, mapaDe, uvCabe } from './textura'
import { Tropas } from './tropa'
import { porAtlas } from './unir'

type Parte = SkinnedMesh<BufferGeometry, MeshBasicMaterial | MeshStandardMaterial>

/**
 * One part's share of a merged body. Texture and image are both remembered as they were when the
 * atlas was made, so that usaSuTextura notices when either is exchanged.
 */
export interface MiembroCuerpo {
  /** Its place among the group's parts. */
  parte: number
  tramo: Tramo
  /** Its own geometry: normals are copied from there again when they change. */
  geo: BufferGeometry
  textura: Texture
  imagen: unknown
}

export interface PlantillaCuerpo {
  geo: BufferGeometry
  atlas: Texture
  miembros: MiembroCuerpo[]
  tropas: Tropas
  traje: Traje
}

export interface Plantilla {
  partes: readonly SkinnedMesh[]
  sombra: { geo: BufferGeometry; tramos: Tramo[] }
  cuerpos: PlantillaCuerpo[]
  /** The model has no other parts on bones, in other places. */
  sola: boolean
  /** What the copies made for themselves; freed with the model. */
  propias: { dispose(): void }[]
}

/** By cached model; an empty list for models without characters. */
const plantillas = new WeakMap<Object3D, Plantilla[]>()

export const plantillasDe = (raiz: Object3D): readonly Plantilla[] => plantillas.get(raiz) ?? []

/**
 * Skin indices are places in the list of bones, so merged vertices can keep theirs only when both
 * skeletons hold the very same bones in the same order, with equal inverses.
 */
const mismosHuesos = (a: Skeleton, b: Skeleton): boolean =>
  a === b ||
  (a.bones.length === b.bones.length &&
    a.bones.every((h, i) => h === b.bones[i] && a.boneInverses[i]?.equals(b.boneInverses[i])))

const esParte = (m: SkinnedMesh): m is Parte => !Array.isArray(m.material) && 'map' in m.material

/** Can be drawn together with `primera`, as far as its shape goes. */
function apta(m: SkinnedMesh, primera: SkinnedMesh): m is Parte {
  const { geometry: g } = m
  const { position, skinIndex, skinWeight } = g.attributes
  // Without an index the vertices are counted. A part whose draw range stops short of this total
  // is refused; the default range, with its endless count, passes.
  const total = g.index?.count ?? position?.count ?? 0
  return (
    esParte(m) &&
    !Object.keys(g.morphAttributes).length &&
    !g.groups.length &&
    g.drawRange.start === 0 &&
    g.drawRange.count >= total &&
    !!position &&
    !!skinIndex &&
    !!skinWeight &&
    !('isInterleavedBufferAttribute' in position) &&
    mismosHuesos(m.skeleton, primera.skeleton) &&
    m.bindMode === primera.bindMode &&
    m.bindMatrix.equals(primera.bindMatrix) &&
    m.position.equals(primera.position) &&
    m.quaternion.equals(primera.quaternion) &&
    m.scale.equals(primera.scale)
  )
}

/**
 * Neighbours with equal keys may be drawn as one. Null keeps a part out of every body: it has no
 * map, is translucent, or its coordinates don't fit its texture.
 */
function claveCuerpo({ geometry, material: m, renderOrder }: Parte): string | null {
  const { map } = m
  if (!map || esTranslucido(m) || !uvCabe(geometry, map)) return null
  return [
    m.type,
    m.side,
    m.alphaTest,
    m.color.getHexString(),
    m.blending,
    m.depthWrite,
    m.depthTest,
    map.colorSpace,
    map.magFilter,
    map.minFilter,
    map.anisotropy,
    firmaGeo(geometry),
    renderOrder,
  ].join('|')
}

/**
 * Only neighbours are joined, and a sibling without a key ends the run. Keys A A null A B B give
 * the runs A A and B B; the single A in the middle is dropped and goes on drawing itself.
 */
function tramosDe(hermanas: readonly SkinnedMesh[], partes: ReadonlySet<SkinnedMesh>): Parte[][] {
  const tramos: Parte[][] = []
  let antes: string | null = null
  for (const m of hermanas) {
    const clave = partes.has(m) && esParte(m) ? claveCuerpo(m) : null
    if (clave && esParte(m)) {
      if (clave === antes) tramos.at(-1)?.push(m)
      else tramos.push([m])
    }
    antes = clave
  }
  return tramos.filter(t => t.length > 1)
}

function unirCuerpo(
  miembros: readonly Parte[],
  partes: readonly SkinnedMesh[],
  lugares: ReadonlyMap<Texture, EnAtlas>,
): PlantillaCuerpo | null {
  const con = miembros.flatMap(m => {
    const textura = m.material.map
    const lugar = textura && lugares.get(textura)
    // A member whose texture got no place drops out here. Its parte is the index among all parts
    // of the group, not within this run.
    return lugar ? [{ geo: m.geometry, lugar, textura, parte: partes.indexOf(m) }] : []
  })
  const { geo, tramos } = unirGeos(con, Object.keys(con[0].geo.attributes), true)
  const { atlas } = con[0].lugar
  return {
    geo,
    atlas,
    tropas: new Tropas('cuerpo_unido', geo, partes[0]),
    traje: new Traje(atlas),
    miembros: con.map(({ geo, textura, parte }, i) => ({
      parte,
      tramo: tramos[i],
      geo,
      textura,
      imagen: textura.image,
    })),
  }
}

async function prepararGrupo(
  hermanas: readonly SkinnedMesh[],
  sola: boolean,
  R: WebGLRenderer,
): Promise<Plantilla | null> {
  // The first sibling sets the bones, binding and place that the others must share. It is tested
  // against itself too, so it can fail on its shape while others still pass.
  const partes = hermanas.filter(m => apta(m, hermanas[0]))
  if (partes.length < 2) return null
  const sombra = unirGeos(
    partes.map(m => ({ geo: m.geometry })),
    ['position', 'skinIndex', 'skinWeight'],
    true,
  )
  // All siblings go in, not just the fit ones, so that an unfit one in between ends a run. With
  // partes alone, the meshes on either side of it would become neighbours.
  const tramos = tramosDe(hermanas, new Set(partes))
  const mapas = tramos.flat().flatMap(m => m.material.map ?? [])
  const lugares = await armarAtlases(clasificar(mapas), R, 'personaje')
  const cuerpos = tramos
    .flatMap(t => porAtlas(t, m => (m.material.map ? lugares.get(m.material.map) : undefined)))
    .flatMap(t => unirCuerpo(t, partes, lugares) ?? [])

  const plantilla: Plantilla = { partes, sombra, cuerpos, sola, propias: [] }
  const atlases = new Set([...lugares.values()].map(l => l.atlas))
  // Disposing of the first part's geometry frees everything that the copies share. The list of
  // their own things is emptied in place, so a second dispose finds none of those.
  partes[0].geometry.addEventListener('dispose', () => {
    const deCuerpos = cuerpos.flatMap(c => [c.geo, c.tropas, c.traje])
    for (const p of [sombra.geo, ...deCuerpos, ...plantilla.propias, ...atlases]) p.dispose()
    plantilla.propias.length = 0
  })
  return plantilla
}

/** Makes the templates of a freshly prepared model. */
export async function prepararPlantillas(raiz: Object3D, R: WebGLRenderer): Promise<void> {
  if (!REND.activo || !REND.unirPersonajes || plantillas.has(raiz)) return
  const inicio = performance.now()
  const grupos = new Map<Object3D, SkinnedMesh[]>()
  raiz.traverse(o => {
    if (!(o instanceof SkinnedMesh) || !o.parent) return
    const hermanas = grupos.get(o.parent)
    if (hermanas) hermanas.push(o)
    else grupos.set(o.parent, [o])
  })
  const hechas: Plantilla[] = []
  // Stored before the first await and filled as groups finish: a second call for the same model
  // returns at once, and a copy made meanwhile gets the templates that are ready.
  plantillas.set(raiz, hechas)
  for (const hermanas of grupos.values())
    try {
      const p = await prepararGrupo(hermanas, grupos.size === 1, R)
      if (p) hechas.push(p)
    } catch (e) {
      // Its parts go on drawing themselves.
      console.warn('rendimiento: personaje sin unir', mensajeDe(e))
    }
  if (!hechas.length) return
  CUENTA.personajesPreparados++
  CUENTA.msPersonajes += performance.now() - inicio
}

/** After the parts' normals were written anew: one write serves all copies. */
export function refrescarNormalesUnidas(raiz: Object3D): void {
  for (const { cuerpos } of plantillasDe(raiz))
    for (const { geo, miembros } of cuerpos) {
      const destino = geo.attributes.normal
      if (!destino) continue
      // Counts array elements, not vertices: after a member with 24 normals of three numbers each,
      // the next starts at 72. The members must stand in the order in which they were joined.
      let en = 0
      for (const m of miembros) {
        const n = m.geo.attributes.normal
        destino.array.set(n.array, en)
        en += n.array.length
      }
      destino.needsUpdate = true
    }
}

/**
 * Both halves are needed: a part can get another map, or the same texture another image, and
 * either way the atlas holds the old picture.
 */
export const usaSuTextura = (m: Material, { textura, imagen }: MiembroCuerpo): boolean =>
  mapaDe(m) === textura && textura.image === imagen
