// Morning over the flats, as far as they don't move: brine and salt up to the hills, and the works that get no nearer.
import type { Escenario } from '../../mundo/escenario'
import type { V3 } from '../../mundo/horno'
import type { Aporte } from '../aporte'
import { type Cresta, cielo, lomas } from '../valle/alba'

/** The road's pieces reach to here on both sides. */
const CERCA = 34
const SUELO = -2.2

const LOMAS: readonly Cresta[] = [
  { r: 116, alto: 9, ondas: 3, luz: [0.9, 0.76, 0.84] },
  { r: 112, alto: 5, ondas: 5, luz: [0.74, 0.64, 0.72] },
]

export const paisaje: Aporte = {
  nombre: 'paisaje',
  mundo: e => {
    cielo(e, -7)
    llano(e)
    lomas(e, SUELO, LOMAS)
    obra(e)
  },
}

function llano(e: Escenario): void {
  for (const s of [-1, 1])
    for (let i = 0; i < 3; i++) {
      const [a, b] = [CERCA + i * 29, CERCA + (i + 1) * 29]
      const [x0, x1] = s > 0 ? [a, b] : [-b, -a]
      e.lejos.plano('sal', [x0!, SUELO, 118], [x1! - x0!, 0, 0], [0, 0, -236], {
        luz: [1.14 + 0.05 * i, 0.93 + 0.05 * i, 0.96 + 0.06 * i],
        paso: 60,
      })
    }
}

/** The works behind him, with the tank that gave way. */
function obra(e: Escenario): void {
  const z = -104
  const claro: V3 = [0.72, 0.6, 0.66]
  const caja = (tex: 'ladrillo' | 'chapa_roja' | 'chapa', x: number, w: number, y: number, h: number) =>
    e.lejos.caja(tex, x - w / 2, x + w / 2, SUELO + y, SUELO + y + h, z - 3, z, {
      luz: claro,
      caras: 'xXZY',
      paso: 30,
    })
  caja('ladrillo', -22, 16, 0, 5)
  caja('chapa_roja', -22, 17, 5, 0.8)
  caja('chapa', -7, 7, 0, 3)
  const pie: V3 = [-36, SUELO, z - 2]
  const arriba = (dx: number, y: number): V3 => [pie[0] + dx, SUELO + y, pie[2]]
  e.lejos.tubo('ladrillo', pie, arriba(0, 12), 3, { rb: 2.6, lados: 8, luz: claro, paso: 30 })
  e.lejos.tubo('oxido', arriba(0, 12), arriba(0.8, 17), 4.4, { lados: 10, luz: claro, paso: 30 })
  e.lejos.tubo('oxido', arriba(0.8, 17), arriba(1.2, 19.4), 4.8, { rb: 0.3, lados: 10, luz: claro, paso: 30 })
}
