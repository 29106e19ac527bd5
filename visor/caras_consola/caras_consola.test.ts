/*
 * Runs small models through carasConsola against two served JSON files and compares the side of
 * each mesh's material. The last test reads the request list that the table cases have filled, so
 * it needs them to run first.
 */
import { BackSide, DoubleSide, FrontSide, Group, Mesh, MeshBasicMaterial, SkinnedMesh } from 'three'
import { beforeEach, expect, test, vi } from 'vitest'
import { servirArchivos } from '../comun/paquete_falso'
import { carasConsola } from '.'

const ARCHIVOS: Record<string, unknown> = {
  'assets/niveles/salina/caras.json': { '3fa0': { primitivas: 3, dobles: [1] }, rota: { primitivas: 'x' } },
  'assets/vr/disco/sala/caras.json': { '3fa0': { primitivas: 3, dobles: [] } },
}
/**
 * Never emptied between cases: the module's folder cache outlives them too, so a folder asked for
 * twice would show here as a duplicate.
 */
const pedidos: string[] = []

beforeEach(() => {
  vi.stubGlobal('fetch', servirArchivos(ARCHIVOS, pedidos))
})

function modelo(mallas = 3): Group {
  const g = new Group()
  // Skinned meshes are skipped and not counted, so index 1 in `dobles` means the third child here.
  g.add(new SkinnedMesh(undefined, new MeshBasicMaterial()))
  for (let i = 0; i < mallas; i++) g.add(new Mesh(undefined, new MeshBasicMaterial()))
  return g
}

const lados = (g: Group) => g.children.map(m => (m instanceof Mesh ? m.material.side : null))

test.each([
  ['niveles/salina/3fa0.glb', 3, [FrontSide, BackSide, DoubleSide, BackSide]],
  ['vr/disco/sala/3fa0.glb', 3, [FrontSide, BackSide, BackSide, BackSide]],
  ['niveles/salina/3fa0.glb', 2, null],
  ['niveles/salina/rota.glb', 3, null],
  ['niveles/salina/otro.glb', 3, null],
  ['niveles/comun/3fa0.glb', 3, null],
  ['niveles/nada/3fa0.glb', 3, null],
  ['actores/3fa0.glb', 3, null],
])('%s with %i meshes', async (url, mallas, esperados) => {
  const m = modelo(mallas)
  expect(await carasConsola(m, url)).toBe(esperados !== null)
  expect(lados(m)).toEqual(esperados ?? Array(mallas + 1).fill(FrontSide))
})

test('each folder is asked once, a missing one as well', () => {
  expect(new Set(pedidos).size).toBe(pedidos.length)
  expect(pedidos).toContain('assets/niveles/nada/caras.json')
})
