// Whoever has come up to the archive doesn't climb again: after a death he stands on the pipes before its hatch, where
// nobody patrols, and keeps the ledger if he had it.
import { strcode } from '../../../visor/comun/hash'
import { LV } from '../../../visor/partida/constantes'
import { no } from '../../guion/libreto'
import { RUMBO } from '../../mundo/escenario'
import { guardarEn } from '../../partida/punto'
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
          l.poner(palabraL(LV.SaveMap), strcode(TORRE.mapas[2]))
          guardarEn(l, AFUERA, RUMBO.este)
        }),
      ),
    )
  },
}
