// A real Chromium for tests and trial scripts. WebGL runs in software, so it is the same on every machine.
import { setTimeout as pausa } from 'node:timers/promises'
import {
  type Browser,
  type BrowserContext,
  type BrowserContextOptions,
  chromium,
  type Page,
} from 'playwright-core'
import { exigirChromium } from '../taller/chromium.mjs'

export const ESCRITORIO: BrowserContextOptions = { viewport: { width: 1280, height: 720 } }
export const TELEFONO: BrowserContextOptions = {
  viewport: { width: 844, height: 390 },
  hasTouch: true,
  isMobile: true,
  deviceScaleFactor: 1,
}

export const abrirNavegador = (): Promise<Browser> =>
  chromium.launch({
    executablePath: exigirChromium(),
    args: [
      '--use-angle=swiftshader',
      '--enable-unsafe-swiftshader',
      '--disable-background-networking',
      '--disable-component-update',
      '--disable-quic',
      '--autoplay-policy=no-user-gesture-required',
    ],
  })

/** For whatever a page is waited for, in ms: two cores that draw by software take their time. */
export const ESPERA = 150_000

/** The player page starts its game by itself once it knows where the data pack is. */
export const esperarJuego = (pagina: Page) => pagina.waitForFunction('window.__qvr !== undefined')

/**
 * A frame of a whole screen takes the software renderer half a second of processor time, most of it for smooth edges
 * and small pixels. Pages of trials do without both; page elements stay sharp. HW_FINO=1 draws as on a real machine.
 */
const LIGERO = `{
  const { getContext } = HTMLCanvasElement.prototype
  HTMLCanvasElement.prototype.getContext = function (tipo, op) {
    return getContext.call(this, tipo, /webgl/.test(tipo) ? { ...op, antialias: false } : op)
  }
  const espera = setInterval(() => {
    const R = globalThis.__qvr?.R
    if (!R) return
    clearInterval(espera)
    if (innerWidth < 900) return
    const poner = R.setPixelRatio.bind(R)
    R.setPixelRatio = v => poner(v / 2)
    R.setPixelRatio(R.getPixelRatio())
  }, 50)
}`

/** Asks for another stage, as the menu does. It may be one that the menu doesn't offer. */
export const elegirEscenario = (pagina: Page, st: string) =>
  pagina.evaluate(id => {
    const sel = document.getElementById('esc-sel')
    if (!(sel instanceof HTMLSelectElement)) throw new Error('no stage selector')
    if (![...sel.options].some(o => o.value === id)) sel.add(new Option(id, id))
    sel.value = id
    sel.dispatchEvent(new Event('change'))
  }, st)

/** Waits until that stage has loaded, or any in which one plays. */
export const enEscenario = (pagina: Page, st?: string) =>
  pagina.waitForFunction(id => {
    const { nivel, juego, trabas } = window.__qvr ?? {}
    return (id ? nivel?.id === id : juego) && !trabas?.carga
  }, st)

/**
 * Does something again and again until this is so, for as long as a page is waited for at most: a test that has gone
 * wrong would go on with it until its own time is up, and in the pages of the next ones.
 */
export async function insistir(yaEs: () => Promise<boolean>, hacer: () => Promise<unknown>): Promise<void> {
  const fin = Date.now() + ESPERA
  while (!(await yaEs())) {
    if (Date.now() > fin) throw new Error(`never: ${yaEs}`)
    await hacer()
  }
}

/** After a death: presses the key until the screen has written its choices and takes it, then waits for the stage. */
export async function empezarDeNuevo(pagina: Page): Promise<void> {
  const sigue = () => pagina.evaluate<boolean>('!__qvr.juego?.muerto || __qvr.trabas.cambiando')
  await insistir(sigue, async () => {
    await pagina.keyboard.press('Enter')
    await pagina.waitForTimeout(500)
  })
  await pagina.waitForFunction('__qvr.juego?.muerto === false && !__qvr.trabas.carga && !__qvr.trabas.muerte')
}

/** From any screen of the title into the session's first menu: the confirm key leads one screen on. */
export async function alMenuJugar(pagina: Page): Promise<void> {
  const menu = pagina.locator('#partida-ui')
  await pagina.waitForFunction('globalThis.__qvr?.titulo?.registro.length > 0')
  const alSiguiente = async () => {
    // Time stands until the key has arrived: on the next screen it would choose something else.
    const visto = await pagina.evaluate<number | null>(`(({ visible, estado, registro }) => {
      if (!visible || estado === 'saliendo') return null
      globalThis.detener?.()
      return registro.length
    })(__qvr.titulo)`)
    if (visto !== null) {
      await pagina.keyboard.press('Enter')
      await pagina.waitForFunction(`(globalThis.seguir?.(), __qvr.titulo.registro.length !== ${visto})`)
    } else await pagina.waitForTimeout(100)
  }
  await insistir(() => menu.isVisible(), alSiguiente)
}

/** The page has opened with its title: begins a campaign. */
export async function partidaNueva(pagina: Page): Promise<void> {
  await alMenuJugar(pagina)
  for (const menu of ['NEW GAME', 'NORMAL'])
    await pagina.locator('#partida-ui').getByText(menu, { exact: true }).click()
}

/** Real phones know of no captured mouse. */
const SIN_MOUSE = `{
  delete Document.prototype.pointerLockElement
  delete Document.prototype.exitPointerLock
  delete Element.prototype.requestPointerLock
}`

/** In this time a busy machine has closed a page, ms. */
const CIERRE = 30_000

/**
 * Closes pages whatever they are doing, as after a failure. One that is just on its way to another address may miss
 * that it is to close, and the browser never answers: such a page goes with the browser itself.
 */
export async function cerrarContexto(contexto: BrowserContext): Promise<void> {
  // Whatever a page still reads ahead comes too late for it.
  await Promise.allSettled(contexto.pages().map(p => p.unrouteAll({ behavior: 'ignoreErrors' })))
  await Promise.race([contexto.close(), pausa(CIERRE, null, { ref: false })])
}

/** A page that collects what goes wrong in it. */
export async function abrirPagina(
  navegador: Browser,
  url: string,
  opciones: BrowserContextOptions = ESCRITORIO,
  /** A script that runs before the page's own. */
  antes?: string,
): Promise<{ pagina: Page; errores: string[]; cerrar: () => Promise<void> }> {
  const contexto = await navegador.newContext(opciones)
  contexto.setDefaultTimeout(ESPERA)
  if (!process.env.HW_FINO) await contexto.addInitScript(LIGERO)
  // Functions handed to `evaluate` may carry this helper of the script runner.
  await contexto.addInitScript('globalThis.__name = f => f')
  if (opciones.isMobile) await contexto.addInitScript(SIN_MOUSE)
  if (antes) await contexto.addInitScript(antes)
  const pagina = await contexto.newPage()
  const errores: string[] = []
  pagina.on('pageerror', e => errores.push(e.message))
  pagina.on('console', m => {
    if (m.type() === 'error') errores.push(m.text())
  })
  await pagina.goto(url)
  if (new URL(pagina.url()).pathname.includes('/visor/')) await esperarJuego(pagina)
  return { pagina, errores, cerrar: () => cerrarContexto(contexto) }
}
