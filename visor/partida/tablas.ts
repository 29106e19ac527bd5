// What the pack tells a campaign about itself: names of its areas, ranks at its end, flags of the briefing.
import { Ausente, traerArchivo } from '../comun/archivo'
import { entero, lista, listaDe, mapaDe, registro, texto } from '../comun/leer'
import { mensajeDe, registrarError } from '../comun/registro'
import { type Frase, leerFrase } from '../idioma'

/** Holds when no value lies beyond its limit. */
export interface ReglaRango {
  /** First of the group's four names. */
  grupo: number
  max: ReadonlyMap<string, number>
  min: ReadonlyMap<string, number>
}

export const SIN_LUGAR = 'NO PLACE'

/** By area index, which begins at 1. */
export const AREAS: string[] = []
/** Groups of four names: easy, normal, hard, extreme. */
export const RANGOS: Frase[] = []
/** The first that holds counts. */
export const REGLAS_RANGO: ReglaRango[] = []
/** Names of the flags that say what the briefing screen has shown. */
export const VARS_BRIEFING = { l: '', z: '', f: [] as string[] }
const FLAGS_BRIEFING = 16

export const nombreArea = (idx: number): string => AREAS[idx - 1] || SIN_LUGAR

const SIN_NOMBRE: Frase = { en: '', es: '' }

const limites = (v: unknown) => mapaDe(v, n => entero(n, 0, 0))

export function leerTablas(v: unknown): void {
  const t = registro(v)
  const nombres = (x: unknown) => listaDe(x, n => texto(n))
  AREAS.splice(0, AREAS.length, ...nombres(t.areas))
  RANGOS.splice(0, RANGOS.length, ...lista(t.rangos).map(n => leerFrase(n) ?? SIN_NOMBRE))
  const reglas = lista(t.reglas)
    .map(registro)
    .map(r => ({ grupo: entero(r.grupo, 0, 0), max: limites(r.max), min: limites(r.min) }))
  REGLAS_RANGO.splice(0, REGLAS_RANGO.length, ...reglas)
  const b = registro(t.briefing)
  Object.assign(VARS_BRIEFING, { l: texto(b.l), z: texto(b.z), f: nombres(b.f).slice(0, FLAGS_BRIEFING) })
}

/** A pack may do without them. */
export async function cargarTablas(): Promise<void> {
  try {
    leerTablas(await traerArchivo('partida/tablas.json'))
  } catch (e) {
    if (!(e instanceof Ausente)) registrarError('partida', `partida/tablas.json: ${mensajeDe(e)}`)
  }
}
