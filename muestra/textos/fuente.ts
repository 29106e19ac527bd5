// The radio's font as the pack carries it.
import { en, type Mapa, nuevo, pegar } from '../hud/mapa'
import type { Paquete } from '../paquete'
import { png } from '../png'
import { ACENTOS, BOTONES, LETRAS } from './letras'

/** Rows of a glyph, and columns of a wide one. */
const ALTO = 12
/** Rows of the drawing over a capital. */
const SOBRE = 2
const BLANCO = 4

interface Glifo {
  /** Ink from 0 to 3. */
  m: Mapa
  /** Rows that it stands lower; a capital with an accent reaches above its line. */
  dy: number
}

/**
 * Ink in four levels: upright strokes are full and level ones softer, as if written with a broad nib, and a
 * faint pixel fills the inner corner of each bend.
 */
function entintar(m: Mapa): Mapa {
  const t = nuevo(m.w, m.h)
  const cerca = (x: number, y: number) => {
    let n = 0
    for (const dy of [-1, 0, 1]) for (const dx of [-1, 0, 1]) n += en(m, x + dx, y + dy)
    return n
  }
  const dobla = (x: number, y: number, dx: number, dy: number) =>
    en(m, x + dx, y) && en(m, x, y + dy) && !en(m, x + dx, y + dy) && cerca(x, y) >= cerca(x + dx, y + dy)
  for (let y = 0; y < m.h; y++)
    for (let x = 0; x < m.w; x++) {
      const llano = en(m, x - 1, y) && en(m, x + 1, y) && !en(m, x, y - 1) && !en(m, x, y + 1)
      const esquina = [-1, 1].some(dx => dobla(x, y, dx, -1) || dobla(x, y, dx, 1))
      t.px[y * m.w + x] = en(m, x, y) ? (llano ? 2 : 3) : esquina ? 1 : 0
    }
  return t
}

const celda = (m: Mapa, y = SOBRE): Mapa => {
  const c = nuevo(m.w, ALTO)
  pegar(c, m, 0, y)
  return c
}

const MARCAS: Record<string, string> = { '\u0301': '´', '\u0303': '~', '\u0308': '¨' }

function acentuada(c: string): Glifo {
  const [letra = '', marca = ''] = c.normalize('NFD')
  const sola = LETRAS.get(letra)
  const acento = ACENTOS.get(MARCAS[marca] ?? '')
  if (!sola || !acento) throw new Error(`no letter for ${c}`)
  const mayuscula = letra < 'a'
  const m = nuevo(Math.max(sola.w, acento.w), ALTO)
  pegar(m, sola, (m.w - sola.w) >> 1, SOBRE + (mayuscula ? 1 : 0))
  // The accent takes the place of the dot.
  if (letra === 'i') m.px.fill(0, 0, (SOBRE + 2) * m.w)
  pegar(m, acento, (m.w - acento.w) >> 1, mayuscula ? 0 : SOBRE - 1)
  return { m: entintar(m), dy: mayuscula ? -1 : 0 }
}

/** The narrow glyphs by character. */
const ANGOSTOS = new Map<string, Glifo>([
  ...[...LETRAS].map(([c, m]): [string, Glifo] => [c, { m: entintar(celda(m)), dy: 0 }]),
  ...[...'áéíóúñüÁÉÍÓÚÑÜ'].map((c): [string, Glifo] => [c, acentuada(c)]),
])

/** Wide signs and their codes. They touch the side of the cell where their text stands. */
export const ANCHOS = {
  '.': 0x9003,
  '—': 0x9006,
  '“': 0x9009,
  '”': 0x900a,
  '‘': 0x900b,
  '’': 0x900c,
  '«': 0x900d,
  '»': 0x900e,
  '…': 0x9015,
  '○': 0x901d,
  '✕': 0x901e,
  ',': 0x9023,
  '△': 0x9024,
  '□': 0x9025,
} as const
const PRIMER_ANCHO = 0x9001

/** Half the size of a button, and its middle. */
const RADIO = 4.6
const MEDIO = 5

/** A dim round key with its sign. */
function boton(signo: Mapa): Mapa {
  const m = nuevo(ALTO, ALTO)
  for (let y = 0; y < ALTO; y++)
    for (let x = 0; x < ALTO; x++) if (Math.hypot(x - MEDIO, y - MEDIO) < RADIO) m.px[y * ALTO + x] = 1
  pegar(m, signo, MEDIO - 2, MEDIO - 2, 3)
  return m
}

function ancho(c: string): Mapa {
  const signo = BOTONES.get(c)
  if (signo) return boton(signo)
  const m = nuevo(ALTO, ALTO)
  // A wide cell stands one row lower than a narrow one.
  const poner = (letra: string, x: (w: number) => number) => {
    const l = LETRAS.get(letra)
    if (l) pegar(m, entintar(l), x(l.w), SOBRE - 1)
  }
  if (c === '…') for (const x of [0, 4, 8]) poner('.', () => x)
  else if (c === '—') m.px.fill(3, ALTO * 5 + 1, ALTO * 6 - 1)
  else if ('“‘«'.includes(c)) poner({ '“': '"', '‘': "'" }[c] ?? c, w => ALTO - 1 - w)
  else poner({ '”': '"', '’': "'" }[c] ?? c, () => 0)
  return m
}

/** Columns that a narrow character takes in a line; undefined when the font lacks it. */
export function avance(c: string): number | undefined {
  if (c === ' ') return BLANCO
  const m = ANGOSTOS.get(c)?.m
  return m && m.w + 1
}

/** Writes `fuente.png` and `fuente.json` into a folder. */
export function escribirFuente(p: Paquete, carpeta: string): void {
  const anchos = Object.entries(ANCHOS)
  const zen = Math.max(...anchos.map(([, codigo]) => codigo)) - PRIMER_ANCHO + 1
  const largo = [...ANGOSTOS.values()].reduce((suma, g) => suma + g.m.w + 1, 0)
  const hoja = nuevo(Math.max(largo, zen * ALTO), 2 * ALTO)

  const ascii: ([x: number, dy: number, w: number] | null)[] = [[largo - 1, 0, BLANCO]]
  let x = 0
  for (const [c, { m, dy }] of ANGOSTOS) {
    pegar(hoja, m, x, 0)
    ascii[c.charCodeAt(0) - 32] = [x, dy, m.w + 1]
    x += m.w + 1
  }
  for (const [c, codigo] of anchos) pegar(hoja, ancho(c), (codigo - PRIMER_ANCHO) * ALTO, ALTO)

  const rgba = new Uint8Array(hoja.px.length * 4)
  hoja.px.forEach((v, n) => {
    if (v) rgba.set([v * 85, v * 85, v * 85, 255], n * 4)
  })
  p.escribir(`${carpeta}fuente.png`, png(hoja.w, hoja.h, rgba))
  p.json(`${carpeta}fuente.json`, {
    ascii: Array.from(ascii, g => g ?? null),
    zen,
    zen_y: ALTO,
    zen_paso: ALTO,
    europea: true,
  })
}
