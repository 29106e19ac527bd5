// What one sees through the roof: the night, and the water tower to which all this leads.

import { noche, tanqueDeAgua } from '../../mundo/cielo'
import type { Escenario } from '../../mundo/escenario'
import { nubes } from '../../mundo/nubes'
import type { Aporte } from '../aporte'

export const aire: Aporte = {
  nombre: 'aire',
  mundo: e => {
    noche(e, [0, 0], 0)
    nubes(e)
    torreCercana(e)
  },
}

/** Sixty metres away, and so high that it stands over the wall: one window is lit up there. */
function torreCercana(e: Escenario): void {
  const [x, y, z] = [0, 17.6, -62]
  const luz = [0.34, 0.42, 0.66] as const
  const r = 8.8
  e.lejos.caja('ladrillo', x - r, x + r, -1, y, z - r, z + r, { caras: 'xXZ', paso: 9, luz })
  tanqueDeAgua(e, [x, y, z], luz)
  e.lejos.caja('ventana_luz', x + 1.4, x + 3, y + 3.4, y + 5, z + 10.7, z + 11, {
    caras: 'Z',
    entera: true,
    luz: [1.6, 1.5, 1.3],
  })
  const luzRoja = { lados: 6, tapas: 'foco_rojo', luz: [2, 2, 2] } as const
  e.lejos.tubo('foco_rojo', [x, y + 12, z], [x, y + 12.9, z], 0.5, luzRoja)
}
