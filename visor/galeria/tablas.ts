// What the pack says about its own places, films and songs beyond their files: names, and what belongs where.

import {
  entero,
  esRegistro,
  lista,
  listaDe,
  mapaDe,
  nombreSeguro,
  numero,
  registro,
  rutaSegura,
  texto,
} from '../comun/leer'
import { mensajeDe, registrarError } from '../comun/registro'
import { idioma } from '../idioma'

/** Song files of the bonus disc, with the banks that they need. */
export interface MusicaDisco {
  nombre: string
  sgq: string
  bancos: string[]
  qtn: string | undefined
}

export interface Tablas {
  /** Names of places by stage, in story order. */
  lugares: ReadonlyMap<string, string>
  /** Films by id, in their order: the scene after which each is listed, and its place. */
  videos: ReadonlyMap<string, { tras: number | undefined; st: string | undefined }>
  disco: readonly MusicaDisco[]
  /** "file:song" to the stage whose instruments it needs, where that isn't the first one that has the file. */
  bancosDe: ReadonlyMap<string, string>
}

/** JSON of any form, or null: whatever is missing only makes a list shorter. */
export async function jsonDe(url: string): Promise<unknown> {
  try {
    const r = await fetch(url)
    if (r.ok) return await r.json()
    registrarError('galeria', `${url}: ${r.status}`)
  } catch (e) {
    registrarError('galeria', `${url}: ${mensajeDe(e)}`)
  }
  return null
}

function leerDisco(v: unknown): MusicaDisco | null {
  const m = registro(v)
  const sgq = nombreSeguro(m.sgq)
  if (!sgq) return null
  return {
    nombre: texto(m.nombre, sgq),
    sgq,
    bancos: listaDe(m.bancos, nombreSeguro),
    qtn: nombreSeguro(m.qtn),
  }
}

export async function leerTablas(base: string): Promise<Tablas> {
  const [indice, extra] = await Promise.all([
    jsonDe(`${base}niveles/indice.json`),
    jsonDe(`${base}extras/galeria.json`),
  ])
  const t = registro(extra)
  const lugares = new Map<string, string>()
  for (const v of lista(registro(indice).escenarios)) {
    const { id, nombre } = registro(v)
    if (typeof id === 'string') lugares.set(id, texto(nombre, id))
  }
  for (const [k, v] of mapaDe(t.lugares, n => texto(n) || null)) lugares.set(k, v)
  const videos = listaDe(t.videos, v => {
    const id = esRegistro(v) ? rutaSegura(v.id) : undefined
    if (!id || !esRegistro(v)) return null
    const tras = entero(v.tras, -1)
    return [id, { tras: tras < 0 ? undefined : tras, st: nombreSeguro(v.st) }] as const
  })
  return {
    lugares,
    videos: new Map(videos),
    disco: listaDe(t.disco, leerDisco),
    bancosDe: mapaDe(t.bancos_de, nombreSeguro),
  }
}

/** Name of a place in the player's language; a stage's second form is called like the first. */
export function lugarDe({ lugares }: Pick<Tablas, 'lugares'>, st: string | undefined): string {
  if (!st) return ''
  const nombreDe = (k: string) => idioma.lugar(k) ?? lugares.get(k)
  const nombre = nombreDe(st) ?? nombreDe(st.replace(/r$/, '')) ?? st
  return nombre.replace(/\s*\(cinem[aá]tica\)$/i, '')
}

/** Where a stage stands in the story; those that it doesn't know come last. */
export function ordenDe({ lugares }: Pick<Tablas, 'lugares'>): (st: string) => number {
  const orden = new Map([...lugares.keys()].map((k, i) => [k, i]))
  return st => orden.get(st) ?? orden.get(st.replace(/r$/, '')) ?? orden.size
}

/** Seconds of a scene or film; 0 where nothing is said. */
export const duracion = (v: unknown): number => numero(v, 0, 0, 86_400)
