// The pack's way of writing: a text is a row of 16-bit units. A unit below 0x100 is a narrow character,
// any other is a code of the console's fonts.

/** Reading past the last unit yields it. */
export const FIN = 0x8000
/** What is left of a code without its two marks for line breaks. */
export const SIN_MARCAS = 0x9fff
/** This character may not end a line. */
export const NO_CIERRA = 0x2000
/** This character may not begin a line. */
export const NO_ABRE = 0x4000

/** Codes below are controls. */
export const PRIMER_SIGNO = 0x8020
export const TABULADOR = 0x8009
export const RENGLON = 0x800a
export const COLOR = 0x800c

/** Code of a narrow character. */
export const angosto = (c: string): number => FIN | c.charCodeAt(0)

/** The font's accented letters begin here; a font without them shows a question mark. */
const ACENTUADAS = 0x8080

export function codigosDe(texto: string, europea: boolean): Uint16Array {
  const codigos = new Uint16Array(texto.length)
  for (let n = 0; n < texto.length; n++) {
    const u = texto.charCodeAt(n)
    const c = u < 0x100 ? FIN | u : u
    codigos[n] = !europea && c >= ACENTUADAS && c <= 0x80ff ? angosto('?') : c
  }
  return codigos
}

/** In fonts with more wide glyphs than this the codes from 0x8300 on come after them. */
const ZEN_CORTA = 0xa9

/**
 * Table and index of a wide character. Table 0 is the font's own sheet, with `zen` glyphs; the others come with
 * the text. The index may lie outside the table: then there is no glyph.
 */
export function lugarZen(codigo: number, zen: number): [tabla: number, indice: number] {
  const c = codigo & ~(NO_CIERRA | NO_ABRE)
  const alto = c >> 8
  if (c < 0x8200) return [0, c - 0x8101]
  if (c < 0x8300) return [0, c - 0x81ae]
  if (c < 0x9600) return [0, c - 0x8f71 - alto + (zen > ZEN_CORTA ? ZEN_CORTA : 0)]
  if (c < 0x9a00) return [1, c - 0x956b - alto]
  const r = c - 0x9a00
  const a = r & 511
  return [2 + (r >> 9), a - 1 - (a >> 8)]
}
