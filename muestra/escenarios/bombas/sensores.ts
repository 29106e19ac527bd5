// Two cameras: one over the red door, seen from the entrance across the pit, one over the way to the electrified
// floor. Neither sees what is behind or right below it; the first has a fuse in the control room, the
// second goes blind with the current of the floor.
import { no } from '../../guion/libreto'
import { RUMBO } from '../../mundo/escenario'
import { enPared } from '../../mundo/utileria'
import { vigia } from '../../mundo/vigilancia'
import { encender, lampara } from '../../mundo/vivos'
import { SONIDO } from '../../sonido/nombres'
import type { Aporte } from '../aporte'
import { BOMBAS } from './nombres'
import { marcar } from './tableros'

const LUZ = 'BOMBAS_LUZ_FUSIBLE'
const [NORTE, ESTE] = BOMBAS.camaras

export const sensores: Aporte = {
  nombre: 'sensores',
  mundo: e => {
    // Hung from a bracket, so that it looks along the gallery.
    e.malla.caja('oxido', 3.45, 3.53, 2.74, 3, -7, -6.4)
    vigia(e, NORTE, [3.45, 2.87, -6.55], { rumbo: RUMBO.oeste, alcance: 8, barrido: 620 })
    vigia(e, ESTE, [10, -0.85, 1.55], { rumbo: RUMBO.oeste, alcance: 8.5, barrido: 640 })
    // The fuse box wears the picture of what hangs on it.
    enPared(e, 'cartel_camara', [16.2, 2.08, -7], 'sur', 1, 0.25)
    lampara(e, LUZ, [16.2, 2.52, -6.94], 'sur', { ancho: 0.3, foto: 'no' })
  },
  guion: l => {
    const cortada = l.bandera('cortada')
    const cortar = () => {
      l.mensaje(NORTE, 'SALIR')
      encender(l, LUZ, { foto: 'pase' })
      marcar(l, 'camara', false)
    }
    // As the player left it.
    l.esperar(0.1, () => l.si(cortada, cortar))
    const caja = l.lugar('BOMBAS_FUSIBLE', 15.4, 17, 0, 2, -7, -5.1)
    l.alPulsar(
      caja,
      () =>
        l.si(no(cortada), () => {
          l.poner(cortada, 1)
          l.sonar(SONIDO.valvula)
          cortar()
        }),
      RUMBO.norte,
    )
  },
}
