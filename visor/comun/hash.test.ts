/*
 * Checks the name hash against sums written out by hand.
 */
import { expect, test } from 'vitest'
import { strcode } from './hash'

test('the name hash rotates, adds UTF-8 bytes and stays within 16 bits', () => {
  expect(strcode('')).toBe(0)
  expect(strcode('a')).toBe(0x61)
  expect(strcode('ab')).toBe(((0x61 << 5) + 0x62) & 0xffff)
  // Two bytes in UTF-8: 0x1860 + 0xb1 = 0x1911.
  expect(strcode('ñ')).toBe(((0xc3 << 5) + 0xb1) & 0xffff)
  expect(strcode('a-much-longer-name')).toBeLessThan(0x10000)
})
