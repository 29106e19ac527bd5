// What the page adds to the bare work: loading a stage against loading its models alone, a frame against the
// bare render of the same scene; and what twenty loads in a row leave behind.
import { fileURLToPath } from 'node:url'
import type { Page } from 'playwright-core'
import type { Object3D } from 'three'
import { abrirNavegador, abrirPagina } from '../pruebas/navegador'
import { CONSTRUIDO, PAQUETE } from '../taller/rutas.mjs'
import { servir } from '../taller/servidor.mjs'
import { comoScript } from './pagina/armar'

const VENTANA = { viewport: { width: 480, height: 270 } }
const CARGAS = 20
const CUADROS = 60

declare const Desnudo: { GLTFLoader: new () => { loadAsync(url: string): Promise<{ scene: Object3D }> } }

/** The bare model loader as one script. */
const cargadorDesnudo = () =>
  comoScript(fileURLToPath(import.meta.resolve('three/addons/loaders/GLTFLoader.js')), 'Desnudo')

const lista = (pagina: Page) =>
  pagina.waitForFunction(() => window.__qvr.juego && !window.__qvr.trabas.carga, null, { timeout: 60_000 })

/** Loads a stage as the player does in the menu; answers milliseconds until it can be played. */
async function cargarEscenario(pagina: Page, st: string): Promise<number> {
  await pagina.evaluate(id => {
    performance.clearMeasures('carga')
    const sel = document.getElementById('esc-sel')
    if (!(sel instanceof HTMLSelectElement)) throw new Error('no stage selector')
    sel.value = id
    sel.dispatchEvent(new Event('change'))
  }, st)
  await pagina.waitForFunction(() => performance.getEntriesByName('carga').length > 0, null, {
    timeout: 60_000,
  })
  await lista(pagina)
  return pagina.evaluate(() => performance.getEntriesByName('carga')[0].duration)
}

/** The same model files through the bare loader, as many at a time as the page loads, until they can be drawn. */
const cargarDesnudo = (pagina: Page, st: string) =>
  pagina.evaluate(async id => {
    const nivel = await (await fetch(`assets/niveles/${id}/nivel.json`)).json()
    const urls = new Set<string>(nivel.mapas.flatMap((m: { piezas: string[] }) => m.piezas))
    for (const a of nivel.actores) if (a.modelo) urls.add(a.modelo)
    urls.add('personajes/orvek.glb')
    const cola = [...urls]
    const { R, cam } = window.__qvr
    const gltf = new Desnudo.GLTFLoader()
    const inicio = performance.now()
    const obrero = async () => {
      for (let u = cola.pop(); u; u = cola.pop()) {
        const { scene } = await gltf.loadAsync(`assets/${u}`)
        await R.compileAsync(scene, cam)
      }
    }
    await Promise.all(Array.from({ length: 6 }, obrero))
    return performance.now() - inicio
  }, st)

/** Mean milliseconds of the page's own frame, and of the bare render of the same picture. */
const cuadros = (pagina: Page, n: number) =>
  pagina.evaluate(async total => {
    const { R, cam, escena } = window.__qvr
    const propios = await new Promise<number>(si => {
      const pedir = window.requestAnimationFrame
      let suma = 0
      let hechos = 0
      window.requestAnimationFrame = fn =>
        pedir.call(window, t => {
          const antes = performance.now()
          fn(t)
          suma += performance.now() - antes
          if (++hechos === total) {
            window.requestAnimationFrame = pedir
            si(suma / total)
          }
        })
    })
    let suma = 0
    for (let i = 0; i < total; i++) {
      await new Promise(requestAnimationFrame)
      const antes = performance.now()
      R.render(escena, cam)
      suma += performance.now() - antes
    }
    return { propios, desnudos: suma / total, llamadas: R.info.render.calls }
  }, n)

export async function medir(): Promise<Record<string, number | string>> {
  const servidor = await servir({ sitio: CONSTRUIDO, paquete: PAQUETE })
  const navegador = await abrirNavegador()
  try {
    const { pagina } = await abrirPagina(navegador, `${servidor.url}visor/?esc=prueba`, VENTANA)
    await pagina.addScriptTag({ content: await cargadorDesnudo() })
    await lista(pagina)
    const cdp = await pagina.context().newCDPSession(pagina)
    await cdp.send('Performance.enable')
    const estado = async () => {
      await cdp.send('HeapProfiler.collectGarbage')
      const { metrics } = await cdp.send('Performance.getMetrics')
      const de = (nombre: string) => metrics.find(m => m.name === nombre)?.value ?? 0
      const memoria = await pagina.evaluate(() => {
        const { geometries, textures } = window.__qvr.R.info.memory
        return { geometries, textures }
      })
      return {
        ...memoria,
        oyentes: de('JSEventListeners'),
        nodos: de('Nodes'),
        MB: de('JSHeapUsedSize') / 1e6,
      }
    }
    // Each in turn, so that both meet the same machine; the first round warms both.
    const razones: number[] = []
    for (let i = 0; i < 4; i++) {
      const propia = await cargarEscenario(pagina, 'salina')
      const desnuda = await cargarDesnudo(pagina, 'salina')
      if (i) razones.push(propia / desnuda)
    }
    const { propios, desnudos, llamadas } = await cuadros(pagina, CUADROS)
    await cargarEscenario(pagina, 'salina')
    const antes = await estado()
    for (let i = 1; i < CARGAS; i++) await cargarEscenario(pagina, 'salina')
    const despues = await estado()
    return {
      'salina until one can play / its models alone (at most 1.3)': razones.sort((a, b) => a - b)[1],
      'frame in salina, ms': propios,
      'frame / bare render of the same scene': propios / desnudos,
      'draw calls in salina': llamadas,
      ...Object.fromEntries(
        Object.entries(despues).map(([k, v]) => [
          `${k} after ${CARGAS} loads, after 1`,
          `${Math.round(v)}, ${Math.round(antes[k as keyof typeof antes])}`,
        ]),
      ),
    }
  } finally {
    await navegador.close()
    await servidor.cerrar()
  }
}
