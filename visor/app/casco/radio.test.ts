/*
 * Checks how the headset's buttons are handed to the radio, with two made-up controllers in a
 * mocked session. Each test holds or lets go buttons, moves a false clock and reads the places
 * that fuentesVocastXR reports as pressed. Its memory of ignored buttons outlives a test, so the
 * clock and the order of reads matter.
 */
import { beforeEach, expect, test, vi } from 'vitest'

/**
 * Hoisted, because vi.mock runs before the other lines of the module and its factory needs this
 * object.
 */
const sesion = vi.hoisted(() => ({ inputSources: [] as object[] }))
vi.mock('../escena_base', () => ({ R: { xr: { getSession: () => sesion } } }))

import { ponerQuest } from '../../controles'
import { fuentesVocastXR } from './radio'

const mando = (handedness: string) => ({
  handedness,
  gamepad: { axes: [0, 0, 0.7, 0], buttons: Array.from({ length: 6 }, () => ({ pressed: false })) },
})
const izq = mando('left')
const der = mando('right')
const apretar = (m: typeof izq, i: number, si = true) => {
  const b = m.gamepad.buttons[i]
  if (b) b.pressed = si
}
/** Places of the radio that are held: left hand, right hand. */
const leer = () =>
  fuentesVocastXR().map(f => f.gamepad.buttons.flatMap((b, i) => (b.pressed && b.value === 1 ? i : [])))

beforeEach(() => {
  vi.useFakeTimers({ toFake: ['performance'] })
  // More than the 300 ms of RECIEN, so the first read of each test counts as a radio just opened.
  vi.advanceTimersByTime(1000)
  sesion.inputSources = [izq, { handedness: 'none', gamepad: null }, der]
  for (const m of [izq, der]) for (const b of m.gamepad.buttons) b.pressed = false
  ponerQuest('zurdo', false)
})

test('the button that opened the radio closes it only when it is pressed once more', () => {
  apretar(izq, 5)
  expect(leer()).toEqual([[], []])
  vi.advanceTimersByTime(20)
  expect(leer()).toEqual([[], []])
  apretar(izq, 5, false)
  leer()
  apretar(izq, 5)
  expect(leer()).toEqual([[3], []])
  // Opened anew, it is held from before again.
  vi.advanceTimersByTime(400)
  expect(leer()).toEqual([[], []])
})

test('each button has the place of its action, for a left-handed player on the other side', () => {
  // Uses up the opening read; buttons pressed before it would be ignored.
  leer()
  for (const i of [0, 1, 3, 4, 5]) apretar(der, i)
  expect(leer()).toEqual([[], [0, 4, 5]])
  ponerQuest('zurdo', true)
  // Still the same held buttons: only the map has changed sides.
  expect(leer()).toEqual([[], [0, 3]])
  expect(fuentesVocastXR()[1]?.gamepad.axes).toEqual([0, 0, 0.7, 0])
})
