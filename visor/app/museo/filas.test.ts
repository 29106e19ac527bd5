/*
 * Checks the layout from `lugares` by geometry alone: spacing between pairs, margins inside the
 * corners from `suelo`, and bearings from the entrance.
 */
import { expect, test } from 'vitest'
import { ENTRADA_MUSEO, type Lugar, lugares, suelo } from './filas'

/** Direction in which the visitor sees somebody, radians. */
const rumbo = ({ x, z }: Lugar) => Math.atan2(x - ENTRADA_MUSEO.x, ENTRADA_MUSEO.z - z)

test.each([1, 4, 7, 11, 150])('%i people: nobody stands in another one, nor off the floor', n => {
  const todos = lugares(n)
  expect(todos).toHaveLength(n)
  const [p, q] = suelo(todos)
  for (const [i, a] of todos.entries()) {
    // `p` has the larger z, so the z comparisons run opposite to those of x.
    expect(a.x > p.x + 1 && a.x < q.x - 1 && a.z < p.z - 1 && a.z > q.z + 1).toBe(true)
    for (const b of todos.slice(i + 1)) expect(Math.hypot(a.x - b.x, a.z - b.z)).toBeGreaterThan(1.5)
  }
})

test('from the door one sees everybody of the first two rows', () => {
  // Seven make rows of four and three; once sorted, only neighbouring bearings need comparing.
  const rumbos = lugares(7)
    .map(rumbo)
    .sort((a, b) => a - b)
  // As wide as a body, seen from there.
  for (let i = 1; i < rumbos.length; i++) expect(rumbos[i]! - rumbos[i - 1]!).toBeGreaterThan(0.12)
})
