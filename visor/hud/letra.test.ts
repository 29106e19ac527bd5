/*
 * Checks the widths of menu texts and the colours of a bar against fixed numbers.
 */
import { expect, test } from 'vitest'
import { BARRA_VIDA, rampa } from './barra'
import { anchoTextoMenu } from './letra'

test('widths of the menu font: a narrow i, blanks, signs, and nothing for what has no glyph', () => {
  expect(anchoTextoMenu('Hi 1')).toBe(20)
  // Two digits 12, the point 3, the 5 and the percent sign 6 each: 27.
  expect(anchoTextoMenu('12.5%')).toBe(27)
  expect(anchoTextoMenu('ñ€')).toBe(0)
})

test('a half full bar stops half way to the right colour', () => {
  const fin = (w: number) => ([0, 1, 2] as const).map(n => rampa(BARRA_VIDA, w, w, n))
  expect(fin(128)).toEqual([31, 223, 63])
  expect(fin(64)).toEqual([23, 183, 95])
})
