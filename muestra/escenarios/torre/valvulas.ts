// The ground floor: risers, valves, and the way in from the glasshouse.
import type { Escenario } from '../../mundo/escenario'
import { puerta } from '../../mundo/mecanismos'
import {
  barriles,
  bolsas,
  cano,
  colgante,
  enPared,
  foco,
  obstaculo,
  tanque,
  valvula,
} from '../../mundo/utileria'
import type { Aporte } from '../aporte'
import { LLEGADAS } from '../llegadas'
import { ALTO, ARCHIVO, TORRE } from './nombres'

export const valvulas: Aporte = {
  nombre: 'valvulas',
  mundo: e => {
    e.inicio(LLEGADAS.torreSur.p, LLEGADAS.torreSur.rumbo)
    entrada(e)
    bajantes(e)
    bultos(e)
    // Sodium at the foot of the stairs and over the round; the west side lies in the dark.
    colgante(e, [-5.4, 5.4, -5.6], 2.3, 'sodio', { fuerza: 6, alcance: 9.5 })
    colgante(e, [0.5, 5.4, 4.4], 2.3, 'sodio', { fuerza: 5.5, alcance: 9 })
    colgante(e, [5.6, 5.4, -4.8], 2.3, 'sodio', { fuerza: 5, alcance: 9 })
    foco(e, [-8, 1.3, 7.2], 'este', 'verde', { fuerza: 1, alcance: 4.5, tam: 0.18 })
  },
}

/** The way in from the glasshouse. */
function entrada(e: Escenario): void {
  // A buttress holds the corridor: as high as the tower, so that the view from above looks in.
  e.solido(-2, 2, -1, ARCHIVO + 5.6, 8.8, 14.4, 'ladrillo')
  e.hueco(-1.2, 1.2, 0, 2.6, 8.8, 13.8, 'maquinas')
  e.hueco(-0.7, 0.7, 0, 2.1, 8, 8.8)
  puerta(e, TORRE.puertas.sur, [0, 0, 8.4], { eje: 'x', ancho: 1.4, muro: 0.8, opts: { a: [1] } })
  foco(e, [-1.2, 2.1, 11.4], 'este', 'verde', { fuerza: 1.1, alcance: 5, tam: 0.2 })
  enPared(e, 'cartel_vivero', [0, 2, 13.8], 'norte', 1.2, 0.3)
  e.salida(TORRE.zonas.alSur, -1.2, 1.2, 0, 2.4, 12.4, 13.8, 'vivero', LLEGADAS.viveroNorte)
  e.trampa(TORRE.zonas.entrada, -2, 2, 0, 2, 5.6, 8)
}

/** Two risers carry the tank's water: at the northern wall, where they hide nobody. */
function bajantes(e: Escenario): void {
  for (const [x, z] of [
    [-4.4, -7.55],
    [4.6, -7.55],
  ] as const) {
    cano(e, { r: 0.34 }, [x, 0.3, z], [x, ALTO - 0.6, z])
    obstaculo(e, [x, 0, z], 0.38, 2.4)
    valvula(e, [x, 1.2, z + 0.45], 'foco_rojo')
  }
}

/** What one ducks and hides behind. */
function bultos(e: Escenario): void {
  // The main across the room: one ducks behind it, and passes between it and the stairs.
  cano(e, { r: 0.42, solido: true }, [-4.9, 0.5, 3.2], [-2.6, 0.5, 3.2])
  cano(e, { r: 0.42, solido: true }, [-4.9, 0.5, -3.4], [-2.4, 0.5, -3.4])
  tanque(e, 5.6, 2.2, 1.1, 1.7)
  for (const z of [-3.4, -0.9]) e.solido(4.4, 6.4, 0, 1.2, z, z + 1.2, 'maquina')
  e.solido(-8, -7, 0, 1, 5.2, 6.2, 'cajon')
  e.solido(-5.6, -4.6, 0, 1, 5, 6, 'cajon_verde')
  bolsas(e, 3, 5, 0, 4)
  // From behind these whoever comes in sees the whole round, and nobody sees him.
  for (const x of [0.2, 1.2]) bolsas(e, x, 5.9, 0, 5)
  barriles(e, 0, [7.4, 7.2], [6.7, 7.4], [7.5, -7.4])
}
