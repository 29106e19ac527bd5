// The rules' only way to be heard: they name a sound, the page decides what it is.
import type { Vector3 } from 'three'

/** A key ("!", "golpe", "v_quien") or the number of an effect of the stage's sound bank. */
export type Sonido = string | number

/** The page sets the hook once at its start; without one the rules are silent. */
export const sfx: { hook: ((tipo: Sonido, pos: Vector3 | null) => unknown) | null } = { hook: null }

/** `pos` in metres; without it the sound is heard everywhere at full volume. */
export function sonido(tipo: Sonido, pos: Vector3 | null = null): void {
  sfx.hook?.(tipo, pos)
}
