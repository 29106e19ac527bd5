// What makes a face of a sculpture: eyes, brows and mouth, pixel by pixel. They move, so each has its own patch.
import type { Color } from '../texturas/pintar'
import type { Persona } from './gente'

/** Rows of signs; each sign is a colour of `TINTAS` or of the face, a dot leaves the sculpture. */
type Mapa = readonly string[]

const TINTAS: Record<string, number> = {
  d: 0x17100e,
  w: 0xe9e6d6,
  v: 0xaeb0a4,
  p: 0x080a0a,
  t: 0xcfc4ae,
  o: 0x3a1210,
  n: 0x1c0a0a,
}

/** The eye on the viewer's side, looking to the right: open, half closed, closed. */
const CERCA: readonly Mapa[] = [
  ['.ddddd.', 'dwwippd', '.vwiip.', '..lll..'],
  ['.kkkkk.', 'ddddddd', '.vwiip.', '..lll..'],
  ['.kkkkk.', 'kkkkkkk', 'dkkkkkd', '.ddddd.'],
]
/** The other one, half behind the nose. */
const LEJOS: readonly Mapa[] = [
  ['.dddd.', 'dwippd', '.wiip.', '..ll..'],
  ['.kkkk.', 'dddddd', '.wiip.', '..ll..'],
  ['.kkkk.', 'kkkkkk', 'dkkkkd', '.dddd.'],
]

/** Closed, then three times wider open. */
const hablada = (cerrada: Mapa): readonly Mapa[] => [
  cerrada,
  ['.........', '..ddddd..', '.dnnnnnd.', '..rrrrr..', '.........'],
  ['.........', '.ddddddd.', '.dtttttd.', '..nooon..', '..rrrrr..'],
  ['..ddddd..', '.dtttttd.', '.dnnnnnd.', '.dnooond.', '..rrrrr..'],
]

interface Pieza {
  en: readonly [x: number, y: number]
  mapas: readonly Mapa[]
}
interface Rasgos {
  /** Looks to the left. */
  espejo?: boolean
  /** Iris, eyelid, its edge, lips, brows. */
  tintas: Readonly<Record<'i' | 'k' | 'l' | 'r' | 'b', number>>
  ojos: readonly Pieza[]
  boca: Pieza
  /** Drawn once, over the eyes. */
  encima?: readonly Pieza[]
  cejas: readonly Pieza[]
}

/** Round, and older than the archive. */
const LENTE: Mapa = [
  '...ggggg...',
  '.gg.....gg.',
  '.g.......g.',
  'g.........g',
  'g.........g',
  'g.........g',
  '.g.......g.',
  '.gg.....gg.',
  '...ggggg...',
]

export const RASGOS: Record<Persona, Rasgos> = {
  mirta: {
    tintas: { i: 0x5c7f86, k: 0xd8b08e, l: 0x9a7458, r: 0xa8604c, b: 0x8d9892 },
    ojos: [
      { en: [19, 38], mapas: CERCA },
      { en: [31, 38], mapas: LEJOS },
    ],
    boca: { en: [25, 50], mapas: hablada(['.........', 'd.......d', '.ddddddd.', '..rrrrr..', '.........']) },
    encima: [
      { en: [17, 35], mapas: [LENTE] },
      { en: [29, 35], mapas: [LENTE] },
    ],
    cejas: [
      { en: [18, 34], mapas: [['..bbbb.', 'bb....b']] },
      { en: [31, 34], mapas: [['.bbbb.', 'b....b']] },
    ],
  },
  sabel: {
    tintas: { i: 0x4f7a4e, k: 0xc89c7a, l: 0x86644c, r: 0xa8564a, b: 0x141817 },
    ojos: [
      { en: [20, 34], mapas: CERCA },
      { en: [32, 34], mapas: LEJOS },
    ],
    boca: { en: [26, 46], mapas: hablada(['........d', '......dd.', 'ddddddd..', '..rrrr...', '.........']) },
    cejas: [
      { en: [19, 31], mapas: [['..bbbbb', 'bbb....']] },
      { en: [32, 30], mapas: [['bbbbb.', '....bb']] },
    ],
  },
  odrel: {
    tintas: { i: 0x6f7f92, k: 0xa87c60, l: 0x6f5140, r: 0x96584a, b: 0xc3cbc2 },
    ojos: [
      { en: [20, 35], mapas: CERCA },
      { en: [32, 35], mapas: LEJOS },
    ],
    boca: { en: [25, 49], mapas: hablada(['.........', '..ddddd..', '.drrrrrd.', '.........', '.........']) },
    cejas: [
      { en: [19, 32], mapas: [['bbbb...', '.bbbbbb', '....bbb']] },
      { en: [31, 32], mapas: [['...bbb', 'bbbbb.', 'bb....']] },
    ],
  },
  orvek: {
    espejo: true,
    tintas: { i: 0x4a3a2c, k: 0x9a745a, l: 0x5c4434, r: 0x8e5c4a, b: 0x1b1815 },
    ojos: [
      { en: [13, 36], mapas: LEJOS },
      { en: [25, 36], mapas: CERCA },
    ],
    boca: { en: [18, 48], mapas: hablada(['.........', '.........', '.ddddddd.', '..rrrrr..', '.........']) },
    cejas: [
      { en: [13, 33], mapas: [['bbbbb.', '.bbbbb']] },
      { en: [25, 33], mapas: [['.bbbbbb', 'bbbbbb.']] },
    ],
  },
}

/** The rectangle of the picture in which eyes or mouth move. */
export function parche(
  quien: Persona,
  que: 'ojos' | 'boca',
): readonly [x: number, y: number, w: number, h: number] {
  const r = RASGOS[quien]
  const piezas = que === 'ojos' ? r.ojos : [r.boca]
  const borde = (i: 0 | 1, de: (p: Pieza) => number) => [
    Math.min(...piezas.map(p => p.en[i])),
    Math.max(...piezas.map(p => p.en[i] + de(p))),
  ]
  const [x0 = 0, x1 = 0] = borde(0, p => p.mapas[0]?.[0]?.length ?? 0)
  const [y0 = 0, y1 = 0] = borde(1, p => p.mapas[0]?.length ?? 0)
  return [x0, y0, x1 - x0, y1 - y0]
}

export const rgb = (c: number): Color => [(c >> 16) & 255, (c >> 8) & 255, c & 255]

function poner(
  px: (Color | null)[],
  w: number,
  p: Pieza,
  n: number,
  tintas: Record<string, number>,
  espejo: boolean,
): void {
  p.mapas[n]?.forEach((fila, y) => {
    ;[...fila].forEach((c, x) => {
      const tinta = tintas[c]
      if (tinta === undefined) return
      const X = espejo ? fila.length - 1 - x : x
      px[(p.en[1] + y) * w + p.en[0] + X] = rgb(tinta)
    })
  })
}

/** Draws a face on its sculpture. Eyes: 0 open to 2 closed; mouth: 0 closed to 3. */
export function rasgar(px: (Color | null)[], w: number, quien: Persona, ojos: number, boca: number): void {
  const r = RASGOS[quien]
  const tintas = { ...TINTAS, ...r.tintas, g: 0xdcb559 }
  const espejo = r.espejo ?? false
  for (const c of r.cejas) poner(px, w, c, 0, tintas, espejo)
  for (const o of r.ojos) poner(px, w, o, ojos, tintas, espejo)
  poner(px, w, r.boca, boca, tintas, espejo)
  for (const e of r.encima ?? []) poner(px, w, e, 0, tintas, espejo)
}
