/*
 * Checks how the picture settings read bad stored values, stop or wrap at their ends, and change a
 * photo's bytes. Each test imports the module anew over a fake store that `guardado` backs.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { almacenFalso } from '../comun/almacen_falso'

const guardado = new Map<string, string>()
beforeEach(() => {
  // The steps are read from the store while the module loads, so a cached module would keep those
  // of the test before.
  vi.resetModules()
  vi.stubGlobal('localStorage', almacenFalso(guardado))
})
afterEach(() => {
  guardado.clear()
  vi.unstubAllGlobals()
})

const abrir = async () => (await import('.')).ajustes

test.each([
  ['4', '+2'],
  ['0', '-2'],
  ['5', 'NORMAL'],
  ['-1', 'NORMAL'],
  ['1.5', 'NORMAL'],
  ['', 'NORMAL'],
  ['mucho', 'NORMAL'],
])('a stored contrast of "%s" reads as %s', async (v, nombre) => {
  guardado.set('hw_contraste', v)
  expect((await abrir()).nombre('contraste')).toBe(nombre)
})

test('steps travel in one number, stop at their ends or go round, and are remembered', async () => {
  const a = await abrir()
  // Each step starts at 2: 3 + 2 + 9 * 2 + 81 * 2 = 185.
  expect([a.neutro, a.exposicion]).toEqual([true, 185])
  for (let i = 0; i < 9; i++) a.mover('brillo', 1)
  // Nine steps up from 2 stop at 6, which adds 4 to the number.
  expect([a.nombre('brillo'), a.exposicion, guardado.get('hw_brillo')]).toEqual(['+4', 189, '6'])
  a.mover('brillo', 1, true)
  expect(a.nombre('brillo')).toBe('-2')
  a.mover('brillo', -1, true)
  expect(a.nombre('brillo')).toBe('+4')
  a.poner('color', Number.NaN)
  expect(a.exposicion).toBe(189)
})

test('a photo gets the same steps as the screen', async () => {
  const a = await abrir()
  const foto = Uint8Array.of(64, 128, 200, 17)
  a.aplicarBytes(foto)
  expect([...foto]).toEqual([64, 128, 200, 17])
  a.poner('color', 0)
  a.poner('brillo', 6)
  a.aplicarBytes(foto)
  // By hand: v^0.85⁴, then half way to the luminance.
  expect([...foto]).toEqual([147, 174, 197, 17])
})
