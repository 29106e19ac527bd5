/*
 * Checks the order and timing of boss voices by stepping the list by hand, and the handling of
 * late loads and a stopped audio clock by driving the stream alone. The helper builds a simulated
 * stream, gives each numeric code a length of 0.5 s and collects the codes as they are heard. List
 * tests then alternate requests with counted steps, so their step counts depend on the 5 quiet
 * steps and on the order of work inside one step. The last two tests leave the list out and use
 * hand-made loaders, fake timers and a fake audio context.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { servirArchivos } from '../../comun/paquete_falso'
import { Flujo } from './flujo'
import { VoiceSys } from './lista'

beforeEach(() => void vi.stubGlobal('fetch', servirArchivos()))
afterEach(() => void vi.unstubAllGlobals())

/** A list of silent voices, half a second each, and the codes that were heard. */
function lista(...codigos: unknown[]) {
  const oidas: number[] = []
  const f = new Flujo({ simulado: true, alHablar: c => void oidas.push(c) })
  for (const c of codigos) if (typeof c === 'number') f.dur.set(c, { seg: 0.5 })
  const v = new VoiceSys(codigos, f)
  const pasar = (n: number, timer = 0) => {
    for (let i = 0; i < n; i++) v.cuadro(timer)
  }
  return { f, v, oidas, pasar }
}

test('the list keeps its first 32 numbers', () => {
  const { v } = lista('a', ...Array.from({ length: 40 }, (_, i) => i + 1))
  expect([v.g.voxCodes.length, v.code(31), v.code(32)]).toEqual([32, 32, -1])
  expect(lista(5, 'b', 6).v.g.voxCodes).toEqual([5, 6, -1])
})

test('the next voice is loaded ahead and waits until it is asked for', () => {
  const { f, v, oidas, pasar } = lista(10, 11)
  // The first 5 steps only use up the opening wait; the sixth loads code 10.
  pasar(5)
  expect(f.estado).toBe(-1)
  pasar(20)
  expect([f.estado, f.codigo, oidas]).toEqual([1, 10, []])
  v.pedirSiguiente()
  pasar(1)
  // The clock ticks before the list starts the voice, so the starting step counts as 0 s. Six more
  // steps of 1/30 s give 0.2 s.
  expect(f.segundos()).toBe(0)
  pasar(6)
  expect(f.segundos()).toBeCloseTo(0.2)
  v.cortar()
  pasar(1)
  expect(f.estado).toBe(-1)
  // The cut sets a new wait of 5 steps, during which the stream still shows code 10. The sixth
  // step loads 11.
  pasar(5)
  expect(f.codigo).toBe(10)
  pasar(1)
  expect([f.codigo, f.estado]).toEqual([11, 1])
  v.terminar()
  // Ignored, because the end has already been asked for: 11 stays loaded and unheard.
  v.pedirSiguiente()
  pasar(50)
  expect(oidas).toEqual([10])
})

test('a run out of order comes first, then the voice that waited behind it', () => {
  const { v, oidas, pasar } = lista(10, 11, 12, 13, 14)
  pasar(10)
  v.fueraDeOrden(3, 2)
  v.pedirSiguiente()
  pasar(80)
  expect([oidas, v.hayFueraDeOrden]).toEqual([[13, 14, 10], false])
})

test('a run ends with its codes, and none is made up for one that was not there', () => {
  const { f, v, oidas, pasar } = lista(10, 11)
  // Before anything was loaded, and with more voices than there are.
  v.fueraDeOrden(1, 3)
  pasar(60)
  expect([oidas, v.hayFueraDeOrden, f.codigo]).toEqual([[11], false, 10])
  v.pedirSiguiente()
  pasar(20)
  expect(oidas).toEqual([11, 10])
  // A voice that was cancelled doesn't come back behind a run.
  v.empezarEn(0)
  pasar(2)
  v.cancelar()
  pasar(1)
  v.fueraDeOrden(1, 1)
  v.pedirSiguiente()
  pasar(60)
  // The third entry is the run's own 11. The fourth comes from the normal order, which had already
  // moved past the cancelled 10.
  expect(oidas).toEqual([11, 10, 11, 11])
})

test('a lost fight silences the list for good', () => {
  const { oidas, v, pasar } = lista(10)
  pasar(10)
  v.pedirSiguiente()
  // One step with the timer above 0 is enough; the later steps pass 0 and the list stays silent.
  pasar(1, 1)
  pasar(50)
  expect(oidas).toEqual([])
})

test('whatever comes late for a stopped stream is dropped', async () => {
  let llegar = (_: null) => {}
  const cargar = vi.fn(() => new Promise<null>(r => (llegar = r)))
  const f = new Flujo({ voces: { cargar, ctx: () => null, salida: null, subtitulosEn: async () => null } })
  f.vox(3)
  f.parar()
  llegar(null)
  await Promise.resolve()
  expect([f.estado, f.listo]).toEqual([-1, null])
  // A voice that nobody has is over at once.
  vi.useFakeTimers()
  f.vox(4)
  llegar(null)
  await vi.runAllTimersAsync()
  f.empezar()
  expect(f.estado).toBe(2)
  await vi.runAllTimersAsync()
  expect(f.estado).toBe(-1)
  vi.useRealTimers()
})

test('a voice whose clock stands misses its moment; one that is heard by then is left to end', () => {
  vi.useFakeTimers()
  const nivel = { gain: { setTargetAtTime() {} }, connect() {}, disconnect() {} }
  // `src` is declared on the next line, which works because it is read only when the function is
  // called.
  const ctx = { state: 'suspended', currentTime: 0, createBufferSource: () => src, createGain: () => nivel }
  const src = { context: ctx, connect: () => nivel, start() {}, stop: vi.fn(), buffer: { duration: 2 } }
  const voces = { cargar: async () => null, ctx: () => ctx as unknown as AudioContext }
  const f = new Flujo({ voces: { ...voces, salida: null, subtitulosEn: async () => null } })
  const hablar = () => {
    f.estado = 1
    f.listo = { datos: null, buffer: src.buffer as AudioBuffer, offset: 0, subs: null }
    f.empezar()
    vi.advanceTimersByTime(1500)
  }
  hablar()
  // 1500 + 500 ms reaches the buffer's 2 s while the clock still stands.
  vi.advanceTimersByTime(500)
  expect([f.estado, src.stop.mock.calls.length]).toEqual([-1, 1])
  hablar()
  ctx.state = 'running'
  vi.advanceTimersByTime(500)
  expect([f.estado, src.stop.mock.calls.length]).toEqual([2, 1])
  vi.useRealTimers()
})
