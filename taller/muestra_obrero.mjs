// The thread that builds the sample pack: at once, then after each change. Modules that a change doesn't reach stay
// loaded, and so does what they made.
import { dirname, extname } from 'node:path'
import { parentPort, workerData } from 'node:worker_threads'
import { createServer, createServerModuleRunner, normalizePath } from 'vite'

const { raiz, carpeta } = workerData
/** Whoever saves several files saves them one after the other; ms. */
const ESPERA = 80

const vite = await createServer({
  root: raiz,
  configFile: false,
  appType: 'custom',
  logLevel: 'silent',
  optimizeDeps: { noDiscovery: true },
  server: { middlewareMode: true, hmr: false, ws: false, watch: null },
})
const { ssr } = vite.environments
const programa = createServerModuleRunner(ssr, { hmr: false })

/** Files that have changed since the pack was built for the last time. */
let cambiados = new Set()
let fallo = false

/** The modules that a file changes: itself, or those beside it, which read it. */
function modulosDe(archivo) {
  const suyos = [...(ssr.moduleGraph.getModulesByFile(archivo) ?? [])]
  if (suyos.length || extname(archivo) === '.ts') return suyos
  const vecinos = [...ssr.moduleGraph.fileToModulesMap].filter(([f]) => dirname(f) === dirname(archivo))
  return vecinos.flatMap(([, modulos]) => [...modulos])
}

/** A module that couldn't be loaded, for itself or for one that it needs, would stay so: it is read anew next time. */
function olvidarFallidos() {
  const olvidar = ({ id }) => {
    const m = ssr.moduleGraph.getModuleById(id)
    if (m) ssr.moduleGraph.invalidateModule(m)
  }
  const cargados = [...programa.evaluatedModules.idToModuleMap.values()]
  return Promise.all(cargados.map(m => m.promise?.catch(() => olvidar(m))))
}

/** Answers whether the pack is another one, and what to tell whoever builds it. */
async function construir() {
  const inicio = performance.now()
  const estos = cambiados
  cambiados = new Set()
  for (const archivo of estos) for (const m of modulosDe(archivo)) ssr.moduleGraph.invalidateModule(m)
  try {
    const { armar } = await programa.import('/muestra/armar.ts')
    const { length: n } = await armar().guardar(carpeta)
    const s = ((performance.now() - inicio) / 1000).toFixed(1)
    const dice = n || fallo ? `Sample game: ${n} changed file${n === 1 ? '' : 's'}, ${s} s` : null
    fallo = false
    return { cambia: n > 0, dice }
  } catch (e) {
    // They are still to be built, with whatever mends them.
    for (const archivo of estos) cambiados.add(archivo)
    fallo = true
    await olvidarFallidos()
    const { explicar } = await programa.import('/muestra/revisar/lugar.ts')
    return { cambia: false, dice: `\nThe sample game can't be built, the last one stays:\n${explicar(e)}\n` }
  }
}

parentPort.postMessage(await construir())

let reloj
let trabajo = Promise.resolve()
parentPort.on('message', ruta => {
  const archivo = normalizePath(ruta)
  // Whatever comes new may be what was missing.
  if (!fallo && !modulosDe(archivo).length) return
  cambiados.add(archivo)
  clearTimeout(reloj)
  reloj = setTimeout(() => {
    trabajo = trabajo.then(async () => parentPort.postMessage(await construir()))
  }, ESPERA)
})
