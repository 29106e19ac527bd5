/*
 * Checks which addresses a model may load from and how a broken model fails. Importing
 * `compartidos` sets the address filter on three's default manager, which is why the first test
 * can ask that manager directly.
 */
import { DefaultLoadingManager } from 'three'
import { afterEach, expect, test, vi } from 'vitest'
import { leerModelo } from './compartidos'

afterEach(() => vi.unstubAllGlobals())

test.each([
  ['assets/modelos/caja.glb', true],
  ['assets/modelos/../hud/b_mark.png', true],
  ['data:image/png;base64,AA', true],
  ['blob:https://juego.example/1-2', true],
  ['https://otro.example/visor/assets/foto.png', false],
  ['//otro.example/foto.png', false],
  ['assets/modelos/../../../index.html', false],
  ['ftp://juego.example/visor/assets/x', false],
])('a model asks for %s: %s', (url, pasa) => {
  // Makes `assets/` below `visor/` the only folder allowed. Paths are resolved before they are
  // compared, so `..` may lead to a neighbour inside it but not out of it.
  vi.stubGlobal('document', { baseURI: 'https://juego.example/visor/index.html?esc=a' })
  vi.spyOn(console, 'warn').mockImplementation(() => {})
  expect(DefaultLoadingManager.resolveURL(url) === url).toBe(pasa)
})

test('a damaged model stays away, and the log names its file', async () => {
  const aviso = vi.spyOn(console, 'warn').mockImplementation(() => {})
  // Its only numbers lie far behind the end of the file.
  const modelo = {
    asset: { version: '2.0' },
    buffers: [{ byteLength: 4 }],
    bufferViews: [{ buffer: 0, byteOffset: 1e9, byteLength: 36 }],
    accessors: [{ bufferView: 0, componentType: 5126, count: 3, type: 'VEC3' }],
    meshes: [{ primitives: [{ attributes: { POSITION: 0 } }] }],
    nodes: [{ mesh: 0 }],
    scenes: [{ nodes: [0] }],
  }
  const texto = JSON.stringify(modelo).padEnd(400)
  const palabras = (...n: number[]) => Uint32Array.from(n)
  // The lengths must agree for the loader to get as far as the bad offset: 20 bytes of headers,
  // 400 of padded JSON and 12 for the binary chunk make 432.
  const archivo = new Blob([palabras(0x46546c67, 2, 432, 400, 0x4e4f534a), texto, palabras(4, 0x004e4942, 0)])
  vi.stubGlobal('fetch', async () => new Response(archivo))
  await expect(leerModelo('assets/roto.glb')).rejects.toThrow()
  expect(aviso.mock.lastCall?.[0]).toContain('assets/roto.glb')
})
