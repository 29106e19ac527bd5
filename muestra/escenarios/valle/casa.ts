// Where the road ends: the archive's house with its door open, and beside it the truck that has come home.
import type { Tramo } from '../../mundo/bloques'
import type { Escenario } from '../../mundo/escenario'
import type { V3 } from '../../mundo/horno'
import { enPared } from '../../mundo/utileria'
import type { Aporte } from '../aporte'
import { dibujarCamion } from '../camino/camion'

/** Walls, from outside; the door looks north, up the road. */
const X: Tramo = [-4.6, 6]
const Z: Tramo = [16.6, 22.4]
const ALTO = 2.8
const MURO = 0.3
const PUERTA: Tramo = [0.3, 1.7]
const DINTEL = 2.15
/** The roof's ridge, and how far it reaches over the walls. */
const CUMBRE = 4.7
const ALERO = 0.7
/** The truck's bed: its wheels stand on the ground. */
const CAMION: V3 = [9, 1.2, 15]

export const casa: Aporte = {
  nombre: 'casa',
  mundo: e => {
    paredes(e)
    techo(e)
    adentro(e)
    porche(e)
    dibujarCamion(e, CAMION)
  },
}

function paredes(e: Escenario): void {
  e.solido(...X, 0, ALTO, ...Z, 'encalado')
  e.hueco(X[0] + MURO, X[1] - MURO, 0.1, ALTO - 0.15, Z[0] + MURO, Z[1] - MURO, 'archivo')
  e.hueco(...PUERTA, 0.1, DINTEL, Z[0] - 0.1, Z[0] + MURO + 0.1, 'archivo')
  for (const x of [-2.6, 4])
    enPared(e, 'ventana_luz', [x, 1, Z[0]], 'norte', 1.1, 1, { grueso: 0.06, marco: 'corteza' })
  // The door stands open, flat against the wall.
  enPared(e, 'tablones', [PUERTA[0] - 0.72, 0.08, Z[0]], 'norte', 1.3, DINTEL - 0.1, { grueso: 0.08 })
}

function techo(e: Escenario): void {
  const medio = (Z[0] + Z[1]) / 2
  const [x0, x1] = [X[0] - ALERO, X[1] + ALERO]
  const bajo = ALTO - ALERO * 0.4
  for (const s of [-1, 1]) {
    const z = s < 0 ? Z[0] - ALERO : Z[1] + ALERO
    const [de, ancho] = s < 0 ? [x1, x0 - x1] : [x0, x1 - x0]
    const sube: V3 = [0, CUMBRE - bajo, medio - z]
    e.malla.plano('chapa_roja', [de, bajo, z], [ancho, 0, 0], sube, { paso: 2 })
    // From below.
    e.malla.plano('tablones', [x0 + x1 - de, bajo - 0.02, z], [-ancho, 0, 0], sube, { paso: 2 })
  }
  for (const [x, z0, z1] of [
    [X[0], Z[0], Z[1]],
    [X[1], Z[1], Z[0]],
  ] as const)
    e.malla.poligono('encalado', [
      [x, ALTO, z0],
      [x, ALTO, z1],
      [x, CUMBRE - 0.15, medio],
    ])
  e.malla.caja('ladrillo', 3.6, 4.3, 3.4, 5.6, 20.4, 21.1)
}

function adentro(e: Escenario): void {
  e.solido(-4, 4.8, 0.1, 2.4, Z[1] - MURO - 0.5, Z[1] - MURO, 'estante')
  e.lampara({ p: [1, 2.3, 18.6], color: [1, 0.72, 0.4], fuerza: 4, alcance: 9 })
}

/** Shelves under the eaves, and the first of the eight hundred on them. */
function porche(e: Escenario): void {
  e.solido(PUERTA[0] - 0.4, PUERTA[1] + 0.4, 0, 0.1, Z[0] - 0.9, Z[0], 'hormigon')
  e.solido(2.2, 3.2, 0, 1.35, Z[0] - 0.4, Z[0], 'estante')
  for (const x of [X[0] + 0.2, X[1] - 0.2])
    e.malla.tubo('corteza', [x, 0, Z[0] - 0.55], [x, ALTO - 0.2, Z[0] - 0.55], 0.07, { lados: 6 })
}
