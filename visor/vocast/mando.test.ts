/*
 * Checks the input latch on a radio from the test bench: buttons by name, headset sources and a
 * direct key all go in, and `leerPad` shows what one tick would get. Each reading empties the
 * latches, so the order of the calls matters.
 */
import { afterEach, expect, test, vi } from 'vitest'
import { P } from './botones'
import { bancoDeRadio } from './pruebas_vocast'

afterEach(() => vi.unstubAllGlobals())

test('a button that went down and up between two ticks counts once, as both', () => {
  const { v } = bancoDeRadio({})
  v.boton('circulo', true)
  v.boton('circulo', true)
  v.boton('circulo', false)
  expect({ ...v.leerPad() }).toEqual({ press: P.CIRCLE, release: P.CIRCLE, status: P.CIRCLE })
  expect({ ...v.leerPad() }).toEqual({ press: 0, release: 0, status: 0 })
})

/**
 * Six buttons, of which the listed indices are down: `fuente([], 5, 3)` holds 5 and 3 with no
 * stick.
 */
const fuente = (axes: number[], ...abajo: number[]) => ({
  gamepad: { axes, buttons: Array.from({ length: 6 }, (_, i) => ({ pressed: abajo.includes(i) })) },
})
test.each([
  ['trigger', [fuente([0, 0, 0, 0], 0)], P.CIRCLE],
  ['circle, cross and select', [fuente([], 4), fuente([], 5, 3)], P.CIRCLE | P.CROSS | P.SELECT],
  ['the stick behind a pad', [fuente([1, 1, -0.7, 0.5])], P.LEFT],
  ['a lone stick', [fuente([0.2, -0.7])], P.UP],
])('headset: %s', (_, fuentes, bits) => {
  const { v } = bancoDeRadio({})
  v.leerXR(fuentes)
  expect(v.leerPad().press).toBe(bits)
  // Held is not pressed again; what another source holds stays.
  v.leerXR(fuentes)
  // Triangle comes in past the headset's own state, so the empty reading lets go of `bits` alone.
  v.tecla(P.TRIANGLE, true)
  v.leerXR([])
  expect({ ...v.leerPad() }).toEqual({ press: P.TRIANGLE, release: bits, status: P.TRIANGLE })
})
