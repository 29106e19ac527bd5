/*
 * Runs the durable records against a fake browser, whose local storage and database keep their
 * contents in maps. A page is opened by loading the module afresh and letting it recover, so what
 * it knows can only come from those maps. A test writes, waits with `enDisco` until the copy has
 * landed, and may then open the page again to see which text counts.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { almacenFalso } from './almacen_falso'
import { leer } from './preferencias'

interface Copia {
  clave: string
  n: number
  texto: string
}

let local: Map<string, string>
let disco: Map<string, Copia>
let llena: boolean

/** As much of the database as the module asks for. Each answer comes a moment later, the transaction's end last. */
const base = {
  open() {
    const pedir = <T>(result: T) => {
      // The answer waits for a timer, because the caller sets `onsuccess` only once it holds the
      // request.
      const p = { result, onsuccess: null as (() => void) | null }
      setTimeout(() => p.onsuccess?.(), 1)
      return p
    }
    return pedir({
      close() {},
      transaction() {
        const tabla = {
          get: (k: string) => pedir(disco.get(k)),
          getAll: () => pedir([...disco.values()]),
          put: (c: Copia) => void disco.set(c.clave, c),
        }
        const t = { oncomplete: null as (() => void) | null, objectStore: () => tabla }
        // Later than a `get` at 1 ms and the `put` made in its handler, so the row is in `disco`
        // before `enDisco` completes.
        setTimeout(() => t.oncomplete?.(), 5)
        return t
      },
    })
  },
}

/** A page that has just been opened. */
async function abrir() {
  // Otherwise the import would hand back the same module, with `enCamino` still filled.
  vi.resetModules()
  const m = await import('./duradero')
  await m.recuperar()
  return m
}

beforeEach(() => {
  local = new Map()
  disco = new Map()
  llena = false
  vi.stubGlobal('indexedDB', base)
  vi.stubGlobal(
    'localStorage',
    almacenFalso(local, () => llena),
  )
})
afterEach(() => {
  vi.useRealTimers()
  vi.unstubAllGlobals()
})

test('what was written outlives a browser that dies before local storage has reached the disk', async () => {
  const m = await abrir()
  m.guardarDuradero('a', 'uno')
  const antes = new Map(local)
  m.guardarDuradero('a', 'dos')
  m.guardarDuradero('b', 'tres')
  expect(leer('a')).toBe('dos')
  await Promise.all([m.enDisco('a'), m.enDisco('b')])
  local = antes
  await abrir()
  expect([leer('a'), leer('b')]).toEqual(['dos', 'tres'])
})

test('what never reached the database isn’t undone by what did, whatever the clock says', async () => {
  const m = await abrir()
  vi.spyOn(Date, 'now').mockReturnValue(2e12)
  m.guardarDuradero('a', 'uno')
  await m.enDisco('a')
  // The clock falls back, yet the second write gets 2e12 + 1, one above the stored number; so the
  // old copy with 2e12 loses at the next start.
  vi.spyOn(Date, 'now').mockReturnValue(1e12)
  const copia = new Map(disco)
  m.guardarDuradero('a', 'dos')
  await m.enDisco('a')
  expect(disco.get('a')?.texto).toBe('dos')
  disco = copia
  await abrir()
  expect(leer('a')).toBe('dos')
  vi.restoreAllMocks()
})

test('a refused write leaves the old record in both places', async () => {
  const m = await abrir()
  m.guardarDuradero('a', 'uno')
  llena = true
  // Refused before any copy is begun, so `enDisco` still answers for the first write.
  expect(m.guardarDuradero('a', 'dos')).toBe(false)
  await m.enDisco('a')
  expect([leer('a'), disco.get('a')?.texto]).toEqual(['uno', 'uno'])
})

test.each([
  ['that there isn’t', undefined],
  ['that never answers', { open: () => ({}) }],
])('nobody waits for ever for a database %s', async (_, indexedDB) => {
  vi.useFakeTimers()
  vi.stubGlobal('indexedDB', indexedDB)
  const abierta = abrir()
  // Outlasts the module's patience of 3000 ms.
  await vi.advanceTimersByTimeAsync(5000)
  const m = await abierta
  expect(m.guardarDuradero('a', 'uno')).toBe(true)
  const listo = vi.fn()
  void m.enDisco('a').then(listo)
  await vi.advanceTimersByTimeAsync(5000)
  expect([listo.mock.calls.length, leer('a')]).toEqual([1, 'uno'])
})
