// Odrel, the foreman: the fight in the hall above the tower.
import type { ModuloJefes } from '../registro'
import { Odrel } from './odrel'

export const ODREL = { tipos: { ODREL: Odrel } } satisfies ModuloJefes
