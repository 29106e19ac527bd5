// Reads the pack's JSON files. Their content is of any form: `leer.ts` has the readers for it.
import { mensajeDe, registrarError } from './registro'

/** The pack has no such file. Any other failure may pass: the file can be asked for again. */
export class Ausente extends Error {}

/** Reads a file below `base`. Throws when it can't be had, `Ausente` when there is none. */
export async function traerArchivo(ruta: string, base = 'assets/'): Promise<unknown> {
  const r = await fetch(`${base}${ruta}`)
  if (r.status === 404) throw new Ausente('not in the pack')
  if (!r.ok) throw new Error(`answer ${r.status}`)
  return r.json()
}

/** The same for a file that one can do without: null when it can't be had, which the log then says. */
export async function leerArchivo(ruta: string): Promise<unknown> {
  try {
    return await traerArchivo(ruta)
  } catch (e) {
    registrarError('carga', `${ruta}: ${mensajeDe(e)}`)
    return null
  }
}
