// The foreman's door opens for whoever has come up to the archive, with the ledger or without it. After the fight
// there is only the way down.
import { no } from '../../guion/libreto'
import type { Aporte } from '../aporte'
import { TORRE } from './nombres'

export const puertaCima: Aporte = {
  nombre: 'puertaCima',
  guion: l =>
    l.alEntrar(TORRE.zonas.archivo, () =>
      l.si(no(l.bandera('cima.odrel.odrelVencido')), () => l.abrir(TORRE.puertas.cima)),
    ),
}
