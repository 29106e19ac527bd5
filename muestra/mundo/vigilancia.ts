// What watches the player, as a stage places it: towers with searchlights, cameras, guns, beams, mines. Directions
// are in 4096ths of a turn, places in metres.
import { type Actor, PARED } from '../../visor/comun/tipos_nivel'
import { mm } from './bloques'
import type { Escenario } from './escenario'
import type { V3 } from './horno'
import { obstaculo } from './utileria'

const mas = (p: V3, n: V3, k: number): V3 => [p[0] + n[0] * k, p[1] + n[1] * k, p[2] + n[2] * k]
const frente = (rumbo: number): V3 => {
  const a = (rumbo / 4096) * Math.PI * 2
  return [Math.sin(a), 0, Math.cos(a)]
}

/** How a searchlight goes round; angles in 4096ths of a turn. */
export interface Ronda {
  rumbo: number
  /** To each side, and how much of it in a tick. */
  barrido: number
  vel?: number
  /** How far down it points on its round, and to catch somebody: from and to. */
  baja: number
  limites: readonly [number, number]
}

/** A tower on four posts, with a cabin and the searchlight that looks out of it. */
export function torre(e: Escenario, nombre: string, x: number, z: number, op: Ronda): void {
  const alto = 7
  const { rumbo, barrido, baja, limites, vel = 2 } = op
  const r = 1.1
  for (const i of [-1, 1])
    for (const j of [-1, 1]) {
      const pie: V3 = [x + i * r * 1.25, 0, z + j * r * 1.25]
      const cima: V3 = [x + i * r, alto, z + j * r]
      e.malla.tubo('cano_verde', pie, cima, 0.09, { lados: 5 })
      obstaculo(e, pie, 0.14, 2.2)
    }
  // Crossed braces on all four sides.
  for (const [a, b] of [
    [
      [-1, -1],
      [1, -1],
    ],
    [
      [1, -1],
      [1, 1],
    ],
    [
      [1, 1],
      [-1, 1],
    ],
    [
      [-1, 1],
      [-1, -1],
    ],
  ] as const)
    for (let h = 0; h < 3; h++) {
      const en = (q: readonly [number, number], s: number): V3 => {
        const k = r * (1.25 - 0.25 * s)
        return [x + q[0] * k, alto * s, z + q[1] * k]
      }
      const [s0, s1] = [0.08 + h * 0.3, 0.38 + h * 0.3]
      e.malla.tubo('oxido', en(a, s0), en(b, s1), 0.035, { lados: 4 })
      e.malla.tubo('oxido', en(b, s0), en(a, s1), 0.035, { lados: 4 })
    }
  const [X, Z] = [[x - 1.4, x + 1.4] as const, [z - 1.4, z + 1.4] as const]
  e.solido(...X, alto, alto + 0.15, ...Z, 'chapa')
  e.solido(x - 1.4, x + 1.4, alto + 2.3, alto + 2.45, z - 1.4, z + 1.4, 'techo')
  for (const i of [-1.3, 1.3])
    for (const j of [-1.3, 1.3])
      e.malla.tubo('cano_verde', [x + i, alto, z + j], [x + i, alto + 2.3, z + j], 0.05, { lados: 4 })
  e.malla.caja('chapa', ...X, alto + 0.15, alto + 1.05, ...Z, { caras: 'xXzZ' })
  const a = (rumbo / 4096) * Math.PI * 2
  const boca: V3 = [x + Math.sin(a) * 1.5, alto + 1.35, z + Math.cos(a) * 1.5]
  const dir: V3 = [Math.sin(a) * 0.88, -0.47, Math.cos(a) * 0.88]
  e.malla.tubo('acero_verde', mas(boca, dir, -0.5), boca, 0.2, { rb: 0.34, lados: 10 })
  e.malla.tubo('foco_frio', mas(boca, dir, -0.05), mas(boca, dir, 0.01), 0.3, {
    lados: 10,
    tapas: 'foco_frio',
  })
  const d: V3 = [baja, rumbo, 0]
  e.actor('SEARCHLIGHT', nombre, boca, {
    d: [...d],
    opts: { p: boca.map(mm), d: [...d], h: [0], a: [230], l: [70], t: [...limites, barrido, vel], haz: [1] },
  })
}

/** From the foot of a camera's arm to its head, and from the place that the engine reads to that; m. */
const BRAZO = 0.45
const CABEZA: V3 = [0, 0.025, 0.45]

/**
 * A surveillance camera. `pie` is where its arm leaves a wall; it looks away from there, `baja` down, and sweeps so
 * far to each side. Walls hide whoever stands behind them, and nobody is seen behind its back.
 */
export function vigia(
  e: Escenario,
  nombre: string,
  pie: V3,
  op: { rumbo: number; alcance: number; barrido: number; baja?: number; angulo?: number },
): Actor {
  const { rumbo, alcance, barrido, baja = 260, angulo = 300 } = op
  const p = mas(mas(pie, frente(rumbo), BRAZO), CABEZA, -1)
  const d: V3 = [baja, rumbo, 0]
  return e.actor('CAMERA', nombre, p, {
    d: [...d],
    opts: { p: p.map(mm), d: [...d], l: [mm(alcance)], w: [angulo], x: [barrido], h: [1] },
  })
}

/** A gun camera: `pie` is where its arm leaves the wall, `rafaga` its shots and the pause after them. */
export function ametralladora(
  e: Escenario,
  nombre: string,
  pie: V3,
  op: { rumbo: number; alcance: number; baja?: number; angulo?: number; rafaga?: readonly [number, number] },
): Actor {
  const { rumbo, alcance, baja = 150, angulo = 300, rafaga = [3, 20] } = op
  return e.actor('CAMERAGUN', nombre, pie, {
    d: [0, rumbo, 0],
    opts: {
      p: pie.map(mm),
      d: [0, rumbo, 0],
      r: [baja, 0, 0],
      l: [mm(alcance)],
      w: [angulo],
      x: [angulo],
      g: [...rafaga],
    },
  })
}

/** A beam from `a` to `b`; `late`: ticks for which it is there, and for which it isn't. */
export function rayo(e: Escenario, nombre: string, a: V3, b: V3, late?: readonly [number, number]): Actor {
  const opts = { p: [...a, ...b].map(mm), ...(late ? { b: [...late] } : {}) }
  return e.actor('CENSOR', nombre, a, { opts })
}

/** Where a mine waits for feet: so far before its place and to its left, and half the side of that square; m. */
const ANTE_MINA = { frente: 0.5, lado: 0.25, medio: 0.5 }
/** Soldiers keep so far off it, m. */
const RESPETO = 0.1

/**
 * A mine that fires towards `rumbo`. Who walks upright before it sets it off; who creeps doesn't. Soldiers know where
 * each lies: neither their ways nor their feet lead there.
 */
export function minar(e: Escenario, nombre: string, p: V3, rumbo: number): Actor {
  const { frente: f, lado, medio } = ANTE_MINA
  const [x, y, z] = mas(mas(p, frente(rumbo), f), frente(rumbo + 1024), lado)
  const r = medio + RESPETO
  const esquinas: V3[] = [
    [x - r, y, z - r],
    [x + r, y, z - r],
    [x + r, y, z + r],
    [x - r, y, z + r],
  ]
  for (const [i, a] of esquinas.entries())
    e.pared(a, esquinas[(i + 1) % 4]!, 2, PARED.jugador | PARED.vista | PARED.sinRadar)
  return e.actor('FENNICK', nombre, p, { d: [0, rumbo, 0], opts: { p: p.map(mm), d: [0, rumbo, 0] } })
}
