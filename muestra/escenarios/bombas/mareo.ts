// Whoever breathes the gas sees what he has just seen sink away into the middle of the picture.
import { strcode } from '../../../visor/comun/hash'
import { MENSAJE } from '../../guion/libreto'
import type { Aporte } from '../aporte'
import { BOMBAS } from './nombres'

const MAREO = 'BOMBAS_MAREO'
/** The script's blur over the whole screen, with the last picture a little smaller each time. */
const SE_HUNDE = 1

export const mareo: Aporte = {
  nombre: 'mareo',
  guion: l => {
    const { gas } = BOMBAS.zonas
    l.alEntrar(gas, () => l.crear('BLUR', MAREO, { opt: 'd', v: [SE_HUNDE] }))
    l.alSalir(gas, () => l.orden('mesg', { id: strcode(MAREO) }, { id: MENSAJE.KILL }))
  },
}
