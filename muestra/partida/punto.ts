// A save point in the middle of a stage.
import { LV, VAR } from '../../visor/partida/constantes'
import { type Libreto, op } from '../guion/libreto'
import { mm } from '../mundo/bloques'
import { ALTO_CONTROL } from '../mundo/escenario'
import { palabraL } from './recuerdos'

/** Saves the game: after a death he stands there, by his feet in metres, looks that way, and is well again. */
export function guardarEn(l: Libreto, [x, y, z]: readonly [number, number, number], rumbo: number): void {
  const mira = { var: VAR.rumbo }
  for (const [i, v] of [x, y + ALTO_CONTROL, z].entries()) l.poner(palabraL(LV.PlayerPosX + i), mm(v))
  l.poner(mira, rumbo)
  l.orden('varsave', op('a'))
  // Only the record says so: nobody is healed by walking past.
  const vida = palabraL(LV.Vitality)
  l.poner(mira, vida)
  l.poner(vida, palabraL(LV.VitalityMax))
  l.orden('varsave', vida)
  l.poner(vida, mira)
  l.poner(mira, rumbo)
}
