// Where the player stands after going from one stage to another: feet in metres, and facing.
import { RUMBO } from '../mundo/escenario'
import type { V3 } from '../mundo/horno'

const lugar = (x: number, y: number, z: number, rumbo: number): { p: V3; rumbo: number } => ({
  p: [x, y, z],
  rumbo,
})

export const LLEGADAS = {
  salinaPorton: lugar(3.5, 0, -16, RUMBO.sur),
  salinaDesague: lugar(-26.5, 0, -20.6, RUMBO.sur),
  bombasPorton: lugar(0, 0, 12.2, RUMBO.norte),
  bombasDesague: lugar(-15.6, -3.6, 3.4, RUMBO.este),
} as const
