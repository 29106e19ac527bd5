// The knock: the only way is a gap, and a guard fills it.
import { parada } from '../../mundo/escenario'
import { cajones, flecha, lampara, raya, tabique } from '../desvan'
import type { Cuarto } from './cuarto'

export const golpe: Cuarto = {
  dice: {
    en: ['LEAN ON THE CRATES AND KNOCK.', 'HE COMES ROUND. YOU GO ROUND.'],
    es: ['Pégate a los cajones y golpea.', 'Él viene por un lado, tú sales por otro.'],
  },
  consejo: {
    en: 'Run against the crates, then {circulo}: knock',
    es: 'Corre contra los cajones y {circulo}: golpear',
  },
  x: [-6, 6],
  z: [-5.5, 5.5],
  tiro: {
    solo: 'VR02_B',
    muestra: [
      [-1.6, 1.9, -0.2],
      [0, 1.1, -2.4],
    ],
  },
  inicio: [0, 0, 4.6],
  meta: [4.6, 0, -4.4],
  llega: [
    [2, 1.5, -2.9],
    [4.6, 0.9, -4.4],
  ],
  mundo(e) {
    tabique(e, [-6, 6], [-2.6, -2.2], [-0.48, 0.48])
    // Hides the start from the guard in the gap, who looks south straight at it; the chalk strokes
    // lie on its far side.
    cajones(e, -3, 3, 1.2, 2.2)
    // Three strokes of chalk: knock here.
    for (const x of [-0.3, 0, 0.3]) raya(e, [x - 1.8, 2.5], [x - 1.8, 2.9])
    flecha(e, [4.4, 1.6])
    lampara(e, 0, -1.4)
    lampara(e, 4.4, -4.2, 'verde')
    lampara(e, 3.6, 4.2, 'frio')
    e.mando([6, 6, 6], [[-5, 0, -5]], 9)
    // He stands in the middle of a gap 0.96 m wide and his stop has no end, so only a noise clears
    // the way. The room's test relies on this.
    e.ronda('VR02_A', [[0, 0, -2.4, parada('siempre', 'sur')]])
    // The name has to match `tiro.solo` above, which marks him as the guard for the shooting mode
    // alone.
    e.ronda('VR02_B', [
      [-4.6, 0, -4.2, parada(60, 'este')],
      [0.4, 0, -4.2, parada(60, 'este', 'cuello')],
    ])
  },
}
