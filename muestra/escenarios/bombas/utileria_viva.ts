// The control room as an office: screens, papers, a chair. And lamps beside the lift that say whether it comes.
import { PALABRA } from '../../../visor/comun/palabras'
import { no } from '../../guion/libreto'
import { encender, lampara, monitor, papeles, silla } from '../../mundo/vivos'
import type { NombreLampara } from '../../vivos/lamparas'
import type { Aporte } from '../aporte'
import { BOMBAS, FOSO } from './nombres'

/**
 * The two names tie both halves together: `mundo` hangs the lamps under them, and `guion` switches
 * the same lamps by them.
 */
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
      // A backing plate 0.4 square with its front at x 7.42; the lamp hangs at 7.43, just clear of
      // it, so that the two faces don't coincide.
      e.malla.caja('acero_azul', 7.3, 7.42, y - 0.2, y + 0.2, 1.02, 1.42)
      lampara(e, nombre, [7.43, y, 1.22], 'este', {
        ancho: 0.36,
        foto,
        programas: { s: pasos('sube'), b: pasos('baja') },
      })
    }
  },
  guion: l => {
    const arriba = l.bandera('foso.arriba')
    const parado = l.bandera('parado')
    l.poner(parado, 0)
    const mostrar = (enLoAlto: NombreLampara, enLoBajo: NombreLampara) => {
      encender(l, ARRIBA, { foto: enLoAlto })
      encender(l, ABAJO, { foto: enLoBajo })
    }
    /** Where it stands; in an alarm, that it won't come. */
    const quieto = l.escena(() =>
      l.si(
        parado,
        () => mostrar('no', 'no'),
        () =>
          l.si(
            arriba,
            () => mostrar('aqui', 'apagada'),
            () => mostrar('apagada', 'aqui'),
          ),
      ),
    )
    const marcha = l.bandera('marcha')
    // 1 between a departure and the next arrival; `para` reads it to leave the blinking alone.
    l.poner(marcha, 0)
    for (const [sale, llega, programa] of [
      [PALABRA.SALE_ARRIBA, PALABRA.LLEGA_ARRIBA, 's'],
      [PALABRA.SALE_ABAJO, PALABRA.LLEGA_ABAJO, 'b'],
    ] as const) {
      l.alMoverse(BOMBAS.ascensor, sale, () => {
        l.poner(marcha, 1)
        // Both lamps run the same program, so each floor sees which way it goes.
        for (const luz of [ARRIBA, ABAJO]) encender(l, luz, { programa })
      })
      // Redrawn from the flags, not from the direction, so an alarm raised during the ride shows
      // now.
      l.alMoverse(BOMBAS.ascensor, llega, () => {
        l.poner(marcha, 0)
        l.correr(quieto)
      })
    }
    // The flag is set at once, but the lamps are redrawn only at rest. With `marcha` at 1 an alarm
    // would cut off the running program; instead `parado` waits at 1, and the arrival turns both
    // lamps to 'no'.
    const para = (si: 0 | 1) => () => {
      l.poner(parado, si)
      l.si(no(marcha), () => l.correr(quieto))
    }
    l.alAlertar({ alerta: para(1), busca: para(1), calma: para(0) })
  },
}
