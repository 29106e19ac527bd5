/*
 * Puts an even sweep of 0 to 1 in place of chance, so the counts come out exact.
 */
import { afterEach, expect, test, vi } from 'vitest'
import { randS, randU } from './azar'

afterEach(() => void vi.restoreAllMocks())

test.each([1, 3, 16, 200, 768])('below %i each number is as likely as the others', n => {
  const veces = 2
  let i = 0
  // With n = 3 there are 12 steps: `randU` gives 0..2 four times each, `randS` −3..2 twice each.
  vi.spyOn(Math, 'random').mockImplementation(() => ((i++ % (2 * n * veces)) + 0.5) / (2 * n * veces))
  const tirar = (f: (n: number) => number) => {
    const salen = new Map<number, number>()
    for (let k = 0; k < 2 * n * veces; k++) {
      const v = f(n)
      salen.set(v, (salen.get(v) ?? 0) + 1)
    }
    return [Math.min(...salen.keys()), Math.max(...salen.keys()), salen.size, new Set(salen.values()).size]
  }
  expect([tirar(randU), tirar(randS)]).toEqual([
    [0, n - 1, n, 1],
    [-n, n - 1, 2 * n, 1],
  ])
})
