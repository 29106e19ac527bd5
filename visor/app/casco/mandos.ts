// The player's two hands: which controller is which, and what the player's choice of hand changes.
import type { Object3D } from 'three'
import { mapaQuest, quest, vibraQuest } from '../../controles'
import { ponerArmaEnMano } from '../arma/vista'
import { enVR, R } from '../escena_base'
import { E } from '../estado'
import { ganchos } from '../ganchos'

export type Mano = 'left' | 'right'

/** Walks. */
export const manoMov = (): Mano => (quest.zurdo ? 'right' : 'left')
/** Turns, aims and fires. */
export const manoArma = (): Mano => (quest.zurdo ? 'left' : 'right')

/** Each remembers its hand from the moment it connects, in `userData.lado`. */
export const mandos = [0, 1].map(i => ({ rayo: R.xr.getController(i), puño: R.xr.getControllerGrip(i) }))
for (const { rayo, puño } of mandos)
  rayo.addEventListener('connected', e => {
    rayo.userData.lado = puño.userData.lado = e.data.handedness
  })

/** The controller in this hand, while the headset sees it. */
export function mandoDe(mano: Mano): Object3D | null {
  for (const { rayo } of mandos) if (rayo.visible && rayo.userData.lado === mano) return rayo
  return null
}

let zurdoAplicado: boolean | undefined

/** Once the panels are there, and whenever a setting of the controllers has changed. */
export function aplicarZurdo(): void {
  const { paneles } = E
  if (!paneles) return
  paneles.mapa = mapaQuest()
  paneles.intensidadVibra = vibraQuest()
  if (zurdoAplicado !== undefined && zurdoAplicado !== quest.zurdo && enVR()) {
    ponerArmaEnMano()
    ganchos.cambioDeMano?.()
  }
  zurdoAplicado = quest.zurdo
}
