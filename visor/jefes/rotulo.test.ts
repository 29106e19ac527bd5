/*
 * Checks where spoken lines are placed against the HUD layout of several window sizes. Each of the
 * first two tests lets `repartir` lay out a copy of the HUD record, then compares the answer of
 * `lugarRotulo` with boxes worked out here by hand. The last one changes the shared `alPie`, and
 * so has to put it back.
 */
import { expect, test } from 'vitest'
import { type Disposicion, disposicionHud, type ModoHud, repartir } from '../hud/disposicion'
import { alPie } from '../subtitulos'
import { lugarRotulo } from './rotulo'

const SIN_BORDES = { t: 0, r: 0, b: 0, l: 0 }

test.each([
  ['a wide window', 1280, 720, 1, 'original', false],
  ['a narrow one', 1024, 1280, 1, 'original', false],
  ['the corners of the window', 1920, 1080, 1, 'adaptado', false],
  ['a phone', 844, 390, 3, 'adaptado', true],
  ['a phone held upright', 390, 844, 3, 'adaptado', true],
] satisfies [string, number, number, number, ModoHud, boolean][])(
  'in %s a line stands beside no box of the HUD, and has room for half a sentence',
  (_, iw, ih, dpr, modo, dedo) => {
    const d: Disposicion = structuredClone(disposicionHud())
    repartir(d, iw, ih, dpr, modo, dedo, SIN_BORDES)
    const { y, ancho } = lugarRotulo(d)
    // For 1280 × 720 this is min(4, 3) = 3; touch makes it a quarter larger.
    const s = Math.max(1, Math.min(iw / 320, ih / 240)) * (dedo ? 1.25 : 1)
    // A letter counts as 0.6 of its height: at scale 3 that is 16.2 pixels, so the width must
    // exceed 486.
    expect(ancho / (9 * s * 0.6)).toBeGreaterThan(30)
    // Room for three lines, centred, with `y` as the lower edge.
    const caja = { x: (iw - ancho) / 2, y: y - 3 * 9 * s * 1.2, w: ancho, h: 3 * 9 * s * 1.2 }
    expect(caja.x >= 0 && caja.y > 0 && y < ih).toBe(true)
    for (const [x0, y0] of [d.item, d.arma]) {
      const [x, arriba] = [x0 * d.kcss, y0 * d.kcss]
      // Beside the box is enough; failing that, it must lie wholly below or above.
      const aLado = x >= caja.x + caja.w || x + 51 * d.kcss <= caja.x
      expect(aLado || arriba >= y || arriba + 42 * d.kcss <= caja.y).toBe(true)
    }
  },
)

test('on a narrow phone lines stand between the menu triggers and the small buttons below', () => {
  const d: Disposicion = structuredClone(disposicionHud())
  repartir(d, 667, 375, 2, 'adaptado', true, SIN_BORDES)
  const { y, alto } = lugarRotulo(d)
  // Both are 48 high; the trigger begins with the stick, which is 136 high and 14 from the edge.
  expect(y).toBeLessThan(375 - 14 - 48)
  // With touch controls of size 1, `y` is 311 and `alto` 38, which just meets the bound of 273.
  expect(y - alto).toBeGreaterThanOrEqual(375 - 14 - 136 + 48)
})

test('while a loose voice shows its line, the other one stands above that', () => {
  const d = disposicionHud()
  const { y } = lugarRotulo(d)
  alPie.arriba = y - 20
  expect(lugarRotulo(d).y).toBeLessThan(y - 20)
  // Infinity leaves the free place unchanged in the `Math.min`, and clears the shared state for
  // whatever runs next.
  alPie.arriba = Number.POSITIVE_INFINITY
  expect(lugarRotulo(d).y).toBe(y)
})
