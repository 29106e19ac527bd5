// Two searchlights. From the bank one sees both go round: the eastern one over the yard before the sheds, the western
// one over the road to the pump house. Neither reaches the canal, the sheds or the great pipe.
import { torre } from '../../mundo/vigilancia'
import type { Aporte } from '../aporte'
import { SALINA } from './nombres'

export const sensores: Aporte = {
  nombre: 'sensores',
  mundo: e => {
    torre(e, SALINA.reflectorOeste, -20, -21.4, { rumbo: 600, barrido: 380, baja: 430, limites: [400, 600] })
    torre(e, SALINA.reflectorEste, 27, 21.6, { rumbo: 2960, barrido: 190, baja: 430, limites: [400, 600] })
  },
}
