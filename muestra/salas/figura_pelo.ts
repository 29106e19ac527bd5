// The harvest figure's two heads of straw hair: two short braids that mix their shape, and one long braid on a chain.
import type { DatosPelo } from '../../visor/foto_pelo'
import type { V3 } from '../personajes/esqueleto'
import { lienzo, redondo } from '../personajes/formas'
import { Pieza } from '../personajes/piel'
import { rampa } from '../texturas/pintar'
import { PAJA } from './figura_cuerpo'
import { rigidaGlb, suyo, TALLA } from './figura_esqueleto'

/** Three strands that cross, a ribbon, and the loose end. */
const trenza = lienzo(
  'figura_trenza',
  [32, 128],
  [PAJA, rampa([90, 12, 14], [230, 72, 50])],
  (u, v, p, x, y) => {
    if (v > 0.82 && v < 0.875) return [1, 0.3 + 0.6 * redondo(u * 2)]
    if (v >= 0.875) return 0.3 + 0.6 * p.grano(x, 2)
    const cruza = (y / 16 + Math.abs(((u * 2) % 1) - 0.5) * 2) % 1
    return 0.14 + 0.78 * Math.sin(cruza * Math.PI) ** 0.7 + 0.12 * (p.grano(x, y) - 0.5)
  },
)

interface Nudo {
  /** Millimetres in a person's measures, in the hair's frame. */
  c: V3
  r: number
}

const LADOS = 8
/** In her own measures. */
const enMm = (v: number) => Math.round(v * TALLA)

/** One braid as rings of vertices: its model and, for each vertex of that, the one it comes from. */
function coleta(p: Pieza, mapa: number[], base: number[], nudos: readonly Nudo[]): void {
  const primero = base.length / 3
  nudos.forEach(({ c, r }, i) => {
    const a = nudos[Math.max(0, i - 1)].c
    const b = nudos[Math.min(nudos.length - 1, i + 1)].c
    // Rings lie square to the braid, which hangs in a plane from front to back.
    const largo = Math.hypot(b[1] - a[1], b[2] - a[2]) || 1
    const [dy, dz] = [(b[1] - a[1]) / largo, (b[2] - a[2]) / largo]
    for (let k = 0; k < LADOS; k++) {
      const t = (k / LADOS) * 2 * Math.PI
      const [x, f] = [Math.sin(t) * r * 1.2, Math.cos(t) * r * 0.9]
      base.push(...[c[0] + x, c[1] - dz * f, c[2] + dy * f].map(enMm))
    }
  })
  const filas = nudos.map((_, i) =>
    Array.from({ length: LADOS + 1 }, (_, k) => {
      const de = primero + i * LADOS + (k % LADOS)
      mapa.push(de)
      const [x, y, z] = base.slice(de * 3, de * 3 + 3)
      return p.vertice([x / 1000, y / 1000, z / 1000], k / LADOS, i / (nudos.length - 1), 0)
    }),
  )
  for (let i = 1; i < filas.length; i++)
    for (let k = 0; k < LADOS; k++)
      p.cuadro(filas[i - 1][k], filas[i - 1][k + 1], filas[i][k + 1], filas[i][k])
}

interface Peinado {
  glb: Uint8Array
  datos: Omit<DatosPelo, 'modelo'>
}

const CABEZA = 12
const CUELLO = 11

/** From the back of the head down to the hips. */
export function trenzaLarga(): Peinado {
  const nudos: Nudo[] = [
    { c: [0, 0, 0], r: 30 },
    { c: [0, -22, -34], r: 33 },
    ...Array.from({ length: 10 }, (_, i): Nudo => ({ c: [0, -70 - i * 50, -48], r: 32 - i * 1.1 })),
    { c: [0, -605, -48], r: 12 },
    { c: [0, -640, -48], r: 24 },
    { c: [0, -690, -48], r: 3 },
  ]
  const p = new Pieza(trenza)
  const mapa: number[] = []
  const base: number[] = []
  coleta(p, mapa, base, nudos)
  const esferas = [
    [CABEZA, 0, 85, -5, 100],
    [CUELLO, 0, 40, 0, 75],
    [1, 0, 330, -20, 128],
    // Her back, with the key in it.
    [1, 0, 220, -60, 160],
    [1, 110, 370, -15, 92],
    [1, -110, 370, -15, 92],
    [1, 0, 100, 0, 125],
    [0, 0, 0, -10, 195],
  ]
  return {
    glb: rigidaGlb('figura_trenza', [p], { talla: 1 }),
    datos: {
      tipo: 'OSTRELHAIR',
      offset: [0, enMm(78), enMm(-96)],
      hueso: CABEZA,
      mapa: [mapa],
      base,
      juegos: [],
      l: [
        nudos.length,
        ...nudos.flatMap((_, i) => [LADOS, ...Array.from({ length: LADOS }, (_, k) => i * LADOS + k)]),
      ],
      h: [esferas.length, ...esferas.flatMap(([hueso, ...medidas]) => [hueso, ...medidas.map(enMm)])],
    },
  }
}

/** Sways a braid about its root: `alza` lifts it to the back, `lado` to her left; radians at the tip. */
function mecer(nudos: readonly Nudo[], alza: number, lado: number): Nudo[] {
  const salen: Nudo[] = [nudos[0]]
  for (let i = 1; i < nudos.length; i++) {
    const [a, b] = [nudos[i - 1].c, nudos[i].c]
    const k = Math.min(1, i / 3)
    const d = [b[0] - a[0], b[1] - a[1], b[2] - a[2]]
    const [sa, ca, sl, cl] = [Math.sin(alza * k), Math.cos(alza * k), Math.sin(lado * k), Math.cos(lado * k)]
    // Down turns to the back, then to the side.
    const y = d[1] * ca - d[2] * sa
    const z = d[2] * ca + d[1] * sa
    const antes = salen[i - 1].c
    salen.push({
      c: [antes[0] + d[0] * cl - y * sl, antes[1] + y * cl + d[0] * sl, antes[2] + z],
      r: nudos[i].r,
    })
  }
  return salen
}

/** Two braids before the shoulders. */
export function dosTrenzas(): Peinado {
  const lados = [-1, 1].map(s =>
    [
      [88, 60, -38, 20],
      [104, 38, -30, 25],
      [113, 5, -16, 26],
      [116, -35, -2, 25],
      [117, -75, 12, 24],
      [117, -115, 24, 22],
      [116, -155, 34, 19],
      [115, -190, 40, 9],
      [115, -212, 43, 17],
      [115, -240, 46, 3],
    ].map(([x, y, z, r]): Nudo => ({ c: [s * x, y, z], r })),
  )
  const forma = (alza: number, lado: number) => {
    const p = new Pieza(trenza)
    const mapa: number[] = []
    const base: number[] = []
    for (const nudos of lados) coleta(p, mapa, base, mecer(nudos, alza, lado))
    return { p, mapa, base }
  }
  const quieta = forma(0, 0)
  return {
    glb: rigidaGlb('figura_trenzas', [quieta.p], { talla: 1 }),
    datos: {
      tipo: 'BRISANEHAIR',
      offset: [0, 0, 0],
      hueso: CABEZA,
      mapa: [quieta.mapa],
      base: quieta.base,
      // Trailing behind, fallen forwards, and swung to her right and left.
      juegos: [forma(1.25, 0), forma(-0.5, 0), forma(0, -0.8), forma(0, 0.8)].map(f => f.base),
      l: [],
      h: [],
    },
  }
}

/** Only for the body's own numbering: the head is where the engine looks for it. */
if (suyo(6) !== CABEZA) throw new Error('the head must be bone 12')
