// What a tower's file says: its sections, the models of its storeys, its lift.
import { esNumero, lista, numero, registro, rutaSegura } from '../comun/leer'
import type { Actor, ValorOpcion } from '../comun/tipos_nivel'

export const SECCIONES = 3
/** Levels of a section that may hold a piece. */
export const NIVELES = 16

export interface DatosAscensor {
  /** Model path below `assets/`. */
  modelo?: string
  /** Half sides of the floor, 100 mm short. */
  ux: number
  uz: number
  /** Picture of the panel, below `assets/`. */
  textura?: string
}

/** Lengths in mm. */
export interface DatosTorre {
  /** Ids of the maps, the lowest section first. */
  mapas: readonly number[]
  /** Number of the piece on level j of section s, at 16 × s + j. */
  tabla: readonly number[]
  /** Model paths by piece number (the file may have a list or an object), and by the hash of a piece that the actor
   * lists. */
  piezas: Readonly<Record<number, string | undefined>>
  modelos: Readonly<Record<string, string | undefined>>
  /** From section to section, from level to level, and of the lowest level in its section. */
  seccion: number
  paso: number
  base: number
  /** The player's control point above his feet: it decides in which section he is. */
  alturaOrvek: number
  umbralMenos: number
  /** Full names of trap boxes whose file has them cut short, by section:group:trigger. */
  trampasLargas: Readonly<Record<string, string | undefined>>
  ascensor: DatosAscensor | null
}

export function leerAscensor(v: unknown): DatosAscensor {
  const d = registro(v)
  return {
    modelo: rutaSegura(d.modelo),
    ux: numero(d.ux, 2437, 0),
    uz: numero(d.uz, 2000, 0),
    textura: rutaSegura(d.textura),
  }
}

/** Null when the file lacks what a tower can't do without. */
export function leerTorre(v: unknown): DatosTorre | null {
  const d = registro(v)
  const mapas = lista(d.mapas).filter(x => esNumero(x))
  const tabla = lista(d.tabla).map(x => numero(x, -1))
  const seccion = numero(d.seccion, 0, 0)
  if (mapas.length !== SECCIONES || tabla.length < SECCIONES * NIVELES || seccion === 0) return null
  const textos = (x: unknown) =>
    Object.entries(registro(x)).filter((e): e is [string, string] => typeof e[1] === 'string')
  return {
    mapas,
    tabla,
    piezas: Object.fromEntries(Object.entries(Object(d.piezas)).map(([k, r]) => [k, rutaSegura(r)])),
    modelos: Object.fromEntries(textos(d.modelos).map(([k, r]) => [k, rutaSegura(r)])),
    seccion,
    paso: numero(d.paso),
    base: numero(d.base),
    alturaOrvek: numero(d.altura_orvek),
    umbralMenos: numero(d.umbral_menos),
    trampasLargas: Object.fromEntries(textos(d.trampas_largas)),
    ascensor: d.ascensor === undefined ? null : leerAscensor(d.ascensor),
  }
}

// ---------------------------------------------------------------- options of the actors

/** A number, or the hash of a name. */
export const valorDe = (v: ValorOpcion | undefined): number | null =>
  typeof v === 'number' ? v : typeof v === 'object' && v && 'id' in v ? v.id : null

export const valores = (a: Actor, letra: string): number[] =>
  (a.opts[letra] ?? []).map(valorDe).filter(v => v !== null)

export const valor = (a: Actor, letra: string, si = 0): number => valores(a, letra)[0] ?? si

/** A procedure of the stage script, by its entry or its number; null for none. */
export function procDe(a: Actor, letra: string): number | null {
  const v = a.opts[letra]?.[0]
  const n = typeof v === 'object' && v && 'proc' in v ? v.proc : v
  return typeof n === 'number' && n !== 0 ? n : null
}
