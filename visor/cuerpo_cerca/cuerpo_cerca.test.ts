/*
 * Checks the body's opacity by distance, the twins that write its depth, and hiding it. Each mesh
 * test builds its own body through cuerpo; its gemela looks the twin up anew at each call, as none
 * exists until depth is first switched on.
 */
import { BoxGeometry, Group, Mesh, MeshBasicMaterial, Texture } from 'three'
import { expect, it } from 'vitest'
import { alfaPorDistancia, esParteDeCuerpo, gemelasProfundidad, ocultarCuerpo, prepararCuerpo } from '.'

// Two straight pieces meet at 0.5 m with 0.25. For 0.85: 0.25 + (0.35 / 0.7) * 0.75 = 0.625; for
// 0.425: (0.075 / 0.15) * 0.25 = 0.125.
it.each([
  [null, 1],
  [1.2, 1],
  [0.85, 0.625],
  [0.5, 0.25],
  [0.425, 0.125],
  [0.35, 0],
  [0, 0],
])('from %s m the body has opacity %f', (d, a) => {
  expect(alfaPorDistancia(d)).toBeCloseTo(a)
})

function cuerpo() {
  const parte = new Mesh(new BoxGeometry(), new MeshBasicMaterial())
  const obj = prepararCuerpo(new Group().add(parte))
  const gemela = () => parte.children.find(h => h instanceof Mesh) as Mesh<BoxGeometry, MeshBasicMaterial>
  return { parte, obj, gemela }
}

it('writes the depth of what is seen, holes included, and follows a change of clothes', () => {
  const { parte, obj, gemela } = cuerpo()
  // Switching off a part that has no twin yet makes none.
  gemelasProfundidad(obj, false, esParteDeCuerpo)
  expect(gemela()).toBeUndefined()
  gemelasProfundidad(obj, true, esParteDeCuerpo)
  expect(gemela()).toMatchObject({
    visible: true,
    renderOrder: 950,
    material: { colorWrite: false, map: null },
  })
  const map = new Texture()
  parte.material = new MeshBasicMaterial({ map, alphaTest: 0.5 })
  gemelasProfundidad(obj, true, esParteDeCuerpo)
  expect(gemela().material).toMatchObject({ map, alphaTest: 0.5, colorWrite: false })
  expect(parte.children.length).toBe(1)
  gemelasProfundidad(obj, false, esParteDeCuerpo)
  expect(gemela().visible).toBe(false)
})

it('hides the body, but leaves it in the scene for its shadow', () => {
  const { parte, obj } = cuerpo()
  const C = { obj, oculto: false }
  // The mesh must stay visible, since three.js leaves invisible objects out of the shadow maps
  // too; just the material's writes are turned off.
  ocultarCuerpo(C, true)
  expect([C.oculto, parte.visible, parte.material.colorWrite, parte.material.depthWrite]).toEqual([
    true,
    true,
    false,
    false,
  ])
  ocultarCuerpo(C, false)
  expect(parte.material.colorWrite).toBe(true)
})
