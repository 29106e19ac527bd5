import { resolve } from 'node:path'
import { defineConfig, type Plugin } from 'vite'
import { exigirPropia, marcarPropia } from './taller/carpeta.mjs'
import { CONSTRUIDO, PAQUETE, RAIZ } from './taller/rutas.mjs'
import { enviarArchivo, rutaPaquete, rutaPedida } from './taller/servidor.mjs'

/** While developing, the server answers the sample pack's files itself. */
const servirPaquete = (): Plugin => ({
  name: 'paquete-de-muestra',
  configureServer(servidor) {
    servidor.middlewares.use(async (req, res, seguir) => {
      const ruta = rutaPaquete(rutaPedida(req) ?? '')
      if (ruta === null) return seguir()
      if (!(await enviarArchivo(PAQUETE, ruta, req, res))) res.writeHead(404).end()
    })
  },
})

/**
 * A second lock on what the data pack may bring: the built pages connect to nobody else, and show nobody else's pictures
 * and media. The worker that downloads a pack has no such rule: a site may offer one that lies elsewhere.
 */
const soloLoPropio = (): Plugin => {
  const de = "'self' data: blob:"
  const content = `connect-src ${de}; img-src ${de}; media-src ${de}`
  return {
    name: 'solo-lo-propio',
    apply: 'build',
    transformIndexHtml: () => [
      { tag: 'meta', attrs: { 'http-equiv': 'Content-Security-Policy', content }, injectTo: 'head-prepend' },
    ],
  }
}

/** The bundler empties the site's folder: only if it is the site's. */
const carpetaPropia = (): Plugin => {
  let sitio = ''
  return {
    name: 'carpeta-propia',
    apply: 'build',
    configResolved({ root, build }) {
      sitio = resolve(root, build.outDir)
    },
    buildStart: () =>
      exigirPropia(sitio).catch((e: Error) => {
        // Below the bundler's own trace nobody would find it.
        console.error(e.message)
        process.exit(1)
      }),
    // By now it is empty.
    generateBundle: () => marcarPropia(sitio),
  }
}

/** The game's code begins to come while the player page still finds out who answers the pack. */
const juegoAdelantado = (): Plugin => ({
  name: 'juego-adelantado',
  apply: 'build',
  transformIndexHtml: {
    order: 'post',
    handler(html, { bundle = {}, path }) {
      if (path !== '/visor/index.html') return
      const trozos = Object.values(bundle).filter(t => t.type === 'chunk')
      const archivos = new Set<string>()
      const sumar = (t: (typeof trozos)[number] | undefined) => {
        if (!t || archivos.has(t.fileName)) return
        archivos.add(t.fileName)
        for (const otro of t.imports) sumar(trozos.find(t => t.fileName === otro))
      }
      sumar(trozos.find(t => t.facadeModuleId === `${RAIZ}/visor/app.ts`))
      return [...archivos]
        .filter(a => !html.includes(a))
        .map(a => ({
          tag: 'link',
          attrs: { rel: 'modulepreload', crossorigin: true, href: `../${a}` },
          injectTo: 'head',
        }))
    },
  },
})

export default defineConfig({
  root: RAIZ,
  base: './',
  appType: 'mpa',
  publicDir: 'publico',
  plugins: [servirPaquete(), soloLoPropio(), juegoAdelantado(), carpetaPropia()],
  worker: { format: 'es' },
  server: { watch: { ignored: ['**/construido/**', '**/paquete-muestra/**'] } },
  build: {
    outDir: CONSTRUIDO,
    // `assets/` is the data pack's address.
    assetsDir: 'codigo',
    emptyOutDir: true,
    target: 'es2022',
    chunkSizeWarningLimit: 3000,
    rolldownOptions: {
      input: {
        lanzador: 'index.html',
        primera: 'app/index.html',
        visor: 'visor/index.html',
        sinUsar: 'visor/sin_usar.html',
      },
      output: {
        // The pages share modules; without this a shared chunk runs before the input module.
        strictExecutionOrder: true,
        // The compressor writes a function with a single caller into it, where each call makes it anew: a third of all
        // garbage in play, for a fiftieth of the download.
        minify: { compress: false, mangle: true, codegen: true },
      },
      checks: { circularDependency: true },
      onLog(nivel, aviso, seguir) {
        if (aviso.code === 'CIRCULAR_DEPENDENCY') throw new Error(aviso.message)
        seguir(nivel, aviso)
      },
    },
  },
})
