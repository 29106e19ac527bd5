// The launcher: ways into the game when there is a pack, else the first screen.
import './primera.css'
import { traducirPagina } from '../paquete/frases'
import { hayPaquete } from '../paquete/servicio'

traducirPagina()

/** Whether the pack lists models, for the museum and the catalogue. */
async function hayModelos(): Promise<boolean> {
  try {
    const indice: unknown = await (await fetch('visor/assets/modelos/indice.json')).json()
    return typeof indice === 'object' && indice !== null && 'modelos' in indice
  } catch {
    return false
  }
}

if (await hayPaquete(new URL('./', location.href))) {
  document.querySelector('main')?.removeAttribute('hidden')
  if (await hayModelos()) for (const a of document.querySelectorAll('.modelos')) a.removeAttribute('hidden')
} else location.replace('app/index.html')
