// A save point in the middle of a stage.
import { LV, VAR } from '../../visor/partida/constantes'
import { type Libreto, op } from '../guion/libreto'
import { mm } from '../mundo/bloques'
import { ALTO_CONTROL } from '../mundo/escenario'
import { palabraL } from './recuerdos'

/** Saves the game: after a death he stands there, by his feet in metres, and looks that way. */
export function guardarEn(l: Libreto, [x, y, z]: readonly [number, number, number], rumbo: number): void {
  for (const [i, v] of [x, y + ALTO_CONTROL, z].entries()) l.poner(palabraL(LV.PlayerPosX + i), mm(v))
  l.poner({ var: VAR.rumbo }, rumbo)
  l.orden('varsave', op('a'))
}
