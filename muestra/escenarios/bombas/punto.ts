// Whoever has crossed the electrified floor doesn't cross it again: after a death he stands before the lever that stops
// the pumps, behind the shutter.
import { LV, VAR } from '../../../visor/partida/constantes'
import { no, op } from '../../guion/libreto'
import { mm } from '../../mundo/bloques'
import { ALTO_CONTROL, RUMBO } from '../../mundo/escenario'
import { palabraL } from '../../partida/recuerdos'
import type { Aporte } from '../aporte'
import { FOSO } from './nombres'

/** His feet. */
const AQUI = [20.4, FOSO, 1] as const

export const punto: Aporte = {
  nombre: 'punto',
  guion: l => {
    const cruzado = l.bandera('cruzado')
    const zona = l.lugar('BOM_PUNTO', [
      [18.8, 24],
      [FOSO, FOSO + 2],
      [-2, 4],
    ])
    l.alEntrar(zona, () =>
      l.si(no(cruzado), () => {
        l.poner(cruzado, 1)
        const [x, y, z] = AQUI
        for (const [i, v] of [x, y + ALTO_CONTROL, z].entries()) l.poner(palabraL(LV.PlayerPosX + i), mm(v))
        l.poner({ var: VAR.rumbo }, RUMBO.este)
        l.orden('varsave', op('a'))
      }),
    )
  },
}
