// Builds the site: the pages with the bundler, the service worker alone, and the list of all files with which it
// keeps them for offline use.
import { createHash } from 'node:crypto'
import { readFile, writeFile } from 'node:fs/promises'
import { join } from 'node:path'
import { build } from 'vite'
import { archivosDe } from './carpeta.mjs'
import { CONSTRUIDO, RAIZ } from './rutas.mjs'

const LISTA = 'sin_senal.json'

export async function construirSitio(opciones = {}) {
  await build({ root: RAIZ, configFile: `${RAIZ}/vite.config.ts`, logLevel: 'warn', ...opciones })
  await construirServicio(opciones.build?.outDir ?? CONSTRUIDO)
}

/** The worker must be one classic file at the site's root: as part of the main build it would begin with an import. */
async function construirServicio(sitio) {
  const construir = version =>
    build({
      root: RAIZ,
      configFile: false,
      logLevel: 'warn',
      publicDir: false,
      define: { SITIO: JSON.stringify(version) },
      build: {
        outDir: sitio,
        emptyOutDir: false,
        target: 'es2022',
        lib: { entry: join(RAIZ, 'paquete/sw.ts'), formats: ['iife'], name: 'sw', fileName: () => 'sw.js' },
      },
    })
  const archivos = (await archivosDe(sitio))
    .filter(a => a !== 'sw.js' && a !== LISTA && !a.endsWith('.map'))
    .sort()
  const suma = createHash('sha256')
  for (const a of archivos) suma.update(a).update(await readFile(join(sitio, a)))
  const datos = { version: suma.digest('hex').slice(0, 12), archivos }
  await construir(datos)
  await writeFile(join(sitio, LISTA), JSON.stringify(datos))
}
