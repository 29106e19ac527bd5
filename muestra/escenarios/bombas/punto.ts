// Whoever has crossed the electrified floor doesn't cross it again: after a death he stands before the lever that stops
// the pumps, behind the shutter.
import { no } from '../../guion/libreto'
import { RUMBO } from '../../mundo/escenario'
import { guardarEn } from '../../partida/punto'
import type { Aporte } from '../aporte'
import { FOSO } from './nombres'

/** His feet. */
export const AQUI = [20.4, FOSO, 1] as const

export const punto: Aporte = {
  nombre: 'punto',
  guion: l => {
    const cruzado = l.bandera('cruzado')
    const zona = l.lugar('BOM_PUNTO', 18.8, 24, FOSO, FOSO + 2, -2, 4)
    l.alEntrar(zona, () =>
      l.si(no(cruzado), () => {
        l.poner(cruzado, 1)
        guardarEn(l, AQUI, RUMBO.este)
      }),
    )
  },
}
