// In the creeper on the eastern wall a flower has opened that does so one night a year.
import type { Escenario } from '../../mundo/escenario'
import { mirador as mirada } from '../../mundo/mirada'
import { FRIO } from '../../mundo/utileria'
import type { Aporte } from '../aporte'

/**
 * The eastern wall stands at x 11, so the flower sits 0.14 short of it and everything drawn below
 * grows towards smaller x, into the room.
 */
const FLOR = [10.86, 2.5, 1.4] as const
const PETALOS = 9

export const mirador: Aporte = mirada(
  {
    nombre: 'viv_flor',
    desde: [8.4, 11, 0, 2, 3, 7],
    que: [...FLOR],
    ventana: [34, 30],
    voz: 9203,
    dice: {
      en: 'It flowers one night a year. Mirta always sleeps through it. She keeps her medicine underneath.',
      es: 'Florece una noche al año. Mirta siempre se la pierde. Debajo guarda sus gotas.',
    },
    halla: { cosa: 'calma', en: [10.4, 0, 0.8] },
  },
  dibujar,
)

function dibujar(e: Escenario): void {
  const [x, y, z] = FLOR
  for (let fila = 0; fila < 2; fila++)
    for (let i = 0; i < PETALOS; i++) {
      // Half a step more for the second row sets its petals in the gaps of the first: nine stand
      // 40 degrees apart, so that row is turned by 20.
      const a = ((i + fila / 2) / PETALOS) * Math.PI * 2
      const r = 0.3 - fila * 0.09
      // The inner row starts and ends further from the wall, its tips at x - 0.2 against x - 0.12,
      // so the shorter petals stand before the longer ones.
      e.malla.tubo(
        'sal',
        [x - 0.02 - fila * 0.05, y, z],
        [x - 0.12 - fila * 0.08, y + Math.sin(a) * r, z + Math.cos(a) * r],
        0.035,
        { lados: 4, rb: 0.008, luz: [1.5, 1.5, 1.7] },
      )
    }
  e.malla.tubo('foco_sodio', [x - 0.05, y, z], [x - 0.17, y, z], 0.035, { lados: 5, tapas: 'foco_sodio' })
  e.malla.tubo('hojas', [x, y - 1.4, z - 0.3], [x, y, z], 0.03, { lados: 4 })
  e.lampara({ p: [x - 0.5, y, z], color: FRIO, fuerza: 0.8, alcance: 3 })
}
