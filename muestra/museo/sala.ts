// The archive's reading room by day: oak underfoot, jars up to the ceiling, and the sun coming in through the skylight.
// The museum is held here. Its people stand in rows before the card index, and whoever visits them comes in by the door
// in the south: the middle of the floor belongs to them.
//
// x grows to the east, z to the south; the origin is the middle of the first row.
import type { Tramo } from '../mundo/bloques'
import { Escenario } from '../mundo/escenario'
import type { V3 } from '../mundo/horno'
import { palmera } from '../mundo/plantas'
import { enPared } from '../mundo/utileria'

const X: Tramo = [-6.2, 6.2]
const Z: Tramo = [-6.6, 6]
const ALTO = 4.4
const TECHO = 0.5
const MURO = 0.4
/** The page throws people's shadows as this sun does. */
const SOL: V3 = [-0.303, -0.808, -0.505]
/** Along x and z. Its light falls on the middle of the floor. */
const CLARABOYA: readonly [Tramo, Tramo] = [
  [-1, 4.6],
  [0.2, 4.2],
]
/** Windows in the east wall: where along it, and their measures from the sill up. */
const VENTANAS = [-4.6, -1.4, 1.8] as const
const VENTANA = { ancho: 1.5, desde: 1.1, alto: 2.6 } as const

export function sala(): Uint8Array {
  const e = new Escenario('lectura', {
    cielo: {
      luna: SOL,
      colorLuna: [1.5, 1.24, 0.86],
      abierto: [0.7, 0.78, 0.9],
      cerrado: [0.54, 0.51, 0.47],
    },
    fondo: [0, 0, 0],
    ambiente: [200, 200, 200],
    pasoLuz: 0.6,
  })
  cuarto(e)
  claraboya(e)
  ventanas(e)
  estantes(e)
  escalera(e)
  mesas(e)
  plantas(e)
  return e.enUno()
}

function cuarto(e: Escenario): void {
  e.solido(X[0] - MURO, X[1] + MURO, -0.3, ALTO + TECHO, Z[0] - MURO, Z[1] + MURO, 'encalado')
  e.hueco(...X, 0, ALTO, ...Z, 'lectura')
  // Beams.
  for (const z of [-4.4, -2.1, 5.1]) e.solido(...X, ALTO - 0.22, ALTO, z - 0.1, z + 0.1, 'roble')
  // The way out, behind the visitor.
  enPared(e, 'zocalo', [0, 0, Z[1]], 'norte', 1.2, 2.3, { grueso: 0.08, marco: 'parquet' })
  enPared(e, 'cartel_archivo', [0, 2.55, Z[1]], 'norte', 1.2, 0.3)
}

function claraboya(e: Escenario): void {
  const [[x0, x1], [z0, z1]] = CLARABOYA
  const arriba = ALTO + TECHO
  e.hueco(x0, x1, ALTO, arriba, z0, z1, 'roble')
  const cielo = { paso: 20, luz: [1, 1, 1] } as const
  e.malla.plano('cielo_dia', [x0, arriba - 0.02, z0], [x1 - x0, 0, 0], [0, 0, z1 - z0], cielo)
  for (let x = x0; x <= x1 + 0.01; x += (x1 - x0) / 4)
    e.malla.caja('parquet', x - 0.04, x + 0.04, arriba - 0.12, arriba - 0.04, z0, z1)
  // The sun on the dust: sheets that follow it down.
  const k = -arriba / SOL[1]
  for (let i = 0; i < 4; i++) {
    const z = z0 + ((z1 - z0) * (i + 0.5)) / 4
    const en = (x: number): [abajo: V3, arriba: V3] => [
      [x + SOL[0] * k, 0, z + SOL[2] * k],
      [x, arriba, z],
    ]
    const [[a, d], [b, c]] = [en(x0), en(x1)]
    e.malla.poligono('polvo', [a, b, c, d], { luz: [0.8, 0.8, 0.8] })
  }
}

function ventanas(e: Escenario): void {
  const { ancho, desde, alto } = VENTANA
  for (const z of VENTANAS) {
    const [z0, z1] = [z - ancho / 2, z + ancho / 2]
    e.hueco(X[1], X[1] + MURO + 0.1, desde, desde + alto, z0, z1, 'cal')
    const vista = { entera: true, paso: 20, luz: [1, 1, 1] } as const
    e.malla.plano('ventana_dia', [X[1] + 0.24, desde, z0], [0, 0, ancho], [0, alto, 0], vista)
    e.solido(X[1] - 0.14, X[1], desde - 0.07, desde, z0 - 0.1, z1 + 0.1, 'roble')
  }
}

const ALTO_ESTANTE = 3.2

/** Eight hundred jars, and the cards that tell them apart. */
function estantes(e: Escenario): void {
  e.solido(X[0], -1.7, 0, ALTO_ESTANTE, Z[0], Z[0] + 0.5, 'estante')
  e.solido(1.7, X[1], 0, ALTO_ESTANTE, Z[0], Z[0] + 0.5, 'estante')
  e.solido(X[0], X[0] + 0.5, 0, ALTO_ESTANTE, -4.9, 0.9, 'estante')
  e.solido(-1.7, 1.7, 0, 1.1, Z[0], Z[0] + 0.55, 'fichero')
  enPared(e, 'mapa', [0, 1.45, Z[0]], 'sur', 2.8, 1.4, { grueso: 0.05, marco: 'parquet' })
}

/** It leans on the western shelves. */
function escalera(e: Escenario): void {
  const [x, z, sale] = [X[0] + 0.52, -2.6, 0.75]
  for (const s of [-0.24, 0.24])
    e.malla.tubo('parquet', [x + sale, 0, z + s], [x, ALTO_ESTANTE, z + s], 0.028, { lados: 5 })
  for (let y = 0.3; y < ALTO_ESTANTE - 0.2; y += 0.32) {
    const px = x + sale * (1 - y / ALTO_ESTANTE)
    e.malla.tubo('parquet', [px, y, z - 0.24], [px, y, z + 0.24], 0.02, { lados: 5 })
  }
}

function mesas(e: Escenario): void {
  const [z0, z1] = [2.2, 5]
  for (const s of [-1, 1]) {
    const x = s * 4.85
    const [x0, x1] = [x - 0.55, x + 0.55]
    e.solido(x0, x1, 0.72, 0.78, z0, z1, 'roble')
    for (const px of [x0 + 0.08, x1 - 0.08])
      for (const pz of [z0 + 0.08, z1 - 0.08])
        e.malla.tubo('parquet', [px, 0, pz], [px, 0.72, pz], 0.035, { lados: 6 })
    for (const z of [2.8, 4.3]) lampara(e, [x + s * 0.3, 0.78, z])
    // Somebody has only just got up.
    const libro: V3 = [x - 0.3 - s * 0.08, 0.8, s < 0 ? 3.75 : 3.4]
    e.malla.plano('paginas', libro, [0.56, 0, 0], [0, 0, -0.3], { entera: true })
    silla(e, x - s * 0.86, 3.2, -s)
    silla(e, x - s * 0.94, 4.3, -s)
  }
}

/** A reading lamp with a green shade. By day it is off. */
function lampara(e: Escenario, [x, y, z]: V3): void {
  e.malla.tubo('barril', [x, y, z], [x, y + 0.03, z], 0.08, { lados: 10, tapas: 'corcho' })
  e.malla.tubo('corcho', [x, y + 0.03, z], [x, y + 0.34, z], 0.012, { lados: 5 })
  const pantalla = { lados: 8, tapas: 'acero_verde' } as const
  e.malla.tubo('acero_verde', [x, y + 0.33, z - 0.16], [x, y + 0.33, z + 0.16], 0.06, pantalla)
}

/** `lado`: where its back is, 1 for the east. */
function silla(e: Escenario, x: number, z: number, lado: number): void {
  for (const dz of [-0.19, 0.19])
    for (const dx of [-0.19, 0.19]) {
      const alto = dx * lado > 0 ? 0.95 : 0.45
      e.malla.tubo('parquet', [x + dx, 0, z + dz], [x + dx, alto, z + dz], 0.02, { lados: 5 })
    }
  e.solido(x - 0.22, x + 0.22, 0.43, 0.48, z - 0.22, z + 0.22, 'roble')
  const respaldo = x + lado * 0.19
  e.malla.caja('parquet', respaldo - 0.015, respaldo + 0.015, 0.72, 0.92, z - 0.2, z + 0.2)
}

/** Number 118, the fern on the window sill, has got its water. */
function plantas(e: Escenario): void {
  for (const [x, z, alto] of [
    [5.5, -5.4, 1.5],
    [-5.5, 1.7, 1.1],
  ] as const) {
    e.malla.tubo('corteza', [x, 0, z], [x, 0.5, z], 0.24, { rb: 0.32, lados: 10 })
    e.malla.tubo('tierra_negra', [x, 0.44, z], [x, 0.45, z], 0.3, { lados: 10, tapas: 'tierra_negra' })
    palmera(e, [x, 0.44, z], alto, 8, 1.05)
  }
  const [x, y, z] = [X[1] - 0.02, VENTANA.desde, VENTANAS[1]]
  e.malla.tubo('oxido', [x, y, z], [x, y + 0.16, z], 0.08, { rb: 0.11, lados: 8 })
  palmera(e, [x, y + 0.14, z], 0.1, 9, 0.34)
}
