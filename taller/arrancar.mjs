// `npm start`: installs what is missing, builds the sample pack and the site, and serves them.
// With --fuentes it serves the sources instead, reloading on change: theirs, and that of the sample game.
import { correr, herramienta, instalar } from './instalar.mjs'
import { CONSTRUIDO, PAQUETE, RAIZ } from './rutas.mjs'

instalar()
console.log('Building the sample game…')

const puerto = Number(process.env.PORT ?? 5180)
if (process.argv.includes('--fuentes')) {
  const { createServer } = await import('vite')
  const { seguirMuestra } = await import('./muestra_viva.mjs')
  const vite = await createServer({
    root: RAIZ,
    configFile: `${RAIZ}/vite.config.ts`,
    server: { port: puerto },
  })
  await seguirMuestra({
    vigia: vite.watcher,
    alCambiar: () => vite.environments.client.hot.send({ type: 'full-reload' }),
  })
  await vite.listen()
  console.log(`\nSources, reloading on change: ${vite.resolvedUrls?.local[0]}visor/\n`)
} else {
  correr(herramienta('tsx'), ['muestra/construir.ts'], { shell: process.platform === 'win32' })
  const { construirSitio } = await import('./sitio.mjs')
  const { servir } = await import('./servidor.mjs')
  console.log('Building the pages…')
  await construirSitio()
  const op = { sitio: CONSTRUIDO, paquete: PAQUETE }
  const s = await servir({ ...op, puerto }).catch(e => {
    if (e.code !== 'EADDRINUSE') throw e
    return servir(op)
  })
  console.log(`\nHarrowmark is ready: open ${s.url}visor/\nCtrl+C ends it.\n`)
}
