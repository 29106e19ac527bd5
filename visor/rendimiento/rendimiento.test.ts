/*
 * Checks the rules for joining meshes, packing their textures and bounding characters, on small
 * scenes built in memory without a renderer. Two helpers supply a blank texture and a box mesh
 * that is fit for joining; a test then changes one thing and looks at what becomes of the key. The
 * later tests compare a joined mesh or a bounding sphere with what the separate parts or vertices
 * give. The list of running textures outlives the test that sets it, so that test has to reset it.
 */
import {
  AdditiveBlending,
  Bone,
  BoxGeometry,
  BufferAttribute,
  ClampToEdgeWrapping,
  DataTexture,
  type Intersection,
  Material,
  Matrix4,
  Mesh,
  MeshBasicMaterial,
  MeshStandardMaterial,
  type Object3D,
  Raycaster,
  RepeatWrapping,
  Skeleton,
  SkinnedMesh,
  Vector3,
} from 'three'
import { expect, test } from 'vitest'
import { primerGolpeVisible } from '../rayos_camara'
import { empaquetar } from './empaquetar'
import { EsferaHuesos } from './esfera_huesos'
import { unirGeos } from './geometria'
import { MallaUnida } from './malla_unida'
import { mismoMaterial } from './material_cuerpo'
import { hashTextura, texturasQueCorren, uvCabe } from './textura'
import { claveUnion } from './unir'

function textura(nombre = 'a.pcx', lado = 32): DataTexture {
  const t = new DataTexture(new Uint8Array(lado * lado * 4), lado, lado)
  t.name = nombre
  return t
}

/**
 * A box comes with six material groups, which are cleared, and the mesh gets a parent. The change
 * is applied last, so it can undo any of this.
 */
function malla(t = textura(), cambiar?: (m: Mesh<BoxGeometry, MeshBasicMaterial>) => void): Mesh {
  const m = new Mesh(new BoxGeometry(), new MeshBasicMaterial({ map: t }))
  m.geometry.clearGroups()
  new Mesh().add(m)
  cambiar?.(m)
  return m
}

test('a texture is known by the last file of its name', () => {
  expect(hashTextura('c:\\mapa\\3fa0.pcx')).toBe('3fa0')
  expect(hashTextura('mapa/3fa0.PCX')).toBe('3fa0')
  // Capitals are no id but a name.
  expect(hashTextura('3FA0.pcx')).not.toBe('3fa0')
  expect(hashTextura('agua')).toBeNull()
})

// The columns are the lowest and highest coordinate, whether the texture is clamped, and whether
// they fit. On a repeating texture exactly 1 would wrap round to 0, so 0.99 fits and 1 doesn't; a
// clamped one forgives an overshoot of 0.0009 but not of 0.07.
test.each<[string, number, number, boolean, boolean]>([
  ['within', 0, 1, true, true],
  ['a little outside a clamped texture', -0.001, 1.0009, true, true],
  ['further than the border', -0.001, 1.07, true, false],
  ['the same outside a repeating one', -0.001, 1.0009, false, false],
  ['exactly 1 on a repeating one', 0, 1, false, false],
  ['inside a repeating one', 0, 0.99, false, true],
])('coordinates fit: %s', (_, min, max, sujeta, cabe) => {
  const t = textura()
  t.wrapS = t.wrapT = sujeta ? ClampToEdgeWrapping : RepeatWrapping
  const g = new BoxGeometry()
  g.setAttribute('uv', new BufferAttribute(new Float32Array([min, min, max, max]), 2))
  expect(uvCabe(g, t)).toBe(cabe)
})

test('what looks different isn’t drawn together', () => {
  const clave = claveUnion(malla())
  expect(clave).not.toBeNull()
  // Neither the texture's name nor its size is part of the key: both can lie in the same atlas.
  expect(clave).toBe(claveUnion(malla(textura('b.pcx', 64))))
  // Each change is made to a fresh mesh and alone must be enough to leave it without a key.
  for (const cambiar of [
    m => void (m.material.name = 'agua_t0'),
    m => void (m.material.transparent = true),
    m => void m.position.set(0, 1, 0),
    m => void (m.material.map!.offset.y = 0.5),
    m => void (m.material.map!.flipY = true),
    m => void m.add(new Mesh()),
  ] satisfies ((m: Mesh<BoxGeometry, MeshBasicMaterial>) => void)[])
    expect(claveUnion(malla(textura(), cambiar))).toBeNull()
  expect(claveUnion(malla(textura(), m => void (m.material.alphaTest = 0.5)))).not.toBe(clave)

  texturasQueCorren(['3fa0'])
  expect(claveUnion(malla(textura('3fa0.pcx')))).toBeNull()
  expect(claveUnion(malla(textura('3fa1.pcx')))).not.toBeNull()
  texturasQueCorren()
})

test('packed textures keep their distance', () => {
  // Widths run through 16, 32, 64, 128 and heights through 16, 32, 64, so the sixty pieces are
  // twelve shapes, five times each. Piece 7 is 128 by 32.
  const piezas = Array.from({ length: 60 }, (_, i) => ({ width: 16 << (i % 4), height: 16 << (i % 3) }))
  const plan = empaquetar(piezas, 256, 2048)
  expect(plan?.lugares).toHaveLength(60)
  const lugares = plan?.lugares ?? []
  for (const a of lugares) {
    expect(a.x + a.pieza.width + 2).toBeLessThanOrEqual(256)
    // Two pixels of border round each piece make four between neighbours, on at least one axis.
    for (const b of lugares)
      if (a !== b)
        expect(
          a.x + a.pieza.width + 4 <= b.x ||
            b.x + b.pieza.width + 4 <= a.x ||
            a.y + a.pieza.height + 4 <= b.y ||
            b.y + b.pieza.height + 4 <= a.y,
        ).toBe(true)
  }
  // The pieces cover 134400 pixels and 256 by 200 has only 51200. The single piece below fails on
  // width: 253 and two borders of 2 make 257.
  expect(empaquetar(piezas, 256, 200)).toBeNull()
  expect(empaquetar([{ width: 253, height: 8 }], 256, 200)).toBeNull()
})

test('rays meet the members of a merged mesh', () => {
  const atlas = textura()
  const partes = [0, 3].map(x => malla(atlas, m => void m.geometry.translate(x, 0, 0)))
  const lugar = { atlas, W: 64, H: 32, x: 2, y: 2, w: 16, h: 16 }
  const { geo } = unirGeos(
    partes.map(p => ({ geo: p.geometry, lugar })),
    ['position', 'normal', 'uv'],
    false,
  )
  // The ray is cast at a clone, so what the mesh knows about its members has to survive copying.
  const unida = new MallaUnida(geo, new MeshBasicMaterial(), partes).clone()
  const lanzar = (o: Object3D): Intersection[] => {
    o.position.set(0, 1, 0)
    o.updateMatrixWorld()
    return new Raycaster(new Vector3(-5, 1.1, 0.2), new Vector3(1, 0, 0)).intersectObject(o)
  }
  const suyos = partes.flatMap(lanzar)
  const unidos = lanzar(unida)
  // The ray enters the boxes at x -0.5 and 2.5, which is 4.5 and 7.5 from its start. Back faces
  // don't count, so each box gives one hit.
  expect(suyos).toHaveLength(2)
  // Face numbers and coordinates must be those of the member itself, although the joined geometry
  // numbers its faces on and points into the atlas.
  expect(unidos.map(g => [g.distance, g.faceIndex, g.uv])).toEqual(
    suyos.map(g => [g.distance, g.faceIndex, g.uv]),
  )
  expect(unidos.every(g => g.object instanceof MallaUnida)).toBe(true)
  // The page's own rays go through a grid of the joined triangles.
  const [o, d] = [new Vector3(-5, 1.1, 0.2), new Vector3(1, 0, 0)]
  expect(primerGolpeVisible(o, d, 20, [unida])?.distance).toBeCloseTo(suyos[0].distance, 5)
  // The joined vertices are the same triangles.
  expect(geo.index?.count).toBe(72)
  expect(geo.boundingSphere?.containsPoint(new Vector3(3.5, 0.5, 0.5))).toBe(true)
})

test('every property of a material counts when parts are compared', () => {
  const cambios: Record<string, unknown> = { precision: 'lowp', shadowSide: 1, clippingPlanes: [] }
  // Gives a value that differs from the default: numbers go up by one, booleans flip, null becomes
  // 1. The properties in cambios get a value of their own instead.
  const otro = (k: string, v: unknown): unknown => {
    if (k in cambios) return cambios[k]
    if (typeof v === 'number') return v + 1
    if (typeof v === 'boolean') return !v
    return v === null ? 1 : undefined
  }
  const sinPeso = new Set(['isMaterial', 'uuid', 'name', 'type', 'userData', 'version', '_alphaTest'])
  // The names come from a fresh Material, so a property that the library adds to it is tested
  // without being listed here.
  for (const k of Object.keys(new Material())) {
    if (sinPeso.has(k)) continue
    const a = new MeshBasicMaterial()
    const b = new MeshBasicMaterial()
    expect(mismoMaterial(a, b)).toBe(true)
    const v: unknown = Reflect.get(b, k)
    if (k === 'blendColor') b.blendColor.setRGB(1, 0, 0)
    else Reflect.set(b, k, otro(k, v))
    expect(mismoMaterial(a, b), k).toBe(false)
  }
  const a = new MeshStandardMaterial({ color: 0x123456, blending: AdditiveBlending })
  const b = a.clone()
  b.map = textura()
  // The map may differ, but a colour that is off by 0.01 may not.
  expect(mismoMaterial(a, b)).toBe(true)
  b.color.r += 0.01
  expect(mismoMaterial(a, b)).toBe(false)
})

test('the bounds of a character hold every vertex in any pose', () => {
  const huesos = [new Bone(), new Bone()]
  huesos[0].add(huesos[1])
  huesos[1].position.y = 1
  const g = new BoxGeometry(0.4, 2, 0.4, 1, 4)
  const n = g.attributes.position.count
  // Vertices above the middle hang on the upper bone and the rest on the lower one, each with its
  // full weight.
  const cual = Array.from({ length: n }, (_, i) => (g.attributes.position.getY(i) > 0 ? 1 : 0))
  g.setAttribute('skinIndex', new BufferAttribute(Uint8Array.from(cual.flatMap(h => [h, 0, 0, 0])), 4))
  g.setAttribute('skinWeight', new BufferAttribute(Float32Array.from(cual.flatMap(() => [1, 0, 0, 0])), 4))
  const piel = new SkinnedMesh(g, new MeshBasicMaterial())
  piel.add(huesos[0])
  // Must come before the skeleton is made, which takes its inverses from the bones' world matrices
  // at that moment.
  piel.updateMatrixWorld(true)
  piel.bind(new Skeleton(huesos), new Matrix4())

  const esfera = new EsferaHuesos(piel)
  piel.position.set(4, 0, -2)
  piel.scale.setScalar(1.5)
  huesos[0].rotation.x = 1
  huesos[1].rotation.z = 2
  huesos[1].position.x = 3
  piel.updateMatrixWorld(true)
  // The sphere was made in the rest pose, so its centre has to follow the bones moved since. The
  // limit on the radius rules out a sphere that holds everything merely by being huge.
  const centro = esfera.center.clone()
  expect(esfera.radius).toBeLessThan(6)
  const v = new Vector3()
  for (let i = 0; i < n; i++)
    expect(piel.getVertexPosition(i, v).distanceTo(centro)).toBeLessThan(esfera.radius)

  // One vertex shared half and half by two bones is enough to make the radius endless, and a clone
  // keeps that.
  g.attributes.skinWeight.setXYZW(0, 0.5, 0.5, 0, 0)
  const blanda = new SkinnedMesh(g.clone(), piel.material)
  blanda.bind(piel.skeleton, new Matrix4())
  expect(new EsferaHuesos(blanda).center && new EsferaHuesos(blanda).clone().radius).toBe(
    Number.POSITIVE_INFINITY,
  )
})
