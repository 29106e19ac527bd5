// The guard post's screens, a lamp that says what the cold store's door thinks of a card, and solvent where it
// doesn't belong.
import { lampara, monitor, papeles, silla, tambor } from '../../mundo/vivos'
import type { Aporte } from '../aporte'
import { LUGARES, LUZ_FRIA } from './nombres'

export const utileriaViva: Aporte = {
  nombre: 'utileria_viva',
  mundo: e => {
    LUGARES.monitores.forEach((p, i) => {
      monitor(e, `VIVERO_PANTALLA${i + 1}`, [...p], 'sur')
    })
    papeles(e, 'VIVERO_PAPELES', [-10.15, 0.8, -9])
    silla(e, 'VIVERO_SILLA', [-10.1, 0, -8.25], 2000)
    // Seen from the porch, through the glass; the eastern guard walks by.
    for (const [i, x] of [5.5, 6.8].entries())
      tambor(e, `VIVERO_TAMBOR${i + 1}`, [x, 0, 13.3], [i - 0.5, 7.5, -0.3])
    lampara(e, LUZ_FRIA, [-10.96, 1.45, -1.85], 'este', {
      ancho: 0.32,
      foto: 'no',
      color: [255, 255, 255],
      programas: {
        a: [['pase', 30]],
        c: [['no', 30]],
        n: [
          ['apagada', 5],
          ['no', 5],
          ['apagada', 5],
          ['no', 5],
          ['apagada', 5],
          ['no', 300],
        ],
      },
    })
  },
}
