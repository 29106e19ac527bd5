/*
 * Drives `tecla` and `cuadroTeclas` as input and frame loop would, and checks the shared
 * `E.teclas` after each frame.
 */
import { expect, test } from 'vitest'
import { E } from '../estado'
import { cuadroTeclas, tecla } from './teclas'

/** What the next frames see. */
const cuadros = (n: number) =>
  Array.from({ length: n }, () => {
    cuadroTeclas()
    return E.teclas.KeyG === true
  })

test('a tap between two frames is seen by one of them, and so is the next; a held button as long as it is held', () => {
  for (let i = 0; i < 2; i++) {
    tecla('KeyG', true)
    tecla('KeyG', false)
    // Pressed at count 0, the tap outlasts the step to 1 and is cleared at 2.
    expect(cuadros(2)).toEqual([true, false])
  }
  tecla('KeyG', true)
  expect(cuadros(3)).toEqual([true, true, true])
  tecla('KeyG', false)
  expect(cuadros(1)).toEqual([false])
  // A step that nobody saw is none.
  tecla('KeyW', true)
  // KeyW is no one-touch key, so its release clears it at once, without a frame.
  tecla('KeyW', false)
  expect(E.teclas.KeyW).toBe(false)
})
