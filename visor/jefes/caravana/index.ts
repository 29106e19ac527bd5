// The truck road: a chase between the tower and the valley.
import type { ModuloJefes } from '../registro'
import { Caravana } from './caravana'

export const CARAVANA = { tipos: { CARAVANA: Caravana } } satisfies ModuloJefes
