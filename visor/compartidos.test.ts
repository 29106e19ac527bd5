import { DefaultLoadingManager } from 'three'
import { afterEach, expect, test, vi } from 'vitest'
import './compartidos'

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
  vi.stubGlobal('document', { baseURI: 'https://juego.example/visor/index.html?esc=a' })
  vi.spyOn(console, 'warn').mockImplementation(() => {})
  expect(DefaultLoadingManager.resolveURL(url) === url).toBe(pasa)
})
