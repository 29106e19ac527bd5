// The radio in the headset: the player's controllers open it and work it.
import { accionQuest } from '../../controles'
import type { Vocast } from '../../vocast'
import { R } from '../escena_base'
import { E } from '../estado'
import { abrirVocast } from '../jugador/acciones'

/** Places in which the radio looks for the player's own buttons. */
const LUGARES = { select: 3, circulo: 4, cruz: 5 } as const
const FISICOS = [1, 3, 4, 5]

interface Fuente {
  gamepad: { axes: readonly number[]; buttons: { pressed: boolean }[] }
}
const fuentes: Fuente[] = []
const nueva = (): Fuente => ({
  gamepad: { axes: [], buttons: Array.from({ length: 6 }, () => ({ pressed: false })) },
})

/** What went down before the radio opened isn't meant for it: it counts once it has been let go. */
const ajenos = new Set<string>()

function leerFuentes(recien: boolean): readonly Fuente[] {
  const entradas = R.xr.getSession()?.inputSources ?? []
  let n = 0
  for (const { gamepad, handedness } of entradas) {
    if (!gamepad || handedness === 'none') continue
    fuentes[n] ??= nueva()
    const f = fuentes[n++]
    if (!f) break
    f.gamepad.axes = gamepad.axes
    const { buttons } = f.gamepad
    for (const b of buttons) b.pressed = false
    const poner = (lugar: number, i: number) => {
      const clave = `${handedness}${i}`
      const abajo = gamepad.buttons[i]?.pressed ?? false
      if (!abajo) ajenos.delete(clave)
      else if (recien) ajenos.add(clave)
      const b = buttons[lugar]
      if (b && abajo && !ajenos.has(clave)) b.pressed = true
    }
    poner(0, 0)
    for (const i of FISICOS) {
      const accion = accionQuest(handedness, i)
      if (accion === 'select' || accion === 'circulo' || accion === 'cruz') poner(LUGARES[accion], i)
    }
  }
  fuentes.length = n
  return fuentes
}

let abierta = false
let conSelect = true

/** Once in every frame of the headset, after the radio's own step. */
export function mandosRadio(v: Vocast): void {
  const hay = leerFuentes(v.abierto && !abierta)
  abierta = v.abierto
  const select = hay.some(f => f.gamepad.buttons[LUGARES.select]?.pressed)
  if (abierta) v.leerXR(hay)
  else if (select && !conSelect && !E.casco?.ocupaMandos()) abrirVocast()
  conSelect = select
}
