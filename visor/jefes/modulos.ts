// Our own encounters: one row each. What a row may hold stands in `registro.ts`.

import { CARAVANA } from './caravana'
import { Crecida } from './crecida'
import { Countdown2 } from './cuenta_atras'
import { ODREL } from './odrel'
import type { ModuloJefes } from './registro'

const PROPIOS = [
  { delGuion: { COUNTDOWN2: Countdown2 } },
  { tipos: { CRECIDA: Crecida } },
  ODREL,
  CARAVANA,
] satisfies ModuloJefes[]
export const MODULOS: readonly ModuloJefes[] = PROPIOS

type Modulo = (typeof PROPIOS)[number]
type Claves<M, Lista extends string> = M extends Record<Lista, infer Filas> ? keyof Filas : never
/** Their actor types. */
export type TipoJefe = Claves<Modulo, 'tipos'> | Claves<Modulo, 'delGuion'>
