// Our own encounters: one row each. What a row may hold stands in `registro.ts`.

import { CARAVANA } from './caravana'
import { Countdown2 } from './cuenta_atras'
import { ODREL } from './odrel'
import type { ModuloJefes } from './registro'

export const MODULOS: readonly ModuloJefes[] = [{ delGuion: { COUNTDOWN2: Countdown2 } }, ODREL, CARAVANA]
