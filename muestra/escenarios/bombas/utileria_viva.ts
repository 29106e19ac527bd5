// The control room as an office: screens, papers, a chair. And lamps beside the lift that say whether it comes.
import { PALABRA } from '../../../visor/comun/palabras'
import { encender, lampara, monitor, papeles, silla } from '../../mundo/vivos'
import type { Aporte } from '../aporte'
import { BOMBAS, FOSO } from './nombres'

const ARRIBA = 'BOMBAS_LUZ_ARRIBA'
const ABAJO = 'BOMBAS_LUZ_ABAJO'

export const utileriaViva: Aporte = {
  nombre: 'utileria_viva',
  mundo: e => {
    for (const [i, z] of [-6, -5.45].entries()) monitor(e, `BOMBAS_PANTALLA${i + 1}`, [11.45, 0.9, z], 'este')
    papeles(e, 'BOMBAS_PAPELES', [11.5, 0.9, -4.6])
    silla(e, 'BOMBAS_SILLA', [12.45, 0, -6.1], 3072)
    const pasos = (foto: 'sube' | 'baja') =>
      [
        [foto, 9],
        ['apagada', 5],
      ] as const
    // On the posts of the lift, towards whoever waits for it.
    for (const [nombre, y, foto] of [
      [ARRIBA, 1.55, 'aqui'],
      [ABAJO, FOSO + 1.55, 'apagada'],
    ] as const) {
      e.malla.caja('acero_azul', 7.3, 7.42, y - 0.2, y + 0.2, 1.02, 1.42)
      lampara(e, nombre, [7.43, y, 1.22], 'este', {
        ancho: 0.36,
        foto,
        programas: { s: pasos('sube'), b: pasos('baja') },
      })
    }
  },
  guion: l => {
    const va = (estado: number, programa: 's' | 'b') =>
      l.alMoverse(BOMBAS.ascensor, estado, () => {
        for (const luz of [ARRIBA, ABAJO]) encender(l, luz, { programa })
      })
    const llega = (estado: number, aqui: string, alla: string) =>
      l.alMoverse(BOMBAS.ascensor, estado, () => {
        encender(l, aqui, { foto: 'aqui' })
        encender(l, alla, { foto: 'apagada' })
      })
    va(PALABRA.SALE_ARRIBA, 's')
    va(PALABRA.SALE_ABAJO, 'b')
    llega(PALABRA.LLEGA_ARRIBA, ARRIBA, ABAJO)
    llega(PALABRA.LLEGA_ABAJO, ABAJO, ARRIBA)
  },
}
