// What browser tests begin with: one browser for all tests of a file, and pages of the site that is being tested.
import type { Browser, BrowserContextOptions, Page } from 'playwright-core'
import { afterAll, beforeAll, inject } from 'vitest'
import { abrirNavegador, abrirPagina } from './navegador'

/** Open while the tests of the file run that imports this one. */
export let navegador: Browser
beforeAll(async () => {
  navegador = await abrirNavegador()
})
afterAll(() => navegador.close())

/**
 * A dozen frames a second are enough to play by, and leave the processor to the other tests: each page would take
 * all of it for drawing.
 */
export const RITMO = `{
  const CADA = 80
  const pedir = requestAnimationFrame.bind(globalThis)
  let pedidos = new Map()
  let n = 0
  let ultimo = 0
  let viene = false
  const cuadro = t => {
    const estos = pedidos
    pedidos = new Map()
    ultimo = performance.now()
    viene = false
    for (const f of estos.values()) f(t)
  }
  globalThis.requestAnimationFrame = f => {
    pedidos.set(++n, f)
    if (!viene) setTimeout(() => pedir(cuadro), Math.max(0, ultimo + CADA - performance.now()))
    viene = true
    return n
  }
  globalThis.cancelAnimationFrame = id => void pedidos.delete(id)
}`

/** The player page; `direccion` is what follows its folder. */
export const abrirVisor = (direccion: string, opciones?: BrowserContextOptions, ritmo = RITMO) =>
  abrirPagina(navegador, `${inject('sitio')}visor/${direccion}`, opciones, process.env.HW_FINO ? '' : ritmo)

/** Waits until this holds in the page, looking once a frame. */
export const hasta = (pagina: Page, condicion: string) =>
  pagina.waitForFunction(condicion, null, { timeout: 90_000, polling: 'raf' })

/** A pad in the player's hands: holds one button, null lets go of all. */
export const padDe = (pagina: Page) => (boton: number | null) =>
  pagina.evaluate(`__controles.simular(() => [{
    id: 'pad', index: 0, connected: true, mapping: 'standard', timestamp: 0, axes: [0, 0, 0, 0],
    buttons: Array.from({ length: 17 }, (_, i) => ({ pressed: i === ${boton}, touched: false, value: 0 })),
  }])`)

/** Guards stay away until somebody calls them, and those who come see nothing. */
export const sinGuardias = (pagina: Page) =>
  pagina.evaluate(`{
    const { juego } = __qvr
    juego.com.vista = [1, 1, 1]
    for (const g of juego.ctx.guardias) g.inactivo = true
  }`)

/** A stage without a session around it, ready to be played. */
export async function abrirEscenario(st: string, opciones?: BrowserContextOptions) {
  const abierta = await abrirVisor(`?esc=${st}`, opciones)
  await abierta.pagina.waitForFunction('__qvr.juego && !__qvr.trabas.carga', null, { timeout: 90_000 })
  return abierta
}

/** A browser in which the page's settings are kept from an earlier visit. */
export const recordando = (ajustes: Record<string, string>): BrowserContextOptions => ({
  storageState: {
    cookies: [],
    origins: [
      {
        origin: new URL(inject('sitio')).origin,
        localStorage: Object.entries(ajustes).map(([name, value]) => ({ name, value })),
      },
    ],
  },
})
