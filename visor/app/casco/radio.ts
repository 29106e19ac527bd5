// The radio in the headset: its screen stands before the player, and his controllers work it.
import * as THREE from 'three'
import { accionQuest } from '../../controles'
import type { Vocast } from '../../vocast'
import { cam, R, soporteVR } from '../escena_base'
import { abrirVocast } from '../jugador/acciones'

/** Metres before the eyes. */
const LEJOS = 1.1
const ojos = new THREE.Vector3()
const mirada = new THREE.Vector3()

/** At every opening: where he looks now. */
export function ponerPanelRadio(v: Vocast): void {
  if (!v.malla) {
    const malla = v.panelVR(THREE)
    if (!malla) return
    // No wall stands before it.
    malla.renderOrder = 1000
    if (malla.material instanceof THREE.Material) malla.material.depthTest = false
    soporteVR.add(malla)
  }
  cam.getWorldPosition(ojos)
  cam.getWorldDirection(mirada).setY(0).normalize()
  v.malla?.position.copy(ojos).addScaledVector(mirada, LEJOS)
  soporteVR.worldToLocal(v.malla?.position ?? mirada)
  v.malla?.lookAt(ojos)
  if (v.malla) v.malla.visible = true
}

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
  else if (select && !conSelect) abrirVocast()
  conSelect = select
}
