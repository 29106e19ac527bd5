// The wind over the works: salt that creeps along the dykes, and haze round the lamps where it hangs in the air.
import type { Escenario } from '../../mundo/escenario'
import { brillos, rumor } from '../../mundo/vivos'
import { PASOS_SUELO, SONIDO } from '../../sonido/nombres'
import { textura } from '../../texturas'
import type { Aporte } from '../aporte'
import { ESCALERA } from './nombres'

const SAL = 'SALINA_SAL_VUELA'

export const vida: Aporte = {
  nombre: 'vida',
  mundo,
}

function mundo(e: Escenario): void {
  // Along the dykes from north to south, a hand above them.
  for (const [x0, x1, z0, z1] of [
    [-9, -5, -9, 22],
    [-24.2, -21.6, -9, 19],
    [8.4, 10.6, -9, 19],
  ] as const)
    for (const [i, y] of [0.06, 0.14].entries())
      e.malla.plano('polvo_sal', [x0 + i * 0.7, y, z1], [x1 - x0 - i * 1.2, 0, 0], [0, 0, z0 - z1], {
        luz: [1, 1, 1],
        paso: 8,
      })
  e.actor('TEXSCROLL', SAL, [0, 0, 0], {
    opts: { t: [Number.parseInt(textura('polvo_sal').id, 16)], n: [1], s: [3] },
  })
  rumor(e, 'SALINA_VIENTO1', [-7, 1, -2], SONIDO.rafagaViento, 260, 30)
  rumor(e, 'SALINA_VIENTO2', [-23, 1, 8], SONIDO.rafagaViento, 331, 30)
  brillos(e, 'SALINA_BRILLOS', [0.6, 3.1, -17.1], [6.4, 3.1, -17.1], [-5.9, 4.5, 7.7], [-12.6, 4.5, -10.7])
  // Rungs under his boots, up and down.
  for (const [i, m] of [106, 107].entries())
    e.actor('MOTIONSE', `SALINA_PELDAÑOS${i + 1}`, [ESCALERA.x, 0, ESCALERA.z], {
      opts: {
        m: [m],
        n: [6],
        s: [10, 25, 40, 55, 70, 85].flatMap((c, k) => [c, PASOS_SUELO.metal[k % 2 ? 1 : 0]]),
      },
    })
}
