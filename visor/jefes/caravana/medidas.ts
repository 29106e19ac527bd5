// Where things are on the truck road. The player's truck drives south; whoever hunts it comes up from the north.
import { MJ } from '../persecucion/jeep_base'

/** Chase millimetres for metres. */
export const mm = (metros: number): number => Math.round(metros / MJ)

/** Metres. The bed's floor is at height 0. */
export const PLATAFORMA = { ancho: 1.8, cola: -3.4, cabina: 2.6, borde: 0.75 } as const
export const CAMINO = -1.2
/** Brine on both sides of the road's dam. */
export const PILETA = -2.1
/** This far from the road's middle a truck that skids has left the dam behind. */
export const ORILLA = 7.5
/** Middles of the three lanes, in the order of the heaps of sacks. */
export const CARRILES = [-2.4, 0, 2.4] as const
/** Half as wide, and as long, as the trucks are; and where the gunner's muzzle is, from the middle of the bumper. */
export const CAMION = { ancho: 1.15, largo: 6.4, alto: 2.4, boca: [0.1, 3, -2.3] } as const
