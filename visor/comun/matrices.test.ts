/*
 * Checks how scene matrices are updated, and how the engine stores them. The first two tests build
 * the same small tree with `armar` and read world x after each pass over the scene. The third
 * patches `Vector3.prototype` for all that runs afterwards, so its two measurements can't change
 * places.
 */
import { setFlagsFromString } from 'node:v8'
import { Group, Matrix4, Mesh, type Object3D, Scene, Vector3 } from 'three'
import { expect, test } from 'vitest'
import { fijar, leerColumnasAparte, ubicarLoVisible } from './matrices'

const x = (o: Object3D): number => o.matrixWorld.elements[12]

function armar() {
  const escena = new Scene()
  ubicarLoVisible(escena)
  const grupo = new Group()
  const hijo = new Mesh()
  escena.add(grupo.add(hijo))
  return { escena, grupo, hijo }
}

test('what is hidden waits, and is in its place as soon as it shows or somebody asks', () => {
  const { escena, grupo, hijo } = armar()
  const quieto = new Mesh()
  quieto.matrixAutoUpdate = false
  grupo.add(quieto)
  escena.updateMatrixWorld()
  hijo.visible = quieto.visible = false
  grupo.position.x = 2
  hijo.position.x = 1
  escena.updateMatrixWorld()
  expect([x(grupo), x(hijo), x(quieto)]).toEqual([2, 0, 0])
  // Asking goes up through the parents, so 2 comes out although the pass left the hidden mesh at
  // 0.
  expect(quieto.getWorldPosition(new Vector3()).x).toBe(2)

  grupo.position.x = 5
  escena.updateMatrixWorld()
  hijo.visible = quieto.visible = true
  escena.updateMatrixWorld()
  expect([x(hijo), x(quieto)]).toEqual([6, 5])
})

test('what is fixed stays where it was put, and nobody goes through it', () => {
  const { escena, grupo, hijo } = armar()
  grupo.position.x = 3
  hijo.position.x = 1
  fijar(grupo)
  expect([x(grupo), x(hijo)]).toEqual([3, 4])
  // Even a forced pass must turn back at the group: one visit to the child fails the test.
  hijo.updateMatrix = () => expect.unreachable()
  escena.updateMatrixWorld(true)
  expect(x(hijo)).toBe(4)
})

test('a matrix stays a list of numbers for the browser, whatever lists vectors are read from', () => {
  setFlagsFromString('--allow-natives-syntax')
  // Built from text because `%` parses only once the flag above is set.
  const soloNumeros = new Function('lista', 'return %HasDoubleElements(lista)')
  const leer = () => {
    const v = new Vector3()
    let m = new Matrix4()
    for (let i = 0; i < 100_000; i++) {
      // The string makes this a mixed list; `Reflect.apply` gets it past the parameter types.
      Reflect.apply(v.fromArray, v, [[1.5, 2, 3, 'lamp']])
      v.setFromMatrixColumn((m = new Matrix4().makeRotationY(i + 0.5)), 1)
    }
    expect(v.y).toBe(1)
    return soloNumeros(m.elements)
  }
  // Should this fail one day, the remedy is no longer needed.
  expect(leer()).toBe(false)
  leerColumnasAparte()
  expect(leer()).toBe(true)
})
