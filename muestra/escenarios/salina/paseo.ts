// What the title shows while nobody plays: somebody comes over the bank, finds the binoculars, and takes a good look
// before he decides.
import { PAD } from '../../../visor/comun/equipo'
import { despacio, escribirPad } from '../../guion/pad'
import type { Aporte } from '../aporte'

/** The pack's index names it by its stage and this. */
export const PASEO = 'SAL_PASEO'

export const paseo: Aporte = {
  nombre: 'paseo',
  archivos: p =>
    escribirPad(p, 'salina', PASEO, [
      [0, 45],
      // Down the steps, where something yellow lies.
      [PAD.ARRIBA, 14],
      [PAD.ARRIBA | PAD.IZQ, 14],
      [PAD.ARRIBA, 16],
      [0, 24],
      [PAD.TRI, 20],
      ...despacio(PAD.TRI, PAD.IZQ, 4, 14),
      [PAD.TRI, 24],
      ...despacio(PAD.TRI, PAD.DER, 4, 30),
      [PAD.TRI, 30],
      [0, 18],
      // Along the wall, out of the lamps.
      [PAD.DER, 58],
      [0, 50],
      [PAD.START, 1],
    ]),
}
