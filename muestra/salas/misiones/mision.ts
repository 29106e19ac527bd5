// What one mission of the catalogue says of itself. `registro.ts` makes its files.
import type { IT, WP } from '../../../visor/comun/equipo'
import type { Actor } from '../../../visor/comun/tipos_nivel'
import type { Libreto } from '../../guion/libreto'
import type { Cuarto } from '../cuartos/cuarto'
import type { Marcas } from '../tabla'

/** What the player holds: how many of each. Without a mission's own things he comes as into a room. */
export interface Bolsa {
  armas?: Partial<Record<keyof typeof WP, number>>
  items?: Partial<Record<keyof typeof IT, number>>
  /** Already in his hand. */
  mano?: keyof typeof WP
}

export interface Mision {
  /** Its files bear this name. */
  clave: string
  titulo: readonly [string, string]
  grupo: Grupo
  /** Missions that must be cleared first. */
  tras?: readonly string[]
  cuarto: Cuarto
  /** One of the loft's own rooms: its stage is there already. */
  sala?: string
  bolsa?: Bolsa
  /** Seconds that it may take, and its three best results before anybody has played. */
  limite?: number
  marcas?: Marcas
  /** The results are points, not times. */
  puntos?: boolean
  /** How the mark on the floor differs: it may be hidden until the script shows it. */
  marca?: { oculta: true }
  /** What its rules say beyond that. */
  reglas?: object
  /** Targets and panes. */
  blancos?: readonly Actor[]
  guion?: (l: Libreto) => void
}

export const GRUPOS = {
  altillo: { pagina: 'THE LOFT', texto: 'ROOMS' },
  galeria: { pagina: 'THE RANGE', texto: 'TARGETS' },
  taller: { pagina: 'THE WORKSHOP', texto: 'MACHINES' },
  /** The engine knows this name: they are always open, and the title has a row for them. */
  photo: { pagina: 'THE BARN', texto: 'PHOTO SESSIONS' },
} as const
export type Grupo = keyof typeof GRUPOS
