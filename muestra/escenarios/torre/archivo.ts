// The second floor: eight hundred jars, and on a desk under the lamp the ledger that tells them apart. Past it a
// few steps lead up to the foreman's door.

import type { Tramo } from '../../mundo/bloques'
import type { Escenario } from '../../mundo/escenario'
import { puerta } from '../../mundo/mecanismos'
import { colgante, enPared, foco } from '../../mundo/utileria'
import type { Aporte } from '../aporte'
import { LLEGADAS } from '../llegadas'
import { TORRE, ARCHIVO as Y } from './nombres'

export const archivo: Aporte = {
  nombre: 'archivo',
  mundo: e => {
    estantes(e)
    escritorio(e)
    subida(e)
    colgante(e, [2.6, Y + 5, 5.5], 2.2, 'frio', { fuerza: 4.5, alcance: 9 })
    colgante(e, [-5.8, Y + 5, 3], 2.2, 'frio', { fuerza: 4, alcance: 9 })
    colgante(e, [6.4, Y + 5, -3], 2.4, 'sodio', { fuerza: 5, alcance: 9 })
    foco(e, [7.4, Y + 1.5, -8], 'sur', 'verde', { fuerza: 1, alcance: 4.5, tam: 0.18 })
  },
}

/** So high that nobody is seen across them, and so low that the view from above shows whoever stands behind. */
const ALTO_ESTANTE = 1.3

/** Racks of jars to hide between. */
function estantes(e: Escenario): void {
  const estante = (x0: number, x1: number, z0: number, z1: number) =>
    e.solido(x0, x1, Y, Y + ALTO_ESTANTE, z0, z1, 'estante')
  estante(-4.8, -0.6, 4, 4.8)
  estante(0.8, 4.8, 4, 4.8)
  estante(-5.6, 4.8, 6.2, 7)
  estante(4.4, 5.2, -6.4, -4.4)
  estante(4.4, 5.2, -2.8, 1.6)
  estante(0.4, 3, -4.8, -4)
  estante(-4.6, -3.8, -2, 2.4)
  for (const x of [-4.4, -1.6, 1.2]) enPared(e, 'frascos', [x, Y + 0.2, -8], 'sur', 2.4, 2.4, { grueso: 0.3 })
}

/** The desk. */
function escritorio(e: Escenario): void {
  e.solido(-4.4, -2.4, Y, Y + 1, -7, -6.2, 'madera')
  // Low enough that it doesn't hang before the sign.
  colgante(e, [-3.4, Y + 5, -5.9], 2.7, 'sodio', { fuerza: 5.4, alcance: 8.5 })
  enPared(e, 'cartel_archivo', [-3.4, Y + 3, -8], 'sur', 2, 0.5)
  e.trampa(TORRE.zonas.libro, -4.6, -2.2, Y, Y + 2, -6.2, -4.8)
  e.trampa(TORRE.zonas.archivo, -8, 8, Y, Y + 4, -8, 8)
}

/** Up to Odrel. */
function subida(e: Escenario): void {
  const x: Tramo = [-8, -6.6]
  const alto = 2.4
  const [pie, arriba, muro] = [-0.4, -4, -5.6]
  e.solido(...x, Y, Y + alto, -8, arriba, 'hormigon')
  e.escalera(...x, Y, Y + alto, arriba, pie, 'norte', 'hormigon')
  e.solido(x[0], x[1] + 0.2, Y, Y + 5, -8, muro, 'revoque')
  e.hueco(...x, Y + alto, Y + 4.8, -8, muro - 0.2, 'oficina')
  e.hueco(-7.9, -6.7, Y + alto, Y + alto + 2.1, muro - 0.2, muro)
  puerta(e, TORRE.puertas.cima, [-7.3, Y + alto, muro - 0.1], {
    eje: 'x',
    // Beside it there is no wall to slide into.
    hacia: 'arriba',
    nivel: null,
    textura: 'puerta_roja',
    luz: 'rojo',
    muro: 0.2,
  })
  e.reja('baranda', [x[1], Y + alto, muro], [x[1], Y + alto, arriba], 1)
  e.salida(TORRE.zonas.aLaCima, -8, -6.6, Y + alto, Y + alto + 2, -8, -6.6, 'cima', LLEGADAS.cima)
}
