// Lettered options of level actors, as the rules read them.
import type { Opciones } from '../comun/tipos_nivel'

/** The numbers of an option; null when it is missing or doesn't begin with one. */
export function numeros(opts: Opciones | undefined, letra: string): number[] | null {
  const lista = opts?.[letra]
  if (!Array.isArray(lista) || typeof lista[0] !== 'number') return null
  return lista.map(v => (typeof v === 'number' ? v : 0))
}

export const numero = (opts: Opciones | undefined, letra: string, porDefecto: number): number =>
  numeros(opts, letra)?.[0] ?? porDefecto
