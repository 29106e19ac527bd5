/*
 * Checks the game's texts against the real font rather than a mock. The font is packed, decoded
 * again and kept once in FUENTE; each page that paginas makes is then drawn on a Tablero and its
 * pixels are measured. Two tables beside it fix what codigos writes and which inputs it must
 * refuse.
 */
import { inflateSync } from 'node:zlib'
import { expect, test } from 'vitest'
import { armarFuente, Tablero } from '../../visor/letras'
import { Paquete } from '../paquete'
import { codigos, LUGARES, type Lugar, paginas } from './codigos'
import { escribirFuente } from './fuente'

/** The font as the engine reads it from the pack. */
function fuente() {
  const p = new Paquete()
  escribirFuente(p, '')
  const png = Buffer.from(p.leer('fuente.png') ?? [])
  // Offsets follow the PNG layout: width at 16 and height at 20 in IHDR, then the next chunk's
  // length at 33 and its data at 41, which must hold all the pixels.
  const w = png.readUInt32BE(16)
  const largo = png.readUInt32BE(33)
  const filas = inflateSync(png.subarray(41, 41 + largo))
  // Each inflated row starts with a filter byte, which is dropped here without undoing any filter.
  const rgba = Buffer.concat(
    Array.from({ length: png.readUInt32BE(20) }, (_, y) =>
      filas.subarray(y * (w * 4 + 1) + 1, (y + 1) * (w * 4 + 1)),
    ),
  )
  return armarFuente(JSON.parse(Buffer.from(p.leer('fuente.json') ?? []).toString()), w, rgba)
}
const FUENTE = fuente()

/** Draws the text on its board: what it answers, and the columns that hold ink in each line. */
function dibujar(t: string, lugar: Lugar) {
  const tab = new Tablero(FUENTE, LUGARES[lugar].ancho)
  const r = tab.imprimir(t)
  const renglones = [0, 1, 2, 3].map(n => {
    // Lines are 18 rows apart, and 12 rows of each are searched for ink.
    const filas = tab.px.subarray((6 + n * 18) * tab.w, (18 + n * 18) * tab.w)
    return Math.max(-1, ...Array.from(filas, (v, i) => (v & 3 ? i % tab.w : -1)))
  })
  return { r, renglones: renglones.filter(x => x >= 0) }
}

test('words stay whole, and every line fits as planned', () => {
  const largo =
    'Los faroles los conocen ellos; las válvulas, tú. ¿Quién anda ahí? ¡Nadie! Eso dije yo también: «nadie» — y aquí me ves, con {verde:ochocientos frascos} y ni una sola etiqueta.'
  // Cutting the text every three characters shifts the line breaks; a cut inside the braces also
  // drops the rest of that coloured stretch.
  for (const lugar of ['radio', 'objeto', 'subtitulo'] as const)
    for (let n = 1; n < largo.length; n += 3)
      for (const t of paginas(largo.slice(n).replace(/^[^{]*\}/, ''), lugar)) {
        const { r, renglones } = dibujar(t, lugar)
        expect(r, t).toBeGreaterThanOrEqual(0)
        // An empty line would mean that the board broke another way.
        expect(renglones, t).toHaveLength(t.split('|').length)
        expect(Math.max(...renglones), t).toBeLessThan(LUGARES[lugar].ancho - 12)
      }
})

test.each([
  ['What? Now!', 'What?Now!'],
  ['"What?" he said', '"What?\u900ahe said'],
  ['a {roja:b} c\nd', 'a \f3b\f0 c|d'],
  ['uno\fdos', 'uno#Wdos'],
  ['— ✕…', '#- \u901e...'],
])('%s', (plano, cod) => {
  expect(codigos(plano)).toBe(cod)
})

test.each([
  ['a word too many in a name', 'Compañía Salobre de la Sal', 'contacto'],
  ['a sign that the font lacks', 'nº #1', 'radio'],
  ['a colour that there is not', '{azul:x}', 'radio'],
] as const)('the build stops at %s', (_, t, lugar) => {
  expect(() => codigos(t, lugar)).toThrow()
})
