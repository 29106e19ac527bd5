// Behind the glasshouse: the guard post, the potting shed in which the gardener is locked up, the straight way
// between them, and the corridor that joins everything before the door to the tower.
import type { Tramo } from '../../mundo/bloques'
import type { Escenario } from '../../mundo/escenario'
import { puerta } from '../../mundo/mecanismos'
import { maceta, vidriera } from '../../mundo/plantas'
import { armarios, bolsas, colgante, enPared, foco } from '../../mundo/utileria'
import type { Aporte } from '../aporte'
import { LLEGADAS } from '../llegadas'
import { VIDRIOS, VIVERO } from './nombres'

/** Rooms between the glasshouse and the corridor. */
const Z: Tramo = [-9.4, -4.6]

export const fondo: Aporte = {
  nombre: 'fondo',
  mundo: e => {
    pasillo(e)
    atajo(e)
    puesto(e)
    galpon(e)
    salida(e)
  },
}

/** The corridor, with cover along it. */
function pasillo(e: Escenario): void {
  e.hueco(-18.6, 13.6, 0, 2.8, -12.4, -10, 'oficina')
  // Cover along the corridor.
  for (const [x, tex] of [
    [-11.4, 'cajon'],
    [-4.4, 'cajon_verde'],
    [4.6, 'cajon'],
  ] as const)
    e.solido(x, x + 1, 0, 1, -11, -10, tex)
  armarios(e, [9.6, 0, -12.4], 'sur', 4)
  // On the wall: a lamp that hangs would hide whoever passes below from the view from above.
  for (const x of [-9, 6.6]) foco(e, [x, 2.3, -12.4], 'sur', 'sodio', { fuerza: 1.7, alcance: 7 })
}

/**
 * The short cut: a gun looks on it, and its gate is heavier than anybody's patience under fire. Who blinds the gun first
 * has the time.
 */
function atajo(e: Escenario): void {
  e.hueco(-1.3, 1.3, 0, 2.8, Z[0], -4, 'invernadero')
  e.hueco(-0.8, 0.8, 0, 2.1, -10, Z[0])
  const z = -9.7
  puerta(e, VIVERO.puertas.atajo, [0, 0, z], {
    eje: 'x',
    ancho: 1.6,
    textura: 'rejilla',
    luz: 'rojo',
    ras: true,
    muro: 0.6,
    ticks: 730,
    soloOrvek: true,
  })
  e.barrera([-0.8, 0, z], [0.8, 0, z])
  // Here it is red, and the floor says so.
  e.malla.plano('franja', [-1.3, 0.008, -4], [2.6, 0, 0], [0, 0, -0.4])
  for (const s of [-1, 1])
    foco(e, [s * 1.3, 2.2, -4.8], s < 0 ? 'este' : 'oeste', 'rojo', { fuerza: 0.9, alcance: 4, tam: 0.16 })
  e.trampa(VIVERO.zonas.atajo, -1.3, 1.3, 0, 2, -12.4, -4)
}

/** The guard post, with a window on the beds. */
function puesto(e: Escenario): void {
  const x: Tramo = [-10.4, -4]
  e.hueco(...x, 0, 2.8, ...Z, 'oficina')
  e.hueco(-8.1, -6.9, 0, 2.1, -10, Z[0])
  puerta(e, VIVERO.puertas.puesto, [-7.5, 0, -9.7], { eje: 'x', textura: 'puerta', muro: 0.6 })
  // A window on the beds.
  e.hueco(-8.4, -5.4, 0.9, 2.3, Z[1], -4)
  vidriera(e, [-8.4, 0, -4.3], [-5.4, 0, -4.3], { alto: 2.3 })
  e.solido(-10.4, -8.5, 0, 0.8, -9.4, -8.7, 'maquina')
  armarios(e, [-4, 0, -7], 'oeste', 3)
  // Flat: from above one would see its rim from the cold store, without the wall.
  enPared(e, 'tablero', [-10.4, 1, -6.6], 'este', 1.2, 1.2, { grueso: 0.02 })
  colgante(e, [-7.2, 2.8, -7], 0.25, 'sodio', { fuerza: 2.3, alcance: 7 })
  e.trampa(VIVERO.zonas.puesto, ...x, 0, 2, ...Z)
}

/** The potting shed in which the gardener is locked up. */
function galpon(e: Escenario): void {
  const x: Tramo = [4, 10.4]
  e.hueco(...x, 0, 2.8, ...Z, 'invernadero')
  e.hueco(5.5, 6.7, 0, 2.1, -10, Z[0])
  puerta(e, VIVERO.puertas.jardinera, [6.1, 0, -9.7], {
    eje: 'x',
    nivel: null,
    textura: 'puerta_roja',
    luz: 'rojo',
    ras: true,
    muro: 0.6,
  })
  const { a, b } = VIDRIOS.jardinera
  e.hueco(a[0] - 1.2, b[0] + 1.2, 0, 2.3, Z[1], -4)
  vidriera(e, [a[0] - 1.2, 0, a[2]], a, { alto: 2.3 })
  vidriera(e, b, [b[0] + 1.2, 0, b[2]], { alto: 2.3 })
  // Her bench, with what she saved.
  e.solido(9.6, 10.4, 0, 0.85, -8.6, -5.4, 'madera')
  enPared(e, 'frascos', [10.4, 1.2, -7.6], 'oeste', 1.4, 1, { grueso: 0.25, marco: 'tablones' })
  bolsas(e, 4.5, -5.1, 0, 3)
  maceta(e, 4.6, -8.8, 0.9)
  foco(e, [7.5, 2.3, -9.4], 'sur', 'verde', { fuerza: 1.6, alcance: 6, tam: 0.22, ras: true })
  e.trampa(VIVERO.zonas.jardinera, ...x, 0, 2, ...Z)
}

/** On to the tower. */
function salida(e: Escenario): void {
  e.hueco(-1.4, 1.4, 0, 2.8, -19, -12.8, 'maquinas')
  e.hueco(-0.7, 0.7, 0, 2.1, -12.8, -12.4)
  puerta(e, VIVERO.puertas.norte, [0, 0, -12.6], { eje: 'x', ancho: 1.4, luz: 'verde' })
  enPared(e, 'puerta', [0, 0, -19], 'sur', 1.2, 2.1, { grueso: 0.06 })
  enPared(e, 'cartel_torre', [0, 2.2, -19], 'sur', 1.2, 0.3)
  foco(e, [-1.4, 2.3, -15.6], 'este', 'verde', { fuerza: 1, alcance: 7, tam: 0.22 })
  e.salida(VIVERO.zonas.alNorte, -1.4, 1.4, 0, 2.6, -19, -17.2, 'torre', LLEGADAS.torreSur)
}
