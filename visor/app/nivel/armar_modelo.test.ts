/*
 * Checks that `armarModelo` builds the same object tree from a .glb as three's GLTFLoader does.
 * Both trees are flattened to plain data by `ver` and compared deeply, so a difference in names,
 * places, numbers or bones fails the test. A second test joins geometries that are views on one
 * buffer and expects the result that separate copies give. The models are read from under
 * `PAQUETE`, which has to be there.
 */
import { readFileSync } from 'node:fs'
import { join } from 'node:path'
import { type BufferGeometry, type Material, Mesh, type Object3D, SkinnedMesh, Texture } from 'three'
import { GLTFLoader } from 'three/addons/loaders/GLTFLoader.js'
import { expect, test } from 'vitest'
import { PAQUETE } from '../../../taller/rutas.mjs'
import { unirGeos } from '../../rendimiento/geometria'
import { juntarNumeros, leerGlb } from '../../rendimiento/modelo_glb'
import { armarModelo } from './armar_modelo'

/**
 * A Node Buffer can be a window on a larger block of memory. The slice cuts out just the file's
 * bytes, and each call gives a buffer of its own.
 */
function leer(ruta: string): ArrayBuffer {
  const b = readFileSync(join(PAQUETE, ruta))
  return b.buffer.slice(b.byteOffset, b.byteOffset + b.byteLength)
}

const geometria = (g: BufferGeometry) => ({
  atributos: Object.fromEntries(
    Object.entries(g.attributes).map(([k, a]) => [k, [a.itemSize, a.normalized, a.array]]),
  ),
  indice: g.index?.array,
  caja: g.boundingBox,
  esfera: g.boundingSphere,
})

/**
 * The uuid differs from one material to the next, so it is dropped, and the map is compared by its
 * texture's name.
 */
const material = (m: Material) => {
  const { uuid: _, normalScale, metadata, images, textures, ...resto } = m.toJSON()
  return { ...resto, map: 'map' in m && m.map instanceof Texture && m.map.name }
}

/** All that the game can see of a model. */
const ver = (o: Object3D): unknown => ({
  tipo: o.type,
  nombre: o.name,
  datos: o.userData,
  en: o.matrixWorld.elements,
  ...(o instanceof Mesh && { geometria: geometria(o.geometry), material: material(o.material) }),
  ...(o instanceof SkinnedMesh && {
    huesos: o.skeleton.bones.map((h, i) => [h.name, o.skeleton.boneInverses[i].elements]),
    atada: [o.bindMode, o.bindMatrix.elements],
  }),
  hijos: o.children.map(ver),
})

test.each([
  'niveles/salina/2a56.glb',
  'personajes/guardia.glb',
  'armas/suelo/caja.glb',
  'vr/foto/figura/cuerpo.glb',
])('the same as by the full loader: %s', async ruta => {
  const modelo = leerGlb(leer(ruta))
  if (!modelo) throw new Error('not read')
  const numeros = juntarNumeros(modelo, leer(ruta))
  const texturas = modelo.texturas.map(t => Object.assign(new Texture(), { name: t.nombre }))
  // The plugin answers with the same empty textures that `armarModelo` gets, by index, so no image
  // is decoded.
  const lector = new GLTFLoader().register(() => ({
    name: 'texturas',
    loadTexture: async i => texturas[i],
  }))
  const { scene } = await lector.parseAsync(leer(ruta), '')
  expect(ver(armarModelo(modelo, numeros, texturas))).toEqual(ver(scene))
})

test('parts whose numbers stand end to end are joined as others are', () => {
  const modelo = leerGlb(leer('niveles/salina/2a56.glb'))
  if (!modelo) throw new Error('not read')
  const numeros = juntarNumeros(modelo, leer('niveles/salina/2a56.glb'))
  const partes: BufferGeometry[] = []
  armarModelo(
    modelo,
    numeros,
    modelo.texturas.map(() => new Texture()),
  ).traverse(o => {
    if (o instanceof Mesh) partes.push(o.geometry)
  })
  const unir = (geos: BufferGeometry[]) =>
    geometria(
      unirGeos(
        geos.map(geo => ({ geo })),
        Object.keys(geos[0].attributes),
        false,
      ).geo,
    )
  const algunas = partes.slice(2, 9)
  const juntas = unir(algunas)
  // Clones have memory of their own, so their numbers don't stand end to end and have to be
  // copied.
  expect(juntas).toEqual(unir(algunas.map(g => g.clone())))
  expect(juntas.atributos.position[2]).toHaveProperty('buffer', numeros)
})
