// The first floor: pipes, and the hired soldiers' quarters with a door on either side.

import type { Escenario } from '../../mundo/escenario'
import { puerta } from '../../mundo/mecanismos'
import { armarios, barriles, bolsas, cano, colgante, enPared, foco } from '../../mundo/utileria'
import type { Aporte } from '../aporte'
import { TORRE, GALERIA as Y } from './nombres'

export const galeria: Aporte = {
  nombre: 'galeria',
  mundo: e => {
    cuartel(e)
    sala(e)
  },
}

/** The soldiers' quarters. */
function cuartel(e: Escenario): void {
  const [x0, x1, z0, z1] = [-3.8, 4.6, -8, -3.6]
  // Partitions without a roof: the view from above looks in, and the hall's light falls over them.
  const alto = 2.5
  e.solido(x0 - 0.2, x1 + 0.2, Y, Y + alto, z0, z1 + 0.2, 'revoque')
  e.hueco(x0, x1, Y, Y + alto, z0, z1, 'oficina')
  e.hueco(x0 - 0.2, x0, Y, Y + 2.1, -6.4, -5.2)
  e.hueco(2.6, 3.8, Y, Y + 2.1, z1, z1 + 0.2)
  puerta(e, TORRE.puertas.cuartel, [3.2, Y, z1 + 0.1], { eje: 'x', textura: 'puerta', muro: 0.2 })
  armarios(e, [-1.6, Y, z0], 'sur', 5)
  for (const bx of [-3.2, -1.4]) e.solido(bx, bx + 0.9, Y, Y + 0.5, -5.6, -3.7, 'madera')
  e.solido(1, 2.2, Y, Y + 0.8, -6.6, -5.6, 'madera')
  colgante(e, [0.6, Y + 5.4, -5.8], 2.9, 'sodio', { fuerza: 1.9, alcance: 6 })
  e.trampa(TORRE.zonas.cuartel, x0, x1, Y, Y + 2, z0, z1)
}

/** The hall round them. */
function sala(e: Escenario): void {
  // Mains along the south: cover for whoever crosses there.
  cano(e, { r: 0.42, solido: true }, [-4.8, Y + 0.5, 5.2], [-1.2, Y + 0.5, 5.2])
  cano(e, { r: 0.42, solido: true }, [1, Y + 0.5, 5.2], [4.6, Y + 0.5, 5.2])
  for (const [bx, bz, tex] of [
    [-4.4, -0.4, 'cajon'],
    [-4.4, 0.6, 'cajon_verde'],
    [4, 0.8, 'cajon'],
    [-8, -5.4, 'cajon_verde'],
  ] as const)
    e.solido(bx, bx + 1, Y, Y + 1, bz, bz + 1, tex)
  bolsas(e, 5.4, 7.2, Y, 3)
  barriles(e, Y, [-7.5, 7.4], [-6.8, 7.5])
  enPared(e, 'tablero', [-2, Y + 1, 8], 'norte', 1.4, 1.4, { grueso: 0.2 })
  colgante(e, [-5.4, Y + 5.4, 3.4], 2.3, 'sodio', { fuerza: 6, alcance: 9.5 })
  colgante(e, [5.4, Y + 5.4, 6.4], 2.3, 'sodio', { fuerza: 5, alcance: 9 })
  foco(e, [8, Y + 2.4, -6.8], 'oeste', 'sodio', { fuerza: 3, alcance: 8 })
  foco(e, [-8, Y + 1.5, -7.4], 'este', 'verde', { fuerza: 1, alcance: 4.5, tam: 0.18 })
}
