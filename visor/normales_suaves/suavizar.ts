// Averages the normals of vertices that lie at the same place, unless the faces bend too sharply there.
import {
  type BufferGeometry,
  type InterleavedBufferAttribute,
  Matrix3,
  Mesh,
  type Object3D,
  SkinnedMesh,
  Vector3,
} from 'three'

type Atributo = ReturnType<BufferGeometry['getAttribute']> | InterleavedBufferAttribute

/** Both sets of a geometry's normals, in its own space. */
export interface Normales {
  atributo: Atributo
  caras: Float32Array
  suaves: Float32Array
  /** Which of them it holds now. */
  puestas: boolean
}

/** Vertices whose normals are closer than this belong to one round surface. */
const UMBRAL = { fija: Math.cos((50 * Math.PI) / 180), piel: Math.cos((70 * Math.PI) / 180) } as const
/** Cells to a metre: vertices in one of 2 mm count as one place. */
const CELDAS = 500
/** A place where more vertices meet belongs to a broken model: comparing them all would take for ever. */
const JUNTOS_MAX = 512

interface Parte {
  malla: Mesh
  atributo: Atributo
  /** Of its first vertex among all of the model's. */
  desde: number
  umbral: number
  /** To world space; null for characters, whose normals are compared as they are. */
  matriz: Matrix3 | null
}

const punto = new Vector3()
const n = new Vector3()

function partesDe(raiz: Object3D, hechas: { has(g: BufferGeometry): boolean }): [Parte[], number] {
  const partes: Parte[] = []
  const vistas = new Set<BufferGeometry>()
  let total = 0
  raiz.updateMatrixWorld(true)
  raiz.traverse(malla => {
    if (!(malla instanceof Mesh)) return
    const { geometry: g } = malla
    const atributo = g.getAttribute('normal')
    if (!atributo || !g.hasAttribute('position') || hechas.has(g) || vistas.has(g)) return
    vistas.add(g)
    const piel = malla instanceof SkinnedMesh
    const umbral = piel ? UMBRAL.piel : UMBRAL.fija
    const matriz = piel ? null : new Matrix3().getNormalMatrix(malla.matrixWorld)
    partes.push({ malla, atributo, desde: total, umbral, matriz })
    total += atributo.count
  })
  return [partes, total]
}

/** Three numbers for each vertex; the attribute's own array where it already is one. */
function triples(a: Atributo): Float32Array {
  if (!('isInterleavedBufferAttribute' in a) && !a.normalized && a.array instanceof Float32Array)
    return a.array
  const v = new Float32Array(a.count * 3)
  for (let i = 0; i < a.count; i++) n.fromBufferAttribute(a, i).toArray(v, i * 3)
  return v
}

/** Positions in the world, in cells. */
function anotarCeldas({ malla, atributo, desde }: Parte, celdas: Int32Array): void {
  const { matrixWorld } = malla
  let k = desde * 3
  if (malla instanceof SkinnedMesh) {
    for (let i = 0; i < atributo.count; i++, k += 3)
      malla
        .getVertexPosition(i, punto)
        .applyMatrix4(matrixWorld)
        .multiplyScalar(CELDAS)
        .round()
        .toArray(celdas, k)
    return
  }
  const p = triples(malla.geometry.getAttribute('position'))
  const e = matrixWorld.elements
  for (let i = 0; i < atributo.count * 3; i += 3, k += 3) {
    const x = p[i]
    const y = p[i + 1]
    const z = p[i + 2]
    celdas[k] = Math.round((e[0] * x + e[4] * y + e[8] * z + e[12]) * CELDAS)
    celdas[k + 1] = Math.round((e[1] * x + e[5] * y + e[9] * z + e[13]) * CELDAS)
    celdas[k + 2] = Math.round((e[2] * x + e[6] * y + e[10] * z + e[14]) * CELDAS)
  }
}

/** Cells of all vertices, and their normals in the space where they are compared. */
function leer(partes: readonly Parte[], total: number): { celdas: Int32Array; normales: Float32Array } {
  const celdas = new Int32Array(total * 3)
  const normales = new Float32Array(total * 3)
  for (const parte of partes) {
    const { atributo, desde, matriz } = parte
    anotarCeldas(parte, celdas)
    const v = triples(atributo)
    for (let i = 0, k = desde * 3; i < atributo.count * 3; i += 3, k += 3) {
      n.set(v[i], v[i + 1], v[i + 2])
      if (matriz) n.applyMatrix3(matriz)
      const largo = n.length()
      const f = largo > 1e-4 ? 1 / largo : 1
      normales[k] = n.x * f
      normales[k + 1] = n.y * f
      normales[k + 2] = n.z * f
    }
  }
  return { celdas, normales }
}

/** For each vertex the next one in the same cell, −1 at the end; and the first of each cell. */
function enlazar(celdas: Int32Array): { sigue: Int32Array; primeros: number[] } {
  const total = celdas.length / 3
  const mascara = 2 ** Math.ceil(Math.log2(total * 2 + 1)) - 1
  const tabla = new Int32Array(mascara + 1).fill(-1)
  const sigue = new Int32Array(total).fill(-1)
  const ultimo = new Int32Array(total)
  const primeros: number[] = []
  for (let i = 0; i < total; i++) {
    const x = celdas[i * 3]
    const y = celdas[i * 3 + 1]
    const z = celdas[i * 3 + 2]
    let h = (Math.imul(x, 73856093) ^ Math.imul(y, 19349663) ^ Math.imul(z, 83492791)) & mascara
    for (; ; h = (h + 1) & mascara) {
      const j = tabla[h]
      if (j < 0) {
        tabla[h] = ultimo[i] = i
        primeros.push(i)
        break
      }
      if (celdas[j * 3] !== x || celdas[j * 3 + 1] !== y || celdas[j * 3 + 2] !== z) continue
      sigue[ultimo[j]] = i
      ultimo[j] = i
      break
    }
  }
  return { sigue, primeros }
}

/** Two or more, and few enough to be compared with each other. */
function seComparan(primero: number, sigue: Int32Array): boolean {
  let cuantos = 0
  for (let a = primero; a >= 0 && cuantos <= JUNTOS_MAX; a = sigue[a]) cuantos++
  return cuantos > 1 && cuantos <= JUNTOS_MAX
}

function promediar(partes: readonly Parte[], celdas: Int32Array, normales: Float32Array): Float32Array {
  const suaves = normales.slice()
  const umbral = new Float32Array(normales.length / 3)
  for (const { desde, atributo, umbral: u } of partes) umbral.fill(u, desde, desde + atributo.count)
  const { sigue, primeros } = enlazar(celdas)
  for (const primero of primeros) {
    if (!seComparan(primero, sigue)) continue
    for (let a = primero; a >= 0; a = sigue[a]) {
      const ax = normales[a * 3]
      const ay = normales[a * 3 + 1]
      const az = normales[a * 3 + 2]
      n.set(0, 0, 0)
      for (let b = primero; b >= 0; b = sigue[b]) {
        const x = normales[b * 3]
        const y = normales[b * 3 + 1]
        const z = normales[b * 3 + 2]
        if (ax * x + ay * y + az * z < umbral[a]) continue
        n.x += x
        n.y += y
        n.z += z
      }
      if (n.length() > 1e-5) n.normalize().toArray(suaves, a * 3)
    }
  }
  return suaves
}

/** Both sets for every geometry of a model that isn't in `hechas` yet. */
export function calcular(raiz: Object3D, hechas: WeakMap<BufferGeometry, Normales>): void {
  const [partes, total] = partesDe(raiz, hechas)
  if (!total) return
  const { celdas, normales } = leer(partes, total)
  const todas = promediar(partes, celdas, normales)
  for (const { malla, atributo, desde, matriz } of partes) {
    const caras = triples(atributo).slice(0, atributo.count * 3)
    const suaves = todas.slice(desde * 3, desde * 3 + caras.length)
    if (matriz) {
      const vuelta = matriz.clone().invert()
      for (let i = 0; i < suaves.length; i += 3) {
        n.set(suaves[i], suaves[i + 1], suaves[i + 2])
          .applyMatrix3(vuelta)
          .normalize()
        suaves[i] = n.x
        suaves[i + 1] = n.y
        suaves[i + 2] = n.z
      }
    }
    hechas.set(malla.geometry, { atributo, caras, suaves, puestas: false })
  }
}
