// The player's body: the record that lives as long as its stage.
import type { AnimationAction, Object3D } from 'three'
import type { Animador, ConjuntoAnim } from '../anim'
import type { LuzPersonaje } from './lampara'

export interface Cuerpo {
  /** The model, its origin between the feet. */
  obj: Object3D
  an: Animador
  /** The body's own pistol, on its right hand. */
  arma: Object3D | null
  /** The player's motions; absent until they have loaded. */
  datos: ConjuntoAnim | null
  pidioDatos: boolean
  /** Hidden for a first-person view; it still casts its shadow. */
  oculto: boolean
  /** Whether the last frame showed the player from outside. */
  tercera: boolean | null
  luz: LuzPersonaje | null
  /** Seconds that the body has lived. */
  reloj: number
  /** Posture and stillness in the last frame. */
  postPrev: number | null
  quietoPrev: boolean
  /** A motion between two postures; `hasta` by `reloj`. */
  trans: { n: number; hasta: number; arranque: boolean } | null
  /** A shot that is still seen after the button was let go. */
  ataque: { n: number; hasta: number } | null
  disparoPrev: boolean
  /** Actions that move the torso alone, by clip; null where the set lacks it. */
  torso: Map<string, AccionTorso | null>
  torsoActual: string | null
  /** The whole-body clip of this frame. */
  clip: string | null
  accion: AnimationAction | null
}

export interface AccionTorso {
  accion: AnimationAction
  /** Share of the torso that this action has, 0..1. */
  f: number
}

export const nuevoCuerpo = (
  obj: Object3D,
  an: Animador,
  arma: Object3D | null,
  datos: ConjuntoAnim | null = null,
): Cuerpo => ({
  obj,
  an,
  arma,
  datos,
  pidioDatos: false,
  oculto: false,
  tercera: null,
  luz: null,
  reloj: 0,
  postPrev: null,
  quietoPrev: true,
  trans: null,
  ataque: null,
  disparoPrev: false,
  torso: new Map(),
  torsoActual: null,
  clip: null,
  accion: null,
})
