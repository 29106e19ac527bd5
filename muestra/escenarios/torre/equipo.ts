// The two launchers, one on each upper storey: a missile that is steered through the gallery's doors, and one that
// finds those who hold the archive by itself.
import { cosa } from '../../mundo/cosas'
import type { Aporte } from '../aporte'
import { LUGARES } from './nombres'

export const equipo: Aporte = {
  nombre: 'equipo',
  mundo: e => {
    const [galeria, archivo] = LUGARES.equipo
    cosa(e, 'teledirigido', galeria)
    cosa(e, 'buscador', archivo)
  },
}
