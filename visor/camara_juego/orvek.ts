// The player as the camera sees him in one tick.
import { ALT_ORVEK } from '../comun/posturas'
import { ANG, limitar } from '../comun/unidades'
import type { CamaraJuego } from './camara_juego'
import { dentro } from './datos'
import { and12, poner, type Vec, vec } from './enteros'

/** Bits of the player's state that the camera knows. */
export const ESTADO = { INTRUDE: 0x2, MOVE: 0x10, SQUAT: 0x20, GROUND: 0x40, CAUTION: 0x10000 } as const

/** Height of the eye by stance, when the head's own isn't known; mm. */
const CABEZA = [1499, 873, 456] as const
/** The eye of somebody who lies looks up. */
const OJO_TIERRA = 320

interface Metros {
  x: number
  y: number
  z: number
}

/** What the page tells in every frame; all of it may be missing. */
export interface EntradaOrvek {
  /** Feet, metres. */
  pos?: Metros
  /** 0 standing, 1 crouched, 2 prone. */
  postura?: number
  /** Heading in 4096ths; else `rumbo` in radians, 0 facing −Z. */
  dir?: number
  rumbo?: number
  /** State bits; made from the rest when absent. */
  estado?: number
  /** Back against a wall. */
  pared?: boolean
  /** World height of the head, metres; or a point at that height. */
  cabezaY?: number | null
  cabeza?: Metros | null
  /** First person is asked for. */
  primeraPersona?: boolean
  /** Look up and down, 4096ths. */
  mirar?: number
  /** Held pad buttons, console bits. */
  botones?: number
  /** Offset of the eye that leans round a corner, metres. */
  asomar?: Metros | null
}

export class VistaOrvek {
  /** Feet, control point and eye, mm. */
  readonly pies = vec()
  readonly mov = vec()
  readonly cab = vec()
  readonly asomar = vec()
  dir = 0
  estado = 0
  botones = 0
  pared = false
  /** Height of the floor. */
  piso = 0
  ducto = false
  fp: 0 | 1 = 0
  mirar = 0
}

/** A place that is none leaves the last one: in a glide it would stay for ever. */
const aMm = (v: Vec, m: Metros) => {
  if (Number.isFinite(m.x + m.y + m.z))
    poner(v, Math.round(m.x * 1000), Math.round(m.y * 1000), Math.round(m.z * 1000))
}
const ORIGEN = { x: 0, y: 0, z: 0 }

/** Fills the camera's view of the player. */
export function infoOrvek(c: CamaraJuego, s: EntradaOrvek): VistaOrvek {
  const sn = c.orvek
  const postura = limitar(Math.trunc(s.postura ?? 0), 0, 2)
  sn.dir = s.dir ?? (s.rumbo === undefined ? 0 : and12(Math.round((s.rumbo + Math.PI) / ANG)))
  aMm(sn.pies, s.pos ?? ORIGEN)
  sn.piso = sn.pies.y
  poner(sn.mov, sn.pies.x, sn.piso + ALT_ORVEK[postura], sn.pies.z)
  const cabeza = s.cabezaY ?? s.cabeza?.y
  const alto =
    typeof cabeza === 'number' && Number.isFinite(cabeza)
      ? Math.round(cabeza * 1000) + (postura === 2 ? OJO_TIERRA : 0)
      : sn.piso + CABEZA[postura]
  poner(sn.cab, sn.mov.x, alto, sn.mov.z)

  sn.ducto = postura === 2 && c.datos.ductos.some(b => dentro(b, sn.mov))
  sn.pared = !sn.ducto && s.pared === true
  sn.estado =
    s.estado ??
    (postura === 1 ? ESTADO.SQUAT : postura === 2 ? ESTADO.GROUND : 0) | (sn.pared ? ESTADO.CAUTION : 0)
  if (sn.ducto) sn.estado |= ESTADO.INTRUDE
  aMm(sn.asomar, (!sn.ducto && s.asomar) || ORIGEN)
  sn.botones = s.botones ?? 0
  sn.fp = sn.ducto || s.primeraPersona ? 1 : 0
  sn.mirar = Math.trunc(s.mirar ?? 0)
  return sn
}
