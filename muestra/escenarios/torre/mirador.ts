// In the yard west of the tower the wall hides the works, and for once there is nothing to see but the moon.
import { mirador as mirada } from '../../mundo/mirada'
import type { Aporte } from '../aporte'

export const mirador: Aporte = mirada({
  nombre: 'tor_luna',
  desde: [-13, -9, 0, 2, 2, 9],
  que: [-103.9, 87.7, -60],
  voz: 9204,
  dice: {
    en: 'Same moon as on my first shift. And somebody forgot his lunch.',
    es: 'La misma luna de mi primer turno. Y alguien se olvidó el almuerzo.',
  },
  halla: { cosa: 'racion', en: [-12.2, 0, 8.2] },
})
