// Nobody stops at arm's length behind a back: whoever presses the button a step too early takes that step first.
import type { Guardia, Juego } from '../../juego'
import { enVR } from '../escena_base'
import { E } from '../estado'

/** How much further than his arm he gets so, m. */
const PASO = 0.9
/** Whoever is gone after so long is gone, s. */
const LIMITE = 0.5

/** Whom the button grabs now. In a hunt nobody lets him come so near. */
export const alAlcance = (juego: Juego): Guardia | null =>
  juego.aMano(juego.com.modo === 1 || enVR() ? 0 : PASO)

let falta = 0

/** The button goes down with nothing in his hands. */
export function darZancada(juego: Juego): void {
  const s = E.orvekScript
  const g = juego.aMano() ? null : alAlcance(juego)
  if (!g || s.destino) return
  s.destino = { p: g.o.position, t: 0 }
  falta = LIMITE
}

/** In every frame, until he has him. */
export function seguirZancada(dt: number): void {
  if (falta <= 0) return
  falta -= dt
  const { juego } = E
  if (falta > 0 && juego && !juego.agarrar()) return
  falta = 0
  E.orvekScript.destino = null
}
