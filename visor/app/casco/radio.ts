// The radio reads the headset's controllers by itself. Here each button of the player's map gets the place in which
// the radio looks for it.
import { accionQuest } from '../../controles'
import { R } from '../escena_base'
import { E } from '../estado'
import type { Mano } from './mandos'

/** Where the radio looks for an action. The trigger has a place of its own. */
const LUGARES: Partial<Record<string, number>> = { select: 3, circulo: 4, cruz: 5 }
const GATILLO = 0
const FISICOS = [1, 3, 4, 5] as const
/** Nobody has asked for so long: the radio has just been opened, ms. */
const RECIEN = 300

export interface FuenteVocast {
  handedness: Mano
  gamepad: { axes: readonly number[]; buttons: { pressed: boolean; value: number }[] }
}
const nueva = (): FuenteVocast => ({
  handedness: 'left',
  gamepad: { axes: [], buttons: Array.from({ length: 6 }, () => ({ pressed: false, value: 0 })) },
})
/** Kept and reused: they are asked for in every frame. */
const guardadas: FuenteVocast[] = []
const fuentes: FuenteVocast[] = []

let vocastXRult = Number.NEGATIVE_INFINITY
/** Of the headset: a frame that takes long is no closed radio. */
let cuadroUlt = Number.NEGATIVE_INFINITY
/** What went down before the radio opened isn't meant for it: it counts once it has been let go. */
const vocastXRignorar = new Set<number>()
/** One number for each hand's button. */
const clave = (lado: Mano, i: number) => (lado === 'right' ? 16 : 0) + i

function leer(f: FuenteVocast, de: Gamepad, i: number, lugar: number | undefined, recien: boolean): void {
  const k = clave(f.handedness, i)
  const abajo = de.buttons[i]?.pressed ?? false
  if (!abajo) vocastXRignorar.delete(k)
  else if (recien) vocastXRignorar.add(k)
  const b = lugar === undefined ? undefined : f.gamepad.buttons[lugar]
  if (!b || !abajo || vocastXRignorar.has(k)) return
  b.pressed = true
  b.value = 1
}

/** In every frame in which the radio is open. The answer is reused. */
export function fuentesVocastXR(): readonly FuenteVocast[] {
  const ahora = performance.now()
  const cuadro = E.paneles?.frame ?? 0
  const recien = ahora - vocastXRult > RECIEN && cuadro !== cuadroUlt + 1
  vocastXRult = ahora
  cuadroUlt = cuadro
  if (recien) vocastXRignorar.clear()
  fuentes.length = 0
  for (const { gamepad, handedness } of R.xr.getSession()?.inputSources ?? []) {
    if (!gamepad) continue
    const f = (guardadas[fuentes.length] ??= nueva())
    fuentes.push(f)
    f.handedness = handedness === 'right' ? 'right' : 'left'
    f.gamepad.axes = gamepad.axes
    for (const b of f.gamepad.buttons) {
      b.pressed = false
      b.value = 0
    }
    leer(f, gamepad, GATILLO, GATILLO, recien)
    for (const i of FISICOS) leer(f, gamepad, i, LUGARES[accionQuest(f.handedness, i) ?? ''], recien)
  }
  return fuentes
}
