// Where the player stands after going from one stage to another: feet in metres, and facing.
import { RUMBO } from '../mundo/escenario'
import type { V3 } from '../mundo/horno'

export interface Llegada {
  p: V3
  rumbo: number
  /** Where a stage has storeys: the map from whose floor the height counts. */
  mapa?: string
}

const lugar = (x: number, y: number, z: number, rumbo: number, mapa?: string): Llegada => ({
  p: [x, y, z],
  rumbo,
  ...(mapa ? { mapa } : {}),
})

export const LLEGADAS = {
  /** Behind the gate, which opens before him: from outside nobody sees him come. */
  salinaPorton: lugar(3.5, 0, -19.4, RUMBO.sur),
  salinaDesague: lugar(-26.5, 0, -20.6, RUMBO.sur),
  bombasPorton: lugar(0, 0, 12.2, RUMBO.norte),
  /** Behind a door: the man in the pit doesn't look in. */
  bombasDesague: lugar(-16.5, -3.6, 3.45, RUMBO.este),
  bombasNorte: lugar(0, 0, -11, RUMBO.sur),
  viveroSur: lugar(0, 0, 16.2, RUMBO.norte),
  viveroNorte: lugar(0, 0, -15.4, RUMBO.sur),
  torreSur: lugar(0, 0, 10.6, RUMBO.norte),
  /** Down from Odrel's hall, before his door: he looks across the archive to the stairs. */
  torreArriba: lugar(-7.3, 2.4, -4.7, 512, 'TORRE_ARCHIVO'),
  cima: lugar(0, 0, 8.6, RUMBO.norte),
  camino: lugar(0, 0, 0.4, RUMBO.norte),
  valle: lugar(1, 0.02, 8, RUMBO.norte),
} as const
