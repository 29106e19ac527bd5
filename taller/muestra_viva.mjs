// Builds the sample pack again whenever the program that makes it changes, while the sources are served. It works on a
// thread of its own: pages are served meanwhile.
import { Worker } from 'node:worker_threads'
import { PAQUETE, RAIZ } from './rutas.mjs'

/**
 * Ends once the pack has been built for the first time, or can't be. `vigia` tells of changed files, `alCambiar` is
 * called for another pack, `decir` gets what the builder should know.
 * @param {{vigia: import('node:events').EventEmitter, alCambiar: () => void, decir?: (texto: string) => void,
 *   raiz?: string, carpeta?: string}} op
 * @returns {Promise<Worker>}
 */
export function seguirMuestra({ vigia, alCambiar, decir = console.log, raiz = RAIZ, carpeta = PAQUETE }) {
  const obrero = new Worker(new URL('./muestra_obrero.mjs', import.meta.url), {
    workerData: { raiz, carpeta },
  })
  vigia.on('all', (_, archivo) => obrero.postMessage(archivo))
  return new Promise(listo => {
    obrero.on('message', ({ cambia, dice }) => {
      if (dice) decir(dice)
      if (cambia) alCambiar()
      listo(obrero)
    })
    obrero.on('error', e => {
      decir(`The sample game isn't followed any more: ${e.stack ?? e}`)
      listo(obrero)
    })
  })
}
