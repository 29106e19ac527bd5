/*
 * Checks a silhouette's points and bounds against three's own skinning of a two-bone box. The
 * silhouette takes only the geometry and bind matrix; the pose reaches it through the bone
 * matrices. Spoilt inputs come last because they overwrite the shared matrices and weights.
 */
import {
  Bone,
  Box3,
  BoxGeometry,
  BufferAttribute,
  Matrix4,
  MeshBasicMaterial,
  Skeleton,
  SkinnedMesh,
  Vector3,
} from 'three'
import { expect, test } from 'vitest'
import { extremosEn, hacerSilueta, PUNTO } from './silueta'

test('a silhouette holds every vertex in any pose, and lies close round them', () => {
  const huesos = [new Bone(), new Bone()]
  huesos[0].add(huesos[1])
  const g = new BoxGeometry(0.4, 2, 0.4, 1, 4)
  const n = g.attributes.position.count
  const cual = Array.from({ length: n }, (_, i) => (g.attributes.position.getY(i) > 0 ? 1 : 0))
  g.setAttribute('skinIndex', new BufferAttribute(Uint8Array.from(cual.flatMap(h => [h, 0, 0, 0])), 4))
  g.setAttribute('skinWeight', new BufferAttribute(Float32Array.from(cual.flatMap(() => [1, 0, 0, 0])), 4))
  const piel = new SkinnedMesh(g, new MeshBasicMaterial())
  piel.add(huesos[0])
  piel.updateMatrixWorld(true)
  piel.bind(new Skeleton(huesos), new Matrix4().makeTranslation(0, 0.5, 0))
  piel.position.set(4, 0, -2)
  huesos[0].rotation.x = Math.PI / 2
  huesos[1].position.x = 3
  piel.updateMatrixWorld(true)
  // `extremosEn` reads `boneMatrices`, which only this call fills; `getVertexPosition` works from
  // the bones' world matrices instead.
  piel.skeleton.update()

  const s = hacerSilueta(g, piel.bindMatrix)
  const { boneMatrices } = piel.skeleton
  if (!s || !boneMatrices) throw new Error('no silhouette')
  const a = new Matrix4().makeRotationY(Math.PI / 2).setPosition(1, 2, 3)
  const caja = new Box3()
  expect(extremosEn(s, boneMatrices, a, caja.min, caja.max)).toBe(true)
  const justa = new Box3()
  const v = new Vector3()
  const punto = new Vector3()
  const hueso = new Matrix4()
  for (let i = 0; i < n; i++) {
    piel.getVertexPosition(i, v).applyMatrix4(piel.matrixWorld)
    // What the shader makes of it.
    hueso.fromArray(boneMatrices, s.puntos[i * PUNTO + 3] * 16)
    expect(
      punto
        .fromArray(s.puntos, i * PUNTO)
        .applyMatrix4(hueso)
        .distanceTo(v),
    ).toBeLessThan(1e-5)
    // Changes `v` in place, so it has to follow the comparison above.
    justa.expandByPoint(v.applyMatrix4(a))
  }
  // Equality holds because each corner of both bones' boxes is itself a vertex; on a rounder mesh
  // the bounds may be looser.
  for (const k of ['min', 'max'] as const) expect(caja[k].distanceTo(justa[k])).toBeLessThan(1e-5)

  // The first bone's shift along y: NaN passes through `Math.min` and `Math.max` into the final
  // sum.
  boneMatrices[13] = Number.NaN
  expect(extremosEn(s, boneMatrices, a, caja.min, caja.max)).toBe(false)
  g.attributes.skinWeight.setXYZW(0, 0.5, 0.5, 0, 0)
  expect(hacerSilueta(g, piel.bindMatrix)).toBe(null)
})
