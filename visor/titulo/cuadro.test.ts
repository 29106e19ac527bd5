/*
 * Draws small grey pictures into equally small frames and compares the pixels left there. The
 * first half gives `blit` one row or column at a time, so each expected number can be worked out
 * by hand from tint, mode and rectangle. The second half runs the text makers on sheets of solid
 * ink, where size and count of lit pixels stand for the layout. Nothing is shared between cases
 * but source pictures, which the drawing reads and leaves unchanged.
 */
import { expect, test } from 'vitest'
import { ADD, blit, fundir, limpiar, MITAD, OPACO, RESTA, type Textura, texVacia } from './cuadro'
import { rotuloBorde, rotuloCaja, rotuloPlano, textoChico, textoMenu } from './letras'

/** A picture whose pixels are grey levels; −1 is a hole. */
function gris(w: number, niveles: number[]): Textura {
  // The height follows from the count, so `niveles` must fill whole rows. Holes keep the zeros of
  // `texVacia`; their alpha of 0 makes `blit` skip them.
  const t = texVacia(w, niveles.length / w)
  niveles.forEach((n, i) => {
    if (n >= 0) t.d.set([n, n, n, 255], i * 4)
  })
  return t
}
const marco = (w: number, h: number, nivel = 0) => gris(w, Array(w * h).fill(nivel))
/**
 * Red alone is enough, because greys have three equal channels and the tints used here are equal
 * too.
 */
const rojos = (t: Textura) => Array.from({ length: t.w * t.h }, (_, i) => t.d[i * 4])

// Columns: mode, texel, tint, what lies below, result. The last row shows why the tinted colour is
// capped before halving: 200 * 255 / 128 is about 398, cut to 255, and (0 + 255) / 2 = 127.5 is
// stored as 128. Uncapped it would give 199.
test.each([
  ['replaces', OPACO, 100, 128, 50, 100],
  ['brightens to the limit', OPACO, 200, 255, 0, 255],
  ['adds', ADD, 128, 255, 200, 255],
  ['takes away', RESTA, 128, 255, 100, 0],
  ['mixes halves', MITAD, 100, 128, 50, 75],
  ['mixes halves of what has its limit', MITAD, 200, 255, 0, 128],
])('a pixel %s', (_, modo, nivel, tinte, debajo, queda) => {
  const fb = marco(1, 1, debajo)
  blit(fb, gris(1, [nivel]), 0, 0, 1, 1, tinte, tinte, tinte, modo)
  expect(rojos(fb)).toEqual([queda])
})

test('faint texels leave the frame alone in every mode', () => {
  const tenue = gris(1, [200])
  // An alpha of 100 is below `ALFA_TINTA` (128), so the texel counts as a hole and not as
  // something half transparent.
  tenue.d[3] = 100
  for (const modo of [OPACO, ADD, RESTA, MITAD]) {
    const fb = marco(2, 1, 60)
    blit(fb, tenue, 0, 0, 2, 1, 128, 128, 128, modo)
    expect(rojos(fb)).toEqual([60, 60])
  }
})

const fila = gris(4, [10, 20, 30, 40])
// Example for the doubled width: the picture starts at −3, so frame columns 0 to 4 are its columns
// 3 to 7. Each reads texel floor(i * 4 / 8), which gives 1, 2, 2, 3, 3 and so 20, 30, 30, 40, 40.
// For x = 0.5 both edges round up, to 1 and 5, and the width stays 4.
test.each<[string, [x: number, w: number, sx?: number, sw?: number], number[]]>([
  ['off the left edge keeps its right part', [-2, 4], [30, 40, 0, 0, 0, 0]],
  ['twice as wide is cut in proportion', [-3, 8], [20, 30, 30, 40, 40, 0]],
  ['squeezed to a column shows its first', [2, 1], [0, 0, 10, 0, 0, 0]],
  ['half as wide skips texels', [0, 2], [10, 30, 0, 0, 0, 0]],
  ['a part of the picture', [1, 4, 2, 2], [0, 30, 30, 40, 40, 0]],
  ['between two pixels keeps its width', [0.5, 4], [0, 10, 20, 30, 40, 0]],
  ['outside', [6, 4], [0, 0, 0, 0, 0, 0]],
  ['without width', [1, 0], [0, 0, 0, 0, 0, 0]],
])('a picture %s', (_, [x, w, sx, sw], esperado) => {
  const fb = marco(6, 1)
  // Rows without `sx` and `sw` pass undefined, which brings in the defaults of `blit`: the whole
  // picture.
  blit(fb, fila, x, 0, w, 1, 128, 128, 128, OPACO, sx, 0, sw)
  expect(rojos(fb)).toEqual(esperado)
})

test('a clipped gradient keeps the edges of the whole', () => {
  const fb = marco(1, 4)
  // Four of the eight rows lie above the frame. The first visible one is therefore halfway down,
  // 160 * 4 / 8 = 80, and each further row adds 20. The zero tints would give black if the
  // gradient did not replace them.
  blit(fb, gris(1, [128]), 0, -4, 1, 8, 0, 0, 0, OPACO, 0, 0, 1, 1, [0, 0, 0, 160, 160, 160])
  expect(rojos(fb)).toEqual([80, 100, 120, 140])
})

test('clearing is opaque, fading keeps it so', () => {
  const fb = texVacia(1, 1)
  limpiar(fb)
  expect([...fb.d]).toEqual([0, 0, 0, 255])
  fb.d.set([200, 100, 50])
  // A factor of 1 or more returns at once, so this call must not brighten; the next one halves the
  // colours and leaves alpha at 255.
  fundir(fb, 2)
  fundir(fb, 0.5)
  expect([...fb.d]).toEqual([100, 50, 25, 255])
})

// ---------------------------------------------------------------- texts

/** Sheets whose cells are all ink. */
const grande = marco(208, 12, 255)
const chica = marco(156, 10, 255)
const tinta = (t: Textura) => rojos(t).filter(Boolean).length

test.each([
  ['menu', textoMenu(grande, 'AI'), 22, 6, 6 * (8 + 8)],
  ['menu, space', textoMenu(grande, 'A -A'), 30, 6, 6 * 16],
  ['small', textoChico(chica, 'I1'), 9, 5, 45],
  ['plain', rotuloPlano(grande, 'I A'), 3 + 1 + 5 + 8 + 4, 8, 6 * 11],
  ['plain, empty', rotuloPlano(grande, undefined), 5, 8, 0],
  ['plain, marks only', rotuloPlano(grande, '¡…!'), 5, 8, 0],
  ['border', rotuloBorde(grande, 'I'), 5, 8, 5 * 8],
  ['box, empty', rotuloCaja(grande, ''), 25, 12, 25 * 12],
  ['box', rotuloCaja(grande, 'A', 20), 48, 12, 48 * 12 - 48],
  ['no font', rotuloPlano(null, 'A'), 12, 8, 0],
])('text, %s', (_, t, w, h, pixeles) => {
  expect([t.w, t.h, tinta(t)]).toEqual([w, h, pixeles])
})

test('accents and case make no difference; the width is told', () => {
  expect(textoMenu(grande, 'ñandú')).toEqual(textoMenu(grande, 'NANDU'))
  expect(textoMenu(grande, 'AI').ancho).toBe(14)
})

test('a letter inside its border', () => {
  const punto = marco(208, 12, -1)
  // One opaque black texel at column 1, row 1 is the whole letter; the rest of the sheet is holes.
  punto.d.set([0, 0, 0, 255], (1 * 208 + 1) * 4)
  const t = rotuloBorde(punto, 'A')
  expect(rojos(t).filter(Boolean)).toEqual([31, 31, 31, 31, 103, 31, 31, 31, 31])
  // The texel from (1, 1) lands at (2, 2): the border takes one pixel on the left and at the top.
  expect(t.d[(2 * t.w + 2) * 4]).toBe(103)
})
