// The launcher: ways into the game when there is a pack, else the first screen.
import './primera.css'
import { traducirPagina } from '../paquete/frases'
import { hayPaquete } from '../paquete/servicio'

traducirPagina()

if (await hayPaquete(new URL('./', location.href))) document.querySelector('main')?.removeAttribute('hidden')
else location.replace('app/index.html')
