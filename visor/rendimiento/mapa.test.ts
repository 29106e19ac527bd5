import {
  BoxGeometry,
  type Camera,
  DataTexture,
  Group,
  Mesh,
  MeshBasicMaterial,
  type Object3D,
  PerspectiveCamera,
  Raycaster,
  Scene,
  Vector3,
  type WebGLRenderer,
} from 'three'
import { beforeEach, expect, test } from 'vitest'
import { MapaJunto } from '.'

/** Draws nothing, but asks everybody as the renderer does. */
let dibujadas: Mesh[] = []
const renderer = {
  xr: { enabled: false, isPresenting: false },
  render(escena: Object3D, camara: Camera): void {
    dibujadas = []
    escena.updateMatrixWorld()
    escena.traverseVisible(o => {
      // The layer test has to come first and reach groups too: testing the layers of `mundo` is
      // what makes MapaJunto put its list in place, before the walk goes down to the children.
      if (o.layers.test(camara.layers) && o instanceof Mesh) dibujadas.push(o)
    })
  },
} as unknown as WebGLRenderer

const suelo = new DataTexture(new Uint8Array(4), 1, 1)
const vidrio = new DataTexture(new Uint8Array(4), 1, 1)

/** A floor, and a see-through pane. */
function pieza(nombre: string): Group {
  const malla = (que: string, m: MeshBasicMaterial) => {
    const o = new Mesh(new BoxGeometry(), m)
    o.geometry.clearGroups()
    o.name = `${que} ${nombre}`
    return o
  }
  return new Group().add(
    malla('floor', new MeshBasicMaterial({ map: suelo })),
    malla('pane', new MeshBasicMaterial({ map: vidrio, transparent: true })),
  )
}

let mundo: Group
let escena: Scene
let piezas: Group[]
let mapa: MapaJunto
const ver = () => {
  renderer.render(escena, new PerspectiveCamera())
  return dibujadas.map(m => m.name)
}

beforeEach(() => {
  mundo = new Group()
  escena = new Scene().add(mundo)
  piezas = ['a', 'b', 'c'].map(pieza)
  mapa = new MapaJunto(mundo, renderer)
  mundo.add(...piezas)
  mapa.unir(piezas)
})

test('the renderer finds like meshes joined, everybody else finds the pieces', () => {
  // Panes are transparent without being additive, so they stay single; joined meshes are appended
  // after them. The floors share texture, look and place, hence one mesh of 3 × 36 indices, a box
  // having 6 sides of 2 triangles.
  expect(ver()).toEqual(['pane a', 'pane b', 'pane c', 'junta_3'])
  const { geometry } = dibujadas[3]
  expect(geometry.index?.count).toBe(3 * 36)
  expect(mundo.children).toEqual(piezas)

  const bala = new Mesh()
  bala.name = 'bullet'
  mundo.add(bala)
  expect(ver()).toContain('bullet')
  bala.removeFromParent()
  expect(ver()).not.toContain('bullet')
})

test('the light changes all materials, and those of the joined meshes too', () => {
  const otro = new MeshBasicMaterial({ map: suelo })
  for (const p of piezas) (p.children[0] as Mesh).material = otro
  ver()
  expect(dibujadas[3].material).toBe(otro)
})

test('a hidden map doesn’t show; pieces that part are drawn one by one', () => {
  for (const p of piezas) p.visible = false
  expect(ver()).toEqual([])
  // Now the pieces disagree, so the whole set falls back to its own meshes, and the hidden ones
  // are skipped by the walk.
  piezas[1].visible = true
  expect(ver()).toEqual(['floor b', 'pane b'])
  for (const p of piezas) p.visible = true
  expect(ver()).toContain('junta_3')
  piezas[0].removeFromParent()
  expect(ver()).toEqual(['floor b', 'pane b', 'floor c', 'pane c'])
})

test('what may show on its own stays out, and a stage leaves nothing', () => {
  mapa.soltar()
  // A piece with a hidden descendant isn't accepted for joining, which leaves two floors for the
  // joined mesh.
  piezas[2].children[0].visible = false
  mapa.unir(piezas)
  expect(ver()).toEqual(['pane a', 'pane b', 'junta_2', 'pane c'])
  let libres = 0
  dibujadas[2].geometry.addEventListener('dispose', () => libres++)
  mapa.soltar()
  expect(libres).toBe(1)
  expect(ver()).toEqual(['floor a', 'pane a', 'floor b', 'pane b', 'pane c'])
})

test('things that lie still are drawn together; who is touched is drawn by himself at once', () => {
  mapa.soltar()
  mundo.clear()
  const material = new MeshBasicMaterial({ map: suelo })
  const cosas = ['ration', 'box', 'scope', 'mine'].map((nombre, i) => {
    const malla = new Mesh(new BoxGeometry(), material)
    malla.name = nombre
    const o = new Group().add(new Group().add(malla))
    o.position.set(10 * i, 0, 0)
    return o
  })
  mundo.add(...cosas)
  mapa.unirCosas(cosas)
  expect(ver()).toEqual(['cosas_4'])
  // Each stands in its own place, where a ray meets the thing itself.
  const { geometry } = dibujadas[0]
  geometry.computeBoundingBox()
  // Boxes one unit wide stand at x = 0, 10, 20 and 30, so the joined geometry reaches from 0 - 0.5
  // to 30 + 0.5.
  expect(geometry.boundingBox?.min.toArray()).toEqual([-0.5, -0.5, -0.5])
  expect(geometry.boundingBox?.max.toArray()).toEqual([30.5, 0.5, 0.5])
  const rayo = new Raycaster(new Vector3(20, 5, 0), new Vector3(0, -1, 0))
  expect(rayo.intersectObject(escena)[0].object.name).toBe('scope')

  let libres = 0
  geometry.addEventListener('dispose', () => libres++)
  cosas[0].visible = false
  expect(ver()).toEqual(['cosas_3'])
  expect(libres).toBe(1)
  cosas[1].position.x += 0.08
  expect(ver()).toEqual(['cosas_2', 'box'])
  expect(dibujadas[1].matrixWorld.elements[12]).toBeCloseTo(10.08)
  cosas[1].position.x = 10
  expect(ver()).toEqual(['cosas_3'])

  const roja = cosas[2].children[0].children[0] as Mesh
  roja.material = new MeshBasicMaterial({ map: suelo, color: 'red' })
  expect(ver()).toEqual(['cosas_2', 'scope'])
  // With the ration still hidden and the scope looking different, only the box is left, and one
  // alone isn't joined.
  cosas[3].removeFromParent()
  expect(ver().toSorted()).toEqual(['box', 'scope'])
})
