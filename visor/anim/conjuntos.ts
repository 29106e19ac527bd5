// Animation sets of the data pack: read once a page, checked where they come in, shared by everybody.
import { mensajeDe, registrarError } from '../comun/registro'

/** One motion of a set. */
export interface Clip {
  /** Motion number inside its own set. */
  n: number
  cuadros: number
  /** Per frame and bone three angles x, y, z in 4096ths of a turn, relative to the parent. */
  rot: number[]
  /** Per frame: height of the hip above the floor, mm. */
  altura: number[]
  /** Per frame: advance of the root (x, z) in mm, in the character's own frame of reference. */
  paso?: number[]
  /** After the last frame comes the first one. */
  ciclo: boolean
}

export interface ConjuntoAnim {
  /** Keys a second. */
  fps?: number
  /** Number of bones, `hueso_0` (hip and root) upwards. */
  huesos: number
  /**
   * By name. The order of the keys is the motion index: clips added at run time go to the end, and
   * none is ever taken out.
   */
  clips: Record<string, Clip>
}

const esObjeto = (v: unknown): v is Record<string, unknown> =>
  typeof v === 'object' && v !== null && !Array.isArray(v)

const numeros = (v: unknown, minimo: number): v is number[] =>
  Array.isArray(v) && v.length >= minimo && v.every(n => typeof n === 'number')

/** Why a clip can't be played, or null. */
function defecto(c: unknown, huesos: number): string | null {
  if (!esObjeto(c)) return 'no record'
  const f = c.cuadros
  if (typeof f !== 'number' || !Number.isInteger(f) || f < 1) return 'no frames'
  if (!numeros(c.rot, f * huesos * 3)) return 'rot is short'
  if (!numeros(c.altura, f)) return 'altura is short'
  if (c.paso !== undefined && !numeros(c.paso, f * 2)) return 'paso is short'
  return null
}

/** A broken clip keeps its place, without frames: other clips are found by position. */
const VACIO: Clip = { n: -1, cuadros: 0, rot: [], altura: [], ciclo: false }

/** Checks what a set file holds. Throws when it is no animation set. */
export function revisarConjunto(datos: unknown, nombre: string): ConjuntoAnim {
  if (!esObjeto(datos) || !esObjeto(datos.clips)) throw new Error('no animation set')
  const { huesos, fps, clips } = datos
  if (typeof huesos !== 'number' || !Number.isInteger(huesos) || huesos < 1) throw new Error('no bone count')
  if (fps !== undefined && !(typeof fps === 'number' && fps > 0)) throw new Error('bad key rate')
  for (const [clave, c] of Object.entries(clips)) {
    const falla = defecto(c, huesos)
    if (falla === null) continue
    registrarError('anim', `${nombre}.json, "${clave}": ${falla}`)
    clips[clave] = { ...VACIO }
  }
  return datos as unknown as ConjuntoAnim
}

async function bajar(nombre: string): Promise<ConjuntoAnim> {
  try {
    if (!/^\w[\w-]*$/.test(nombre)) throw new Error('not a set name')
    const r = await fetch(`assets/anim/${nombre}.json`)
    if (!r.ok) throw new Error(`status ${r.status}`)
    return revisarConjunto(await r.json(), nombre)
  } catch (e) {
    registrarError('anim', `${nombre}.json: ${mensajeDe(e)}`)
    throw e
  }
}

const pedidos = new Map<string, Promise<ConjuntoAnim>>()

/**
 * The set `assets/anim/<nombre>.json`. Everybody who asks for a name gets the same object, so a clip
 * that one adds is there for all. A failure stays: nobody asks twice for a file that isn't there.
 */
export function cargarAnims(nombre: string): Promise<ConjuntoAnim> {
  let p = pedidos.get(nombre)
  if (!p) pedidos.set(nombre, (p = bajar(nombre)))
  return p
}
