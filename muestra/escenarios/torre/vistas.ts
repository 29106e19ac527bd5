// The views from above. They stay within the walls and below the ceiling: the next storey lies over it. In the lift's
// cage the tower's own camera looks straight down, or one would see the wire and not the player.
import type { Aporte } from '../aporte'
import { ALTO, TORRE } from './nombres'

/** Height of the control point at which the player changes storeys, on his way up the stairs. */
const cambio = (piso: number) => (piso - 0.5) * ALTO
const NINGUNA = 0xffff
/** No further south than this it looks, or at the southern wall one would see one's own cap and not the room. */
const SUR = 6.5
/** A little less where the way in lies: the ends of its door posts would stand in the picture. */
const SUR_PUERTA = 6.28

export const vistas: Aporte = {
  nombre: 'vistas',
  mundo: e => {
    const y = [-1, 5.2] as const
    e.vista({
      inclinacion: 430,
      distancia: 6.4,
      ojo: { x: [-8.6, 8.6], y, z: [-8.6, 8.6] },
      mira: { x: [-8.6, 8.6], z: [-8.6, SUR_PUERTA] },
    })
    e.vista(
      { inclinacion: 430, distancia: 5.6, ojo: { y, z: [8.9, 14.3] }, cambio: 'rapido' },
      'entrada',
      [-1.2, 1.2, 0, 2, 8.2, 13.8],
    )
    e.vista(
      { inclinacion: 620, distancia: 7, ojo: { x: [-13, -8.9], z: [-6.3, 8.9] }, cambio: 'corte' },
      'patio',
      [-13, -8.8, 0, 2, -6.4, 9],
    )
    // Up the first flight it comes after him.
    e.vista({ inclinacion: 580, distancia: 6.5, cambio: 'rapido' }, 'escalera', [
      -13,
      -8.8,
      2,
      3 * ALTO,
      -13,
      9,
    ])
    // Along the second one a wall stands where it would: it looks out of that, a little sideways.
    e.vista(
      {
        inclinacion: 700,
        rumbo: 1792,
        distancia: 4.2,
        ojo: { x: [-8.75, 13], z: [-13, -8.05] },
        cambio: 'corte',
      },
      'afuera',
      [-9.4, 13, 2, 3 * ALTO, -13, -8.8],
    )
    // Their heights count from their own floor.
    for (const [piso, nombre, techo] of [
      [1, 'galeria', 5.2],
      [2, 'archivo', 4.8],
    ] as const)
      e.vista(
        {
          inclinacion: 430,
          distancia: 6.4,
          ojo: { x: [-8.6, 8.6], y: [-1, techo], z: [-8.6, 8.6] },
          mira: { x: [-8.6, 8.6], z: [-8.6, SUR] },
        },
        nombre,
        [-8.8, 8.8, cambio(piso), cambio(piso + 1) + (piso - 1) * ALTO, -8.8, 8.8],
      )
    // Over the partitions of the soldiers' room.
    e.vista(
      { inclinacion: 780, distancia: 5.4, ojo: { y: [-1, 5.2], z: [-8, 8] }, cambio: 'rapido' },
      'cuartel',
      [-3.9, 4.7, ALTO, ALTO + 2.4, -8, -3.7],
    )
  },
  guion: l => {
    const { torre, zonas } = TORRE
    l.mensaje(torre, 'CAMARA', NINGUNA)
    l.alEntrar(zonas.plataforma, () => l.mensaje(torre, 'CAMARA', 0))
    l.alSalir(zonas.plataforma, () => l.mensaje(torre, 'CAMARA', NINGUNA))
  },
}
