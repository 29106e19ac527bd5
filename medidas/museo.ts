// The museum with everybody in it against a stage with as many soldiers: frame time and draw calls, in turns. And what
// twenty changes between museum, catalogue and stage explorer leave behind.
import type { Browser, Page } from 'playwright-core'
import { abrirCongelada } from '../pruebas/congelada'
import { abrirPagina } from '../pruebas/navegador'
import { conSitio } from './comun/paginas'
import { mediana, PULSO, porTurnos, type Turno } from './pagina/turnos'

/**
 * All three pages open with these same options, so the museum and the stage draw the same number
 * of pixels and their times can be compared.
 */
const VENTANA = { viewport: { width: 640, height: 360 }, serviceWorkers: 'block' } as const
const RONDAS = 5
/**
 * Only the measured part of a turn; `turno` adds 500 ms of warming up. Two sides in five rounds
 * take 2 × 5 × 3.5 s = 35 s.
 */
const TURNO = 3000 // ms
/** Rounds through all three modes. */
const VUELTAS = 7
const LIMITE = { timeout: 90_000 }

/**
 * Resolves once the button of `modo` is marked active and the loading lock is off; for the stages
 * a game must exist as well. It rejects after 90 s, which is also how a click that found no button
 * shows itself.
 */
const en = (pagina: Page, modo: string) =>
  pagina.waitForFunction(
    m =>
      document.querySelector(`#panel [data-modo=${m}]`)?.classList.contains('activo') &&
      !window.__qvr.trabas.carga &&
      (m !== 'escenarios' || window.__qvr.juego !== null),
    modo,
    LIMITE,
  )

/** Only what has been drawn counts as there. */
const dibujado = (pagina: Page) =>
  pagina.evaluate(async () => {
    for (let i = 0; i < 12; i++) await new Promise(requestAnimationFrame)
  })

/**
 * A selector that matches nothing is passed over silently, so each caller waits afterwards for the
 * effect of the click.
 */
const pulsar = (pagina: Page, id: string) =>
  pagina.evaluate(s => document.querySelector<HTMLElement>(s)?.click(), id)

async function abrirMuseo(navegador: Browser, url: string): Promise<Page> {
  const { pagina } = await abrirPagina(navegador, `${url}visor/?modo=museo`, VENTANA, PULSO)
  await en(pagina, 'museo')
  await pulsar(pagina, '#mus-todos')
  // The lock must be seen going up first. The museum is already the active mode here, so `en`
  // alone could return before the loading of the characters has begun.
  await pagina.waitForFunction(() => window.__qvr.trabas.carga)
  await en(pagina, 'museo')
  return pagina
}

/** Draw calls of one frame, those for shadows included. */
const llamadas = (pagina: Page) =>
  pagina.evaluate(async () => {
    // Replaces `render` for one frame and adds up the calls after each pass, because three starts
    // its count again at every render by default: passes of 40, 10 and 5 calls give 55.
    const { R } = window.__qvr
    const dibujar = R.render
    let n = 0
    const cuadro = () => new Promise(requestAnimationFrame)
    // Starting inside one frame callback and stopping inside the next spans one run of the page's
    // loop, whether that loop comes before or after this callback within a frame.
    await cuadro()
    R.render = function render(escena, camara) {
      dibujar.call(R, escena, camara)
      n += R.info.render.calls
    }
    await cuadro()
    R.render = dibujar
    return n
  })

async function comparar(navegador: Browser, url: string): Promise<Record<string, number>> {
  const museo = await abrirMuseo(navegador, url)
  // Counted in the loaded museum first, since the stage is then opened with a number of soldiers
  // that depends on it.
  const gente = await museo.evaluate(
    () => window.__qvr.escena.getObjectByName('mundo')?.children.filter(o => o.userData.actor).length ?? 0,
  )
  const { pagina: escenario, cerrar } = await abrirCongelada(navegador, `${url}visor/?esc=bombas`, {
    // One of them is the player.
    gente: gente + 1,
    congelar: false,
    opciones: VENTANA,
    antes: PULSO,
  })
  await escenario.evaluate('__qvr.juego.sigilo = () => true')
  // This has to come before `porTurnos`, which leaves both pages with their frames held back:
  // `llamadas` waits for frames and would never finish there.
  const calls = { museo: await llamadas(museo), escenario: await llamadas(escenario) }
  // Turns each side's list into a function that answers the median of one field. The first turn is
  // dropped as a warm-up, so four of five remain and `mediana` takes the upper of the middle two:
  // 5, 6, 8, 9 gives 8.
  const [m, e] = (await porTurnos(navegador, [{ pagina: museo }, { pagina: escenario }], RONDAS, TURNO)).map(
    lado =>
      (k: keyof Turno): number =>
        mediana(lado.slice(1).map(t => t[k])),
  )
  await cerrar()
  await museo.context().close()
  return {
    'characters in the museum': gente,
    'draw calls: museum': calls.museo,
    'draw calls: pump house with as many soldiers': calls.escenario,
    'script time of a frame in the museum (ms)': m('guion'),
    'script time: museum / stage (at most 1)': m('guion') / e('guion'),
    'drawing time: museum / stage (at most 1)': m('dibujo') / e('dibujo'),
  }
}

/**
 * Goes round the modes in one page and compares what is held after the first round with what is
 * held after the last. Figures that keep growing with the rounds point to something that is not
 * released.
 */
async function cambiar(navegador: Browser, url: string): Promise<Record<string, string>> {
  const { pagina } = await abrirPagina(navegador, `${url}visor/?modo=escenarios`, VENTANA)
  await en(pagina, 'escenarios')
  const cdp = await pagina.context().newCDPSession(pagina)
  // Without this the browser answers `Performance.getMetrics` with an empty list, and `de` would
  // turn every figure into 0.
  await cdp.send('Performance.enable')
  const estado = async () => {
    // What only the collector frees goes first.
    for (let i = 0; i < 2; i++) await cdp.send('HeapProfiler.collectGarbage')
    const { metrics } = await cdp.send('Performance.getMetrics')
    const de = (nombre: string) => metrics.find(m => m.name === nombre)?.value ?? 0
    const { geometries, textures } = await pagina.evaluate(() => window.__qvr.R.info.memory)
    return {
      geometries,
      textures,
      listeners: de('JSEventListeners'),
      'page elements': de('Nodes'),
      MB: de('JSHeapUsedSize') / 1e6,
    }
  }
  const estados: Awaited<ReturnType<typeof estado>>[] = []
  // Each round ends in the museum, so all readings are taken in the same mode and differ only by
  // the number of changes before them.
  for (let i = 0; i < VUELTAS; i++) {
    for (const modo of ['catalogo', 'escenarios', 'museo']) {
      await pulsar(pagina, `#panel [data-modo=${modo}]`)
      await en(pagina, modo)
    }
    await dibujado(pagina)
    estados.push(await estado())
  }
  // The base is the state after the first round, not before it, so whatever is loaded once and
  // kept does not count as growth. With seven rounds this compares 21 changes with 3.
  const [antes, despues] = [estados[0], estados.at(-1)]
  if (!antes || !despues) return {}
  return Object.fromEntries(
    Object.entries(despues).map(([k, v]) => [
      `${k} after ${VUELTAS * 3} changes of mode, after 3`,
      `${Math.round(v)}, ${Math.round(antes[k as keyof typeof antes])}`,
    ]),
  )
}

/**
 * The two parts run one after the other, so the changes of mode don't load the machine while frame
 * times are being taken.
 */
export const medir = (): Promise<Record<string, number | string>> =>
  conSitio(async (navegador, url) => ({
    ...(await comparar(navegador, url)),
    ...(await cambiar(navegador, url)),
  }))
