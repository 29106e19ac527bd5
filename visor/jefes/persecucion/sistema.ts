// What all who take part in one chase share. The player's vehicle stays at the origin; the world, the enemies and
// whatever lies on the road move past it. Who runs the chase steps it once with the rules, in this order: `frame`
// counts, `pos` takes `posSiguiente` and the track moves by it, then the actors, each adding `pos` to its own place,
// the bullets, the effects, the player's vehicle, which says how far the world moves next, and at last the camera.

import type { BalaJeep } from './bala'
import type { Blanco } from './blancos'
import type { Efecto } from './efectos'
import { type V, V3 } from './numeros'

export interface ActorJeep {
  /** One step. */
  act(): void
  destruir(): void
}

/** Turns an offset into a point, such as one that rides on a vehicle. */
type Punto = (off: V) => V

export interface Sistema {
  /** How far the world moves in this step; and in the next one. */
  pos: V
  posSiguiente: V
  /** Where the player's vehicle was on the track a step ago. */
  absX: number
  absZ: number
  /** The stretch of track that raised the event, and the event's code; 0 none. */
  gate: V
  estado: number
  /** The track waits at some places until one of these is spent. */
  permisos: number
  /** Who drives: 0 or 1. */
  c: number
  banderasOrvek: number
  banderasIdria: number
  banderasVosska: number
  /** 1 while the player's gunner has a target. */
  fijando: number
  /** 1 once somebody at the obstacle has raised the alarm. */
  alerta: number
  cabezaOrvek: V
  cabezaIdria: V
  cabezaVosska: V
  /** Eye of a scene and what it looks at; each may follow somebody. */
  ojoVivo: V
  miraViva: V
  ojoDe: Punto | null
  ojoOff: V
  miraDe: Punto | null
  miraOff: V
  scroll: ActorJeep | null
  jeep: ActorJeep | null
  orvek: ActorJeep | null
  idria: ActorJeep | null
  jeep2: ActorJeep | null
  vosska: ActorJeep | null
  blancos: Blanco[]
  balas: BalaJeep[]
  actores: ActorJeep[]
  fx: Efecto[]
  /** Bits of the game's status word: see `GAME_STATUS`. */
  gameStatus: number
  frame: number
}

export const GAME_STATUS = {
  escena: 1 << 30,
  sinControl: (1 << 13) | (1 << 17) | (1 << 19) | (1 << 22) | (1 << 28),
} as const

export const nuevoSistema = (): Sistema => ({
  pos: V3(),
  posSiguiente: V3(),
  absX: 0,
  absZ: 0,
  gate: V3(),
  estado: 0,
  permisos: 0,
  c: 0,
  banderasOrvek: 0,
  banderasIdria: 0,
  banderasVosska: 0,
  fijando: 0,
  alerta: 0,
  cabezaOrvek: V3(),
  cabezaIdria: V3(),
  cabezaVosska: V3(),
  ojoVivo: V3(),
  miraViva: V3(),
  ojoDe: null,
  ojoOff: V3(),
  miraDe: null,
  miraOff: V3(),
  scroll: null,
  jeep: null,
  orvek: null,
  idria: null,
  jeep2: null,
  vosska: null,
  blancos: [],
  balas: [],
  actores: [],
  fx: [],
  gameStatus: 0,
  frame: 0,
})

/** Ends what flies and burns, and whoever takes part. */
export function soltarSistema(sis: Sistema): void {
  for (const b of [...sis.balas]) b.destruir()
  for (const e of sis.fx.splice(0)) e.fin()
  for (const a of sis.actores.splice(0)) a.destruir()
}
