// Moon, stars and clouds, and the rings that drops leave on the brine.
import { noche } from '../../mundo/cielo'
import type { Escenario } from '../../mundo/escenario'
import { goteo, nubes } from '../../mundo/nubes'
import type { Aporte } from '../aporte'

export const aire: Aporte = {
  nombre: 'aire',
  mundo,
}

function mundo(e: Escenario): void {
  noche(e, [0, 0], 2700)
  nubes(e)
  goteo(e, 'SALINA_ONDAS1', [-15, -0.15, 13.5], { cada: 1.7, ancho: 4.5 })
  goteo(e, 'SALINA_ONDAS2', [1.8, -0.15, -2.6], { cada: 1.9, ancho: 4.5 })
}
