/*
 * Checks, by the names of the meshes drawn in a pass, when a character of four parts shows as one
 * merged mesh, as a member of a crowd or part by part. Before each test a fresh model is prepared,
 * cloned, given to `cullingPersonajes` and put in a scene of its own. The helpers read the shared
 * `escena`, `copia` and `dibujadas`, so a test with another character or scene has to reassign
 * them before it looks. What one pass leaves behind matters to the next, so the number and order
 * of the `ver` calls are part of many tests.
 */
import {
  Bone,
  BoxGeometry,
  BufferAttribute,
  type Camera,
  DataTexture,
  Group,
  InstancedBufferGeometry,
  Matrix4,
  Mesh,
  MeshBasicMaterial,
  Object3D,
  OrthographicCamera,
  PerspectiveCamera,
  Scene,
  Skeleton,
  SkinnedMesh,
  Vector3,
  type WebGLRenderer,
} from 'three'
import { clone } from 'three/addons/utils/SkeletonUtils.js'
import { beforeEach, expect, test } from 'vitest'
import { cullingPersonajes, prepararPersonajes, REND } from '.'

/** Draws nothing, but asks everybody as the renderer does. */
let dibujadas: Mesh[] = []
const renderer = {
  xr: { enabled: false, isPresenting: false },
  render(escena: Object3D, camara: Camera): void {
    escena.updateMatrixWorld()
    dibujadas = []
    // `traverseVisible` calls back for a node before it reads its children, so a node's layer test
    // can still change which children this pass finds.
    escena.traverseVisible(o => {
      if (o.layers.test(camara.layers) && o instanceof Mesh) dibujadas.push(o)
    })
  },
} as unknown as WebGLRenderer

/**
 * Stays at the origin and looks along -z: a character at z -5 stands in the picture, one at 5
 * behind it.
 */
const vista = new PerspectiveCamera()
const sombra = new OrthographicCamera()
// `set` leaves the camera layer 2 alone, without layer 0, which is how `paraSombra` knows a shadow
// pass.
sombra.layers.set(2)

function modelo(): Group {
  const raiz = new Group()
  const hueso = new Bone()
  raiz.add(hueso)
  const esqueleto = new Skeleton([hueso], [new Matrix4()])
  for (const nombre of ['a', 'b', 'c', 'd']) {
    const map = new DataTexture(new Uint8Array(16 * 16 * 4), 16, 16)
    const g = new BoxGeometry()
    g.clearGroups()
    const n = g.attributes.position.count
    g.setAttribute('skinIndex', new BufferAttribute(new Uint8Array(n * 4), 4))
    // Gives 1, 0, 0, 0 for each vertex, so only the first of its four bones counts.
    g.setAttribute(
      'skinWeight',
      new BufferAttribute(
        new Float32Array(n * 4).fill(1).map((_, i) => +!(i % 4)),
        4,
      ),
    )
    const m = new SkinnedMesh(g, new MeshBasicMaterial({ map }))
    m.name = nombre
    m.layers.enable(2)
    // With a matrix given, `bind` keeps the skeleton's inverses instead of working them out from
    // where the bones stand now.
    m.bind(esqueleto, new Matrix4())
    raiz.add(m)
  }
  return raiz
}

let escena: Scene
let copia: Object3D
const parte = (nombre: string, de = copia) =>
  de.getObjectByName(nombre) as SkinnedMesh<BoxGeometry, MeshBasicMaterial>
const indices = () => parte('cuerpo_unido').geometry.drawRange.count

/** Names of what is drawn; a crowd's as often as it shows somebody. */
function ver(camara: Camera): string[] {
  renderer.render(escena, camara)
  return dibujadas.flatMap(({ name, geometry: g }) =>
    Array<string>(g instanceof InstancedBufferGeometry ? g.instanceCount : 1).fill(name),
  )
}

/** Rows of bones that a crowd's mesh reads: the last four numbers of each are a colour. */
function filas(tropa: Mesh): Float32Array[] {
  const imagen = tropa instanceof SkinnedMesh && tropa.skeleton.boneTexture?.image
  if (!imagen || !(imagen.data instanceof Float32Array)) throw new Error('not a crowd')
  // Each texel has four numbers, hence `width * 4` for a row. The call to `ver` runs one more
  // pass, and the rows are views that later passes may overwrite.
  const { data, width } = imagen
  return ver(vista).map((_, i) => data.subarray(i * width * 4, (i + 1) * width * 4))
}

beforeEach(async () => {
  const raiz = modelo()
  await prepararPersonajes(raiz, renderer)
  copia = clone(raiz)
  cullingPersonajes(copia, raiz)
  escena = new Scene().add(copia)
})

test('a character is one call in the picture and one in a shadow map', () => {
  expect(ver(vista)).toEqual(['cuerpo_unido'])
  expect(ver(sombra)).toEqual(['sombra_unida'])
  // Cloning gives each skinned mesh a skeleton of its own, so a single one here means that the
  // parts were brought together again.
  expect(new Set(['a', 'b', 'c', 'd'].map(n => parte(n).skeleton)).size).toBe(1)
})

test('what a merged mesh can’t draw alike draws itself, and so do all after it', () => {
  ver(vista)
  // A box has 36 indices: four parts make 144, three 108 and one 36.
  const todas = parte('cuerpo_unido').geometry.index?.count ?? 0
  parte('b').visible = false
  expect(ver(vista)).toEqual(['cuerpo_unido'])
  expect(indices()).toBe((todas * 3) / 4)

  parte('c').material.color.set('red')
  // `d` hasn't changed, but it comes after `c`, and joining it with `a` would draw it too early.
  expect(ver(vista)).toEqual(['c', 'd', 'cuerpo_unido'])
  expect(indices()).toBe(todas / 4)
  // Its shadow is the same.
  expect(ver(sombra)).toEqual(['sombra_unida'])

  parte('c').material.color.set('white')
  parte('b').visible = true
  expect(ver(vista)).toEqual(['cuerpo_unido'])
  expect(indices()).toBe(todas)

  parte('a').position.x = 1
  // In a shadow map only the part that moved leaves; those after it stay joined.
  expect(ver(sombra)).toEqual(['a', 'sombra_unida'])
})

test('switched off, every part draws itself from the next pass on', () => {
  REND.unirPersonajes = false
  expect(ver(vista)).toEqual(['a', 'b', 'c', 'd'])
  // REND is shared by all tests, so the switch has to be turned back on.
  REND.unirPersonajes = true
  expect(ver(vista)).toEqual(['cuerpo_unido'])
})

test('a copy of a copy gets merged meshes of its own', () => {
  ver(vista)
  const otra = clone(copia)
  escena = new Scene().add(otra)
  expect(ver(vista)).toEqual(['cuerpo_unido'])
  expect(otra.children).toHaveLength(copia.children.length)
  expect(parte('cuerpo_unido', otra).skeleton).toBe(parte('a', otra).skeleton)
  expect(parte('cuerpo_unido', otra).skeleton).not.toBe(parte('a').skeleton)
})

test('a character whose parts can’t be joined is drawn part by part', async () => {
  const raiz = modelo()
  const { geometry: g } = parte('b', raiz)
  // The other parts keep their bone numbers in bytes; this one differing array keeps the whole
  // character from being joined.
  g.setAttribute('skinIndex', new BufferAttribute(new Uint16Array(g.attributes.position.count * 4), 4))
  await prepararPersonajes(raiz, renderer)
  copia = clone(raiz)
  cullingPersonajes(copia, raiz)
  escena = new Scene().add(copia)
  expect(ver(vista)).toEqual(['a', 'b', 'c', 'd'])
})

test('out of view nothing of a character is drawn but what hangs on his bones', () => {
  copia.position.z = 5
  const lampara = new Mesh()
  lampara.name = 'lampara'
  expect(ver(vista)).toEqual([])
  copia.children[0].add(lampara)
  expect(ver(vista)).toEqual(['lampara'])
  copia.position.z = -5
  expect(ver(vista)).toEqual(['lampara', 'cuerpo_unido'])
  // The bone, four parts and two merged meshes: all are back among the children once a pass is
  // over, however few it went through.
  expect(copia.children).toHaveLength(7)
})

/** Someone whose parts all hang on the second of two bones, an arm of one metre. */
async function conBrazo(): Promise<{ cadera: Object3D; brazo: Object3D }> {
  const raiz = modelo()
  const [cadera] = parte('a', raiz).skeleton.bones
  const brazo = new Bone()
  brazo.name = 'brazo'
  brazo.position.x = 1
  cadera.add(brazo)
  // The inverse of the second bone takes back its one metre, so at rest the moved boxes stay where
  // they are, around x 1.
  const esqueleto = new Skeleton([cadera, brazo], [new Matrix4(), new Matrix4().makeTranslation(-1, 0, 0)])
  for (const n of ['a', 'b', 'c', 'd']) {
    const m = parte(n, raiz)
    m.geometry.translate(1, 0, 0).attributes.skinIndex.array.fill(1)
    m.bind(esqueleto, new Matrix4())
  }
  await prepararPersonajes(raiz, renderer)
  copia = clone(raiz)
  cullingPersonajes(copia, raiz)
  escena = new Scene().add(copia)
  return { cadera: parte('a').skeleton.bones[0], brazo: parte('a').skeleton.bones[1] }
}

test('an arm that reaches into the picture is drawn, however the bones have turned out of view', async () => {
  const { cadera } = await conBrazo()
  copia.position.set(9, 0, -5)
  expect(ver(vista)).toEqual([])
  cadera.rotation.y = Math.PI
  expect(ver(vista)).toEqual([])
  // At depth 5 the picture reaches about 2.3 to each side. The turned arm stands at 3.2 - 1 = 2.2
  // and crosses the edge; unturned it would be at 4.2.
  copia.position.x = 3.2
  expect(ver(vista)).toEqual(['cuerpo_unido'])
})

/**
 * Reads the matrix as it stands, whereas `getWorldPosition` would first bring it up to date and
 * hide a bone left behind.
 */
const lugar = ({ matrixWorld }: Object3D) =>
  new Vector3().setFromMatrixPosition(matrixWorld).toArray().map(Math.round)

test('bones are where they belong in the frame in which they move, for the picture and for all who ask', async () => {
  const { cadera, brazo } = await conBrazo()
  copia.position.z = -5
  ver(vista)
  cadera.rotation.y = Math.PI / 2
  ver(vista)
  // The second bone's matrix leads from where it rested, one metre to the side.
  const [fila] = filas(dibujadas[0])
  // The second matrix starts at number 16. A quarter turn about y sends +x to -z, so the hand ends
  // at -5 - 1 = -6.
  expect([...new Vector3(1, 0, 0).applyMatrix4(new Matrix4().fromArray(fila, 16))].map(Math.round)).toEqual([
    0, 0, -6,
  ])

  // Out of view, with nobody to draw him.
  copia.position.z = 5
  ver(vista)
  expect(brazo.getWorldPosition(new Vector3()).toArray().map(Math.round)).toEqual([0, 0, 4])
  copia.position.x = 2
  copia.updateMatrixWorld()
  expect(lugar(brazo)).toEqual([2, 0, 4])
})

test('out of view, too, the bones follow at once for a thing in his hand and for another skeleton', async () => {
  const { brazo } = await conBrazo()
  copia.position.z = 5
  ver(vista)
  const arma = new Mesh()
  brazo.add(arma)
  copia.position.x = 1
  ver(vista)
  expect(lugar(arma)).toEqual([2, 0, 5])

  arma.removeFromParent()
  ver(vista)
  const otra = new SkinnedMesh(parte('a').geometry, new MeshBasicMaterial())
  // The cloned skeleton is another object but has the same bones, so `brazo` must follow for its
  // sake.
  otra.bind(parte('a').skeleton.clone(), new Matrix4())
  copia.add(otra)
  copia.position.x = 2
  ver(vista)
  expect(lugar(brazo)).toEqual([3, 0, 5])
})

test('in a crowd a change of one part shows within four pictures, one of the whole character at once', () => {
  const original = copia
  const otros = Array.from({ length: 5 }, () => clone(original))
  escena = new Scene().add(...otros)
  ver(vista)
  ver(vista)
  copia = otros[2]
  // Clones share their materials; without one of his own, all five would turn red.
  parte('c').material = parte('c').material.clone()
  parte('c').material.color.set('red')
  const vistos = Array.from({ length: 4 }, () => ver(vista).includes('c'))
  expect(vistos.at(-1)).toBe(true)

  for (const n of ['a', 'b', 'c', 'd']) parte(n).visible = false
  expect(ver(vista)).toHaveLength(4)
})

test('all who look alike are one call, each with his own bones and colour', () => {
  const original = copia
  const otros = [0, 1, 2].map(i => {
    const o = clone(original)
    o.position.set(i / 4, 0, -5)
    o.traverse(h => {
      if (!(h instanceof SkinnedMesh)) return
      h.material = h.material.clone()
      h.material.color.setRGB(i / 2, 0, 0)
    })
    return o
  })
  escena = new Scene().add(...otros)
  expect(ver(vista)).toEqual(Array(3).fill('cuerpo_unido'))
  expect(dibujadas).toHaveLength(1)
  // Number 12 is the x of the first bone's matrix, and the slice takes the colour's three numbers
  // without the fourth.
  expect(filas(dibujadas[0]).map(f => [f[12], ...f.slice(-4, -1)])).toEqual([
    [0, 0, 0, 0],
    [0.25, 0.5, 0, 0],
    [0.5, 1, 0, 0],
  ])

  // Who looks different leaves at once, and a mirror's copy never joins.
  for (const n of ['a', 'b', 'c', 'd']) parte(n, otros[0]).material.opacity = 0.5
  ver(vista)
  expect(dibujadas).toHaveLength(2)
  // A negative scale turns the triangles' winding round, which one draw call can't have both ways.
  otros[1].scale.x = -1
  const mallas = Array.from({ length: 4 }, () => ver(vista) && dibujadas.length)
  expect(mallas.at(-1)).toBe(3)
})

test('who finds no room in the crowd is drawn all the same, as he looks now', () => {
  const original = copia
  escena = new Scene().add(...Array.from({ length: 33 }, () => clone(original)))
  ver(vista)
  // `copia` isn't in this scene, but its materials are those of all 33 clones.
  for (const n of ['a', 'b', 'c', 'd']) parte(n).material.color.set('red')
  expect(ver(vista)).toHaveLength(33)
  expect(dibujadas).toHaveLength(2)
  expect(dibujadas[1].material).toHaveProperty('color', parte('a').material.color)
})

test('a picture within the picture leaves the crowd alone that waits for its turn', () => {
  const fuera = escena
  const espejo = new Object3D()
  fuera.add(espejo)
  ver(vista)
  const [tropa] = dibujadas
  const dentro = new Scene().add(clone(copia), clone(copia))
  // `espejo` comes after the character in the scene, so the inner pass runs when the outer one has
  // already met him but isn't over. It also replaces `dibujadas`, which is why `tropa` is taken
  // beforehand.
  espejo.layers.test = () => {
    renderer.render(dentro, vista)
    return false
  }
  ver(vista)
  expect(tropa.geometry).toHaveProperty('instanceCount', 1)
})
