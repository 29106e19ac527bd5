// The game stands still, and the player flies through it to look at it from everywhere.
import type { Vector3 } from 'three'
import { botonQuestDe } from '../../controles'
import { decir, enIngles } from '../../idioma'
import { aviso } from '../avisos'
import { enVR, rig } from '../escena_base'
import { E, enJuegoReal } from '../estado'
import { volar } from '../jugador/vuelo'
import { enEscena, puede } from '../modos'

/** How the player stood before he flew off. */
interface Antes {
  p: Vector3
  yaw: number
  vuelo: boolean
}
/** Null while the game runs. */
export let vrCamara: Antes | null = null

function volver({ p, yaw, vuelo }: Antes): void {
  vrCamara = null
  rig.position.copy(p)
  E.yaw = yaw
  rig.rotation.set(0, yaw, 0)
  volar(vuelo)
  aviso(decir({ en: 'Camera mode: over', es: 'Modo Cámara: fin' }))
}

export function alternarCamaraVR(): void {
  if (vrCamara) {
    volver(vrCamara)
    return
  }
  if (!enVR() || !enJuegoReal() || enEscena() || !puede('foto')) return
  vrCamara = { p: rig.position.clone(), yaw: E.yaw, vuelo: E.vuelo }
  volar(true)
  const b = botonQuestDe('start', enIngles()) ?? 'START'
  aviso(
    decir({
      en: `Camera mode: the game stands still. Fly with the stick (${b}: leave)`,
      es: `Modo Cámara: el juego está quieto. Volá con la palanca (${b}: salir)`,
    }),
    4000,
  )
}

/** The stage goes, or the headset: he is back where he stood. */
export function terminarCamaraVR(): void {
  if (vrCamara) volver(vrCamara)
}
