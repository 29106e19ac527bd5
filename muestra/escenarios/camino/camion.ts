// The truck under the player: planks between low boards, the jars behind the cabin, sacks at the tailgate.

import { PARED } from '../../../visor/comun/tipos_nivel'
import { CARRILES, PLATAFORMA } from '../../../visor/jefes/caravana/medidas'
import type { Tramo } from '../../mundo/bloques'
import { type Escenario, RUMBO } from '../../mundo/escenario'
import type { V3 } from '../../mundo/horno'
import type { Malla } from '../../mundo/malla'
import type { Aporte } from '../aporte'
import { CAMINO } from './nombres'

const { ancho, cola, cabina, borde } = PLATAFORMA
const GRUESO = 0.12
const X: Tramo = [-ancho, ancho]
/** Racks of jars in front of the cabin. */
const ESTANTES: Tramo = [2, cabina]
/** Axles of the truck; metres. */
const EJES = [-2.1, -0.7, 4.4] as const
const RUEDA = { r: 0.52, y: -0.7 } as const

export const camion: Aporte = {
  nombre: 'camion',
  mundo: e => {
    e.inicio([0, 0, 0.4], RUMBO.norte)
    // Air all round: it is seen from outside, too.
    e.hueco([
      [-4, 4],
      [-2, 4],
      [-6, 8],
    ])
    plataforma(e)
    frente(e)
    // It looks back, over him, at what comes up behind.
    e.vista({
      inclinacion: 215,
      distancia: 7.2,
      ojo: { x: [-1.5, 1.5], z: [3.4, 6.4] },
      mira: { x: [-1.4, 1.4], z: [-6, -1.4] },
    })
    CAMINO.montones.forEach((zona, i) => {
      const x = (i - 1) * 1.2
      e.trampa(zona, [
        [x - 0.6, x + 0.6],
        [0, 2],
        [cola, cola + 1.35],
      ])
    })
  },
}

function plataforma(e: Escenario): void {
  e.solido([X, [-0.25, 0], [cola, cabina]], 'madera')
  for (const s of [-1, 1]) {
    const x: Tramo = s > 0 ? [ancho, ancho + GRUESO] : [-ancho - GRUESO, -ancho]
    e.solido([x, [-0.25, borde], [cola - GRUESO, cabina]], 'cajon_verde')
  }
  e.solido([X, [-0.25, borde], [cola - GRUESO, cola]], 'cajon_verde')
  e.solido([X, [0, 0.95], ESTANTES], 'estante')
  // Nobody climbs off a truck that drives.
  const pasan = PARED.guardias | PARED.vista | PARED.sinRadar
  const [x0, x1] = X
  const esquinas: V3[] = [
    [x0, 0, cola],
    [x1, 0, cola],
    [x1, 0, cabina],
    [x0, 0, cabina],
  ]
  esquinas.forEach((p, i) => {
    e.pared(p, esquinas[(i + 1) % 4]!, 2.4, pasan)
  })
  // Three heaps against the tailgate.
  for (const x of CARRILES)
    for (const [dx, y] of [
      [-0.24, 0],
      [0.24, 0],
      [0, 0.2],
    ] as const)
      saco(e.malla, x * 0.5 + dx, y, cola + 0.28)
}

/** A sack of salt on its side; `y` is where it lies. */
export function saco(m: Malla, x: number, y: number, z: number, luz?: [number, number, number]): void {
  const b = { ...(luz ? { luz } : {}), entera: true, caras: 'xXYzZ' }
  m.caja(
    'bolsa',
    [
      [x - 0.22, x + 0.22],
      [y, y + 0.2],
      [z - 0.24, z + 0.24],
    ],
    b,
  )
}

/** Cabin, bonnet and wheels: seen over the shoulder and from the side. */
function frente(e: Escenario): void {
  e.solido(
    [
      [-1.4, 1.4],
      [-0.7, 1.45],
      [cabina, 4.2],
    ],
    'acero',
  )
  e.solido(
    [
      [-1.1, 1.1],
      [-0.7, 0.5],
      [4.2, 5.6],
    ],
    'acero',
  )
  e.solido(
    [
      [-0.6, 0.6],
      [-0.7, -0.25],
      [cola, cabina],
    ],
    'hierro',
  )
  // A window at the back, and the wheel tied with a belt behind it.
  e.malla.plano('ventana', [0.7, 0.98, cabina - 0.02], [-1.4, 0, 0], [0, 0.38, 0], { entera: true })
  for (const z of EJES)
    for (const s of [-1, 1])
      e.malla.tubo('oxido', [s * 1.25, RUEDA.y, z], [s * 1.65, RUEDA.y, z], RUEDA.r, {
        lados: 12,
        tapas: 'tambor_tapa',
      })
}
