/*
 * Drives the line queue against a hand-made stream, so that loading, playing and ending happen
 * exactly when a test says so. The queue asks for a voice through the stream object, which notes
 * the code and turns to loading; the test then sets the next state, and the following `tick`
 * reacts to it. That object is shared, so it is reset before each test gets a fresh queue.
 */
import { beforeEach, expect, test } from 'vitest'
import { FLUJO, Vox } from './vox'

/** A stream that loads and plays when the test says so. */
const flujo = {
  estado: FLUJO.libre as number,
  pedidas: [] as number[],
  streamStatus: () => flujo.estado,
  streamPlayStop() {
    flujo.estado = FLUJO.libre
  },
  voxStream(codigo: number) {
    flujo.pedidas.push(codigo)
    // Code 0 leaves the stream free, as when no voice can be had.
    if (codigo > 0) flujo.estado = FLUJO.carga
  },
  log() {},
}
let vox: Vox
beforeEach(() => {
  flujo.estado = FLUJO.libre
  flujo.pedidas = []
  vox = new Vox(flujo)
})
const ticks = (n: number) => {
  for (let i = 0; i < n; i++) vox.tick()
}

test('lines follow one another without a gap, and each says once that it began and that it ended', () => {
  vox.queue(11)
  vox.queue(12)
  vox.tick()
  expect([vox.sonando(), vox.current(), flujo.pedidas]).toEqual([1, 11, [11]])
  flujo.estado = FLUJO.suena
  // The first tick only sees the stream turn to playing; the second counts `playtime` to 1, the
  // third to 2.
  const empieza = [1, 2, 3].map(() => {
    vox.tick()
    return vox.codeStart(11)
  })
  expect(empieza).toEqual([false, true, false])

  flujo.estado = FLUJO.libre
  vox.tick()
  expect([vox.fin(), vox.codeEnd(12), vox.codeEnd(11), vox.codeEnd(11)]).toEqual([1, false, true, false])
  expect([vox.sonando(), vox.current(), flujo.pedidas]).toEqual([1, 12, [11, 12]])
})

test('a seventh line is refused', () => {
  expect([1, 2, 3, 4, 5, 6, 7].map(n => vox.queue(n))).toEqual([0, 0, 0, 0, 0, 0, -1])
  expect(vox.cola).toEqual([1, 2, 3, 4, 5, 6])
})

test('a line that no voice can be had for ends at once, and the next one follows', () => {
  vox.queue(0)
  vox.queue(5)
  ticks(2)
  expect([vox.codeEnd(0), vox.current(), flujo.pedidas]).toEqual([true, 5, [0, 5]])
})

test('a voice that never ends makes room after three minutes, one tick before the next', () => {
  vox.queue(1)
  vox.queue(2)
  // Tick 1 starts the voice and tick 2 doesn't count yet, so `time` is 5400 here, which is still
  // allowed. Tick 5403 goes beyond it.
  ticks(5402)
  expect([vox.fin(), flujo.pedidas]).toEqual([0, [1]])
  vox.tick()
  expect([vox.codeEnd(1), flujo.pedidas]).toEqual([true, [1]])
  vox.tick()
  expect(flujo.pedidas).toEqual([1, 2])
})

test.each([
  { retraso: 4, tic: 4 },
  { retraso: 1, tic: 1 },
  // No line is lost because nobody has to wait for it.
  { retraso: 0, tic: 1 },
  { retraso: -3, tic: 1 },
])('a line with a delay of $retraso joins in tick $tic', ({ retraso, tic }) => {
  // Replaced by the next call before it could join, so 8 is never asked for.
  vox.queueDelay(8, 2)
  vox.queueDelay(9, retraso)
  ticks(tic - 1)
  expect(flujo.pedidas).toEqual([])
  vox.tick()
  expect(flujo.pedidas).toEqual([9])
})
