/*
 * Checks how texts are broken into lines, drawn and measured, with a font made up in memory. Many
 * cases print through a board that records each glyph's place before the real drawing runs, and
 * that record is read back as lines or columns. The others look at the pixels themselves or at the
 * size cut out for a text.
 */
import { describe, expect, test } from 'vitest'
import { armarFuente } from './fuente'
import { recorte, tableroDeTexto } from './lienzo'
import { Tablero } from './tablero'

/** Every narrow glyph is a column of full ink and a blank: 10 wide, so that 24 fill a line. */
const W = 10
const ZEN = 40
/**
 * Rows 0 to 11 hold the narrow glyph, rows 12 to 23 a strip of wide ones, each a diagonal. Red 255
 * with alpha set becomes ink 3 (255 / 85); alpha 0 gives none.
 */
const hoja = new Uint8Array(ZEN * 12 * 24 * 4)
for (let r = 0; r < 24; r++)
  for (let c = 0; c < ZEN * 12; c++)
    if (r >= 12 ? c % 12 === r - 12 : c === 0) hoja.set([255, 0, 0, 255], (r * ZEN * 12 + c) * 4)
const datos = {
  ascii: Array.from({ length: 224 }, () => [0, 0, W]),
  zen: ZEN,
  zen_y: 12,
  zen_paso: 12,
}
const base = armarFuente(datos, ZEN * 12, hoja)
const europea = armarFuente({ ...datos, europea: true }, ZEN * 12, hoja)

/** Notes what is drawn where. */
class Testigo extends Tablero {
  readonly signos = new Map<string, string>()
  override hankaku(x: number, y: number, codigo: number, color: number): number {
    this.signos.set(`${y},${x}`, codigo ? String.fromCharCode(codigo) : '—')
    return super.hankaku(x, y, codigo, color)
  }
  override zenkaku(x: number, y: number, codigo: number, color: number): void {
    // Code 0 erases a character that moves to the next line; its entry must go too, or it would
    // show up in both lines.
    if (codigo) this.signos.set(`${y},${x}`, String.fromCharCode(codigo))
    else this.signos.delete(`${y},${x}`)
    super.zenkaku(x, y, codigo, color)
  }
  get renglones(): string[] {
    // Glyphs join in the order of their recording, not by x, which works because the writer goes
    // left to right.
    const filas = new Map<string, string>()
    for (const [donde, c] of this.signos) {
      const [y = ''] = donde.split(',')
      filas.set(y, (filas.get(y) ?? '') + c)
    }
    return [...filas.values()]
  }
  columna(c: string): number {
    // NaN when the character was never drawn.
    return Number([...this.signos].find(([, s]) => s === c)?.[0].split(',')[1])
  }
}

function imprimir(texto: string, f = base) {
  const t = new Testigo(f)
  // The text must be printed before the record is read.
  return { t, r: t.imprimir(texto), renglones: t.renglones }
}
const a = (n: number) => 'a'.repeat(n)
/**
 * Being above 0xFF, the unit passes `codigosDe` with its mark intact.
 */
const marca = (c: string, bit: number) => String.fromCharCode(0x8000 | bit | c.charCodeAt(0))
const noCierra = (c: string) => marca(c, 0x2000)
const noAbre = (c: string) => marca(c, 0x4000)
const detenido = (i: number) => 0x80000000 | i

// A line breaks once x + advance + next width − 1 reaches 240, the board's 252 less the margin of
// 12. After 23 glyphs that is 220 + 10 + 10 − 1 = 239, after 24 it is 249.
test.each([
  ['plain', 'ab|cd', 0, ['ab', 'cd']],
  ['a line break right after an automatic one', `${a(24)}|b`, 1, [a(24), 'b']],
  ['the same as an escape', `${a(24)}#Nb`, 1, [a(24), 'b']],
  ['two of them', `${a(24)}||b`, 1, [a(24), 'b'], 42],
  ['may not end a line', `${a(23)}${noCierra('(')}b`, 1, [a(23), '(b']],
  ['may not begin a line', `${a(24)}${noAbre('.')}b`, 1, [`${a(24)}.`, 'b']],
  ['two that may not', `${a(24)}${noAbre(')')}${noAbre('.')}`, 1, [a(24), ').']],
  ['more than four lines', 'a|b|c|d|e', detenido(8), ['a', 'b', 'c', 'd']],
  ['more than four full lines', a(97), detenido(96), [a(24), a(24), a(24), a(24)]],
  ['a page break first', '#Wab', 0, ['ab']],
  ['a page break later', 'a#Wb', detenido(3), ['a']],
  ['escapes', '#1#2#-#Rx#\u901d', 0, ['@~—x\u901d']],
  ['an escape without an end', 'a#', 0, ['a']],
  ['units that are no code', 'a\u2014\u0100b', 0, ['ab']],
  ['no accents', 'é', 0, ['?']],
])('%s', (_, texto, r, renglones, y = 0) => {
  const hecho = imprimir(texto)
  expect(hecho).toMatchObject({ r, renglones })
  // Where the last line stands.
  if (y) expect([...hecho.t.signos.keys()].at(-1)).toBe(`${y},0`)
})

test('a font with accents draws them', () => {
  expect(imprimir('é¿', europea).renglones).toEqual(['é¿'])
})

test.each([
  ['!?b', '?', W],
  ['!(', '(', W + 2],
  ['!b', 'b', W + 8],
  ['#Sb', 'b', 24],
])('%s: %s begins at %i', (texto, c, x) => {
  expect(imprimir(texto).t.columna(c)).toBe(x)
})

test('colours and ink share a byte; the picture is centred by its widest line', () => {
  const { t } = imprimir('a\f1bc|d')
  const fila = t.px.subarray(6 * t.w)
  // The form feed is the colour control and the digit picks index 1, so full ink gives 1 × 4 + 3 =
  // 7.
  expect([fila[0], fila[W], fila[2 * W], fila[1]]).toEqual([3, 7, 7, 0])
  expect(t.px[(6 + 18) * t.w]).toBe(7)
  expect(t.maxW).toBe(3 * W)
})

describe('wide glyphs', () => {
  // Printing starts at row 6, and wide glyphs sit one row lower.
  const diagonal = (t: Tablero, x = 0) => Array.from({ length: 12 }, (_, r) => t.px[(7 + r) * t.w + x + r])
  test('come from the sheet, or from the call', () => {
    expect(diagonal(imprimir('\u901d').t)).toEqual(Array(12).fill(3))
    // Three bytes a row; the row's own pixel holds level 2.
    const hex = Array.from({ length: 12 }, (_, r) => (2 << (22 - 2 * r)).toString(16).padStart(6, '0')).join(
      '',
    )
    // Index 0x9602 − 0x956b − 0x96 = 1 picks the list's second entry.
    const t = tableroDeTexto(base, '\u9602', { 1: [undefined, hex] })
    expect(Array.from({ length: 12 }, (_, r) => t.px[(2 + r) * t.w + r])).toEqual(Array(12).fill(2))
  })
  test('which lack a drawing erase their cell', () => {
    const t = new Tablero(base)
    t.zenkaku(0, 6, 0x901d, 0)
    t.zenkaku(0, 6, 0x9601, 0)
    expect(t.px.some(v => v !== 0)).toBe(false)
    // A missing glyph still advances 12.
    expect(imprimir('\u9601\u901d').t.columna('\u901d')).toBe(12)
  })
})

test('a text of its own takes no more room than its ink', () => {
  expect(recorte(tableroDeTexto(base, ''))).toEqual([1, 1])
  expect(recorte(tableroDeTexto(base, 'ab|c'))).toEqual([2 * W, 1 + 18 + 12 + 1])
})

test('a text that needs one more line finds it', () => {
  const t = tableroDeTexto(base, a(40), {}, [90, 60, 30])
  // The limit is 320 − 12 = 308: after 30 glyphs, 300 + 10 − 1 = 309 breaks the line.
  expect(recorte(t)).toEqual([300, 32])
  expect(t.clut[0]).toEqual([
    [0, 0, 0],
    [30, 20, 10],
    [60, 40, 20],
    [90, 60, 30],
  ])
})

test('a broken font file gives a font without glyphs', () => {
  const f = armarFuente(
    { ascii: [null, [1], ['x', 0, 3], [0, 0, Number.POSITIVE_INFINITY]], zen: -1 },
    4,
    new Uint8Array(16),
  )
  const t = new Tablero(f)
  // Only the wide cell advances; missing narrow glyphs and the unknown escape take no room.
  expect([t.dibujar('b"#A\u9001', 0, 0), t.maxW]).toEqual([0, 12])
})
