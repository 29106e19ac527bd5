/*
 * Feeds `zonasAguaDe` made-up actors, then asks `zonaEn` about points in the zones it returned.
 */
import { expect, test } from 'vitest'
import type { Actor } from '../comun/tipos_nivel'
import { zonaEn, zonasAguaDe } from '.'

const actor = (tipo: string, opts: Actor['opts'], mas: Partial<Actor> = {}): Actor => ({
  tipo,
  nombre: 1,
  p: [0, 0, 0],
  d: [0, 0, 0],
  opts,
  ...mas,
})
const b = [1000, 0, 3000, -1000, -2000, 1000]

test('zones come from water actors with a whole box and no event', () => {
  const zonas = zonasAguaDe([
    actor('WT_VIEW', { b, c: [64, 128, 256] }),
    actor('WT_AREA', { b }),
    actor('FURNACE', { b }),
    actor('WT_AREA', { b }, { evento: true }),
    actor('WT_AREA2', { b: b.slice(1) }),
    actor('ITEM', { b }),
  ])
  // Tints are divided by 128: an actor's own `c` of 64 gives 0.5, the default 100 gives 0.78125.
  expect(zonas.map(z => [z.tipo, ...z.color])).toEqual([
    ['WT_VIEW', 0.5, 1, 2],
    ['WT_AREA', 0.78125, 1, 0.9375],
    ['FURNACE', 0.5, 0.078125, 0.078125],
  ])
  // All three boxes are equal, so the first in the list wins.
  expect(zonaEn({ x: 0, y: -1, z: 2 }, zonas)).toBe(zonas[0])
  expect(zonaEn({ x: 0, y: 0.1, z: 2 }, zonas)).toBeNull()
})
