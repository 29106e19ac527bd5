/*
 * Checks floor and ceiling lookups on flat, stacked and sloping floors.
 */
import { expect, test } from 'vitest'
import { agregarPiso, alturaEn, nuevoSuelo, type Piso, techoEn } from './suelos'

const llano = (x0: number, x1: number, y: number): Piso => [
  { x: x0, y, z: 0 },
  { x: x1, y, z: 0 },
  { x: x1, y, z: 4 },
  { x: x0, y, z: 4 },
]

test('two floors over one another, across the border of a cell', () => {
  const s = nuevoSuelo()
  agregarPiso(s, llano(-0.5, 0.5, 0))
  agregarPiso(s, llano(-0.5, 0.5, 4))
  // One point in each of the cells -1 and 0, which the floors straddle.
  for (const x of [-0.4, 0.4]) {
    expect([alturaEn(s, x, 1, 0.1), techoEn(s, x, 1, 0.1)]).toEqual([0, 4])
    // A step up is still a floor.
    expect([alturaEn(s, x, 1, 3.5), techoEn(s, x, 1, 4)]).toEqual([4, null])
  }
  // Same cell as 0.4, but beyond the floor's edge; the next point's cell is empty.
  expect(alturaEn(s, 0.6, 1, 9)).toBeNull()
  expect(alturaEn(s, 9, 9, 9)).toBeNull()
})

test('a slope has the height of the point, and nothing lies below the deepest floor', () => {
  const s = nuevoSuelo()
  const [a, b, c, d] = llano(0, 4, 0)
  agregarPiso(s, [a, { ...b, y: 2 }, { ...c, y: 2 }, d])
  // The slope is x / 2 high, 1.5 here; from 0 a step reaches only 0.6.
  expect(alturaEn(s, 3, 1, 2)).toBeCloseTo(1.5)
  expect(alturaEn(s, 3, 1, 0)).toBeNull()
})
