// Where the workshop puts what it makes. Both folders can be moved, so that several people or
// test runs can build side by side in one checkout.
import { dirname, resolve } from 'node:path'
import { fileURLToPath } from 'node:url'

export const RAIZ = dirname(dirname(fileURLToPath(import.meta.url)))
/** The built site. */
export const CONSTRUIDO = resolve(RAIZ, process.env.HW_CONSTRUIDO || 'construido')
/** The sample pack, as a folder: what the pages see below `assets/`. */
export const PAQUETE = resolve(RAIZ, process.env.HW_PAQUETE || 'paquete-muestra')
