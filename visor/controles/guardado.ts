// Stored records may hold anything: these answer a record whose members can be looked at one by one.
import { leerJson } from '../comun/preferencias'

export const registro = (v: unknown): Record<string, unknown> =>
  v !== null && typeof v === 'object' ? { ...v } : {}

export const leerRegistro = (clave: string): Record<string, unknown> => registro(leerJson(clave))
