// Creatures of the stages: a crow with its motions, and a mouse.
import type { Clip, ConjuntoAnim } from '../../visor/anim'
import type { TexturaGlb } from '../glb'
import type { Malla } from '../mundo/malla'
import type { Hueso, V3 } from '../personajes/esqueleto'
import { Pieza, personajeGlb } from '../personajes/piel'
import { png } from '../png'
import { azar } from '../texturas/pintar'

// ---------------------------------------------------------------- the crow

/** It looks along +z; its feet stand at the origin, its right wing lies at −x. */
const HUESOS: readonly Hueso[] = [
  { padre: -1, p: [0, 0.13, 0] }, // 0 body
  { padre: 0, p: [0, 0.045, 0.1] }, // 1 head
  { padre: 0, p: [-0.045, 0.035, 0.05] }, // 2 right wing
  { padre: 2, p: [-0.17, 0, 0] }, // 3 its end
  { padre: 0, p: [0.045, 0.035, 0.05] }, // 4 left wing
  { padre: 4, p: [0.17, 0, 0] }, // 5 its end
  { padre: 0, p: [0, 0.01, -0.11] }, // 6 tail
]
const ALTO = HUESOS[0]!.p[1]

/** Rows of its texture: grey feathers, black ones, horn. It wears a hood: so one sees it before the night sky. */
const GRIS = [0, 0.4] as const
const NEGRO = [0.45, 0.84] as const

function plumaje(): TexturaGlb {
  const lado = 32
  const rgba = new Uint8Array(lado * lado * 4)
  for (let y = 0; y < lado; y++)
    for (let x = 0; x < lado; x++) {
      const pluma = ((y + (x % 8 > 3 ? 3 : 0)) % 6) / 5
      const v = 0.6 + 0.35 * pluma + 0.15 * azar(x, y, 5)
      const [r, g, b] = y > 27 ? [92, 84, 78] : y > 13 ? [24, 26, 34] : [176, 178, 182]
      rgba.set([r! * v, g! * v, b! * v, 255], (y * lado + x) * 4)
    }
  return { nombre: 'cuervo.pcx', png: png(lado, lado, rgba) }
}

/** A body of rings along z: middle height, half width, half height. */
function anillos(
  p: Pieza,
  hueso: number,
  lista: readonly (readonly [z: number, y: number, w: number, h: number])[],
) {
  const lados = 6
  const [v0, v1] = hueso === 1 ? NEGRO : GRIS
  const filas = lista.map(([z, y, w, h], k) =>
    Array.from({ length: lados + 1 }, (_, i) => {
      const g = (i / lados) * Math.PI * 2
      const v = v0 + ((v1 - v0) * k) / (lista.length - 1)
      return p.vertice([Math.sin(g) * w, y + Math.cos(g) * h, z], i / lados, v, hueso)
    }),
  )
  for (let k = 0; k + 1 < filas.length; k++)
    for (let i = 0; i < lados; i++)
      p.cuadro(filas[k]![i]!, filas[k]![i + 1]!, filas[k + 1]![i + 1]!, filas[k + 1]![i]!)
}

/** A flat piece of wing or tail: black above, pale below. One sees both sides of either. */
function plano(p: Pieza, hueso: number, puntos: readonly V3[], grueso = 0.004): void {
  for (const [lado, [v0, v1]] of [
    [grueso, NEGRO],
    [-grueso, GRIS],
  ] as const) {
    const [a, b, c, d] = puntos.map(([x, y, z], i) =>
      p.vertice([x, y + lado, z], i % 3 ? 1 : 0, i < 2 ? v0 : v1, hueso),
    )
    p.cuadro(a!, b!, c!, d!)
    if (!grueso) return
  }
}

export function cuervo(): Uint8Array {
  const p = new Pieza(plumaje())
  anillos(p, 0, [
    [0.12, ALTO + 0.03, 0.002, 0.002],
    [0.1, ALTO + 0.03, 0.042, 0.045],
    [0.03, ALTO + 0.005, 0.062, 0.062],
    [-0.06, ALTO, 0.05, 0.046],
    [-0.14, ALTO + 0.012, 0.012, 0.012],
  ])
  anillos(p, 1, [
    [0.188, ALTO + 0.062, 0.004, 0.004],
    [0.172, ALTO + 0.064, 0.03, 0.028],
    [0.13, ALTO + 0.06, 0.038, 0.037],
    [0.08, ALTO + 0.035, 0.034, 0.036],
  ])
  // Beak and legs are of horn.
  const cuerno = (hueso: number, a: V3, b: V3, r: number) => {
    const [i, j, k] = [
      [-r, 0],
      [r, 0],
      [0, r],
    ].map(([x, y]) => p.vertice([a[0] + x!, a[1] + y!, a[2]], 0.5, 0.95, hueso))
    const punta = p.vertice(b, 0.5, 0.95, hueso)
    for (const [m, n] of [
      [i, j],
      [j, k],
      [k, i],
    ])
      p.triangulo(m!, n!, punta)
  }
  cuerno(1, [0, ALTO + 0.052, 0.178], [0, ALTO + 0.044, 0.252], 0.013)
  for (const s of [-1, 1])
    plano(
      p,
      0,
      [
        [s * 0.026, ALTO - 0.03, 0.006],
        [s * 0.026, ALTO - 0.03, -0.006],
        [s * 0.026, 0, 0.004],
        [s * 0.026, 0, 0.05],
      ],
      0,
    )
  for (const [s, ala] of [
    [-1, 2],
    [1, 4],
  ] as const) {
    const y = ALTO + 0.035
    const en = (x: number, z: number, alto = 0): V3 => [s * x, y + alto, z]
    plano(p, ala, [en(0.03, 0.1), en(0.215, 0.12), en(0.215, -0.09), en(0.03, -0.07)])
    // The end is a hand with three fingers.
    plano(p, ala + 1, [en(0.215, 0.12), en(0.36, 0.09), en(0.34, -0.07), en(0.215, -0.09)])
    for (const [x, z0, z1] of [
      [0.49, 0.06, 0.03],
      [0.48, 0.01, -0.02],
      [0.44, -0.045, -0.07],
    ] as const)
      plano(p, ala + 1, [en(0.35, z0 + 0.03), en(x, z0), en(x, z1), en(0.345, z1)])
  }
  plano(p, 6, [
    [-0.02, ALTO + 0.014, -0.1],
    [0.02, ALTO + 0.014, -0.1],
    [0.062, ALTO + 0.004, -0.26],
    [-0.062, ALTO + 0.004, -0.26],
  ])
  return personajeGlb('cuervo', [p], HUESOS)
}

/** How a wing stands, in degrees: raised, turned back, and how its end bends up and folds in. */
interface Ala {
  alza: number
  atras?: number
  canto?: number
  punta?: number
  pliega?: number
}
interface Pose {
  ala: Ala
  cuerpo?: number
  /** Pitch and yaw. */
  cabeza?: readonly [number, number]
  cola?: number
}

const PLEGADA: Ala = { alza: -9, atras: 96, canto: 66, pliega: 8 }
const ang = (grados: number) => Math.round((grados / 360) * 4096)

/** Bones in turn, three angles each. */
function marco({ ala, cuerpo = 0, cabeza = [0, 0], cola = 0 }: Pose): number[] {
  const { alza, atras = 0, canto = 0, punta = 0, pliega = 0 } = ala
  return [
    [cuerpo, 0, 0],
    [cabeza[0] - cuerpo, cabeza[1], 0],
    [canto, -atras, -alza],
    [0, pliega, -punta],
    [canto, atras, alza],
    [0, -pliega, punta],
    [cola, 0, 0],
  ].flatMap(r => r.map(ang))
}

const vuelta = (t: number) => t * Math.PI * 2

/** Wings up and down; their ends lag behind. */
const aletear = (t: number, grados: number, medio = 6): Ala => ({
  alza: medio + grados * Math.cos(vuelta(t)),
  punta: -0.7 * grados * Math.sin(vuelta(t)) - 4,
})

const mezcla = (a: Ala, b: Ala, k: number): Ala => {
  const en = (c: keyof Ala) => (a[c] ?? 0) * (1 - k) + (b[c] ?? 0) * k
  return {
    alza: en('alza'),
    atras: en('atras'),
    canto: en('canto'),
    punta: en('punta'),
    pliega: en('pliega'),
  }
}
const suave = (t: number) => {
  const k = Math.min(1, Math.max(0, t))
  return k * k * (3 - 2 * k)
}

/** It looks about: quick turns of the head, and rest between them. */
const mira = (f: number, cuadros: number): readonly [number, number] => {
  const paso = Math.floor(f / 14)
  const de = (n: number) => (n <= 0 || n * 14 >= cuadros - 14 ? 0 : 70 * (azar(n, 3, 1) - 0.5))
  return [6 * azar(paso, 1, 2), de(paso - 1) + (de(paso) - de(paso - 1)) * suave((f % 14) / 3)]
}

/** By their numbers in the engine: a bird lands, sits and now and then shakes its wings with one motion. */
const MOTIONS: readonly [n: number, cuadros: number, pose: (f: number, t: number) => Pose][] = [
  [0, 84, f => ({ ala: PLEGADA, cabeza: mira(f, 84) })],
  [4, 10, (_, t) => ({ ala: { ...aletear(t, 44, 30), atras: 24 }, cabeza: [-20, 0], cola: 20 })],
  [
    5,
    30,
    (_, t) => ({
      ala: t < 0.5 ? aletear(t * 2, 34) : { alza: 40 - 30 * suave((t - 0.5) * 4), punta: -4 },
      cuerpo: -3,
    }),
  ],
  [6, 12, (_, t) => ({ ala: aletear(t, 40), cuerpo: -4 + 3 * Math.sin(vuelta(t)) })],
  [
    7,
    48,
    (_, t) => ({
      ala: { alza: 10 + 2 * Math.sin(vuelta(t)), punta: 8 },
      cabeza: [8, 12 * Math.sin(vuelta(t))],
    }),
  ],
  [
    9,
    110,
    f => {
      const abre = 1 - suave((f - 12) / 6)
      return {
        ala: mezcla(PLEGADA, aletear(f / 6, 42, 24), f < 18 ? abre : suave((f - 104) / 6)),
        cuerpo: -24 * abre,
        cabeza: mira(f, 110),
        cola: 16 * abre,
      }
    },
  ],
  [10, 9, (_, t) => ({ ala: aletear(t, 52, 14), cuerpo: -22, cola: 10 })],
]

export function animsCuervo(): ConjuntoAnim {
  const clips = MOTIONS.map(([n, cuadros, pose]): [string, Clip] => {
    const marcos = Array.from({ length: cuadros }, (_, f) => marco(pose(f, f / cuadros)))
    const altura = Array<number>(cuadros).fill(Math.round(ALTO * 1000))
    return [`anim ${n}`, { n, cuadros, rot: marcos.flat(), altura, ciclo: true }]
  })
  return { fps: 30, huesos: HUESOS.length, clips: Object.fromEntries(clips) }
}

// ---------------------------------------------------------------- the mouse

/** A hand long without its tail; it looks along +z. */
export function raton(m: Malla): void {
  m.tubo('quemado', [0, 0.024, -0.04], [0, 0.028, 0.01], 0.022, { rb: 0.024, lados: 7, tapas: 'quemado' })
  m.tubo('quemado', [0, 0.028, 0.01], [0, 0.02, 0.055], 0.024, { rb: 0.0004, lados: 7 })
  for (const s of [-1, 1])
    m.caja('tambor_tapa', s * 0.014 - 0.006, s * 0.014 + 0.006, 0.042, 0.056, 0.012, 0.016)
  m.tubo('tambor_tapa', [0, 0.014, -0.06], [0.012, 0.004, -0.13], 0.004, { rb: 0.0004, lados: 4 })
}
