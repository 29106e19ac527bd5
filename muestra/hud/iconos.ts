// Weapons and items in their boxes, at their true size: tools of the valley's workshop, mended with tape.
// The count of rounds covers the lower left corner, so what tells a thing apart lies above or on the right.
import type { Paquete } from '../paquete'
import { png } from '../png'
import { Lapiz } from './lapiz'
import { MENUDA } from './letras'

/** The window of a box, and where it begins in its cell. */
const W = 35
/**
 * This is also the height of a row in the finished picture, so a drawing taller than 19 would run
 * into the row below it. The width plays no such part: columns are 44 apart, whatever `W` is.
 */
const H = 19
/**
 * The offsets go into the table as they are and have no influence on where an icon lies in the
 * picture. All icons share this pair; the tape strips bring their own.
 */
const EN = { ox: 10, oy: 1 }

/**
 * A drawing works by what it leaves on the pencil, and its result is thrown away. `unknown` lets
 * both kinds in: chains that end in a `Lapiz`, and `tira`, which returns nothing.
 */
type Dibujo = (l: Lapiz) => unknown

/** Slide, barrel and grip; the muzzle points left at `x`. */
const pistola = (l: Lapiz, x: number) =>
  l
    .poli('madera', [24, 7], [30.5, 7], [33, 17.5], [26.5, 17.5])
    .caja('cinta', 26, 11, 6, 2)
    .aro('hierro', 22, 9, 3.8, 1.2)
    .caja('hierro', x + 2, 5, 31 - x, 3)
    .caja('acero', x, 1, 33 - x, 5)
    .punto('hierro', 0, [x + 1, 3], [26, 2], [28, 2], [30, 2], [26, 3], [28, 3], [30, 3])

/** A tin with a lever and a ring: what it holds shows in its band. */
const lata = (l: Lapiz, banda: Parameters<Lapiz['caja']>[0]) =>
  l
    .caja('acero', 22, 4, 10, 14)
    .caja(banda, 22, 7, 10, 6)
    .caja('hierro', 25, 1, 5, 3)
    .linea('acero', 29, 1.5, 33.5, 9, 1.2)
    .aro('laton', 21, 3.5, 2.6, 1)

/** Two eyes on a strap. */
const antiparras = (l: Lapiz, lente: Parameters<Lapiz['caja']>[0]) =>
  l
    .caja('lona', 1, 6, 33, 4)
    .caja('goma', 6, 3, 23, 12)
    .caja('cinta', 16, 3, 3, 6)
    .disco('hierro', 11, 9, 5.4)
    .disco('hierro', 24, 9, 5.4)
    .disco(lente, 11, 9, 3.8)
    .disco(lente, 24, 9, 3.8)
    .punto(lente, 2, [9, 7], [10, 7], [9, 8], [22, 7], [23, 7], [22, 8])

/** Icons by their number: see the engine's table. */
const ICONOS: Record<number, Dibujo> = {
  // ---- weapons
  1: l => pistola(l, 4),
  // With the muzzle at 13 instead of 4 the slide shrinks from 29 pixels to 20, because its right
  // end stays at 33. That frees the left side for the tube, which covers columns 1 to 13 and so
  // overlaps the slide by one column, leaving no gap.
  2: l => pistola(l, 13).caja('hierro', 1, 1, 13, 5).caja('cinta', 5, 1, 3, 5).punto('goma', -1, [1, 3]),
  // From row 7 down nothing is drawn left of x = 12, which leaves the lower left corner free for
  // the count of rounds.
  3: l =>
    l
      .poli('madera', [25, 3], [34, 2], [34, 11], [31, 11], [25, 7])
      .poli('madera', [21, 7], [25, 7], [27, 14], [23, 14])
      .poli('hierro', [14, 7], [19, 7], [17, 15], [12, 14])
      .caja('cinta', 13, 10, 5, 2)
      .caja('madera', 7, 3, 7, 4)
      .caja('acero', 13, 2, 13, 5)
      .caja('hierro', 1, 4, 7, 2)
      .caja('hierro', 3, 1, 1, 3)
      .caja('hierro', 16, 1, 6, 1),
  // The three glass points sit in rows 2 to 4 of a mount that fills rows 1 to 5, so a rim of iron
  // stays above and below them.
  4: l =>
    l
      .poli('madera', [20, 8], [34, 7], [34, 14], [30, 14], [24, 11], [20, 11])
      .caja('madera', 9, 8, 12, 3)
      .caja('acero', 17, 6, 10, 3)
      .caja('hierro', 1, 7, 17, 2)
      .caja('hierro', 15, 2, 12, 3)
      .caja('hierro', 13, 1, 3, 5)
      .caja('hierro', 27, 1, 2, 5)
      .punto('vidrio', 2, [13, 2], [13, 3], [13, 4])
      .caja('cinta', 20, 5, 3, 1),
  5: l =>
    l
      .disco('lona', 27, 11, 5.8, 6.6)
      .caja('cinta', 21, 10, 12, 2)
      .caja('hierro', 24, 1, 6, 4)
      .linea('acero', 30, 2.5, 33.5, 10, 1.3)
      .aro('laton', 21.5, 3.5, 2.6, 1),
  6: l => lata(l, 'cinta'),
  7: l =>
    l
      .caja('papel', 13, 4, 20, 10)
      .caja('cinta', 17, 4, 3, 10)
      .caja('cinta', 27, 4, 3, 10)
      .caja('hierro', 20, 6, 7, 6)
      .punto('rojo', 2, [22, 8], [23, 8])
      .linea('rojo', 21, 6, 14, 1.5)
      .linea('laton', 25, 6, 31, 1.5),
  8: l =>
    l
      .linea('hierro', 15, 11, 12, 17, 1.4)
      .linea('hierro', 30, 11, 33, 17, 1.4)
      .poli('lona', [9, 4], [13, 2], [32, 2], [34, 4], [34, 12], [9, 12])
      .caja('lona', 12, 4, 19, 5, -1)
      .caja('cinta', 14, 6, 15, 1)
      .caja('hierro', 19, 1, 2, 1)
      .caja('hierro', 25, 1, 2, 1),
  9: l =>
    l
      .poli('madera', [24, 8], [28, 8], [30, 16], [26, 16])
      .caja('lona', 7, 3, 25, 6)
      .caja('hierro', 31, 2, 3, 8)
      .caja('cinta', 12, 3, 3, 6)
      .poli('rojo', [7, 3], [7, 9], [1, 6.5], [1, 5.5])
      .caja('hierro', 18, 1, 7, 2)
      .caja('hierro', 18, 9, 3, 3),
  10: l =>
    l
      .poli('madera', [23, 10], [27, 10], [29, 17], [25, 17])
      .caja('acero', 3, 5, 30, 6)
      .caja('hierro', 1, 4, 3, 8)
      .caja('hierro', 32, 4, 2, 8)
      .caja('cinta', 25, 5, 3, 6)
      .caja('hierro', 10, 1, 9, 5)
      .caja('verde', 11, 2, 4, 3, 1)
      .linea('hierro', 20, 4, 24, 1),
  // The flecks from x = 13 to 18 lie outside the tin, which begins at 22. They stay in rows 2 to
  // 8, above the corner that the count covers.
  11: l =>
    lata(l, 'vidrio').punto(
      'papel',
      2,
      [23, 8],
      [26, 10],
      [29, 8],
      [24, 11],
      [30, 11],
      [27, 8],
      [13, 3],
      [16, 6],
      [18, 2],
      [15, 8],
    ),

  // ---- items
  12: l =>
    l
      .caja('hierro', 6, 5, 24, 12)
      .caja('cinta', 6, 13, 24, 2)
      .caja('acero', 6, 3, 24, 3)
      .caja('hierro', 14, 1, 8, 3)
      .caja('rojo', 25, 1, 3, 2)
      .disco('acero', 18, 10.5, 5.6)
      .disco('vidrio', 18, 10.5, 4)
      .punto('vidrio', 2, [16, 8], [17, 8], [16, 9])
      .caja('vidrio', 25, 7, 3, 2, 1),
  13: l =>
    l
      .caja('hierro', 5, 5, 21, 8)
      .caja('cinta', 10, 5, 4, 8)
      .caja('cinta', 19, 5, 3, 8)
      .caja('acero', 26, 6, 4, 6)
      .caja('laton', 30, 7, 2, 4)
      .punto('goma', -2, [5, 8], [5, 9], [6, 8], [6, 9]),
  // The three sticks reach down to row 7 and the packet begins at row 6, so they overlap and seem
  // to stand inside it. The packet has to be drawn after them.
  14: l =>
    l
      .caja('papel', 14, 1, 2, 7)
      .caja('papel', 17, 2, 2, 6)
      .caja('brasa', 17, 1, 2, 1)
      .caja('papel', 20, 3, 2, 5)
      .caja('papel', 11, 6, 14, 12)
      .caja('rojo', 11, 10, 14, 5)
      .disco('papel', 18, 12.5, 2),
  // This and the next icon differ only in the lens material, so a change in `antiparras` alters
  // both.
  15: l => antiparras(l, 'verde'),
  16: l => antiparras(l, 'brasa'),
  // The three faces share their corners: [16, 9] belongs to all of them, [5, 7] and [30, 6] to two
  // each. Move a corner in every face that uses it, or a gap opens. The tape follows the same box,
  // from the middle of the back edge to the middle of the front edge, then down the side.
  17: l =>
    l
      .poli('carton', [5, 7], [16, 9], [16, 18], [5, 15])
      .poli('carton', [16, 9], [30, 6], [30, 14], [16, 18])
      .poli('carton', [5, 7], [18, 2], [30, 6], [16, 9])
      .linea('cinta', 11, 4.7, 23, 7.6, 2)
      .linea('cinta', 23, 8, 23, 11, 2),
  18: l =>
    l
      .poli(
        'lona',
        [9, 1],
        [14, 1],
        [17.5, 5],
        [21, 1],
        [26, 1],
        [28, 6],
        [26, 8],
        [27, 18],
        [8, 18],
        [9, 8],
        [7, 6],
      )
      .caja('lona', 10, 9, 6, 6, -1)
      .caja('lona', 19, 9, 6, 6, -1)
      .caja('hierro', 17, 5, 1, 13)
      .caja('cinta', 8, 15, 19, 1),
  19: l =>
    l
      .disco('goma', 17.5, 7.5, 9.5, 7)
      .disco('hierro', 12.5, 7, 4)
      .disco('hierro', 22.5, 7, 4)
      .disco('vidrio', 12.5, 7, 2.8)
      .disco('vidrio', 22.5, 7, 2.8)
      .punto('vidrio', 2, [11, 5], [21, 5])
      .caja('acero', 13, 12, 9, 6)
      .caja('cinta', 13, 14, 9, 1),
  // The tape lies along the shaft's own slope, and at 3 wide against 2 it shows on both sides of
  // the wood.
  20: l =>
    l
      .linea('madera', 31, 2, 17, 12, 2)
      .caja('hierro', 25, 2, 7, 4)
      .punto('verde', 2, [27, 3], [28, 3])
      .disco('acero', 12, 13.5, 9, 4)
      .disco('hierro', 12, 13, 5.5, 2)
      .linea('cinta', 22, 8.5, 20, 10, 3),
  21: l =>
    l
      .caja('papel', 14, 1, 10, 4)
      .caja('laton', 13, 5, 12, 13)
      .caja('papel', 13, 8, 12, 7)
      .caja('verde', 18, 9, 2, 5)
      .caja('verde', 16, 10, 6, 2)
      .disco('papel', 29, 16, 2.6, 1.9),
  22: l =>
    l
      .caja('acero', 11, 4, 19, 13)
      .disco('acero', 20.5, 4, 9.5, 2.6, 1)
      .caja('lona', 11, 8, 19, 7)
      .caja('cinta', 11, 10, 19, 3)
      .aro('hierro', 23, 3.8, 2.6, 0.9, 1.5),
  23: l =>
    l
      .aro('laton', 9, 9, 6.5, 2.6)
      .caja('laton', 15, 8, 17, 3)
      .caja('laton', 28, 11, 4, 4)
      .caja('laton', 23, 11, 3, 3)
      .caja('vidrio', 16, 9, 5, 1, 1)
      .caja('brasa', 21, 9, 3, 1),
  24: l =>
    l
      .aro('carton', 16, 9.5, 12, 2.4, 8)
      .aro('carton', 17, 9.5, 9, 2.4, 5.6)
      .caja('cinta', 4, 8, 6, 3)
      .linea('carton', 27, 12, 33, 17, 2)
      .linea('hierro', 27, 4, 33, 2, 1.6),
  25: l =>
    l
      .poli('rojo', [4, 11], [8, 6], [24, 4], [29, 7], [27, 12], [10, 15])
      .linea('papel', 10, 6, 12, 14.5)
      .linea('papel', 16, 5, 18, 13.5)
      .linea('papel', 22, 4.5, 24, 12.5)
      .linea('papel', 29, 7, 33, 3),
  26: l =>
    l
      .caja('rojo', 8, 9, 22, 4)
      .caja('rojo', 8, 13, 22, 4)
      .caja('cinta', 11, 9, 3, 8)
      .caja('cinta', 25, 9, 3, 8)
      .disco('acero', 20, 7, 6)
      .disco('papel', 20, 7, 4.4)
      .linea('hierro', 20, 7, 20, 4)
      .linea('hierro', 20, 7, 22.5, 8.2)
      .linea('laton', 26, 7, 32, 2),
  27: l =>
    l
      .caja('papel', 13, 3, 20, 13)
      .caja('hierro', 13, 5, 20, 3)
      .caja('laton', 16, 10, 5, 4)
      .caja('cinta', 23, 10, 8, 1)
      .caja('hierro', 23, 13, 6, 1),
  // The centre, 17.5 by 9.5, is the exact middle of the 35 by 19 window, and both coloured wedges
  // start from it.
  28: l =>
    l
      .disco('vidrio', 17.5, 9.5, 13, 8)
      .poli('papel', [17.5, 9.5], [8, 3.5], [13, 1.6])
      .poli('brasa', [17.5, 9.5], [22, 17.2], [26, 15.6])
      .disco('acero', 17.5, 9.5, 4, 2.6)
      .disco('goma', 17.5, 9.5, 1.6, 1.1),
  29: l =>
    l
      .poli('rojo', [19, 8], [25, 8], [29, 17], [22, 18])
      .poli('rojo', [12, 8], [18, 8], [16, 18], [9, 17])
      .disco('rojo', 17.5, 6, 12, 4.4)
      .disco('rojo', 17.5, 4.6, 7, 1.8, -2)
      .linea('papel', 10.5, 14, 16, 14.6)
      .linea('papel', 22, 14.6, 27.5, 14),
  30: l =>
    l
      .poli('hierro', [9, 2], [14, 2], [17, 16], [5, 16])
      .poli('hierro', [21, 2], [26, 2], [30, 16], [18, 16])
      .caja('acero', 14, 5, 7, 4)
      .caja('cinta', 7, 9, 9, 2)
      .caja('cinta', 19, 9, 9, 2)
      .disco('vidrio', 11, 15.5, 5, 2.2)
      .disco('vidrio', 24, 15.5, 5, 2.2),
  31: l =>
    l
      .aro('lona', 15, 8, 12, 3.6, 6)
      .caja('cinta', 3, 8, 3, 3)
      .poli('lona', [26, 6], [33, 3], [33, 8], [28, 9])
      .poli('lona', [26, 8], [33, 11], [31, 16], [26, 11])
      .disco('lona', 26, 8, 2.4),
  32: l =>
    l
      .poli('vidrio', [17, 1], [21, 1], [31, 17], [24, 18], [19, 16], [13, 18], [5, 17])
      .poli('vidrio', [18, 3], [20, 3], [23, 17], [20, 15])
      .punto('papel', 2, [12, 10], [13, 9], [25, 12], [26, 13], [10, 14])
      .caja('laton', 17, 2, 4, 2),
}

/** A strip of tape with a word on it, stuck over whatever can't be used. */
function tira(l: Lapiz, material: Parameters<Lapiz['caja']>[0], palabra: string): void {
  l.caja(material, 1, 1, l.w - 2, l.h - 2, 1)
  let x = 4
  for (const c of palabra) {
    // A character without a drawing counts as a blank: the pen moves 3 pixels and nothing is
    // drawn. This differs from `glifo` in the display's pictures, which throws in that case.
    const m = MENUDA.get(c)
    if (!m) {
      x += 3
      continue
    }
    // Glyph pixels lie row after row, and any value other than 0 is ink. Letters begin at row 2,
    // one row inside the tape's upper edge.
    for (let j = 0; j < m.h; j++)
      for (let i = 0; i < m.w; i++) if (m.px[j * m.w + i]) l.punto('goma', -2, [x + i, 2 + j])
    // One empty column parts the letters: a glyph 4 wide at x = 4 puts the next one at 9. Nothing
    // here checks the sum against the strip's width, so a longer word needs a wider strip.
    x += m.w + 1
  }
}
/**
 * Strips are kept apart from the icons because their size and offsets differ, but both end up in
 * one table. Their numbers must therefore not repeat any key of `ICONOS`.
 */
const TIRAS: Record<number, Dibujo> = {
  40: l => tira(l, 'cinta', 'no use'),
  48: l => tira(l, 'vidrio', 'frozen'),
}

const COLUMNAS = 7

/** The icons in one picture, and a table of where each one lies. */
export function iconos(p: Paquete): void {
  // Whole-number keys come out of `Object.entries` in rising order, as strings. So icon 1 gets
  // place 0, icon 32 place 31, and strips 40 and 48 follow at 32 and 33.
  const todos = [
    ...Object.entries(ICONOS).map(([n, d]) => ({ n, d, w: W, h: H, ...EN })),
    ...Object.entries(TIRAS).map(([n, d]) => ({ n, d, w: 43, h: 9, ox: 4, oy: -5 })),
  ]
  // A column is 44 wide because the widest drawing, a strip, has 43: one empty column always
  // remains between neighbours. Seven of them make 308. The same 44 is used for `u` below and must
  // change with it.
  const ancho = COLUMNAS * 44
  // With 34 drawings this gives 5 rows, 95 pixels in all; rounding up keeps room for a last row
  // that isn't full.
  const alto = Math.ceil(todos.length / COLUMNAS) * H
  const rgba = new Uint8Array(ancho * alto * 4)
  const tabla: Record<string, object> = {}
  for (const [i, { n, d, w, h, ox, oy }] of todos.entries()) {
    // Each drawing gets a fresh pencil of its own size, so nothing carries over from the one
    // before.
    const l = new Lapiz(w, h)
    d(l)
    // Icon 20 has place 19, so column 5 and row 2: `u` is 220 and `v` is 38.
    const u = (i % COLUMNAS) * 44
    const v = Math.floor(i / COLUMNAS) * H
    const px = l.rgba()
    // The drawing is narrower than the sheet, so it has to be copied row by row; the factor 4
    // turns pixels into RGBA bytes. Whatever a cell doesn't fill, such as the 10 rows under a
    // strip, keeps the zeros of the new array and stays transparent.
    for (let y = 0; y < h; y++) rgba.set(px.subarray(y * w * 4, (y + 1) * w * 4), ((v + y) * ancho + u) * 4)
    tabla[n] = { u, v, w, h, ox, oy }
  }
  // Picture and table come from the same loop and belong together: adding an icon can move the
  // ones after it, and then an older table would point at the wrong cells.
  p.escribir('hud/inventario.png', png(ancho, alto, rgba))
  p.json('hud/inventario.json', tabla)
}
