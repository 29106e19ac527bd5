/*
 * Checks that a flag's short and full names give one fixed bit, that clashes throw, and that flags
 * nobody owns are reported.
 */
import { expect, test } from 'vitest'
import { lugarDeBandera, revisarBanderas } from './banderas'

test('a flag lies where old saves have it, is the same from everywhere, and shares its place with nobody', () => {
  const propia = lugarDeBandera('secreto', ['salina', 'canal'])
  expect(propia).toBe(6509)
  expect(lugarDeBandera('canal.secreto', ['salina', 'patio'])).toBe(propia)
  expect(lugarDeBandera('salina.canal.secreto', ['torre', 'archivo'])).toBe(propia)
  // 13,000 names for 12,288 bits: two must meet.
  expect(() => {
    for (let i = 0; i < 13_000; i++) lugarDeBandera(`b${i}`, ['prueba', 'patio'])
  }).toThrow('share a place')
  lugarDeBandera('canal.secretto', ['salina', 'patio'])
  expect(revisarBanderas).toThrow('salina.canal.secretto')
})
