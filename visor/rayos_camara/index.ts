// Rays against the stage's meshes. Every still mesh gets, the first time a ray comes near it, a grid of its
// triangles; what moves or changes keeps the renderer's general ray cast.
import {
  DoubleSide,
  FrontSide,
  type Intersection,
  type Material,
  Matrix4,
  type Mesh,
  type Object3D,
  Raycaster,
  type Side,
  Sphere,
  Vector3,
} from 'three'
import { type Admite, type Cercano, Rejilla } from './rejilla'

export { CELDA } from './rejilla'

/** Meshes with fewer vertex references need no cells: their triangles are simply all tested. */
const MIN_REFERENCIAS = 60
/** A large mesh that has moved or changed this often never gets a grid again. */
const MAX_CAMBIOS = 2

interface Ficha {
  matriz: Matrix4
  geometria: Mesh['geometry']
  version: number
  indice: unknown
  cambios: number
  rejilla: Rejilla | null
  esfera: Sphere
  /** The matrix mirrors: front and back faces change places. */
  espejo: boolean
  /** It has moved or changed before. */
  movida: boolean
}

/** A hit. The record is reused: read it before the next query. */
export interface GolpeMalla {
  distance: number
  object: Mesh
  /** Number of the triangle in its mesh. */
  faceIndex: number
  /** Face normal in the world. */
  normal: Vector3
}

type Ignorar = (m: Mesh) => boolean

const fichas = new WeakMap<Object3D, Ficha | null>()
const respuesta = { distance: 0, faceIndex: 0, normal: new Vector3() } as GolpeMalla
const rayo = new Raycaster()
rayo.layers.enableAll()
const impactos: Intersection[] = []

const referencias = (m: Mesh) => (m.geometry.index ?? m.geometry.attributes.position).count

function versionDe(m: Mesh): number {
  const p = m.geometry.attributes.position
  return 'data' in p ? p.data.version : p.version
}

const conTriangulos = (o: Object3D): o is Mesh =>
  'isMesh' in o &&
  !('isSkinnedMesh' in o) &&
  !('isInstancedMesh' in o) &&
  !!(o as Mesh).geometry.attributes.position

/** The mesh's record, brought up to date; null for what rays don't meet. */
function fichaDe(m: Mesh): Ficha | null {
  let f = fichas.get(m)
  if (f === null) return null
  if (f === undefined) {
    if (!conTriangulos(m)) {
      fichas.set(m, null)
      return null
    }
    f = {
      matriz: new Matrix4(),
      geometria: m.geometry,
      version: -1,
      indice: null,
      cambios: 0,
      rejilla: null,
      esfera: new Sphere(),
      espejo: false,
      movida: false,
    }
    fichas.set(m, f)
    anotar(f, m)
  } else if (
    f.geometria !== m.geometry ||
    f.version !== versionDe(m) ||
    f.indice !== m.geometry.index ||
    !f.matriz.equals(m.matrixWorld)
  ) {
    if (f.rejilla) {
      f.rejilla = null
      f.cambios++
    }
    f.movida = true
    anotar(f, m)
  }
  return f
}

function anotar(f: Ficha, m: Mesh): void {
  if (!m.geometry.boundingSphere) m.geometry.computeBoundingSphere()
  f.matriz.copy(m.matrixWorld)
  f.geometria = m.geometry
  f.version = versionDe(m)
  f.indice = m.geometry.index
  f.esfera.copy(m.geometry.boundingSphere!).applyMatrix4(m.matrixWorld)
  f.espejo = m.matrixWorld.determinant() < 0
}

/**
 * Where the meshes of a list were when somebody last looked at them. To ask each whether it has moved takes longer than
 * the ray itself: those far away that never did are asked in turns.
 */
interface Lugares {
  mallas: (Mesh | undefined)[]
  /** Four numbers a mesh: centre and radius of its sphere. */
  esferas: Float32Array
  consultas: number
}
const lugares = new WeakMap<readonly Mesh[], Lugares>()
/** A shorter list is asked whole. */
const POCAS = 8
/** Queries between two turns. */
const TURNO = 4
/** Nobody who begins to move comes further than this until his turn, m. */
const MARGEN = 2

function lugaresDe(lista: readonly Mesh[]): Lugares | null {
  const n = lista.length
  if (n < POCAS) return null
  let l = lugares.get(lista)
  if (!l) lugares.set(lista, (l = { mallas: [], esferas: new Float32Array(), consultas: 0 }))
  if (l.mallas.length !== n) {
    l.mallas = Array.from({ length: n })
    l.esferas = new Float32Array(n * 4)
  }
  l.consultas = (l.consultas + 1) % (n * TURNO)
  return l
}

/** The record of the mesh at place `k`; null when it lies further than `radio` from `p`, or rays don't meet it. */
function cercana(
  l: Lugares | null,
  lista: readonly Mesh[],
  k: number,
  p: Vector3,
  radio: number,
): Ficha | null {
  const m = lista[k]
  if (!l) return fichaDe(m)
  const { mallas, esferas: e, consultas } = l
  const i = k * 4
  if (mallas[k] === m && consultas !== k * TURNO) {
    const x = e[i] - p.x
    const y = e[i + 1] - p.y
    const z = e[i + 2] - p.z
    const alcance = radio + e[i + 3] + MARGEN
    if (x * x + y * y + z * z > alcance * alcance) return null
  }
  const f = fichaDe(m)
  if (!f) return null
  mallas[k] = m
  f.esfera.center.toArray(e, i)
  e[i + 3] = f.movida ? Infinity : f.esfera.radius
  return f
}

const v = new Vector3()

/** World corners of all triangles of a mesh. */
function triangulosDe(m: Mesh): Float32Array {
  const p = m.geometry.attributes.position
  const indice = m.geometry.index
  const tri = new Float32Array(Math.floor(referencias(m) / 3) * 9)
  if (!('data' in p) && !p.normalized && p.array instanceof Float32Array) {
    const { array: de } = p
    const vertices = indice?.array
    const e = m.matrixWorld.elements
    for (let i = 0; i < tri.length; i += 3) {
      const j = (vertices ? vertices[i / 3] : i / 3) * 3
      const x = de[j]
      const y = de[j + 1]
      const z = de[j + 2]
      tri[i] = e[0] * x + e[4] * y + e[8] * z + e[12]
      tri[i + 1] = e[1] * x + e[5] * y + e[9] * z + e[13]
      tri[i + 2] = e[2] * x + e[6] * y + e[10] * z + e[14]
    }
    return tri
  }
  for (let i = 0; i < tri.length / 3; i++) {
    v.fromBufferAttribute(p, indice ? indice.getX(i) : i).applyMatrix4(m.matrixWorld)
    tri[i * 3] = v.x
    tri[i * 3 + 1] = v.y
    tri[i * 3 + 2] = v.z
  }
  return tri
}

/** The mesh's grid, built when it is first needed; null where the general cast must do. */
function rejillaDe(m: Mesh, f: Ficha): Rejilla | null {
  if (f.rejilla) return f.rejilla
  if (m.morphTargetInfluences?.length) return null
  const chica = referencias(m) < MIN_REFERENCIAS
  if (!chica && f.cambios >= MAX_CAMBIOS) return null
  f.rejilla = new Rejilla(triangulosDe(m), !chica)
  return f.rejilla
}

// Which side of a triangle its material shows; set before each walk, so that no closure is made per ray.
let mallaAct: Mesh
let espejoAct = false
const segunMaterial: Admite = (triangulo, frente) => {
  const { geometry, material } = mallaAct
  const i = triangulo * 3
  const { start, count } = geometry.drawRange
  if (i < start || i >= start + count) return false
  let m: Material | undefined
  if (Array.isArray(material)) {
    for (const g of geometry.groups)
      if (i >= g.start && i < g.start + g.count) m = material[g.materialIndex ?? 0]
    if (!m) return false
  } else m = material
  return m.side === DoubleSide || (m.side === FrontSide) === (frente !== espejoAct)
}

const lados: Side[] = []

/** The renderer's own ray cast against one mesh, from both sides when `ambas`. */
function general(m: Mesh, far: number, ambas: boolean): Intersection | null {
  const materiales = Array.isArray(m.material) ? m.material : [m.material]
  rayo.far = far
  impactos.length = 0
  lados.length = 0
  try {
    if (ambas)
      for (const mat of materiales) {
        lados.push(mat.side)
        mat.side = DoubleSide
      }
    m.raycast(rayo, impactos)
  } finally {
    // Backwards, as one material may stand in several places.
    for (let i = lados.length - 1; i >= 0; i--) materiales[i].side = lados[i]
  }
  let mejor: Intersection | null = null
  for (const i of impactos) if (!mejor || i.distance < mejor.distance) mejor = i
  impactos.length = 0
  return mejor
}

/** Nearest hit of `lista`; `ambas`: faces count from both sides, whatever their material shows. */
function buscar(
  o: Vector3,
  d: Vector3,
  far: number,
  lista: readonly Mesh[],
  ignorar: Ignorar | null,
  ambas: boolean,
): GolpeMalla | null {
  let mejor = far
  let hay = false
  const l = lugaresDe(lista)
  for (let k = 0; k < lista.length; k++) {
    const f = cercana(l, lista, k, o, mejor)
    if (!f) continue
    const m = lista[k]
    // The sphere, as far as the ray still has to look.
    const { center: c, radius: r } = f.esfera
    const x = c.x - o.x
    const y = c.y - o.y
    const z = c.z - o.z
    const l2 = x * x + y * y + z * z
    if (l2 > (mejor + r) * (mejor + r)) continue
    const a = x * d.x + y * d.y + z * d.z
    if (l2 - a * a > r * r + 1e-6 || (a < 0 && l2 > r * r)) continue
    if (ignorar?.(m)) continue

    const g = rejillaDe(m, f)
    if (g) {
      mallaAct = m
      espejoAct = f.espejo
      if (!g.rayo(o, d, mejor, ambas ? null : segunMaterial)) continue
      if (hay && g.t >= mejor) continue
      mejor = g.t
      respuesta.faceIndex = g.triangulo
      normalDe(g.tri, g.triangulo * 9, f.espejo)
    } else {
      rayo.ray.origin.copy(o)
      rayo.ray.direction.copy(d)
      const i = general(m, mejor, ambas)
      if (!i || (hay && i.distance >= mejor)) continue
      mejor = i.distance
      respuesta.faceIndex = i.faceIndex ?? 0
      if (i.face) respuesta.normal.copy(i.face.normal).transformDirection(m.matrixWorld)
      else respuesta.normal.copy(d).negate()
    }
    hay = true
    respuesta.distance = mejor
    respuesta.object = m
  }
  return hay ? respuesta : null
}

const lado1 = new Vector3()
const lado2 = new Vector3()

function normalDe(t: Float32Array, k: number, espejo: boolean): void {
  lado1.set(t[k + 3] - t[k], t[k + 4] - t[k + 1], t[k + 5] - t[k + 2])
  lado2.set(t[k + 6] - t[k], t[k + 7] - t[k + 1], t[k + 8] - t[k + 2])
  respuesta.normal.crossVectors(lado1, lado2).normalize()
  if (espejo) respuesta.normal.negate()
}

/**
 * The first hit from `o` along the unit direction `d` within `far`, faces counting from both sides. Meshes
 * for which `ignorar` answers true are passed through.
 */
export const primerGolpeCamara = (
  o: Vector3,
  d: Vector3,
  far: number,
  lista: readonly Mesh[],
  ignorar: Ignorar | null = null,
) => buscar(o, d, far, lista, ignorar, true)

/** The same, but a face counts only from the side that its material shows. */
export const primerGolpeVisible = (
  o: Vector3,
  d: Vector3,
  far: number,
  lista: readonly Mesh[],
  ignorar: Ignorar | null = null,
) => buscar(o, d, far, lista, ignorar, false)

const cerca: Cercano = { d2: 0, x: 0, z: 0 }

/**
 * The point of the meshes that stands nearest to `p`, on its own height, within `radio`; null when there is
 * none. The record is reused.
 */
export function paredCercana(
  p: Vector3,
  radio: number,
  lista: readonly Mesh[],
  ignorar: Ignorar | null = null,
): Cercano | null {
  let hay = false
  cerca.d2 = radio * radio
  const l = lugaresDe(lista)
  for (let k = 0; k < lista.length; k++) {
    const f = cercana(l, lista, k, p, radio)
    if (!f) continue
    const m = lista[k]
    const r = f.esfera.radius + radio
    if (f.esfera.center.distanceToSquared(p) > r * r || ignorar?.(m)) continue
    const g = rejillaDe(m, f) ?? new Rejilla(triangulosDe(m), false)
    if (g.cercano(p.x, p.y, p.z, cerca)) hay = true
  }
  return hay ? cerca : null
}

/** Builds the grids of a stage while it loads, so that no ray has to wait for one in play. */
export function prepararRejillas(lista: readonly Mesh[]): void {
  for (const m of lista) {
    const f = fichaDe(m)
    if (f) rejillaDe(m, f)
  }
}
