/*
 * Holds the ray and wall queries against known answers: three's own `Raycaster` for random scenes,
 * and distances worked out by hand for simple boxes. Other tests count calls through spies, to
 * show that grids, turns and cells really spare work. The searches read `matrixWorld`, so a mesh
 * must have it updated after each move and before the next query.
 */
import {
  BackSide,
  BoxGeometry,
  BufferAttribute,
  BufferGeometry,
  DoubleSide,
  FrontSide,
  Matrix4,
  Mesh,
  MeshBasicMaterial,
  Raycaster,
  Vector3,
} from 'three'
import { expect, test, vi } from 'vitest'
import { paredCercana, prepararRejillas, primerGolpeCamara, primerGolpeVisible } from '.'
import { Rejilla } from './rejilla'

/** The same numbers in every run. */
function azar(semilla: number) {
  let s = semilla
  return () => {
    // The product stays below 2^53, so the remainder is exact and the sequence is the same
    // everywhere.
    s = (s * 1664525 + 1013904223) % 4294967296
    return s / 4294967296
  }
}

/** A cloud of triangles: many small ones, some that cross hundreds of cells, a few too large for the grid. */
function nube(n: number, r: () => number): BufferGeometry {
  const p = new Float32Array(n * 9)
  for (let i = 0; i < n; i++) {
    // The first case wins where both fit: triangle 350 gets 80, not 9. Triangle 0 is always a huge
    // one, even in the smallest cloud.
    const largo = i % 50 === 0 ? 80 : i % 7 === 0 ? 9 : 1.5
    const c = [r() * 40 - 20, r() * 8, r() * 40 - 20]
    for (let k = 0; k < 9; k++) p[i * 9 + k] = c[k % 3]! + (r() - 0.5) * largo
  }
  return new BufferGeometry().setAttribute('position', new BufferAttribute(p, 3))
}

const material = (side: typeof DoubleSide | typeof FrontSide | typeof BackSide) =>
  new MeshBasicMaterial({ side })

test('the grid finds what testing every triangle finds', () => {
  const r = azar(7)
  // The clouds of 900 and 400 triangles get cells; the one of 10 has 30 vertex references, under
  // the 60 needed, and is tested whole. The box brings groups with a material each.
  const mallas = [
    new Mesh(nube(900, r), material(DoubleSide)),
    new Mesh(nube(400, r), material(FrontSide)),
    new Mesh(nube(10, r), material(BackSide)),
    new Mesh(new BoxGeometry(3, 2, 4, 6, 6, 6), [
      material(FrontSide),
      material(BackSide),
      material(DoubleSide),
      material(FrontSide),
      material(BackSide),
      material(DoubleSide),
    ]),
  ]
  mallas[1]!.position.set(3, 1, -2)
  mallas[1]!.rotation.set(0.3, 1.2, -0.4)
  // The negative factor mirrors the mesh, so front and back faces change places in the search.
  mallas[1]!.scale.set(1, 1, -1.5)
  mallas[3]!.position.set(-4, 2, 5)
  for (const m of mallas) m.updateMatrixWorld()

  const rayo = new Raycaster()
  const o = new Vector3()
  const d = new Vector3()
  let golpes = 0
  for (let i = 0; i < 1500; i++) {
    o.set(r() * 60 - 30, r() * 12 - 2, r() * 60 - 30)
    // One ray in five runs along an axis, where cell borders are met exactly.
    if (i % 5 === 0) d.set(0, i % 10 ? -1 : 1, 0)
    else d.set(r() - 0.5, r() - 0.5, r() - 0.5).normalize()
    const far = 0.5 + r() * 60
    rayo.set(o, d)
    rayo.far = far
    // Three sorts its hits by distance, so the first is the nearest.
    const debido = rayo.intersectObjects(mallas, false)[0]
    const hay = primerGolpeVisible(o, d, far, mallas)
    // Misses are compared too: both sides are then undefined.
    expect(hay?.object, `ray ${i}`).toBe(debido?.object)
    if (!hay || !debido) continue
    golpes++
    expect(hay.distance).toBeCloseTo(debido.distance, 3)
    expect(hay.faceIndex).toBe(debido.faceIndex)
    const normal = debido.face!.normal.clone().transformDirection(debido.object.matrixWorld)
    // The stretched mesh is left out: `transformDirection` doesn't keep a normal upright on its
    // face under uneven scale, while the grid takes its normal from the world corners.
    if (debido.object !== mallas[1]) expect(hay.normal.dot(normal)).toBeCloseTo(1, 3)
    // Whatever the camera's ray meets, it never reaches farther than the one that respects the faces.
    expect(primerGolpeCamara(o, d, far, mallas)!.distance).toBeLessThanOrEqual(hay.distance + 1e-6)
  }
  // Without enough hits the comparisons above would prove little.
  expect(golpes).toBeGreaterThan(300)
})

test('a wall counts from behind for the camera, and ignored meshes are passed through', () => {
  const pared = new Mesh(new BoxGeometry(2, 2, 0.5, 4, 4, 4), material(FrontSide))
  pared.updateMatrixWorld()
  // The ray starts in the middle of the box, so it meets the wall 0.25 away from behind, where
  // FrontSide shows nothing.
  const o = new Vector3(0, 0, 0)
  const d = new Vector3(0, 0, 1)
  expect(primerGolpeVisible(o, d, 5, [pared])).toBeNull()
  expect(primerGolpeCamara(o, d, 5, [pared])!.distance).toBeCloseTo(0.25)
  expect(primerGolpeCamara(o, d, 0.2, [pared])).toBeNull()
  expect(primerGolpeCamara(o, d, 5, [pared], m => m === pared)).toBeNull()
})

test('a large mesh that keeps moving is built twice at most, and is met where it stands', () => {
  // 300 triangles make 900 references, enough for the limit on rebuilding to apply.
  const puerta = new Mesh(new BoxGeometry(1, 2, 0.2, 5, 5, 5), material(FrontSide))
  const general = vi.spyOn(puerta, 'raycast')
  const o = new Vector3(0, 0, -5)
  const d = new Vector3(0, 0, 1)
  for (let i = 0; i < 5; i++) {
    puerta.position.z = i
    puerta.updateMatrixWorld()
    // The near face stands at `i` - 0.1 and the ray starts at -5, hence 4.9 + `i`. The second
    // query finds the mesh unmoved and reuses what the first left.
    for (let k = 0; k < 2; k++) expect(primerGolpeCamara(o, d, 20, [puerta])!.distance).toBeCloseTo(4.9 + i)
  }
  // Built at its first two places; the three later ones use the general cast, twice each.
  expect(general).toHaveBeenCalledTimes(6)
  // The general cast sets the material to DoubleSide for the camera's ray and must put it back.
  expect((puerta.material as MeshBasicMaterial).side).toBe(FrontSide)
})

test('among many meshes a ray leaves aside those far away, and meets whoever comes from there', () => {
  const mallas = Array.from({ length: 40 }, (_, i) => {
    const m = new Mesh(new BoxGeometry(1, 2, 0.2), material(FrontSide))
    m.position.set(10 * i, 0, 3)
    m.updateMatrixWorld()
    return m
  })
  const o = new Vector3(0, 0, 0)
  const d = new Vector3(0, 0, 1)
  const golpe = () => primerGolpeCamara(o, d, 5, mallas)
  // The first query looks at each mesh and notes its sphere; only later ones can leave any aside.
  expect(golpe()!.object).toBe(mallas[0])
  const miradas = vi.spyOn(Matrix4.prototype, 'equals')
  for (let i = 0; i < 50; i++) golpe()
  // The near mesh is compared in each of the 50 queries, and 12 others have their turn, which
  // makes 62. Asking all would take 2000.
  expect(miradas.mock.calls.length).toBeLessThan(100)
  miradas.mockRestore()
  // A truck at 20 m/s, seen 15 times a second with six rays each.
  const camion = mallas[30]!
  // A turn comes round every 40 × 4 = 160 queries, about 36 m of driving here, so the move is
  // noticed long before the truck arrives. From then on its noted radius is infinite and it is
  // asked each time.
  for (let x = 300; x > -0.4; x -= 20 / 15) {
    camion.position.set(x, 0, 2)
    camion.updateMatrixWorld()
    for (let i = 0; i < 6; i++) expect(golpe()!.object, `at ${x}`).toBe(mallas[Math.abs(x) < 0.5 ? 30 : 0])
  }
  // Another list in the same array.
  mallas.reverse()
  // The notes belong to the array, but each place also remembers its mesh. After the reversal none
  // matches, so all are looked at again.
  expect(golpe()!.object).toBe(camion)
  mallas.length = 0
  expect(golpe()).toBeNull()
})

test('a ray costs the cells that it crosses, not the triangles of the stage', () => {
  const r = azar(3)
  const tri = new Float32Array(50_000 * 9)
  for (let i = 0; i < 50_000; i++) {
    const c = [r() * 200, r() * 6, r() * 200]
    for (let k = 0; k < 9; k++) tri[i * 9 + k] = c[k % 3]! + r() * 0.5
  }
  const g = new Rejilla(tri)
  const probar = vi.spyOn(g as unknown as { probar: () => void }, 'probar')
  // The direction has length 1, as the search expects, and the ray ends after 3 of the 200 units.
  g.rayo({ x: 100, y: 2, z: 100 }, { x: 0.8, y: 0, z: 0.6 }, 3, null)
  expect(probar.mock.calls.length).toBeLessThan(60)
})

test('numbers that are none end a ray, and a damaged triangle hides no sound one', () => {
  // Only the first triangle is sound and within reach, at z = 5. The second has an infinite corner
  // and lies nearer, so it would win if it counted.
  const tri = Float32Array.from([
    ...[0, 0, 5, 4, 0, 5, 0, 4, 5],
    ...[0, 0, 2, Number.POSITIVE_INFINITY, 0, 2, 0, 4, 2],
    ...[0, 0, Number.NaN, 4, 0, 1, 0, 4, 1],
    ...[0, 0, 1e9, 1, 0, 1e9, 0, 1, 1e9],
  ])
  for (const celdas of [true, false]) {
    const g = new Rejilla(tri, celdas)
    const desde = { x: 1, y: 1, z: 0 }
    const hacia = { x: 0, y: 0, z: 1 }
    expect([g.rayo(desde, hacia, Infinity, null), g.t, g.triangulo]).toEqual([true, 5, 0])
    // A bad origin or direction must give a plain miss, with cells and without.
    for (const mal of [Number.NaN, Infinity, -Infinity]) {
      expect(g.rayo({ ...desde, x: mal }, hacia, 50, null)).toBe(false)
      expect(g.rayo(desde, { ...hacia, y: mal }, 50, null)).toBe(false)
    }
  }
})

test('the nearest wall is found on the height of the query', () => {
  const pared = new Mesh(new BoxGeometry(4, 1, 0.2, 4, 4, 4), material(DoubleSide))
  pared.position.set(0, 0.5, 2)
  const chica = new Mesh(new BoxGeometry(0.2, 1, 0.2), material(DoubleSide))
  chica.position.set(0.5, 1.5, 0)
  for (const m of [pared, chica]) m.updateMatrixWorld()
  prepararRejillas([pared, chica])
  const cerca = paredCercana(new Vector3(0.3, 0.4, 1.5), 0.6, [pared, chica])!
  // The wall's near face is at 2 - 0.1 = 1.9, so from 1.5 it is 0.4 away. The values are read
  // before the next query, which reuses the record.
  expect([cerca.x, cerca.z, Math.sqrt(cerca.d2)]).toEqual([
    expect.closeTo(0.3),
    expect.closeTo(1.9),
    expect.closeTo(0.4),
  ])
  // At height 1.4 the long wall, which ends at 1, no longer counts, and the small box is too far
  // off.
  expect(paredCercana(new Vector3(0.3, 1.4, 1.5), 0.6, [pared, chica])).toBeNull()
  expect(paredCercana(new Vector3(0, 1.4, 0), 0.6, [pared, chica])!.x).toBeCloseTo(0.4)
})
