// The view from above. The house has no roof for it, but the gallery hides the pit.
import type { Escenario } from '../../mundo/escenario'
import type { Aporte } from '../aporte'
import { FOSO } from './nombres'

export const vistas: Aporte = {
  nombre: 'vistas',
  mundo,
}

function mundo(e: Escenario): void {
  const abajo = [FOSO - 0.6, FOSO + 1.6] as const
  e.vista({ inclinacion: 720, distancia: 10 })
  // Under the gallery it looks in from below; the foot of the stairs is seen from above.
  e.vista(
    { inclinacion: 235, distancia: 5, ojo: { y: [-6, -0.4] }, cambio: 'rapido' },
    'foso',
    [-10, -7.3, ...abajo, -7, 7],
    [-5.7, 10, ...abajo, -7, 7],
    [-7.3, -5.7, ...abajo, 4.2, 7],
    [-7.3, -5.7, ...abajo, -7, -4.2],
    // The western doorways, from which one looks out first.
    [-11, -10, ...abajo, 4, 5.2],
    [-11, -10, ...abajo, -5.2, -4],
  )
  // Among the pumps it looks in from above; behind them it stands between them and the player.
  e.vista({ inclinacion: 620, distancia: 4.7, cambio: 'rapido' }, 'bombas', [-4.3, 4.5, ...abajo, -2, 1.6])
  e.vista({ inclinacion: 430, distancia: 5.9, ojo: { z: [-7, -1.8] }, cambio: 'rapido' }, 'tras', [
    -4.6,
    5.6,
    ...abajo,
    -7,
    -2,
  ])
  // Rooms lie over the electrified floor: it looks in from below theirs. It takes over where the pit ends: between the
  // two the view of the whole house would show the store upstairs. It never looks round the pit's corner.
  e.vista(
    { inclinacion: 300, distancia: 5.6, ojo: { x: [10.1, 18.3], y: [-6, -0.15] }, cambio: 'rapido' },
    'corriente',
    [10, 18.2, ...abajo, -1.4, 1.4],
  )
  // Over the wall of the entrance, and of the way out; and on the right side of the western one.
  e.vista({ inclinacion: 900, distancia: 10 }, 'umbral', [-2.4, 2.4, 0, 2, 6, 7.7])
  e.vista(
    { inclinacion: 720, distancia: 8, ojo: { z: [-14, -7.1] }, cambio: 'rapido' },
    'norte',
    [-1.4, 1.4, 0, 2, -14, -7.2],
  )
  // The mechanic's room lies over both: it looks in from below his.
  const oeste = { x: [-18, -10.05], y: [-6, -0.1] } as const
  e.vista({ inclinacion: 390, distancia: 4.7, ojo: oeste, cambio: 'rapido' }, 'oeste', [
    -17.2,
    -11,
    ...abajo,
    -7,
    7,
  ])
}
