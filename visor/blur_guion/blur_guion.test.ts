/*
 * Checks how the blur is switched on and off, how it is paced, and the geometry it leaves in
 * `actual.geo`. Each test gets a fresh `BlurGuion`; `tic` takes a time in milliseconds and answers
 * whether a tick fell due, while `act` moves the blur on without a clock.
 */
import { beforeEach, expect, test, vi } from 'vitest'
import { BlurGuion, KILL } from '.'

let b: BlurGuion
beforeEach(() => {
  b = new BlurGuion()
})

test('all settings of a script come from its first number', () => {
  expect(b.prender(77, [1, 0, 3])).toMatchObject({ temblor: true, modo: 1, arriba: 0, abajo: 0 })
  expect(b.prender(77, [])).toMatchObject({ temblor: false, modo: 0, arriba: 24, abajo: 40 })
})

test('only its own kill message ends it', () => {
  b.prender(77, [0])
  expect(b.mensaje(78, [KILL])).toBe(false)
  expect(b.mensaje(77, [1234])).toBe(false)
  expect(b.apagar(78)).toBe(false)
  expect(b.actual).not.toBeNull()
  expect(b.mensaje(77, [KILL])).toBe(true)
  expect(b.actual).toBeNull()
  expect(b.mensaje(77, [KILL])).toBe(false)
})

test('ticks at 30 Hz, draws nothing for four of them, and does not catch up after a stall', () => {
  b.prenderSet(0, 1, 0)
  // Ticks keep to a grid of 33.3 ms instead of counting from the last call: 67 comes only 33 after
  // 34 and is still due.
  expect([0, 10, 33, 34, 60, 67, 101].map(t => b.tic(t))).toEqual([
    true,
    false,
    false,
    true,
    false,
    true,
    true,
  ])
  expect(b.actual?.geo).toBeNull()
  expect(b.tic(300)).toBe(true)
  expect(b.actual?.geo).not.toBeNull()
  // Had it caught up on the stall, 301 would be due as well.
  expect([b.tic(301), b.tic(332), b.tic(334)]).toEqual([false, false, true])
})

test.each([
  { modo: 0, abr: 0, esquinas: [0, 24, 320, 184] },
  { modo: 1, abr: 0, esquinas: [8, 32, 312, 176] },
  { modo: 2, abr: 0, esquinas: [-8, 16, 328, 192] },
  { modo: 3, abr: 3, esquinas: [0, 24, 320, 184] },
])('mode $modo places the last picture', ({ modo, abr, esquinas }) => {
  const azar = vi.spyOn(Math, 'random').mockReturnValue(0.5)
  b.prenderSet(0, 0, modo)
  // Four draw nothing; the fifth gives the first geometry.
  for (let i = 0; i < 5; i++) b.act()
  azar.mockRestore()
  const geo = b.actual?.geo
  expect(geo?.abr).toBe(abr)
  const p = [...(geo?.pos ?? [])]
  // First and ninth points, at opposite corners: mode 1 draws them 8 inwards on each side, mode 2
  // pushes them 8 out.
  expect([p[0], p[1], p[16], p[17]]).toEqual(esquinas)
  // Corners read the last picture just inside its edge; the middle point has jumped by 0.
  expect([...(geo?.tex ?? [])].slice(0, 2)).toEqual([2, 26])
  expect(p.slice(8, 10)).toEqual([160, 112])
})
