// A small alphabet for painted signs: 3 × 5 texels a letter.
const FORMAS: Record<string, string> = {
  A: '010101111101101',
  B: '110101110101110',
  C: '011100100100011',
  D: '110101101101110',
  E: '111100110100111',
  F: '111100110100100',
  G: '011100101101011',
  H: '101101111101101',
  I: '111010010010111',
  L: '100100100100111',
  M: '101111111101101',
  N: '110101101101101',
  O: '010101101101010',
  P: '110101110100100',
  R: '110101110101101',
  S: '011100010001110',
  T: '111010010010010',
  U: '101101101101111',
  V: '101101101010010',
  X: '101101010101101',
  '0': '111101101101111',
  '1': '010110010010111',
  '2': '110001010100111',
  '3': '110001010001110',
  '4': '101101111001001',
  '8': '111101111101111',
  '/': '001001010100100',
  ' ': '000000000000000',
}

/** Whether the texel belongs to the text whose upper left corner is at `x0`, `y0`. */
export function letra(x: number, y: number, texto: string, x0: number, y0: number, zoom = 1): boolean {
  const i = Math.floor((x - x0) / zoom)
  const j = Math.floor((y - y0) / zoom)
  if (i < 0 || j < 0 || j > 4 || i % 4 === 3) return false
  const f = FORMAS[texto[Math.floor(i / 4)] ?? ' ']
  return f?.[j * 3 + (i % 4)] === '1'
}

/** Width of a text in texels. */
export const anchoTexto = (texto: string, zoom = 1) => (texto.length * 4 - 1) * zoom

/** What a stranger to the valley has to understand at once, drawn in 11 × 11 texels. */
const SENALES = {
  calavera: [
    '..#######..',
    '.#########.',
    '###########',
    '##..###..##',
    '##..###..##',
    '#####.#####',
    '.####.####.',
    '..#######..',
    '..#.#.#.#..',
    '..#.#.#.#..',
    '...........',
  ],
  rayo: [
    '......###..',
    '.....###...',
    '....###....',
    '...###.....',
    '..########.',
    '.....####..',
    '....###....',
    '...###.....',
    '..###......',
    '..##.......',
    '..#........',
  ],
  carta: [
    '...........',
    '###########',
    '#.........#',
    '#.###.###.#',
    '#.###.....#',
    '#.###.###.#',
    '#.........#',
    '###########',
    '###########',
    '###########',
    '...........',
  ],
  copo: [
    '.....#.....',
    '.#..###..#.',
    '..#..#..#..',
    '...#.#.#...',
    '.#..###..#.',
    '###########',
    '.#..###..#.',
    '...#.#.#...',
    '..#..#..#..',
    '.#..###..#.',
    '.....#.....',
  ],
  ojo: [
    '...........',
    '...#####...',
    '.##.....##.',
    '#...###...#',
    '#..#####..#',
    '#..#####..#',
    '#...###...#',
    '.##.....##.',
    '...#####...',
    '...........',
    '...........',
  ],
} as const
export type Senal = keyof typeof SENALES
export const LADO_SENAL = 11

/** Whether the texel belongs to the picture whose upper left corner is at `x0`, `y0`. */
export const senal = (x: number, y: number, que: Senal, x0: number, y0: number): boolean =>
  SENALES[que][y - y0]?.[x - x0] === '#'
