// The launcher: ways into the game when there is a pack, else the first screen.
import './primera.css'
import { traducirPagina } from '../paquete/frases'
import { hayPaquete } from '../paquete/servicio'

traducirPagina()

/** Ways that not every pack has, by their links' class: what leads there is this key of the pack's file. */
const LISTAS = { modelos: 'modelos/indice.json', entradas: 'vr/menu.json' }

async function ofrecer([clave, archivo]: [clave: string, archivo: string]): Promise<void> {
  const lista: unknown = await fetch(`visor/assets/${archivo}`)
    .then(r => r.json())
    .catch(() => null)
  if (typeof lista !== 'object' || lista === null || !(clave in lista)) return
  for (const a of document.querySelectorAll(`.${clave}`)) a.removeAttribute('hidden')
}

if (await hayPaquete(new URL('./', location.href))) {
  document.querySelector('main')?.removeAttribute('hidden')
  await Promise.all(Object.entries(LISTAS).map(ofrecer))
} else location.replace('app/index.html')
