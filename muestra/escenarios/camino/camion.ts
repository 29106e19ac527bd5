// The truck under the player: planks between low boards, the jars behind the cabin, sacks at the tailgate.

import { PARED } from '../../../visor/comun/tipos_nivel'
import { CARRILES, PLATAFORMA } from '../../../visor/jefes/caravana/medidas'
import type { Bloque, Tramo } from '../../mundo/bloques'
import { type Escenario, RUMBO } from '../../mundo/escenario'
import type { V3 } from '../../mundo/horno'
import type { Malla } from '../../mundo/malla'
import type { NombreMaterial } from '../../mundo/materiales'
import { pasos } from '../../mundo/vivos'
import { PASOS_SUELO } from '../../sonido/nombres'
import type { Aporte } from '../aporte'
import { CAMINO } from './nombres'

const { ancho, cola, cabina, borde } = PLATAFORMA
const GRUESO = 0.12
const X: Tramo = [-ancho, ancho]
/** Racks of jars in front of the cabin. */
const ESTANTES: Tramo = [2, cabina]
/** The heaps reach to here. */
const BOLSAS = cola + 0.52
/**
 * What stops him, before the boards: heights from and to. Between the two, at his hip, he would feel a wall to lean on,
 * and turn his back to the road.
 */
const CERCO: readonly Tramo[] = [
  [0, 0.6],
  [0.9, 2.4],
]
const AIRE = 0.1
/** Axles of the truck; metres. */
const EJES = [-2.1, -0.7, 4.4] as const
const RUEDA = { r: 0.52, y: -0.7 } as const

export const camion: Aporte = {
  nombre: 'camion',
  mundo: e => {
    e.inicio([0, 0, 0.4], RUMBO.norte)
    // Air all round: it is seen from outside, too.
    e.hueco(-4, 4, -2, 4, -6, 8)
    dibujarCamion(e)
    cerco(e)
    // Planks, wherever he stands.
    pasos(e, CAMINO.pasos, { f: Array.from(CARRILES).flatMap(() => PASOS_SUELO.madera) })
    bolsas(e)
    // It looks back, over him, at what comes up behind.
    e.vista({
      inclinacion: 215,
      distancia: 7.2,
      // No further back: the cabin's roof would hide whom a blow has thrown against it.
      ojo: { x: [-1.5, 1.5], y: [3.4, 5], z: [3.4, 4.9] },
      mira: { x: [-1.4, 1.4], z: [-6, -0.8] },
    })
    CAMINO.montones.forEach((zona, i) => {
      const x = (i - 1) * 1.2
      e.trampa(zona, x - 0.6, x + 0.6, 0, 2, cola, cola + 1.35)
    })
  },
}

/** Bed, jars, cabin, bonnet and wheels; `p` is the middle of the bed's floor, and its cabin looks south. */
export function dibujarCamion(e: Escenario, p: V3 = [0, 0, 0]): void {
  const solido = (...[x0, x1, y0, y1, z0, z1, material]: [...Bloque, NombreMaterial]) =>
    e.solido(x0 + p[0], x1 + p[0], y0 + p[1], y1 + p[1], z0 + p[2], z1 + p[2], material)
  const en = (x: number, y: number, z: number): V3 => [p[0] + x, p[1] + y, p[2] + z]
  solido(...X, -0.25, 0, cola, cabina, 'madera')
  for (const s of [-1, 1]) {
    const x: Tramo = s > 0 ? [ancho, ancho + GRUESO] : [-ancho - GRUESO, -ancho]
    solido(...x, -0.25, borde, cola - GRUESO, cabina, 'cajon_verde')
  }
  solido(...X, -0.25, borde, cola - GRUESO, cola, 'cajon_verde')
  solido(...X, 0, 0.95, ...ESTANTES, 'estante')
  // The cabin, its bonnet, and the frame below.
  solido(-1.4, 1.4, -0.7, 1.45, cabina, 4.2, 'acero')
  solido(-1.1, 1.1, -0.7, 0.5, 4.2, 5.6, 'acero')
  solido(-0.6, 0.6, -0.7, -0.25, cola, cabina, 'hierro')
  // A window at the back, and the wheel tied with a belt behind it.
  e.malla.plano('ventana', en(0.7, 0.98, cabina - 0.02), [-1.4, 0, 0], [0, 0.38, 0], { entera: true })
  for (const z of EJES)
    for (const s of [-1, 1])
      e.malla.tubo('oxido', en(s * 1.25, RUEDA.y, z), en(s * 1.65, RUEDA.y, z), RUEDA.r, {
        lados: 12,
        tapas: 'tambor_tapa',
      })
}

/** Nobody climbs off a truck that drives. */
function cerco(e: Escenario): void {
  const pasan = PARED.guardias | PARED.vista | PARED.sinRadar
  const [x0, x1] = [X[0] + AIRE, X[1] - AIRE]
  const esquinas: V3[] = [
    [x0, 0, BOLSAS],
    [x1, 0, BOLSAS],
    [x1, 0, cabina],
    [x0, 0, cabina],
  ]
  esquinas.forEach(([x, , z], i) => {
    const [bx, , bz] = esquinas[(i + 1) % 4]!
    for (const [y0, y1] of CERCO) e.pared([x, y0, z], [bx, y0, bz], y1 - y0, pasan)
  })
}

/** Three heaps against the tailgate. */
function bolsas(e: Escenario): void {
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
  m.caja('bolsa', x - 0.22, x + 0.22, y, y + 0.2, z - 0.24, z + 0.24, b)
}
