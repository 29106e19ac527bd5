/*
 * Checks the layout arithmetic with plain numbers: whole window layouts first, then the rule that
 * moves the menu button below a foreign box.
 */
import { expect, test } from 'vitest'
import { type Disposicion, disposicionHud, esquivar, type ModoHud, repartir } from './disposicion'

const nada = { t: 0, r: 0, b: 0, l: 0 }

// The last column lists LIFE, radar, item and weapon in units, then the button in CSS pixels. At
// 600 × 400 the exact scale 1.667 is kept, since 1 is under 0.8 of it.
test.each<[number, number, number, ModoHud, boolean, number, string]>([
  [320, 240, 1, 'original', false, 1, '16,16 235,16 16,184 256,184 15,40'],
  [1920, 1080, 1, 'original', false, 4, '96,31 315,31 96,199 336,199 12,12'],
  [600, 400, 1, 'original', false, 1.667, '35.8,16 254.8,16 35.8,184 275.8,184 58,67'],
  [1920, 1080, 1, 'adaptado', false, 4, '16,16 395,16 16,214 416,214 60,160'],
  [390, 844, 3, 'adaptado', true, 6, '11,10 115,11 14,57 134,70 20,68'],
  [844, 390, 3, 'adaptado', true, 6, '11,10 342,11 14,57 284,10 20,68'],
])('%i × %i at ratio %i, %s, touch %s', (iw, ih, dpr, modo, tactil, kd, lugares) => {
  // A copy, because the record is shared and repartir writes into it.
  const d: Disposicion = structuredClone(disposicionHud())
  repartir(d, iw, ih, dpr, modo, tactil, nada)
  expect(d.kd).toBeCloseTo(kd, 3)
  const p = [d.vida, d.radar, d.item, d.arma, [d.botonMenu.x, d.botonMenu.y]]
  expect(p.map(q => q.map(v => Math.round(v * 10) / 10).join()).join(' ')).toBe(lugares)
})

test.each([
  ['beside it', [12, 68], [193, 26, 111, 87], 68],
  ['below it', [20, 68], [114, 25, 106, 84], 123],
  ['far above it', [20, 68], [18, 283, 85, 67], 68],
] as const)('the menu button and what lies %s', (_, [x, y], caja, queda) => {
  const boton = { x, y, alto: 34 }
  // Only the middle box overlaps: 20 + 96 passes 114, so y becomes 25 + 84 + 14 = 123.
  esquivar(boton, caja)
  expect([boton.x, boton.y]).toEqual([x, queda])
})
