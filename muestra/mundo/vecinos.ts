// People who are no soldiers: who they are, where they go, what they do there, and what they say.
import { hex4, strcode } from '../../visor/comun/hash'
import type { Actor, Opciones } from '../../visor/comun/tipos_nivel'
import type { Paquete } from '../paquete'
import { jardinera } from '../personajes/jardinera'
import { animsVecino, type Hace, movimientoDe, type Vecino } from '../personajes/mov_vecinos'
import { obrero } from '../personajes/obrero'
import { mm } from './bloques'
import type { Escenario } from './escenario'

const FIGURA: Record<Vecino, () => Uint8Array> = { obrero, jardinera }
/** Motion archive of each. */
const archivo = (quien: Vecino): number => strcode(quien)

/** Writes the model and the motions of one of them; the stage in which he lives calls it. */
export function escribirVecino(p: Paquete, quien: Vecino): void {
  p.escribir(`personajes/${quien}.glb`, FIGURA[quien]())
  p.json(`anim/doll_${hex4(archivo(quien))}.json`, animsVecino(quien))
}

/** How long he stays: ticks, or until the motion is over, what he says is said, or message `k` comes. */
const ESPERA = { hecho: 0, 15: 1, 30: 2, 60: 3, 90: 4, dicho: 5, aviso: 6, siempre: 7 } as const
const MIRA = { sur: 0, este: 1, norte: 2, oeste: 3 } as const
/** What takes no time: to meet the point exactly, say the next line, run procedure `k`, go for good. */
const AL_PASAR = { justo: 15, habla: 16, proc: 30, fin: 31 } as const

interface Parada {
  haz?: Hace
  pasa?: keyof typeof AL_PASAR
  espera?: keyof typeof ESPERA
  mira?: keyof typeof MIRA
  k?: number
}
type Paso = readonly [x: number, y: number, z: number, que?: Parada]

function orden(quien: Vecino, { haz, pasa, espera = 'hecho', mira = 'sur', k = 0 }: Parada): number {
  const que = haz ? movimientoDe(quien, haz) - 1 : pasa ? AL_PASAR[pasa] : 0
  return que | (ESPERA[espera] << 5) | (MIRA[mira] << 8) | (k << 10)
}

/**
 * Puts somebody on his round, which he walks over and over. `tipo` TESTIGO has eyes. Procedures of `opts.a` are run
 * by their place in that list.
 */
export function vecino(
  e: Escenario,
  quien: Vecino,
  nombre: string,
  ronda: readonly [Paso, ...Paso[]],
  opts: Opciones = {},
  tipo: 'DEMODOLL' | 'TESTIGO' = 'DEMODOLL',
): Actor {
  const [[x, y, z]] = ronda
  return e.actor(tipo, nombre, [x, y, z], {
    modelo: `personajes/${quien}.glb`,
    puntos: ronda.map(([px, py, pz, que]) => ({
      p: [mm(px), mm(py), mm(pz)],
      cmd: que ? orden(quien, que) : 0,
    })),
    opts: { o: [{ id: archivo(quien), n: null }], b: [0], ...opts },
  })
}
