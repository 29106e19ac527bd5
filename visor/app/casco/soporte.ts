// Where the player's own space hangs in the rig: what moves it, and the one place that puts it there.
import { Vector3 } from 'three'
import { soporteVR } from '../escena_base'
import { vrModo } from '../jugador/vistas'

/** The view from behind. */
export const terceraVR = {
  /** World point where the floor of the player's space should be; it glides. */
  S: new Vector3(),
  /** It ran in the last frame. */
  activo: false,
  /** The next frame puts it there at once. */
  saltar: true,
  /** The mount's place in this frame, in the rig; null in every other view. */
  aplicado: null as Vector3 | null,
}

/** First person: the character walks below the real head. */
export const cabezaVR = {
  /** What he has walked, taken back from the view; in the rig, always level. */
  off: new Vector3(),
  activo: false,
}

/** How far the view is lowered with the character's posture, m; negative is lower. */
export const bajaVR = { y: 0 }

export function colgarSoporte(): void {
  const { aplicado } = terceraVR
  if (aplicado) soporteVR.position.copy(aplicado)
  // The game's camera, which the big screen shows, is placed in the rig itself.
  else if (vrModo() === 'pantalla') soporteVR.position.set(0, 0, 0)
  else soporteVR.position.copy(cabezaVR.off).setY(bajaVR.y)
}

/** The headset has been taken off. */
export function soltarSoporte(): void {
  bajaVR.y = 0
  cabezaVR.off.set(0, 0, 0)
  cabezaVR.activo = terceraVR.activo = false
  terceraVR.saltar = true
  terceraVR.aplicado = null
  soporteVR.position.set(0, 0, 0)
}
