// Texts for the 2D screens, built once from the pack's two font sheets and then drawn like any picture.
// Only A to Z and 0 to 9 have a letter; accents are left off.
import { ALFA_TINTA, type Textura, texVacia } from './cuadro'

/** A text of the big menus; `ancho` is what it takes up, for centring. */
export type TexturaMenu = Textura & { readonly ancho: number }

/** A sheet of letters: where the letters' row and the digits' row stand, in texels. */
interface Hoja {
  paso: number
  ancho: number
  alto: number
  letras: number
  cifras: number
}
const GRANDE: Hoja = { paso: 8, ancho: 8, alto: 6, letras: 0, cifras: 6 }
const CHICA: Hoja = { paso: 6, ancho: 5, alto: 5, letras: 5, cifras: 0 }

const [A, Z, CERO, NUEVE] = [65, 90, 48, 57]

const normalizar = (texto: unknown): string =>
  String(texto ?? '')
    .toUpperCase()
    .normalize('NFD')
    .replace(/[\u0300-\u036f]/g, '')

/** A picture that knows what can be read on it. */
const escrita = (t: Textura, texto: unknown): Textura => ({ ...t, dice: normalizar(texto) })

const esLetra = (c: number) => c >= A && c <= Z
const tieneForma = (c: number) => esLetra(c) || (c >= CERO && c <= NUEVE)

/** Whether a letter has ink at a point of its cell. */
function hayTinta(fuente: Textura | null | undefined, hoja: Hoja, c: number, x: number, y: number): boolean {
  if (!fuente) return false
  const sx = hoja.paso * (esLetra(c) ? c - A : c - CERO) + x
  const sy = (esLetra(c) ? hoja.letras : hoja.cifras) + y
  return sx < fuente.w && sy < fuente.h && fuente.d[(sy * fuente.w + sx) * 4 + 3] >= ALFA_TINTA
}

function pintar(t: Textura, x: number, y: number, nivel: number): void {
  if (x < 0 || x >= t.w || y < 0 || y >= t.h) return
  const i = (y * t.w + x) * 4
  t.d[i] = t.d[i + 1] = t.d[i + 2] = nivel
  t.d[i + 3] = 255
}

/** Copies the first `ancho` columns of a letter's cell to a place of a text. */
function estampar(
  t: Textura,
  fuente: Textura | null | undefined,
  hoja: Hoja,
  c: number,
  en: number,
  nivel: number,
  ancho = hoja.ancho,
): void {
  for (let y = 0; y < hoja.alto; y++)
    for (let x = 0; x < ancho; x++) if (hayTinta(fuente, hoja, c, x, y)) pintar(t, en + x, y, nivel)
}

/** A label's letters on nothing, 6 rows high; `espacio` is the width of whatever has no letter. */
function mascara(fuente: Textura | null | undefined, texto: unknown, espacio: number): Textura {
  const puestas: [c: number, x: number][] = []
  let x = 0
  let fin = 1
  for (const s of normalizar(texto)) {
    const c = s.charCodeAt(0)
    if (!tieneForma(c)) {
      x += espacio
      continue
    }
    puestas.push([c, x])
    x += anchoRotulo(c) + 1
    fin = x - 1
  }
  const t = texVacia(fin, GRANDE.alto)
  for (const [c, en] of puestas) estampar(t, fuente, GRANDE, c, en, 255, anchoRotulo(c))
  return t
}

const I = 'I'.charCodeAt(0)
const anchoRotulo = (c: number) => (c === I ? 3 : 8)

const marcada = (m: Textura, x: number, y: number): boolean =>
  x >= 0 && x < m.w && y >= 0 && y < m.h && m.d[(y * m.w + x) * 4 + 3] > 0

/** Letters inside a darker edge: the entries of the menu wheel. */
export function rotuloBorde(fuente: Textura | null | undefined, texto: unknown): Textura {
  const m = mascara(fuente, texto, 7)
  const t = texVacia(m.w + 2, 8)
  for (let y = 0; y < t.h; y++)
    for (let x = 0; x < t.w; x++) {
      if (marcada(m, x - 1, y - 1)) pintar(t, x, y, 103)
      else if (rodeada(m, x - 1, y - 1)) pintar(t, x, y, 31)
    }
  return escrita(t, texto)
}

function rodeada(m: Textura, x: number, y: number): boolean {
  for (let j = -1; j <= 1; j++) for (let i = -1; i <= 1; i++) if (marcada(m, x + i, y + j)) return true
  return false
}

/** Plain letters: items, names and values of options. */
export function rotuloPlano(fuente: Textura | null | undefined, texto: unknown): Textura {
  const m = mascara(fuente, texto, 5)
  const t = texVacia(m.w + 4, 8)
  for (let y = 0; y < m.h; y++)
    for (let x = 0; x < m.w; x++) if (marcada(m, x, y)) pintar(t, x + 2, y + 1, 127)
  return escrita(t, texto)
}

/** A filled box with the letters cut out: headers. */
export function rotuloCaja(fuente: Textura | null | undefined, texto: unknown, margen = 12): Textura {
  const m = mascara(fuente, texto, 7)
  const t = texVacia(m.w + 2 * margen, 12)
  for (let y = 0; y < t.h; y++)
    for (let x = 0; x < t.w; x++) if (!marcada(m, x - margen, y - 3)) pintar(t, x, y, 127)
  return escrita(t, texto)
}

/** Big text of the menus. */
export function textoMenu(fuente: Textura | null | undefined, texto: unknown): TexturaMenu {
  const puestas: [c: number, x: number][] = []
  let x = 0
  for (const s of normalizar(texto)) {
    const c = s.charCodeAt(0)
    if (s === ' ') x += 4
    if (!tieneForma(c)) continue
    puestas.push([c, c === I ? x + 1 : x])
    x += c === I ? 5 : 9
  }
  const t = texVacia(Math.max(1, x + 8), GRANDE.alto)
  for (const [c, en] of puestas) estampar(t, fuente, GRANDE, c, en, 128)
  return { ...escrita(t, texto), ancho: x }
}

/** Small text: explanations. */
export function textoChico(fuente: Textura | null | undefined, texto: unknown): Textura {
  const puestas: [c: number, x: number][] = []
  let x = 0
  for (const s of normalizar(texto)) {
    const c = s.charCodeAt(0)
    if (!tieneForma(c)) {
      x += 4
      continue
    }
    puestas.push([c, x])
    x += c === I ? 4 : 6
  }
  const t = texVacia(Math.max(1, x - 1), CHICA.alto)
  for (const [c, en] of puestas) estampar(t, fuente, CHICA, c, en, 128)
  return escrita(t, texto)
}
