// The night round the tower, and the works below: what one sees from the pipes.

import { noche, tanqueDeAgua } from '../../mundo/cielo'
import type { Escenario } from '../../mundo/escenario'
import type { V3 } from '../../mundo/horno'
import { nubes } from '../../mundo/nubes'
import type { NombreTextura } from '../../texturas'
import type { Aporte } from '../aporte'
import { ARCHIVO } from './nombres'

export const aire: Aporte = {
  nombre: 'aire',
  mundo: e => {
    noche(e, [0, 0], 0)
    nubes(e)
    valle(e)
    // What all this once carried, and Odrel's hall now.
    tanqueDeAgua(e, [0, ARCHIVO + 5.6, 0], [0.4, 0.48, 0.72])
  },
}

const LUZ: V3 = [0.5, 0.6, 0.86]

function valle(e: Escenario): void {
  const plano = (tex: NombreTextura, x: number, z: number, w: number, d: number, y: number, luz: V3 = LUZ) =>
    e.lejos.plano(tex, [x, y, z + d], [w, 0, 0], [0, 0, -d], { entera: true, paso: 200, luz })
  for (let i = -9; i < 9; i++)
    for (let j = -9; j < 9; j++) plano('sal_gris', i * 13, j * 13, 13, 13, -0.3, [0.3, 0.36, 0.54])
  // Ponds, white and dark, between their dykes: in the west, and in the north as far as the hills.
  const estanques = (x: number, z: number, columnas: number, filas: number) => {
    for (let i = 0; i < columnas; i++)
      for (let j = 0; j < filas; j++) {
        const blanco = (i + j) % 3 === 0
        plano(
          blanco ? 'sal' : 'salmuera',
          x + i * 15,
          z + j * 18,
          13,
          15,
          -0.2,
          blanco ? [0.8, 0.9, 1.2] : LUZ,
        )
      }
  }
  estanques(-92, -40, 5, 4)
  estanques(-92, -112, 13, 4)
  const casa = (x: number, z: number, w: number, d: number, h: number, tex: NombreTextura) => {
    e.lejos.caja(tex, x, x + w, -0.3, h, z, z + d, {
      entera: true,
      paso: 200,
      luz: [0.34, 0.4, 0.58],
      caras: 'xXYzZ',
    })
  }
  casa(-44, 44, 22, 10, 6, 'ladrillo')
  casa(-60, 30, 9, 6, 3, 'chapa')
  // The glasshouse still glows.
  casa(-11, 30, 22, 18, 4.6, 'encalado')
  plano('hojas', -10, 31, 20, 16, 4.65, [0.5, 0.62, 0.5])
  for (const [x, z] of [
    [-20, 20],
    [-30, 0],
    [-34, -30],
    [-60, 12],
    [-64, -8],
    [-24, -50],
    [20, -44],
    [-48, 40],
  ] as const) {
    e.lejos.tubo('cano_verde', [x, -0.3, z], [x, 4.6, z], 0.1, { lados: 4, luz: LUZ, paso: 20 })
    e.lejos.tubo('foco_sodio', [x, 4.6, z], [x, 5, z], 0.4, {
      lados: 6,
      tapas: 'foco_sodio',
      luz: [2, 1.9, 1.7],
    })
    plano('haz', x - 5, z - 5, 10, 10, -0.1, [1.6, 1.6, 1.6])
  }
}
