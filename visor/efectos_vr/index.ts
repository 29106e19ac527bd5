// What the challenge rooms draw on top of their stage: light in the console's manner, sparks along the edges, the goal's
// turn, and how the player comes and goes.
import { ANG } from '../comun/unidades'

export { rand } from './azar'
export { Chispas, type OpcionesChispas } from './chispas'
export { materialConsola, texturaConsola } from './material'
export {
  type Destello,
  Materializacion,
  type OpcionesMaterializacion,
  type Proyectar,
} from './materializacion'
export { type Quads, quads } from './quads'
export { Warp } from './warp'

/** The goal's marker turns so far in a tick, radians. */
export const GIRO_META = 68 * ANG
