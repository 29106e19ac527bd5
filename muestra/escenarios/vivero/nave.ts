// The glasshouse itself: beds in rows, a palm on its island, and a roof through which the moon falls in bars.
import type { Tramo } from '../../mundo/bloques'
import type { Escenario } from '../../mundo/escenario'
import { cantero, maceta, mata, palmera } from '../../mundo/plantas'
import { cano, colgante, enPared, foco, valvula } from '../../mundo/utileria'
import type { Aporte } from '../aporte'
import { VIVERO } from './nombres'

const ALERO = 4.6
const CUMBRERA = 7.2
const X: Tramo = [-11, 11]
const Z: Tramo = [-4, 14]

export const nave: Aporte = {
  nombre: 'nave',
  mundo: e => {
    // The walls into which everything is cut.
    e.solido(-19.4, 17.8, -1.2, ALERO, -19.4, 19.4, 'ladrillo')
    e.hueco(...X, 0, ALERO, ...Z, 'invernadero')
    techo(e)
    canteros(e)
    isla(e)
    luces(e)
  },
}

/** Iron ribs that are seen from below alone, so that the view from above looks in. */
function techo(e: Escenario): void {
  const w = 0.07
  const sube = CUMBRERA - ALERO
  for (let z = Z[0]; z <= Z[1]; z += 2)
    for (const s of [-1, 1]) {
      const pie = s * X[1]
      e.malla.plano(
        'acero_crema',
        s > 0 ? [pie, ALERO, z + w] : [0, CUMBRERA, z + w],
        s > 0 ? [-pie, sube, 0] : [pie, -sube, 0],
        [0, 0, -2 * w],
        { paso: 4 },
      )
    }
  for (const t of [0, 0.34, 0.67, 1])
    for (const s of t === 1 ? [1] : [-1, 1]) {
      const x = s * X[1] * (1 - t)
      const y = ALERO + sube * t - 0.02
      e.malla.plano('acero_crema', [x - w, y, Z[0]], [2 * w, 0, 0], [0, 0, Z[1] - Z[0]], { paso: 4 })
    }
  for (const s of [-1, 1])
    e.malla.plano(
      'reflejo',
      s > 0 ? [X[1], ALERO + 0.05, Z[0]] : [0, CUMBRERA + 0.05, Z[0]],
      s > 0 ? [X[0], sube, 0] : [X[0], -sube, 0],
      [0, 0, Z[1] - Z[0]],
      { luz: [1, 1, 1], paso: 30 },
    )
  // Whitewashed panes keep the moon off: what is left falls in bars.
  for (const z of [-3.2, 0.2, 3.6, 7, 10.4, 13]) e.bloques.sombrear(...X, ALERO - 0.2, ALERO, z, z + 1.3)
}

function canteros(e: Escenario): void {
  const filas: Tramo[] = [
    [5.2, 10],
    [-1.6, 3.2],
  ]
  for (const [i, z] of filas.entries()) {
    cantero(e, -9.2, -7.8, ...z, i ? 'hojas' : 'brotes')
    cantero(e, -6, -4.6, ...z, i ? 'brotes' : 'hojas')
    cantero(e, -2.8, -1.8, ...z, 'hojas')
    cantero(e, 1.8, 2.8, ...z, 'hojas')
  }
  cantero(e, 4.6, 6, 5.2, 10, 'brotes')
  cantero(e, 7.8, 9.2, 5.2, 10, 'hojas')
  // Soldiers mark their mines for one another, at both ends of the lanes in which they lie.
  for (const x of [-8.5, -5.3, -2.3]) {
    const ancho = x === -2.3 ? 0.9 : 1.2
    enPared(e, 'cartel_minas', [x, 0.42, 10], 'sur', ancho, 0.3)
    enPared(e, 'cartel_minas', [x, 0.42, -1.6], 'norte', ancho, 0.3)
  }
  e.trampa(VIVERO.zonas.canteros, -7.8, -2.8, 0, 2, -1.6, 10)
  // None in the south-western corner: from above it would hide whoever lies down before the grate.
  for (const x of [-3.2, 3.2]) maceta(e, x, -3.4)
  // What climbs the walls.
  for (const z of [-3.6, 3, 6]) mata(e, 'enredadera', [-10.94, 2.5, z + 2], [-10.94, 2.5, z], 2)
  for (const x of [-10.6, -6]) mata(e, 'enredadera', [x, 2.6, -3.94], [x + 2, 2.6, -3.94], 1.9)
}

/** A basin with a palm in its middle: from there the birds see everybody. */
function isla(e: Escenario): void {
  const borde = 0.5
  e.solido(4.2, 8.4, 0, borde, -1.4, 3, 'encalado')
  const muro = 0.3
  const [x0, x1, z0, z1] = [4.2 + muro, 8.4 - muro, -1.4 + muro, 3 - muro]
  e.hueco(x0, x1, 0.05, borde, z0, z1, 'salmuera')
  e.superficie('agua', x0, x1, borde - 0.12, z0, z1)
  e.trampa('pool', x0, x1, 0, 1.7, z0, z1)
  cantero(e, 5.5, 7.1, 0, 1.6, 'hojas', { muro: 0.9, alto: 0.5 })
  // Low enough for the view from above, which looks over it.
  palmera(e, [6.3, 0.85, 0.8], 1.9, 9, 1.5)
}

function luces(e: Escenario): void {
  // Sodium where men walk; between the beds there is the moon alone.
  for (const s of [-1, 1]) {
    colgante(e, [s * 8.4, 5.2, 4.2], 2, 'sodio', { fuerza: 3, alcance: 7 })
    colgante(e, [s * 5.4, 5.9, 12.2], 2.6, 'sodio', { fuerza: 2.4, alcance: 6.5 })
  }
  colgante(e, [0, CUMBRERA, 4.2], 3.6, 'frio', { fuerza: 3, alcance: 8 })
  foco(e, [-4.6, 2.7, -4], 'sur', 'sodio', { fuerza: 1.8, alcance: 6 })
  foco(e, [4.4, 2.7, -4], 'sur', 'sodio', { fuerza: 1.8, alcance: 6 })
  // Water for the beds.
  cano(
    e,
    { r: 0.09, tex: 'cano_verde' },
    [-10.8, 0.25, 13.6],
    [-10.8, 0.25, 12],
    [-10.8, 2.2, 12],
    [-10.8, 2.2, -3.8],
  )
  valvula(e, [-10.8, 0.35, 12.6])
}
