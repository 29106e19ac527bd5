/*
 * Runs the backdrop's animation tick by tick and compares positions and colours with values worked
 * out by hand, then paints single states into a pixel buffer and reads points back. The painted
 * pictures carry their own column, row and side as colour, so a pixel tells which texel it came
 * from. The last check covers how much a screen sees.
 */
import { expect, test } from 'vitest'
import { Animacion, TINTE } from './animacion'
import { ALTO, ALTO_DER, FILAS_EXTRA, Pintor, texeles } from './lienzo'
import { medir } from './mallas'
import { nuevosValores } from './material'

/**
 * Advances the animation it is given and returns that same one, so a later call goes on from
 * there.
 */
const tras = (n: number, tipo2 = 0, a = new Animacion()) => {
  for (let i = 0; i < n; i++) a.cuadro(tipo2)
  return a
}

test('the strip passes, and each picture comes round again', () => {
  expect(tras(1).x).toEqual([-161, -1, 159])
  // The first picture comes round on tick 161, because the count is compared before it is raised.
  // It restarts at 1, so the next one follows after 160 ticks.
  const a = tras(161)
  expect([a.x, a.cual]).toEqual([
    [160, -161, -1],
    [0, 1, 0],
  ])
  expect([tras(160, 0, a).x, a.cual]).toEqual([
    [0, 160, -161],
    [0, 1, 0],
  ])
})

test('each approach takes 178 ticks, dark at both ends', () => {
  const a = new Animacion()
  const luz = (): number[] => {
    const ciclo = []
    for (let i = 0; i < 178; i++) ciclo.push(Math.max(...tras(1, 1, a).color))
    return ciclo
  }
  const primero = luz()
  // Light climbs over ticks 0 to 30 and falls from 147 to 177; `paso` ends at 177 >> 1 = 88.
  expect([primero[0], primero[177], a.paso]).toEqual([0, 0, 88])
  expect(primero.slice(31, 147).every(v => v > 55)).toBe(true)
  const segundo = luz()
  expect([segundo[0], segundo[30] > 55, segundo[147] > 55, segundo[177]]).toEqual([0, true, true, 0])
})

// A way takes 901 ticks, both ends included, so tick 2703 = 3 × 901 opens the fourth with the pure
// third colour. Tick n is the call n + 1.
test('colours change into each other in the order of their set', () => {
  // On ticks of full light, near the ends of the first three ways.
  expect([30, 858, 1810, 2703].map(n => tras(n + 1, 1).color)).toEqual([
    [16, 56, 60],
    [30, 56, 26],
    [16, 55, 61],
    [38, 29, 57],
  ])
})

/** Pictures whose texels tell their column in red and their row in green, in steps of 8. */
function rejilla(alto: number, azul: number): Uint16Array {
  const rgba = new Uint8ClampedArray(160 * alto * 4)
  for (let y = 0; y < alto; y++)
    for (let x = 0; x < 160; x++) rgba.set([x & 0xf8, y & 0xf8, azul, 255], (y * 160 + x) * 4)
  return texeles(rgba)
}
const izq = rejilla(ALTO, 64)
const der = rejilla(ALTO_DER, 128)

const canales = (v: number) => [v & 255, (v >> 8) & 255, (v >> 16) & 255].map(c => Math.round((c * 31) / 255))

test('the layer reads its quarters, the lower right one from the top of its page', () => {
  const a = new Animacion()
  // 128 counts as 1, so the texels come through unchanged.
  a.color.fill(128)
  const leer = (x: number, y: number, vR: number, ancho = 320) => {
    const p = new Pintor(ancho, izq, der)
    p.pintar(a, { tinte: TINTE[0], vR, vrbg: false, vrbg2: true })
    return canales(p.pixeles[(y + 112) * ancho + x + (ancho >> 1)])
  }
  // Where the dither adds nothing: row 0 or 2 of four, column 1 or 3.
  expect(leer(-159, -112, 22)).toEqual([0, 0, 8])
  expect(leer(-7, 100, 22)).toEqual([152 / 8, (112 + 99) >> 3, 8])
  const fila = (v: number) => (v + FILAS_EXTRA) >> 3
  expect(leer(41, -56, 22)[1]).toBe(fila(55))
  expect(leer(41, 56, 22)[1]).toBe(fila(55 - 22))
  expect(leer(41, 56, 0)[1]).toBe(fila(55))
  a.paso = 40
  expect(leer(-159, -112, 22)).toEqual([40 / 8, 40 / 8, 8])
  // Beside the frame it goes on until the picture ends.
  expect(leer(-177, -112, 22, 480)[0]).toBe(27 >> 3)
  expect(leer(-239, -112, 22, 480)).toEqual([0, 0, 0])
})

test('the strip goes on beside its pictures, turn by turn, without a gap', () => {
  const a = tras(161)
  const p = new Pintor(1000, izq, der)
  p.pintar(a, { tinte: [128, 128, 128], vR: 22, vrbg: true, vrbg2: false })
  const azul = (x: number) => canales(p.pixeles[500 + x])[2]
  // Blue 8 is the left picture (64 / 8), 16 the right one.
  expect([-482, -481, -321, -161, -1, 160, 320, 480].map(azul)).toEqual([8, 16, 8, 16, 8, 8, 16, 8])
  for (let x = -500; x < 500; x++) expect(azul(x), `column ${x}`).toBeGreaterThan(0)
  expect(canales(p.pixeles[500 + 320])[1]).toBe(FILAS_EXTRA >> 3)
})

test('texels add light only with a low bit set, and black ones are not there', () => {
  const a = new Animacion()
  // With the nearer layer black, the light read is the strip's: 201 lets it through as 201 >> 3 =
  // 25, while 200 covers it.
  a.color.fill(0)
  const pinta = (r: number) => {
    const llena = texeles(new Uint8ClampedArray(160 * ALTO * 4).fill(r))
    const p = new Pintor(320, llena, der)
    p.pintar(a, { tinte: [128, 128, 128], vR: 22, vrbg: true, vrbg2: true })
    return canales(p.pixeles[1])[0]
  }
  expect([pinta(200), pinta(201), pinta(0)]).toEqual([0, 25, 0])
})

// The wide screen keeps the frame's 112 rows and gains columns; the square one keeps its 160
// columns and gains rows.
test.each([
  [2, 247.2, 112],
  [1, 160, 145],
])('a screen of aspect %s sees %s columns and %s rows on each side', (aspecto, x, y) => {
  const v = nuevosValores()
  medir(v, aspecto)
  expect(v.uMedio.value.x).toBeCloseTo(x, 0)
  expect(v.uMedio.value.y).toBeCloseTo(y, 0)
})
