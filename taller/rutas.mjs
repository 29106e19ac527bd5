// Where the workshop puts what it makes. Both folders can be moved, so that several people or
// test runs can build side by side in one checkout.
import { dirname, resolve } from 'node:path'
import { fileURLToPath } from 'node:url'

export const RAIZ = dirname(dirname(fileURLToPath(import.meta.url)))
/** Where they lie when nobody names another place: nobody else's files are there. */
export const DE_FABRICA = { sitio: resolve(RAIZ, 'construido'), paquete: resolve(RAIZ, 'paquete-muestra') }
/** The built site. */
export const CONSTRUIDO = resolve(RAIZ, process.env.HW_CONSTRUIDO || DE_FABRICA.sitio)
/** The sample pack, as a folder: what the pages see below `assets/`. */
export const PAQUETE = resolve(RAIZ, process.env.HW_PAQUETE || DE_FABRICA.paquete)
