/*
 * Checks where lines are cut, and when they aren't.
 */
import { expect, test } from 'vitest'
import { partir } from './partir'

// Second row: 44 letters make two lines, so the cut is the first space from 22 on.
test.each([
  ['Quiet now.', 20, ['Quiet now.']],
  ['They mined my seed bed. I had sown it first.', 34, ['They mined my seed bed.', 'I had sown it first.']],
  ['aaaa bbbb cccccccccc', 10, ['aaaa bbbb', 'cccccccccc']],
  ['unbreakable', 5, ['unbreakable']],
])('%s', (texto, max, lineas) => {
  expect(partir(texto, max)).toEqual(lineas)
})
