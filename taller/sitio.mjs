// Builds the pages with the bundler.
import { build } from 'vite'
import { RAIZ } from './rutas.mjs'

export async function construirSitio(opciones = {}) {
  await build({ root: RAIZ, configFile: `${RAIZ}/vite.config.ts`, logLevel: 'warn', ...opciones })
}
