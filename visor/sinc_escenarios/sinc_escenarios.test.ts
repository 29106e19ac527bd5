/*
 * Runs one `SincEscenarios` against a real `VarsZSL`, checking both directions of the copy and the
 * half-second wait.
 */
import { expect, test } from 'vitest'
import { VarsZSL } from '../vocast_zsl'
import { SincEscenarios } from '.'

test('equipment and script words follow each other; the script wins when both changed', () => {
  const inv = { arma: 2, item: 5, armas: Array(10).fill(-1), items: Array(24).fill(0) }
  const vars = new VarsZSL()
  const juego = {}
  const s = new SincEscenarios()
  vars.set('$w:L001e', 9)
  s.tick(0, inv, vars, juego)
  expect([vars.get('$w:L001c'), vars.get('$w:L001e'), vars.get('$w:L0022')]).toEqual([2, 5, -1])

  // Both sides change, yet nothing moves until 0.4 + 0.1 s reaches `CADA`; then the word differs
  // from the mirror and wins.
  vars.set('$w:L001e', 7)
  inv.item = 8
  inv.items[23] = 40000
  s.tick(0, inv, vars, juego)
  s.tick(0.4, inv, vars, juego)
  expect(inv.item).toBe(8)
  s.tick(0.1, inv, vars, juego)
  expect([inv.item, vars.get('$s:L0078')]).toEqual([7, 40000])

  // A new run mirrors the 3 as already seen, so the inventory's 7 replaces it at once.
  vars.set('$w:L001e', 3)
  s.tick(0.1, inv, vars, {})
  expect([inv.item, vars.get('$w:L001e')]).toEqual([7, 7])
})
