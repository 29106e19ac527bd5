// The mode's files in the pack. Most of them are extras that one can do without.
import type { Cendral } from './cendral'

/** Rejects when the file can't be had. */
export async function traer(c: Cendral, ruta: string): Promise<unknown> {
  const r = await fetch(c.base + ruta)
  if (!r.ok) throw new Error(`${ruta}: answer ${r.status}`)
  return r.json()
}

export const traerSi = (c: Cendral, ruta: string): Promise<unknown> => traer(c, ruta).catch(() => null)
