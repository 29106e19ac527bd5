// From the bank one sees the water tower on the horizon, and that one of its windows is lit.
import { mirador as mirada } from '../../mundo/mirada'
import type { Aporte } from '../aporte'

export const mirador: Aporte = mirada({
  nombre: 'sal_ventana',
  // Behind the parapet, where the sandbags are.
  desde: [-9, -4, 1, 3, 22.8, 26.4],
  que: [-103, 17.9, -61.7],
  ventana: [22, 22],
  voz: 9201,
  dice: {
    en: 'A light in the tower. Odrel never could sleep. My supper should still be here.',
    es: 'Hay luz en la torre. Odrel nunca pudo dormir. Mi cena tiene que seguir por aquí.',
  },
  halla: { cosa: 'racion', en: [-6.2, 1, 25.4] },
})
