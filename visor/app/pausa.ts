// Whether the game waits.
import { enVR } from './escena_base'
import { E } from './estado'

const panel = document.getElementById('panel')

/**
 * The side menu lies over a stage that is played. In the headset its own menu or the camera mode does this; but what
 * hides that menu goes on, or nobody could ever get to it.
 */
export function enPausa(): boolean {
  if (!E.juego) return false
  const { paneles } = E
  if (enVR()) return !!(E.casco?.modoCamara || (paneles?.menuAbierto && !paneles.menuTapado))
  return panel !== null && !panel.classList.contains('oculto')
}
