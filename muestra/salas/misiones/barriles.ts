// Drums and charges: crates stand in the way, and one needn't carry every blast to its place.
import { tambor } from '../../mundo/vivos'
import { cajones, flecha, lampara, tabique } from '../desvan'
import { quieto } from './blancos'
import type { Mision } from './mision'

const MEDIO = 0.5

export const barriles: Mision = {
  clave: 'barriles',
  titulo: ['DRUMS', 'AND WHAT THEY ARE GOOD FOR'],
  grupo: 'taller',
  limite: 150,
  marcas: [18, 30, 75],
  bolsa: { armas: { PLAXET: 4 }, mano: 'PLAXET' },
  cuarto: {
    dice: {
      en: ['FOUR CHARGES, FIVE CRATES.', 'A DRUM HELPS. STAND BACK.'],
      es: ['Cuatro cargas, cinco cajones.', 'Un barril ayuda. Apártate.'],
    },
    consejo: {
      en: '{cuadrado}: set a charge · {circulo}: set it off, from afar',
      es: '{cuadrado}: poner una carga · {circulo}: detonar, de lejos',
    },
    x: [-6, 6],
    z: [-6.5, 6.5],
    inicio: [0, 0, 5.6],
    meta: [0, 0, -5.6],
    llega: [
      [1.8, 1.5, -3.4],
      [0, 0.9, -5.6],
    ],
    muestra: [
      [-2.2, 2.2, 1.5],
      [0.6, 0.5, -1.4],
    ],
    mundo(e) {
      tabique(e, [-6, 6], [1.8, 2.2], [-0.55, 0.55])
      tabique(e, [-6, 6], [-3.2, -2.8], [-0.55, 0.55])
      cajones(e, -5.9, -4.7, 3, 4.2)
      cajones(e, 4.7, 5.9, 3, 4.2)
      // One sets off the next, and the last one reaches the crate at the wall.
      for (const [i, x] of [-3.4, -1.7, 1.7, 3.4].entries()) tambor(e, `BARRIL_${i}`, [x, 0, -0.6])
      flecha(e, [0, 4])
      lampara(e, 0, 4.4, 'frio')
      lampara(e, -3, -0.4)
      lampara(e, 3, -0.4)
      lampara(e, 0, -5.2, 'verde')
    },
  },
  reglas: { blancos: { n: 5 }, meta: { aparece_al_limpiar: true } },
  blancos: [
    quieto('CAJON_1', [0, MEDIO, 2], 'sala_cajon'),
    quieto('CAJON_2', [0, MEDIO, -3], 'sala_cajon'),
    quieto('CAJON_3', [4.6, MEDIO, -0.6], 'sala_cajon'),
    quieto('CAJON_4', [-4.6, MEDIO, -0.6], 'sala_cajon'),
    // So near to the second one that a charge between them is enough for both.
    quieto('CAJON_5', [0, MEDIO, -1.3], 'sala_cajon'),
  ],
}
