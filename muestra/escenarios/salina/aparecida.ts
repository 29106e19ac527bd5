// On the brine east of the crossing somebody stands whom only a photograph shows.
import type { Punto3 } from '../../../visor/comun/tipos_nivel'
import { OCULTAS } from '../../extras'
import { op } from '../../guion/libreto'
import type { Aporte } from '../aporte'

/** Her heart, in mm. */
const ELLA: Punto3 = [2000, 1100, -3000]

export const aparecida: Aporte = {
  nombre: 'aparecida',
  guion(l) {
    // From the dykes round her pond.
    const orilla = l.lugar('sal_orilla', -9.6, 11, -0.5, 2.5, -14, 8)
    l.alEntrar(orilla, () => l.orden('func', op('p', OCULTAS.aparecida, ...ELLA)))
    l.alSalir(orilla, () => l.orden('func', op('p', 0, ...ELLA)))
  },
}
