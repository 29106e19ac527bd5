// Whoever has come up to the archive doesn't climb again: after a death he stands on the pipes before its hatch, where
// nobody patrols, and keeps the ledger if he had it.
import { strcode } from '../../../visor/comun/hash'
import { LV, VAR } from '../../../visor/partida/constantes'
import { no, op } from '../../guion/libreto'
import { mm } from '../../mundo/bloques'
import { ALTO_CONTROL, RUMBO } from '../../mundo/escenario'
import { palabraL } from '../../partida/recuerdos'
import type { Aporte } from '../aporte'
import { TORRE } from './nombres'

/** On the last treads, with the lamp over the hatch before him. The height counts from the archive's own floor. */
const AFUERA = [5.2, -0.4, -9.5] as const

export const punto: Aporte = {
  nombre: 'punto',
  guion: l => {
    const arriba = l.bandera('arriba')
    l.alEntrar(TORRE.zonas.archivo, () =>
      // After the fight he comes from above, and the record of that is right.
      l.si(no(l.bandera('cima.odrel.odrelVencido')), () =>
        l.si(no(arriba), () => {
          l.poner(arriba, 1)
          const [x, y, z] = AFUERA
          for (const [i, v] of [x, y + ALTO_CONTROL, z].entries()) l.poner(palabraL(LV.PlayerPosX + i), mm(v))
          l.poner(palabraL(LV.SaveMap), strcode(TORRE.mapas[2]))
          l.poner({ var: VAR.rumbo }, RUMBO.este)
          l.orden('varsave', op('a'))
        }),
      ),
    )
  },
}
