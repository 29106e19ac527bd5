import { BoxGeometry, Group, Mesh, PerspectiveCamera, Vector4 } from 'three'
import { expect, test } from 'vitest'
import { recuadroDe } from './recuadro'

const vista = new Vector4(0, 0, 800, 600)

function en(x: number, z: number) {
  const raiz = new Group().add(new Mesh(new BoxGeometry(1, 1, 1)))
  raiz.position.set(x, 0, z)
  raiz.updateMatrixWorld(true)
  const cam = new PerspectiveCamera(60, 800 / 600, 0.1, 100)
  cam.updateMatrixWorld(true)
  const r = recuadroDe(raiz, cam, vista)
  return r && { ...r }
}

test('the copied rectangle is what the material reads', () => {
  const medio = en(0, -10)
  // A sphere of 0.87 m round the middle; pixels to a metre there: 300 / (tan 30° · 9.13).
  expect(medio?.x).toBe(Math.floor(400 - 49.2 * 0.75 * 1 - 2) - 0)
  expect((medio?.x ?? 0) + (medio?.ancho ?? 0)).toBe(800 - (medio?.x ?? 0))
  // Out at the side it lies nearer to the middle than he does.
  const lado = en(6, -10)
  expect((lado?.x ?? 0) + (lado?.ancho ?? 0)).toBeLessThan(800 * 0.9)
  expect(en(0, 5)).toBeNull()
  // He stands in the camera's face: the whole height, nothing beyond the view.
  const cerca = en(0, -0.3)
  expect(cerca?.y).toBe(0)
  expect(cerca?.alto).toBe(600)
  expect(cerca?.ancho).toBeLessThanOrEqual(800)
})
