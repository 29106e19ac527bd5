// Draws the picture of a frame. Whoever shows it in a way of his own has a turn here: the first that answers true
// has drawn it. Nobody's turn is the plain picture.
import { cam, R, scene } from './escena_base'

/** `dt` is the game's time in seconds. */
type Turno = (dt: number) => boolean
const turno = (): Turno | null => null

export const DIBUJAN = {
  /** The headset's big screen. */
  pantalla: turno(),
  /** Has a camera of its own. */
  catalogo: turno(),
  agua: turno(),
  comparador: turno(),
}

/** Round everything that a frame draws, also when it fails. */
export const MARCO = {
  empezar: null as (() => void) | null,
  terminar: null as (() => void) | null,
}

/** A picture in the picture, drawn just before it: the headset's scope. */
export const ANTES = { ventanaMira: null as (() => void) | null }

export function dibujar(dt: number): void {
  ANTES.ventanaMira?.()
  const { pantalla, catalogo, agua, comparador } = DIBUJAN
  if (!pantalla?.(dt) && !catalogo?.(dt) && !agua?.(dt) && !comparador?.(dt)) R.render(scene, cam)
}
