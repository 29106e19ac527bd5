// What fails in a screen must not stop the others, and must be heard of. A screen is asked in every frame: the same
// failure is named once.
import { mensajeDe, registrarError } from '../comun/registro'

const nombrados = new Set<string>()
/** Texts that differ every time would go on for ever. */
const MAXIMO = 50

export function nombrarFallo(que: string, e: unknown): void {
  const texto = `${que}: ${mensajeDe(e)}`
  if (nombrados.has(texto) || nombrados.size >= MAXIMO) return
  nombrados.add(texto)
  registrarError('vr_paneles', texto)
}
