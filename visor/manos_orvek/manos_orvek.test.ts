/*
 * Cuts hands and arms out of a tiny made-up body and counts the triangles that end up in each
 * piece. The body is a handful of loose triangles plus named bones at fixed heights, which is all
 * that the cutting reads, so no skeleton is bound. Each test hands over its own loader, and
 * through it decides which bones and meshes exist or whether loading fails.
 */
import {
  Bone,
  BufferGeometry,
  Float32BufferAttribute,
  Group,
  type Object3D,
  SkinnedMesh,
  Vector3,
} from 'three'
import { expect, test, vi } from 'vitest'
import { ManosOrvek } from './manos_orvek'

/** Triangles by the bones of their corners; each lies at its first bone. */
type Cara = readonly [number, number, number]
const CUERPO: readonly Cara[] = [
  [4, 4, 4],
  [4, 4, 3],
  [3, 3, 4],
  [2, 2, 3],
  [9, 9, 9],
  [8, 8, 8],
  [7, 7, 7],
  [0, 0, 0],
]
const LUGAR: Record<number, number> = { 0: 1, 2: 1.4, 3: 1.1, 4: 0.8, 7: 1.4, 8: 1.1, 9: 0.8 }

function piel(caras: readonly Cara[]): SkinnedMesh {
  const geo = new BufferGeometry()
  const esquinas = caras.flatMap(c => c.map((h, k) => [k === 1 ? 0.1 : 0, LUGAR[h] ?? 0, k === 2 ? 0.1 : 0]))
  geo.setAttribute('position', new Float32BufferAttribute(esquinas.flat(), 3))
  // The second bone weighs more and doesn't count.
  geo.setAttribute(
    'skinIndex',
    new Float32BufferAttribute(
      caras.flat().flatMap(h => [h, 4, 0, 0]),
      4,
    ),
  )
  // If weight decided, bone 4 would own every corner and the counts below would change.
  geo.setAttribute(
    'skinWeight',
    new Float32BufferAttribute(
      caras.flat().flatMap(() => [0.1, 0.9, 0, 0]),
      4,
    ),
  )
  return new SkinnedMesh(geo)
}

function modelo(sin: number[] = [], mallas = [piel(CUERPO)]): Object3D {
  const raiz = new Group()
  for (const [n, y] of Object.entries(LUGAR)) {
    if (sin.includes(Number(n))) continue
    const h = new Bone()
    h.name = `hueso_${n}`
    h.position.y = y
    raiz.add(h)
  }
  for (const m of mallas) raiz.add(m)
  return raiz
}

/**
 * The cut pieces have no index, so three points make one triangle.
 */
const caras = (o: Object3D | undefined): number =>
  (o?.children ?? []).reduce((n, m) => n + (m instanceof SkinnedMesh ? 0 : puntos(m).length / 3), 0)
function puntos(m: Object3D): Vector3[] {
  const geo = 'geometry' in m && m.geometry instanceof BufferGeometry ? m.geometry : new BufferGeometry()
  const p = geo.getAttribute('position')
  return Array.from({ length: p.count }, (_, i) => new Vector3().fromBufferAttribute(p, i))
}

test('whole triangles make the hands, shared ones the arms; merged copies are passed over', async () => {
  const unida = piel(CUERPO)
  // This mark keeps the mesh out; otherwise each count below would be doubled.
  unida.userData.unidaPersonaje = 'cuerpo'
  const cargar = vi.fn(async () => modelo([], [piel(CUERPO), unida]))
  const manos = new ManosOrvek(cargar)
  // The second call comes while the first is still loading and has to get the same promise.
  const [a, b] = await Promise.all([manos.preparar(), manos.preparar()])
  expect(a).toBe(b)
  expect(cargar).toHaveBeenCalledTimes(1)
  // A hand needs all three corners: [4,4,3] has only two on bone 4 and stays out.
  expect([caras(a?.right), caras(a?.left)]).toEqual([1, 1])
  const [alto, bajo] = a?.brazos?.right ?? []
  // [2,2,3] is the upper arm's, [3,3,4] the forearm's, and [4,4,3] nobody's.
  expect([caras(alto?.obj), caras(bajo?.obj)]).toEqual([1, 1])
  expect(alto?.largo).toBeCloseTo(0.3)
  // The hand's origin is its bone; an arm hung down, and lies along +y now.
  expect(puntos(a?.right.children[0] ?? new Group())[0]?.length()).toBeCloseTo(0)
  // The corners lie at heights 1.4, 1.4 and 1.1; from the shoulder that is 0, 0 and −0.3, and the
  // turn makes the last one +0.3.
  const hasta = puntos(alto?.obj.children[0] ?? new Group()).map(p => p.y)
  expect(Math.max(...hasta)).toBeCloseTo(0.3)
})

test('a missing hand means none, a missing arm both hands without arms; a failure is told once', async () => {
  const avisar = vi.spyOn(console, 'warn').mockImplementation(() => {})
  const de = (o: () => Promise<Object3D>) => new ManosOrvek(o).preparar()
  // Bone 8 is a joint of the left arm only, yet the right arm goes too, as arms come in pairs.
  expect((await de(async () => modelo([8])))?.brazos).toBeNull()
  expect(avisar).not.toHaveBeenCalled()
  // In turn: no left hand bone, no mesh at all, no triangle wholly on bone 4, and a loader that
  // fails.
  for (const cargar of [
    async () => modelo([9]),
    async () => modelo([], []),
    async () => modelo([], [piel(CUERPO.slice(1))]),
    () => Promise.reject(new Error('404')),
  ]) {
    avisar.mockClear()
    const manos = new ManosOrvek(cargar)
    expect(await manos.preparar()).toBeNull()
    // The failure was already turned into a stored null, so asking again neither loads nor warns.
    expect(await manos.preparar()).toBeNull()
    expect(avisar).toHaveBeenCalledTimes(1)
  }
})
