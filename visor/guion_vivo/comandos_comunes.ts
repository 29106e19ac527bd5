// What several commands read from their arguments.
import { type Cuerpo, entero, type Orden, primerBloque, procDe, type Valor } from '../vocast_zsl'
import type { GuionVivo } from './guion_vivo'

/** The first three values as whole numbers. */
export const terna = (v: readonly Valor[]): [number, number, number] => [
  entero(v[0]),
  entero(v[1]),
  entero(v[2]),
]

/** Code named by the options `p` (a procedure) and `e` (a block or a procedure); `e` wins. */
export function cuerpoDe(
  g: GuionVivo,
  p: Orden['args'] | undefined,
  e: Orden['args'] | undefined,
  args: readonly Valor[],
): Cuerpo | null {
  const bloque = primerBloque(e)
  if (bloque) return { k: 'b', o: bloque }
  const proc = procDe(e?.[0]) ?? (p ? entero(g.v(p[0], args)) : undefined)
  return proc === undefined ? null : { k: 'proc', o: proc }
}
