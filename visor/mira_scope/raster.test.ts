import { expect, test } from 'vitest'
import { linea, poligono } from './raster'

/** How often each pixel was painted. */
function papel() {
  const px = new Map<string, number>()
  return {
    px,
    fillRect(x: number, y: number, w: number, h: number) {
      for (let j = y; j < y + h; j++)
        for (let i = x; i < x + w; i++) px.set(`${i},${j}`, (px.get(`${i},${j}`) ?? 0) + 1)
    },
  }
}

// Half a square gives 55 because row y is 10 - y wide: 10 + 9 + … + 1.
test.each<[string, number[], number]>([
  ['a rectangle without its last row and column', [0, 0, 320, 0, 0, 29, 320, 29], 320 * 29],
  ['its corners in another order', [320, 29, 0, 0, 320, 0, 0, 29], 320 * 29],
  ['a flat one', [5, 5, 90, 5, 5, 5, 90, 5], 0],
  ['a slanted one, whose halves share no pixel', [0, 0, 10, 0, 10, 10, 20, 10], 100],
  ['half a square', [0, 0, 10, 0, 0, 10], 55],
])('a polygon fills %s', (_, v, pixeles) => {
  const p = papel()
  poligono(p, v)
  expect(p.px.size).toBe(pixeles)
  expect([...p.px.values()].every(n => n === 1)).toBe(true)
})

test('a fan of triangles covers a shape without gaps or seams', () => {
  const p = papel()
  const borde = [3, 1, 41, 0, 57, 23, 38, 49, 8, 44, 0, 17]
  for (let n = 0; n < 12; n += 2)
    poligono(p, [29, 22, borde[n], borde[n + 1], borde[(n + 2) % 12], borde[(n + 3) % 12]])
  // Catches overlaps only: a pixel never painted has no entry, so gaps need the block checked
  // below.
  expect([...p.px.values()].filter(n => n !== 1)).toEqual([])
  for (let y = 5; y < 40; y++) for (let x = 12; x < 38; x++) expect(p.px.get(`${x},${y}`)).toBe(1)
})

test('a line has both ends; a half transparent one paints no pixel twice', () => {
  const v = [0, 0, 0, 9, 9, 9, 0, 0]
  const p = papel()
  linea(p, v)
  // Three sides of 10 pixels share three corners, so 30 hits leave 27 pixels, and the start is hit
  // again on closing.
  expect(p.px.get('0,0')).toBe(2)
  expect(p.px.size).toBe(27)
  const clara = papel()
  linea(clara, v, new Set())
  expect([...clara.px.keys()].sort()).toEqual([...p.px.keys()].sort())
  expect(Math.max(...clara.px.values())).toBe(1)
})
