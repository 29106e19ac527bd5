// Animation sets of the data pack: read once a page, checked where they come in, shared by everybody.
import { Ausente, traerArchivo } from '../comun/archivo'
import { entero, esNumero, esRegistro, nombreSeguro } from '../comun/leer'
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

/** Nobody rises or walks further in one frame, mm. Whoever did would take the camera with him. */
const LEJOS = 100_000

/** No body has more bones: each costs whoever plays the set a few objects. */
const HUESOS_MAX = 256

const numeros = (v: unknown, minimo: number, max?: number): v is number[] =>
  Array.isArray(v) && v.length >= minimo && v.every(n => esNumero(n, max && -max, max))

/** Why a clip can't be played, or null. */
function defecto(c: unknown, huesos: number): string | null {
  if (!esRegistro(c)) return 'no record'
  const f = entero(c.cuadros)
  if (f < 1) return 'no frames'
  if (!numeros(c.rot, f * huesos * 3)) return 'rot is short or has bad numbers'
  if (!numeros(c.altura, f, LEJOS)) return 'altura is short or has bad numbers'
  if (c.paso !== undefined && !numeros(c.paso, f * 2, LEJOS)) return 'paso is short or has bad numbers'
  return null
}

/** A broken clip keeps its place, without frames: other clips are found by position. */
const VACIO: Clip = { n: -1, cuadros: 0, rot: [], altura: [], ciclo: false }

/** Checks what a set file holds. Throws when it is no animation set. */
export function revisarConjunto(datos: unknown, nombre: string): ConjuntoAnim {
  if (!esRegistro(datos) || !esRegistro(datos.clips)) throw new Error('no animation set')
  const { fps, clips } = datos
  const huesos = entero(datos.huesos, 0, 1, HUESOS_MAX)
  if (!huesos) throw new Error(`not a number of bones: ${datos.huesos}`)
  if (fps !== undefined && !esNumero(fps, 0.1, 1000)) throw new Error('bad key rate')
  for (const [clave, c] of Object.entries(clips)) {
    const falla = defecto(c, huesos)
    if (falla === null) continue
    registrarError('anim', `${nombre}.json, "${clave}": ${falla}`)
    clips[clave] = { ...VACIO }
  }
  return datos as unknown as ConjuntoAnim
}

async function bajar(nombre: string): Promise<ConjuntoAnim> {
  if (!nombreSeguro(nombre)) throw new Ausente('not a set name')
  return revisarConjunto(await traerArchivo(`anim/${nombre}.json`), nombre)
}

const pedidos = new Map<string, Promise<ConjuntoAnim>>()

/**
 * The set `assets/anim/<nombre>.json`. Everybody who asks for a name gets the same object, so a clip
 * that one adds is there for all. Nobody asks twice for a file that isn't in the pack; any other failure
 * may pass, and whoever asks next tries again.
 */
export function cargarAnims(nombre: string): Promise<ConjuntoAnim> {
  const hay = pedidos.get(nombre)
  if (hay) return hay
  const p = bajar(nombre)
  pedidos.set(nombre, p)
  p.catch(e => {
    registrarError('anim', `${nombre}.json: ${mensajeDe(e)}`)
    if (!(e instanceof Ausente)) pedidos.delete(nombre)
  })
  return p
}
