// What one sees through the valley's instruments: thin lines, four corners, a maker's plate below. Every drawing
// stands on a frame of 320 × 240 whose middle, (160, 120), is where the shot goes. The engine adds what moves:
// numbers, bars, the compass. Places that the display needs stay free: life and radar above, two boxes below.
import { glifosMenu } from '../../visor/hud/letra'
import type { Paquete } from '../paquete'

type Punto = [x: number, y: number]
type Color = [r: number, g: number, b: number]
/** First and last frame, and quarters of a unit a frame. */
type Entrada = [number, number, number, number]

interface Prim {
  tipo: 'poly' | 'linea' | 'texto'
  v: Punto[]
  color: Color | Color[]
  anim?: (Entrada | null)[]
  parpadeo?: [cada: number, oculta: number]
  gouraud?: boolean
  semi?: boolean
  abr?: number
  texto?: string
}

const LATON: Color = [196, 158, 92]
const SAL: Color = [150, 168, 176]
const VERDE: Color = [104, 152, 96]
const ROJO: Color = [214, 70, 52]
const C: Punto = [160, 120]

/** Frames in which a sight opens. */
const ABRE = 10

const linea = (color: Color, ...v: Punto[]): Prim => ({ tipo: 'linea', v, color })
const clara = (p: Prim): Prim => ({ ...p, semi: true })

/** Comes in from so many units away. */
const llega = (p: Prim, dx: number, dy: number, hasta = ABRE): Prim => {
  const e: Entrada = [0, hasta, Math.round((-4 * dx) / hasta), Math.round((-4 * dy) / hasta)]
  return { ...p, anim: p.v.map(() => e) }
}

const texto = (color: Color, x: number, y: number, t: string): Prim => ({
  tipo: 'texto',
  v: [[x, y]],
  color,
  texto: t,
})

/** Four corners that close in on the picture. */
function esquinas(color: Color, [x0, y0]: Punto, [x1, y1]: Punto, largo: number, vuelo = 24): Prim[] {
  return [
    [x0, y0, 1, 1],
    [x1, y0, -1, 1],
    [x0, y1, 1, -1],
    [x1, y1, -1, -1],
  ].map(([x, y, sx, sy]) =>
    llega(
      linea(color, [x + sx * largo, y], [x, y], [x, y + sy * largo]),
      -sx * vuelo,
      -sy * Math.round(vuelo / 2),
    ),
  )
}

/** The maker's plate: a salt crystal and a name. Below it there is room for two lines of what somebody says. */
function placa(color: Color, nombre: string, y = 199): Prim[] {
  const ancho = glifosMenu(nombre) + 10
  const x = Math.round(C[0] - ancho / 2)
  return [
    llega(linea(color, [x, y + 2], [x + 2, y], [x + 4, y + 2], [x + 2, y + 4], [x, y + 2]), 0, 20),
    llega(texto(color, x + 10, y, nombre), 0, 20),
  ]
}

/** Marks along a line, every fifth one longer. */
function regla(color: Color, [x, y]: Punto, [dx, dy]: Punto, n: number, [lx, ly]: Punto): Prim[] {
  return Array.from({ length: n }, (_, i) => {
    const k = i % 5 === 0 ? 2 : 1
    const [a, b] = [x + dx * i, y + dy * i]
    return linea(color, [a, b], [a + lx * k, b + ly * k])
  })
}

/** A cross with a free middle: nothing hides what is aimed at. */
const cruz = (color: Color, hueco: number, brazo: number, [x, y] = C): Prim[] => [
  linea(color, [x - hueco - brazo, y], [x - hueco, y]),
  linea(color, [x + hueco, y], [x + hueco + brazo, y]),
  linea(color, [x, y - hueco - brazo], [x, y - hueco]),
  linea(color, [x, y + hueco], [x, y + hueco + brazo]),
]

const punto = (color: Color): Prim => linea(color, C, C)

function anillo(color: Color, r: number, lados = 24, [x, y] = C): Prim {
  const en = (i: number): Punto => {
    const a = (i / lados) * 2 * Math.PI
    return [Math.round(x + r * Math.sin(a)), Math.round(y - r * Math.cos(a))]
  }
  return linea(color, ...Array.from({ length: lados + 1 }, (_, i) => en(i)))
}

// ---------------------------------------------------------------- dark parts

const gris = (v: number): Color => [v, v, v]
const rect = ([x0, y0]: Punto, [x1, y1]: Punto): Punto[] => [
  [x0, y0],
  [x1, y0],
  [x0, y1],
  [x1, y1],
]

/** Takes light away: 255 leaves none. */
const sombra = (fuerza: number, v: Punto[]): Prim => ({
  tipo: 'poly',
  v,
  color: gris(fuerza),
  semi: true,
  abr: 2,
})

/** Fades from one edge to the other. `de` is the strength at the first pair of corners. */
function fundido(v: Punto[], de: number, a: number, hacia: 'lado' | 'abajo'): Prim {
  const color = hacia === 'lado' ? [de, a, de, a] : [de, de, a, a]
  return { tipo: 'poly', v, color: color.map(gris), gouraud: true, semi: true, abr: 2 }
}

/** Dark all round, more so at the sides: whatever the screen's width, it reaches its edge. */
const viñeta = (fuerza: number, x: number, y: number): Prim[] => [
  fundido(rect([0, 0], [x, 224]), fuerza, 0, 'lado'),
  fundido(rect([320 - x, 0], [320, 224]), 0, fuerza, 'lado'),
  fundido(rect([0, 0], [320, y]), fuerza, 0, 'abajo'),
  fundido(rect([0, 224 - y], [320, 224]), 0, fuerza, 'abajo'),
]

/** Everything outside a round opening. */
function fueraDe(r: number, fuerza: number): Prim[] {
  const alto = 4
  const [cx, cy] = C
  const medio = (y: number) => Math.sqrt(Math.max(0, r * r - (y - cy) ** 2))
  const lista = [sombra(fuerza, rect([0, 0], [320, cy - r])), sombra(fuerza, rect([0, cy + r], [320, 224]))]
  for (let y = cy - r; y < cy + r; y += alto) {
    const [a, b] = [medio(y), medio(y + alto)]
    const lado = (s: 1 | -1, borde: number): Punto[] => [
      [borde, y],
      [Math.round(cx + s * a), y],
      [borde, y + alto],
      [Math.round(cx + s * b), y + alto],
    ]
    lista.push(sombra(fuerza, lado(-1, 0)), sombra(fuerza, lado(1, 320)))
  }
  return lista
}

// ---------------------------------------------------------------- the sights

/** The archive's field glasses. Bars of depth stand on the ruler, which says how far they reach. */
const scope = (): Prim[] => [
  ...esquinas(LATON, [44, 44], [276, 196], 10),
  ...regla(SAL, [48, 54], [20, 0], 10, [0, 2]),
  linea(SAL, [66, 180], [262, 180]),
  ...regla(SAL, [68, 181], [12, 0], 17, [0, 1]),
  texto(SAL, 68, 186, '0'),
  texto(SAL, 224, 186, '65 M'),
  linea(SAL, [34, 103], [40, 103]),
  ...placa(LATON, 'VALLEY SURVEY 10 X'),
]

/** The leak finder on the line thrower. */
const harpool = (): Prim[] => [
  ...esquinas([46, 105, 105], [70, 46], [250, 194], 16),
  ...esquinas([46, 105, 105], [124, 92], [196, 148], 6, 50),
  ...regla(SAL, [262, 84], [0, 8], 11, [4, 0]),
  ...placa([90, 160, 160], 'LEAK FINDER'),
]

/** What the pipe runner sees: an old inspection tube. */
const wendrel = (): Prim[] => [
  texto(ROJO, 150, 44, 'LIVE'),
  { ...linea(ROJO, [143, 45], [145, 45], [145, 47], [143, 47], [143, 45]), parpadeo: [30, 15] },
  ...esquinas(VERDE, [72, 36], [248, 204], 20),
  ...cruz(VERDE, 6, 18),
  anillo(VERDE, 46),
  ...regla(VERDE, [70, 80], [0, 8], 11, [3, 0]),
  ...regla(VERDE, [250, 80], [0, 8], 11, [-3, 0]),
  ...placa(VERDE, 'PIPE RUNNER'),
  ...viñeta(150, 36, 22),
]

/** A hand hole in a salt box, cut with a blunt knife. */
function caja(): Prim[] {
  const dientes = (y: number, s: 1 | -1): Prim[] =>
    Array.from({ length: 8 }, (_, i): Prim => {
      const h = (n: number) => y + s * [0, 4, 1, 6, 3, 5, 0, 3, 0][n]
      const x = 40 * i
      return sombraCarton([
        [x, y - s * 2],
        [x + 40, y - s * 2],
        [x, h(i)],
        [x + 40, h(i + 1)],
      ])
    })
  return [
    ...dientes(62, 1),
    ...dientes(178, -1),
    sombraCarton(rect([0, 0], [320, 61])),
    sombraCarton(rect([0, 179], [320, 224])),
    fundido(rect([0, 61], [320, 80]), 150, 0, 'abajo'),
    fundido(rect([0, 160], [320, 179]), 0, 150, 'abajo'),
    fundido(rect([0, 61], [26, 179]), 255, 0, 'lado'),
    fundido(rect([294, 61], [320, 179]), 0, 255, 'lado'),
  ]
}
const sombraCarton = (v: Punto[]): Prim => ({ tipo: 'poly', v, color: gris(0) })

const camara = (): Prim[] => [
  ...esquinas(LATON, [72, 44], [248, 200], 22),
  ...placa(LATON, 'SALT PRESS 35 MM'),
  ...viñeta(110, 20, 16),
]
/** Focusing marks. */
const camara2 = (): Prim[] => [
  ...cruz(SAL, 3, 5),
  ...esquinas(SAL, [128, 98], [192, 142], 8, -16),
  clara(anillo(SAL, 34)),
]

/** Rubber all round, and where it sits on the nose and the brow. */
function mascara(): Prim[] {
  const goma = (base: number, alto: number, medio: number): Prim[] =>
    Array.from({ length: 12 }, (_, i) => {
      const [a, b] = [i / 12, (i + 1) / 12]
      const ancho = (k: number) => Math.round(medio * Math.sqrt(1 - k * k))
      const y = (k: number) => Math.round(base + alto * k)
      return sombra(238, [
        [C[0] - ancho(a), y(a)],
        [C[0] + ancho(a), y(a)],
        [C[0] - ancho(b), y(b)],
        [C[0] + ancho(b), y(b)],
      ])
    })
  // Higher than the frame, as in the headset, the view ends at rubber, not beside two posts.
  const borde = [sombra(238, rect([0, 0], [320, 1])), sombra(238, rect([0, 223], [320, 224]))]
  return [...borde, ...goma(223, -25, 60), ...goma(1, 11, 80), ...viñeta(245, 64, 44)]
}

/** Lamp glasses of the night shift, and kiln glasses: the same frame, ground for other light. */
const gafas = (color: Color, nombre: string): Prim[][] => [
  [...esquinas(color, [72, 30], [248, 204], 12), ...placa(color, nombre), ...viñeta(200, 40, 24)],
  [...cruz(color, 10, 8), ...esquinas(color, [120, 92], [200, 148], 5, 0)].map(clara),
  [linea(color, [60, 152], [260, 152]), linea(color, [160, 156], [160, 160])].map(clara),
]

/** The theodolite on the boring rod: the glass shifts a little in its tube, the hairs don't. */
const rifle = {
  vidrio: (): Prim[] => [
    clara(linea([120, 150, 160], [106, 66], [116, 56], [130, 48])),
    clara(linea([120, 150, 160], [110, 70], [118, 62])),
  ],
  grados: (): Prim[] => [
    clara(anillo(SAL, 62, 32)),
    ...regla(SAL, [100, 176], [12, 0], 11, [0, 2]).map(clara),
  ],
  tubo: (): Prim[] => [
    punto(ROJO),
    ...cruz([16, 18, 20], 5, 92),
    ...[1, 2, 3, 4].map(i =>
      linea([16, 18, 20], [C[0] - 5 + i, C[1] + 10 * i], [C[0] + 5 - i, C[1] + 10 * i]),
    ),
    anillo(LATON, 99, 48),
    ...fueraDe(100, 250),
  ],
}

/** Painted from the last to the first. */
const MIRAS: Record<string, Prim[]> = {
  scope: scope(),
  harpool: harpool(),
  wendrel: wendrel(),
  cb_box: caja(),
  camera: camara(),
  camera_2: camara2(),
  mask: mascara(),
  rifle1: rifle.vidrio(),
  rifle3: rifle.grados(),
  rifle2: rifle.tubo(),
}
gafas([190, 60, 44], 'NIGHT SHIFT').forEach((prims, n) => {
  MIRAS[`nv_ggle${n + 1}`] = prims
})
gafas([65, 160, 74], 'KILN GLASS').forEach((prims, n) => {
  MIRAS[`ir_ggle${n + 1}`] = prims
})

export function miras(p: Pick<Paquete, 'json'>): void {
  for (const [nombre, prims] of Object.entries(MIRAS))
    p.json(`hud/vistel/${nombre}.json`, { cuadros: prims.some(q => q.anim) ? ABRE : 0, prims })
}
