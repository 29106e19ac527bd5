// Small texts of the lists.
import { dosCifras } from '../comun/cifras'

/** For fonts without accents. */
export const sinTildes = (t: string): string =>
  t
    .normalize('NFD')
    .replace(/[\u0300-\u036f¡¿]/g, '')
    .normalize('NFC')

/** Minutes and seconds. */
export function mmss(segundos: number): string {
  const s = Math.round(segundos)
  return `${Math.floor(s / 60)}:${dosCifras(s % 60)}`
}

/** A caption in one line. */
export const primeraLinea = (t: string): string => t.replace(/\s+/g, ' ').trim()
