// Whether the game waits.
import { enVR } from './escena_base'
import { E } from './estado'

const panel = document.getElementById('panel')

/** The side menu lies over a stage that is played. In the headset its own menu or the camera mode does this. */
export function enPausa(): boolean {
  if (!E.juego) return false
  if (enVR()) return !!(E.casco?.modoCamara || E.paneles?.menuAbierto)
  return panel !== null && !panel.classList.contains('oculto')
}
