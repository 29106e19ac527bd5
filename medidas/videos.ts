// What recording costs while a scene plays; how soon a video starts; and that ten videos leave memory where one left it.
import type { Page } from 'playwright-core'
import { strcode } from '../visor/comun/hash'
import { conSitio } from './comun/paginas'

/**
 * The hash goes into the page's script as a plain number, so it needs no quotes there.
 */
const VIDEO = strcode('AMANECER')
const ESCENA = 152
const SEGUNDOS = 8
const VECES = 10

/** Median of a frame, ms. */
const cuadro = (pagina: Page) =>
  pagina.evaluate(async (ms: number) => {
    // Times between successive animation frames, until the end has passed. The frame that crosses
    // the end still counts. With an even number of frames the upper middle one is taken: of 10,
    // 16, 17 and 40 that is 17.
    const t: number[] = []
    let antes = performance.now()
    const fin = antes + ms
    while (antes < fin) {
      await new Promise(requestAnimationFrame)
      const ahora = performance.now()
      t.push(ahora - antes)
      antes = ahora
    }
    return t.sort((a, b) => a - b)[t.length >> 1] ?? 0
  }, SEGUNDOS * 1000)

/** Milliseconds until the picture moves. */
const empezarVideo = (pagina: Page): Promise<number> =>
  pagina.evaluate(`new Promise(fin => {
    const t = performance.now()
    let ms = 0
    const { movie } = __qvr
    movie.iniciar({ tipo: 'MOVIE', nombre: ${VIDEO}, opts: {} }, { alTerminar: () => fin(ms) })
    const mira = setInterval(() => {
      if (!(movie.media?.currentTime > 0)) return
      clearInterval(mira)
      ms = performance.now() - t
      setTimeout(() => movie.terminar('fin'), 200)
    }, 5)
  })`)

export async function medir(): Promise<Record<string, number | string>> {
  return conSitio(async (navegador, url) => {
    const pagina = await navegador.newPage({ viewport: { width: 640, height: 360 } })
    // The first test keeps the expression from failing while the page hasn't yet set __qvr.
    const hasta = (que: string) =>
      pagina.waitForFunction(`window.__qvr && (${que})`, null, { timeout: 90_000 })
    // Presses Enter twice a second until the condition holds; it has no limit of its own.
    const saltar = async (listo: string) => {
      while (!(await pagina.evaluate(listo))) {
        await pagina.keyboard.press('Enter')
        await pagina.waitForTimeout(500)
      }
    }
    await pagina.goto(`${url}visor/?esc=valle&escenas`)
    await hasta('__qvr.demo.ocupada && !__qvr.trabas.carga')
    await saltar('__qvr.movie.activo')
    await pagina.evaluate('__qvr.movie.cortar()')

    const r: Record<string, number | string> = {}
    // The plain pass must come first: the option is clicked once, before the second pass, and
    // isn't clicked back.
    for (const que of ['sin grabar', 'grabando']) {
      if (que === 'grabando') await pagina.evaluate("document.getElementById('opt-grabar').click()")
      // The void keeps evaluate from waiting for whatever the call returns, so that frames can be
      // timed while the scene plays.
      await pagina.evaluate(`void __qvr.guion.op.demo(${ESCENA}, { st: 'valle' })`)
      // Begins after the scene's clock has passed 1, which leaves its start out of the median.
      await hasta('__qvr.demo.tiempo > 1')
      r[`${que}: ms de cuadro, mediana`] = await cuadro(pagina)
      await saltar('!__qvr.demo.ocupada')
    }

    const cdp = await pagina.context().newCDPSession(pagina)
    const memoria = async () => {
      // Collects garbage before reading, so that the figure is of what is still held and not of
      // what merely awaits collection.
      await cdp.send('HeapProfiler.collectGarbage')
      return (await cdp.send('Runtime.getHeapUsage')).usedSize / 1e6
    }
    // The first video runs before the memory is read, so whatever is loaded once and kept belongs
    // to the base. The other nine must then add next to nothing.
    const arranques = [await empezarVideo(pagina)]
    const antes = await memoria()
    while (arranques.length < VECES) arranques.push(await empezarVideo(pagina))
    r['video: ms hasta que se mueve, lo más'] = Math.max(...arranques)
    r['MB de más tras diez videos'] = (await memoria()) - antes
    return r
  })
}
