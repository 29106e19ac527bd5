// The foreman's door opens for whoever has come up to the archive. Odrel's own story will take the place of this file.
import type { Aporte } from '../aporte'
import { TORRE } from './nombres'

export const puertaCima: Aporte = {
  nombre: 'puertaCima',
  guion: l => l.alEntrar(TORRE.zonas.archivo, () => l.abrir(TORRE.puertas.cima)),
}
