// The display's pictures: numbers and pips, alert panels, the pistol's icon.
import { png } from '../png'
import { CIFRAS, MENUDA } from './letras'
import { dibujo, en, type Mapa, nuevo, pegar } from './mapa'

/** Colour table places that the display knows. */
const TINTA = 15
const BORDE = 1
const VIVA = 2
const GASTADA = 14

/** Signs of the menu font: their place in the atlas. */
const SIGNOS: readonly (readonly [signo: string, x: number])[] = [
  ['.', 60],
  [',', 66],
  [':', 72],
  ['-', 78],
  ['!', 84],
  ['?', 90],
  ['+', 96],
  // The radio's own dash.
  ['-', 103],
  ['=', 108],
  ['%', 114],
  ['(', 120],
  [')', 126],
]

const glifo = (h: Map<string, Mapa>, c: string): Mapa => {
  const m = h.get(c)
  if (!m) throw new Error(`no drawing of ${c}`)
  return m
}

/** A one-pixel edge around a drawing. */
function orlar(m: Mapa, X: number, Y: number, destino: Mapa): void {
  for (let y = -1; y <= m.h; y++)
    for (let x = -1; x <= m.w; x++) {
      const cerca = [-1, 0, 1].some(j => [-1, 0, 1].some(i => en(m, x + i, y + j)))
      if (cerca) destino.px[(Y + y) * destino.w + X + x] = BORDE
    }
  pegar(destino, m, X, Y, TINTA)
}

const BALA = ['1111', '1**1', '1**1', '1111', '1**1', '1**1', '1**1', '1**1', '1111']

/** Menu font, large digits and magazine pips. */
export function numeros(): Mapa {
  const a = nuevo(256, 10)
  for (let n = 0; n < 10; n++) {
    pegar(a, glifo(MENUDA, String(n)), n * 6, 0, TINTA)
    orlar(glifo(CIFRAS, String(n)), 157 + n * 6, 1, a)
  }
  for (let n = 0; n < 26; n++) pegar(a, glifo(MENUDA, String.fromCharCode(97 + n)), n * 6, 5, TINTA)
  for (const [c, x] of SIGNOS) pegar(a, glifo(MENUDA, c), x, 0, TINTA)
  orlar(dibujo(['...#', '..#.', '..#.', '.#..', '#...']), 225, 1, a)
  pegar(a, dibujo(BALA, { '1': BORDE, '*': VIVA }), 216, 0)
  pegar(a, dibujo(BALA, { '1': BORDE, '*': GASTADA }), 220, 0)
  return a
}

/** You are seen: an open eye. */
const OJO = dibujo([
  '.........##########.........',
  '......####........####......',
  '....###....######....###....',
  '..###.....########.....###..',
  '.##......####..####......##.',
  '##.......###....###.......##',
  '##.......###....###.......##',
  '.##......####..####......##.',
  '..###.....########.....###..',
  '....###....######....###....',
  '......####........####......',
  '.........##########.........',
])

/** They have lost you: the eye is closed. */
const OJO_CERRADO = dibujo([
  '............................',
  '............................',
  '............................',
  '##........................##',
  '.###....................###.',
  '...####..............####...',
  '......################......',
  '...##....########....##.....',
  '..##....##..##..##....##....',
  '.......##...##...##.........',
  '............##..............',
  '............................',
])

/** Seven bars, each with a number of its own: the display lights them one by one. */
const SIETE = dibujo(
  [
    '.11111111.',
    '2.111111.3',
    '22......33',
    '22......33',
    '22......33',
    '22......33',
    '2........3',
    '..444444..',
    '..444444..',
    '5........6',
    '55......66',
    '55......66',
    '55......66',
    '55......66',
    '5.777777.6',
    '.77777777.',
  ],
  { '1': 1, '2': 2, '3': 3, '4': 4, '5': 5, '6': 6, '7': 7 },
)

/** A dark strip out of which the word is cut. */
function cartel(a: Mapa, texto: string, X: number, Y: number, w: number): void {
  const letras = [...texto].map(c => glifo(MENUDA, c))
  const sueltos = w - letras.reduce((s, m) => s + m.w, 0)
  const aire = Math.min(3, Math.floor(sueltos / (letras.length + 1)))
  let x = X + ((sueltos - aire * (letras.length - 1)) >> 1)
  for (let j = 0; j < 7; j++) a.px.fill(TINTA, (Y + j) * a.w + X, (Y + j) * a.w + X + w)
  for (const m of letras) {
    pegar(a, m, x, Y + 1, 255)
    x += m.w + aire
  }
  a.px.forEach((v, n) => {
    if (v === 255) a.px[n] = 0
  })
}

/** Small repeatable numbers for patterns. */
function azar(semilla: number): () => number {
  let s = semilla
  return () => {
    s = (s * 1103515245 + 12345) & 0x7fffffff
    return s / 0x7fffffff
  }
}

/** Alert panels: symbols, banners, stripes, the count's digit and the console's rows. */
export function paneles(): Mapa {
  const a = nuevo(96, 48)
  pegar(a, OJO, 0, 0, TINTA)
  pegar(a, OJO_CERRADO, 28, 0, TINTA)
  cartel(a, 'alert', 0, 12, 44)
  cartel(a, 'evasion', 0, 19, 58)
  cartel(a, 'jamming', 10, 38, 58)
  for (let y = 0; y < 3; y++)
    for (let x = 0; x < 36; x++) if ((x + y) % 6 < 3) a.px[(19 + y) * a.w + 60 + x] = TINTA
  pegar(a, SIETE, 0, 26)
  // Jamming: a carrier wave that noise tears apart.
  const ruido = azar(7)
  for (let x = 0; x < 58; x += 2) {
    const h = 1 + Math.round(ruido() * 4.4 * Math.sin(((x + 4) / 64) * Math.PI))
    for (let y = 6 - h; y < 6 + h; y++) a.px[(26 + y) * a.w + 10 + x] = TINTA
  }
  // Each console row is one texel high: words of different length, each line with its own indent.
  const letra = azar(3)
  for (let y = 0; y < 16; y++) {
    let x = y % 5 === 3 ? 4 : 0
    const fin = 14 + Math.floor(letra() * 14)
    while (x < fin) {
      const palabra = 2 + Math.floor(letra() * 5)
      for (let i = 0; i < palabra && x < fin; i++, x++) a.px[(22 + y) * a.w + 68 + x] = TINTA
      x++
    }
  }
  return a
}

/** An index image stores each index as the grey level index × 17. */
export function pngIndices(m: Mapa): Uint8Array {
  const rgba = new Uint8Array(m.px.length * 4)
  m.px.forEach((v, n) => {
    rgba.set([v * 17, v * 17, v * 17, 255], n * 4)
  })
  return png(m.w, m.h, rgba)
}

/** White ink on nothing. */
export function pngMascara(m: Mapa): Uint8Array {
  const rgba = new Uint8Array(m.px.length * 4)
  m.px.forEach((v, n) => {
    if (v && v !== BORDE) rgba.set([255, 255, 255, v === GASTADA ? 90 : 255], n * 4)
  })
  return png(m.w, m.h, rgba)
}

const PISTOLA = [
  '.aaaaaaaaaaaaaaaaaaaa.a.',
  'abbbbbbbbbbbbbbbbbbbbbba',
  'abcbcbcbbbbbbbcccccbbbba',
  'abcbcbcbbbbbbbbbbbbbbbba',
  'dbbbbbbbbbbbbbbbbbbbbbbd',
  '.ddddddddddddddddddddd..',
  '.eeeeeeeed.d..d.........',
  '..eefefee..d..d.........',
  '..eeeeeee.d..d..........',
  '..efefeeddddd...........',
  '.eeeeeee................',
  '.efefee.................',
  '.eeeeee.................',
  '.dddddd.................',
]
const METAL: Record<string, [number, number, number]> = {
  a: [214, 228, 234],
  b: [146, 166, 176],
  c: [64, 80, 92],
  d: [104, 122, 132],
  e: [126, 104, 86],
  f: [78, 64, 54],
}

export function pistola(): Uint8Array {
  const w = PISTOLA[0]?.length ?? 0
  const rgba = new Uint8Array(w * PISTOLA.length * 4)
  PISTOLA.forEach((fila, y) => {
    ;[...fila].forEach((c, x) => {
      const color = METAL[c]
      if (color) rgba.set([...color, 255], (y * w + x) * 4)
    })
  })
  return png(w, PISTOLA.length, rgba)
}
