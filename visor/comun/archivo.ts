// Reads the pack's JSON files. Their content is of any form: `leer.ts` has the readers for it.
import { mensajeDe, registrarError } from './registro'

/** The pack has no such file. Any other failure may pass: the file can be asked for again. */
export class Ausente extends Error {}

/** The way to the pack is cut: the file is whole, and comes once there is a network again. */
export class NoLlega extends Error {}

/** What an answer means that brings no file. */
export const malaRespuesta = (
  estado: number,
  texto = estado === 404 ? 'not in the pack' : `answer ${estado}`,
): Error => (estado === 404 ? new Ausente(texto) : new NoLlega(texto))

/**
 * Fetches something and reads the answer. One that never comes, or breaks off, is a `NoLlega`. `dice`: what the error
 * says of an answer that brings no file.
 */
export async function pedir<T>(
  url: string,
  leer: (r: Response) => Promise<T>,
  dice?: (estado: number) => string,
): Promise<T> {
  try {
    const r = await fetch(url)
    if (!r.ok) throw malaRespuesta(r.status, dice?.(r.status))
    return await leer(r)
  } catch (e) {
    // Broken data makes other errors.
    throw e instanceof TypeError ? new NoLlega(e.message) : e
  }
}

/** Reads a file below `base`. Throws when it can't be had, `Ausente` when there is none. */
export const traerArchivo = (ruta: string, base = 'assets/'): Promise<unknown> =>
  pedir(`${base}${ruta}`, r => r.json())

/** For a file that one needs: null, and a line in the log, only when the pack has none that is whole. */
export async function leerNecesario(ruta: string): Promise<unknown> {
  try {
    return await traerArchivo(ruta)
  } catch (e) {
    if (e instanceof NoLlega) throw e
    return sinArchivo(ruta, e)
  }
}

/** For a file that one can do without: null when it can't be had, which the log then says. */
export const leerArchivo = (ruta: string): Promise<unknown> =>
  traerArchivo(ruta).catch((e: unknown) => sinArchivo(ruta, e))

function sinArchivo(ruta: string, e: unknown): null {
  registrarError('carga', `${ruta}: ${mensajeDe(e)}`)
  return null
}
