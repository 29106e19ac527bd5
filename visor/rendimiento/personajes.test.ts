import {
  Bone,
  BoxGeometry,
  BufferAttribute,
  type Camera,
  DataTexture,
  Group,
  Matrix4,
  Mesh,
  MeshBasicMaterial,
  type Object3D,
  OrthographicCamera,
  PerspectiveCamera,
  Scene,
  Skeleton,
  SkinnedMesh,
  type WebGLRenderer,
} from 'three'
import { clone } from 'three/addons/utils/SkeletonUtils.js'
import { beforeEach, expect, test } from 'vitest'
import { cullingPersonajes, prepararPersonajes, REND } from '.'

/** Draws nothing, but asks everybody as the renderer does. */
let dibujadas: string[] = []
const renderer = {
  xr: { enabled: false, isPresenting: false },
  render(escena: Object3D, camara: Camera): void {
    escena.updateMatrixWorld()
    dibujadas = []
    escena.traverseVisible(o => {
      if (o.layers.test(camara.layers) && o instanceof Mesh) dibujadas.push(o.name)
    })
  },
} as unknown as WebGLRenderer

const vista = new PerspectiveCamera()
const sombra = new OrthographicCamera()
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

function ver(camara: Camera): string[] {
  renderer.render(escena, camara)
  return dibujadas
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
  expect(new Set(['a', 'b', 'c', 'd'].map(n => parte(n).skeleton)).size).toBe(1)
})

test('what a merged mesh can’t draw alike draws itself, and so do all after it', () => {
  ver(vista)
  const todas = parte('cuerpo_unido').geometry.index?.count ?? 0
  parte('b').visible = false
  expect(ver(vista)).toEqual(['cuerpo_unido'])
  expect(indices()).toBe((todas * 3) / 4)

  parte('c').material.color.set('red')
  expect(ver(vista)).toEqual(['c', 'd', 'cuerpo_unido'])
  expect(indices()).toBe(todas / 4)
  // Its shadow is the same.
  expect(ver(sombra)).toEqual(['sombra_unida'])

  parte('c').material.color.set('white')
  parte('b').visible = true
  expect(ver(vista)).toEqual(['cuerpo_unido'])
  expect(indices()).toBe(todas)

  parte('a').position.x = 1
  expect(ver(sombra)).toEqual(['a', 'sombra_unida'])
})

test('switched off, every part draws itself from the next pass on', () => {
  REND.unirPersonajes = false
  expect(ver(vista)).toEqual(['a', 'b', 'c', 'd'])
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
  expect(copia.children).toHaveLength(7)
})

test('in a crowd a change of one part shows within four pictures, one of the whole character at once', () => {
  const original = copia
  const otros = Array.from({ length: 5 }, () => clone(original))
  escena = new Scene().add(...otros)
  ver(vista)
  ver(vista)
  copia = otros[2]
  parte('c').material = parte('c').material.clone()
  parte('c').material.color.set('red')
  const vistos = Array.from({ length: 4 }, () => ver(vista).includes('c'))
  expect(vistos.at(-1)).toBe(true)

  for (const n of ['a', 'b', 'c', 'd']) parte(n).visible = false
  expect(ver(vista)).toHaveLength(4)
})
