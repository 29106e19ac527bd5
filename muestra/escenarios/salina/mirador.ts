// From the bank one sees the water tower on the horizon, and that one of its windows is lit.
import { mirador as mirada } from '../../mundo/mirada'
import type { Aporte } from '../aporte'

export const mirador: Aporte = mirada({
  nombre: 'sal_ventana',
  // Behind the parapet, where the sandbags are.
  desde: [
    [-9, -4],
    [1, 3],
    [22.8, 26.4],
  ],
  que: [-103, 17.9, -61.7],
  ventana: [22, 22],
  voz: 9201,
  dice: {
    en: 'One window is lit up there. Odrel never could sleep. I left my tea here once.',
    es: 'Arriba hay una ventana encendida. Odrel nunca supo dormir. Aquí dejé una vez mi té.',
  },
  halla: { cosa: 'racion', en: [-6.2, 1, 25.4] },
})
