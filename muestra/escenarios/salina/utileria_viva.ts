// What a stray shot finds in the yard: drums of solvent behind the southern shed, the store's window and a chair
// behind it, and a lamp whose contact has been loose for years.
import { encender, lampara, silla, tambor, vidrio } from '../../mundo/vivos'
import type { Aporte } from '../aporte'
import { SALINA } from './nombres'

const TAMBORES = ['SALINA_TAMBOR1', 'SALINA_TAMBOR2', 'SALINA_TAMBOR3'] as const
const VENTANA = 'SALINA_VENTANA'
const FLOJA = 'SALINA_LUZ_FLOJA'

export const utileriaViva: Aporte = {
  nombre: 'utileria_viva',
  mundo: e => {
    // Under the lit window, where the yard's guard comes by.
    TAMBORES.forEach((nombre, i) => {
      tambor(e, nombre, [18.3 + 1.35 * i, 0, 16.35], [1.3 * (i - 1), 9.5 + i, 0.3])
    })
    // Higher than anybody climbs.
    const [x0, x1] = [19.3, 21.1]
    e.hueco(x0, x1, 1.6, 2.6, 9, 9.2)
    vidrio(e, VENTANA, [x0, 1.6, 9.1], [x1, 1.6, 9.1], 1)
    silla(e, 'SALINA_SILLA', [19.9, 0.9, 11.6], 700)
    lampara(e, FLOJA, [19, 2.9, -0.8], 'sur', {
      ancho: 2.2,
      foto: 'halo',
      color: [120, 74, 28],
      programas: {
        a: [
          ['halo', 70],
          ['halo_debil', 1],
          ['halo', 3],
          [null, 1],
          ['halo_debil', 2],
          ['halo', 38],
          [null, 2],
          ['halo', 1],
          [null, 1],
        ],
      },
    })
  },
  guion: l => {
    encender(l, FLOJA, { programa: 'a' })
    // Whoever keeps the road comes to see what burns, and has the yard in his round from then on.
    for (const t of TAMBORES) l.alRomper(t, () => l.ronda(SALINA.guardias.camino, SALINA.guardias.patio))
  },
}
