// What the player has reached in the rooms: records, how far the menu is open, and the missions that he has cleared.
import { guardarDuradero } from '../comun/duradero'
import { listaDe, mapaDe, numero } from '../comun/leer'
import { leerJson } from '../comun/preferencias'
import { leerMarca, type Marca } from './reglas'

export const CLAVE = {
  records: 'qvr_vr_records',
  progreso: 'qvr_vr_progreso',
  todo: 'qvr_vr_todo',
  superadas: 'qvr_vr_disco_superadas',
} as const

/** Beaten by every time. */
export const SIN_MARCA: Marca = { t: 99_999, def: true }

export const leerRecords = (): Map<string, Marca> => mapaDe(leerJson(CLAVE.records), leerMarca)
export const leerProgreso = (): number => numero(leerJson(CLAVE.progreso), 0, 0, 1000)
export const leerTodo = (): boolean => leerJson(CLAVE.todo) === true
export const leerSuperadas = (): string[] =>
  listaDe(leerJson(CLAVE.superadas), k => (typeof k === 'string' ? k : null))

/** A full disk is no reason to stop: what is in memory counts. */
export function guardarLS(clave: string, v: unknown): void {
  guardarDuradero(clave, JSON.stringify(v instanceof Map ? Object.fromEntries(v) : v))
}
