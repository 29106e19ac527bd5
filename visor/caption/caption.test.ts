import { afterEach, beforeEach, expect, test, vi } from 'vitest'

beforeEach(() => {
  const guardado = new Map<string, string>()
  vi.stubGlobal('localStorage', {
    getItem: (k: string) => guardado.get(k) ?? null,
    setItem: (k: string, v: string) => guardado.set(k, v),
  })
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
