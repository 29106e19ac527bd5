/*
 * Drives the lean tick by tick with made-up input. montar pairs a fresh instance with one input
 * record whose wall is at a fixed distance, or absent. Heading 0 makes right +x, so correr can
 * answer desp.x as the signed lean, and state carries over from one call to the next.
 */
import { Vector3 } from 'three'
import { expect, test } from 'vitest'
import { Asomarse } from '.'

const L1 = 1
const R1 = 2
const TICK = 1 / 30

function montar(pared: number | null = null) {
  const a = new Asomarse()
  const o = { activo: true, ojo: new Vector3(0, 1.6, 0), rumbo: 0, botones: 0, pared: () => pared }
  return {
    a,
    o,
    /** Runs `n` ticks with these buttons held and answers the lean to the right. */
    correr(botones: number, n = 1) {
      o.botones = botones
      for (let i = 0; i < n; i++) a.update(TICK, o)
      return a.desp.x
    },
  }
}

test('R1 takes hold for one tick, then leans by quarters to 0.83 m, and frees 8 ticks after the release', () => {
  const { a, correr } = montar()
  expect(correr(R1)).toBe(0)
  expect(a.bloquea).toBe(true)
  expect(correr(R1)).toBeCloseTo(0.83 / 4)
  expect(correr(R1, 40)).toBeCloseTo(0.83)
  correr(0, 7)
  expect(a.bloquea).toBe(true)
  correr(0)
  expect(a.bloquea).toBe(false)
})

test('the button pressed last leads; letting go of it leads back', () => {
  const { correr } = montar()
  expect(correr(R1, 30)).toBeGreaterThan(0.8)
  expect(correr(R1 | L1, 40)).toBeLessThan(-0.8)
  expect(correr(R1, 40)).toBeGreaterThan(0.8)
})

test('a near wall shortens the lean or forbids it, and the player stays held', () => {
  // The lean is the free distance less 0.45: 0.95 leaves 0.5, while 0.3 leaves less than nothing
  // and so no lean.
  expect(montar(0.95).correr(R1, 40)).toBeCloseTo(0.5)
  const junto = montar(0.3)
  expect(junto.correr(R1, 40)).toBe(0)
  expect(junto.a.bloquea).toBe(true)
})

test('leaving first person ends the lean in the same frame', () => {
  const { a, o, correr } = montar()
  correr(R1, 20)
  o.activo = false
  // Far shorter than a tick: only the extra tick given to inactive input can end the lean here.
  a.update(0.001, o)
  expect([a.desp.x, a.bandera, a.bloquea]).toEqual([0, false, false])
})
