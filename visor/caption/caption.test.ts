/*
 * Loads the options module twice over one in-memory store. Resetting the module registry between
 * the imports acts as a page reload, so the second copy can know the values only from storage.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { almacenFalso } from '../comun/almacen_falso'

beforeEach(() => {
  const guardado = new Map<string, string>()
  vi.stubGlobal('localStorage', almacenFalso(guardado))
  vi.resetModules()
})
afterEach(() => vi.unstubAllGlobals())

test('both options survive a reload', async () => {
  const a = await import('./index')
  expect([a.caption.on, a.monoGuardado()]).toEqual([true, false])
  expect(a.caption.poner()).toBe(false)
  a.guardarMono(true)
  vi.resetModules()
  const b = await import('./index')
  expect([b.caption.on, b.monoGuardado()]).toEqual([false, true])
  expect(b.caption.poner(true)).toBe(true)
})
