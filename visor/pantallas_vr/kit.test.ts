/*
 * Checks the arithmetic behind the screens, with no canvas at all: clock texts, widths and breaks
 * of lines, and the steps of cursor, labels and frame. A font without a picture is enough, as its
 * measures come from a table.
 */
import { expect, test, vi } from 'vitest'
import { type Caja, Fuente, marcoConsola, pasoItem, ROTULO, type Rotulo, seguir, tiempoTexto } from '.'

// Thirty ticks make a second; at 100 minutes the clock is back at zero, where negative times stand
// too.
test.each([
  [0, '00:00:00'],
  [1, '00:00:03'],
  [3, '00:00:10'],
  [29, '00:00:99'],
  [299, '00:09:99'],
  [1800, '01:00:00'],
  [179_999, '99:59:98'],
  [180_000, '00:00:00'],
  [-5, '00:00:00'],
  [900, '00:30:00'],
])('%i ticks read %s', (t, texto) => expect(tiempoTexto(t)).toBe(texto))

test('a clock on its way to a result has the last digit of the result', () => {
  expect(tiempoTexto(950, 900)).toBe('00:31:66')
  // The results screen types a time as eight letters, one a tick.
  const cifras = Array.from({ length: 3000 }, (_, t) => tiempoTexto(t))
  expect(cifras.filter(c => c.length !== 8)).toEqual([])
})

test('letters have their own widths, whatever has no drawing takes no room', () => {
  const f = new Fuente(null)
  expect(f.glifos('Pi 1')).toEqual({
    glifos: [
      { u: 120, v: 0, dx: 0 },
      { u: 64, v: 0, dx: 10 },
      { u: 8, v: 6, dx: 18 },
    ],
    w: 27,
  })
  expect(f.glifos('é{7').glifos.map(g => g.dx)).toEqual([0, 3])
  const c = { drawImage: vi.fn() }
  f.texto(c as unknown as CanvasRenderingContext2D, 'PAUSE', 0, 0)
  expect(c.drawImage).not.toHaveBeenCalled()
})

// "WELDER WALKS" takes 103 of 108. The long word would take 113, so its last letter goes on alone.
test.each([
  ['THE OLD WELDER WALKS AGAIN', ['THE OLD', 'WELDER WALKS', 'AGAIN']],
  // Narrow letters: more of them fit.
  ['III III III III I', ['III III III III I']],
  ['OUR ENTRENAMIENTO', ['OUR', 'ENTRENAMIENT', 'O']],
  ['', []],
])('a line as wide as a panel: %s', (texto, lineas) => {
  expect(new Fuente(null).partir(texto, 108)).toEqual(lineas)
})

// The width has the longest way: 40, 60, 70, 75, 77, 78, 79, 80. The limit of 20 ends the loop if
// a side never arrives.
test('the cursor runs half of its way, and arrives from both sides', () => {
  const c: Caja = [160, 112, 0, 0]
  const meta = [120, 148, 80, 14] as const
  let n = 0
  while (c.some((v, i) => v !== meta[i]) && n < 20) {
    seguir(c, [...meta])
    n++
  }
  expect(n).toBe(8)
})

test('a label grows out of its middle line, and closes into it', () => {
  const it: Rotulo = { x: 10, y: 20, w: 50, h: 8, estado: ROTULO.abreLinea, cnt: 0, r: null }
  const alturas = () =>
    Array.from({ length: 11 }, () => {
      pasoItem(it)
      return it.r && [it.r.y, it.r.h]
    })
  // Five ticks as a line at half height, 20 + 8 / 2.
  const linea = Array.from({ length: 5 }, () => [24, 1])
  expect(alturas()).toEqual([...linea, [24, 0], [23, 2], [22, 4], [21, 6], [20, 8], [20, 8]])
  Object.assign(it, { estado: ROTULO.cierraAlto, cnt: 0 })
  expect(alturas()).toEqual([[20, 8], [21, 6], [22, 4], [23, 2], [24, 0], ...linea, null])
})

// The tighter side sets the scale; the other gets the margin.
test('the frame keeps its shape in wide and in tall windows', () => {
  const ancha = marcoConsola(1000, 500)
  expect([ancha.sy, ancha.ox, ancha.margenX].map(v => v.toFixed(1))).toEqual(['2.2', '176.3', '87.2'])
  const alta = marcoConsola(500, 1000)
  expect([alta.sx, alta.sy, alta.margenY].map(v => v.toFixed(3))).toEqual(['1.563', '1.724', '178.000'])
})
