// What browser tests begin with: one browser for all tests of a file, and pages of the site that is being tested.
import type { Browser, BrowserContext, BrowserContextOptions, JSHandle, Page } from 'playwright-core'
import { afterAll, afterEach, beforeAll, beforeEach, inject } from 'vitest'
import { abrirNavegador, abrirPagina, cerrarContexto, ESPERA, enEscenario, insistir } from './navegador'

/** Open while the tests of the file run that imports this one. */
export let navegador: Browser
beforeAll(async () => {
  navegador = await abrirNavegador()
})
afterAll(() => navegador.close())

/** Those that this test didn't open. */
let deAntes: BrowserContext[] = []
beforeEach(() => {
  deAntes = navegador.contexts()
})
/** What a failed test has left open would play on, and take the processor from the tests after it. */
afterEach(async ({ task }) => {
  if (task.result?.state !== 'fail') return
  await Promise.all(navegador.contexts().map(c => deAntes.includes(c) || cerrarContexto(c)))
})

/**
 * A dozen frames a second are enough to play by, and leave the processor to the other tests: each page would take
 * all of it for drawing. `detener()` lets no further frame come until `seguir()`.
 */
export const RITMO = `{
  const CADA = 80
  const pedir = requestAnimationFrame.bind(globalThis)
  let pedidos = new Map()
  let n = 0
  let ultimo = 0
  let viene = false
  let quieto = false
  let debe = false
  globalThis.detener = () => (quieto = true)
  globalThis.seguir = () => {
    quieto = false
    if (debe) pedir(cuadro)
    debe = false
  }
  const cuadro = t => {
    if (quieto) {
      debe = true
      return
    }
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

/** Few pixels: the software renderer keeps up with the game. */
export const CHICA = { viewport: { width: 480, height: 270 } }
/** For what happens whatever the picture shows. */
export const MINIMA = { viewport: { width: 320, height: 180 } }

/**
 * Waits until this holds in the page, looking once a frame. A page that has just been opened has no `__qvr` yet; one that
 * stands still goes on.
 */
export const hasta = (pagina: Page, condicion: string) =>
  pagina.waitForFunction(`(globalThis.seguir?.(), globalThis.__qvr) && (${condicion})`, null, {
    polling: 'raf',
  })

/** Lets the page run some frames, however slow the machine draws them. There are a dozen in a second at best. */
export const cuadros = (pagina: Page, n: number) =>
  pagina.evaluate(async n => {
    Reflect.get(globalThis, 'seguir')?.()
    for (let i = 0; i < n; i++) await new Promise(si => requestAnimationFrame(si))
  }, n)

/** Waits until this holds, and reads a value in that same moment: what is asked later may have changed again. */
export async function leerCuando<T>(pagina: Page, condicion: string, valor: string): Promise<T> {
  const leido = await hasta(pagina, `(${condicion}) && { valor: ${valor} }`)
  return (await (leido as JSHandle<{ valor: T }>).jsonValue()).valor
}

/** The game goes on for at least a frame, until this holds, and stands still from that very moment on. */
export const detenerCuando = (pagina: Page, condicion: string) =>
  pagina.evaluate(`new Promise((si, no) => {
    const fin = setTimeout(() => no(new Error(${JSON.stringify(`never: ${condicion}`)})), ${ESPERA})
    const mirar = () => {
      try {
        if (!(${condicion})) return void requestAnimationFrame(mirar)
      } catch (e) {
        return no(e)
      }
      globalThis.detener?.()
      clearTimeout(fin)
      si()
    }
    requestAnimationFrame(mirar)
    globalThis.seguir?.()
  })`)

/**
 * Plays what goes together, step by step: a function does something, a text is what the page then waits for. Between the
 * steps it stands still: however late a busy machine passes a moment on, nothing is missed, and nobody has run on.
 */
export async function jugada(pagina: Page, ...pasos: (string | (() => Promise<unknown>))[]): Promise<void> {
  await pagina.evaluate('globalThis.detener?.()')
  for (const paso of pasos) await (typeof paso === 'string' ? detenerCuando(pagina, paso) : paso())
  await pagina.evaluate('globalThis.seguir?.()')
}

/** Holds a key until this holds in the page. */
export const mientras = (pagina: Page, tecla: string, condicion: string): Promise<void> =>
  jugada(
    pagina,
    () => pagina.keyboard.down(tecla),
    condicion,
    () => pagina.keyboard.up(tecla),
  )

/** Feet there, looking that way: 0 is north, positive turns left. */
export const poner = (pagina: Page, [x, y, z]: readonly number[], yaw = 0, pitch = 0) =>
  pagina.evaluate(`{
    __qvr.rig.position.set(${x}, ${y}, ${z})
    __qvr.yaw = ${yaw}
    __qvr.pitch = ${pitch}
  }`)

/** A pad in the player's hands: holds one button, null lets go of all. */
export const padDe = (pagina: Page) => (boton: number | null) =>
  pagina.evaluate(`__controles.simular(() => [{
    id: 'pad', index: 0, connected: true, mapping: 'standard', timestamp: 0, axes: [0, 0, 0, 0],
    buttons: Array.from({ length: 17 }, (_, i) => ({ pressed: i === ${boton}, touched: false, value: 0 })),
  }])`)

/**
 * Guards stay away until somebody calls them, and those who come see nothing. In the page `traer(n, x, y, z)` has one
 * of them stand there: whatever he hears he stays, unless told that he may go and look.
 */
export const sinGuardias = (pagina: Page) =>
  pagina.evaluate(`{
    const { juego } = __qvr
    juego.com.vista = [1, 1, 1]
    for (const g of juego.ctx.guardias) g.inactivo = true
    globalThis.traer = (n, x, y, z, oye = false) => {
      const g = juego.ctx.guardias[n]
      g.inactivo = false
      if (!oye) g.ba3 = 0
      g.o.position.set(x, y, z)
      g.nodos = [{ p: g.o.position.clone(), cmd: 0 }]
      juego.reanudarRuta(g)
      return g
    }
  }`)

/** From any screen of the title to its menu: each press leads one screen on, from the very one that was seen. */
export async function alMenuTitulo(pagina: Page): Promise<void> {
  for (;;) {
    const [estado, n] = await leerCuando<[string, number]>(
      pagina,
      '__qvr.titulo?.registro.length > 0 && (globalThis.detener?.() ?? true)',
      '[__qvr.titulo.estado, __qvr.titulo.registro.length]',
    )
    if (estado !== 'menu') await pagina.keyboard.press('Enter')
    await hasta(pagina, `${estado === 'menu'} || __qvr.titulo.registro.length !== ${n}`)
    if (estado === 'menu') return
  }
}

/** What the title's wheel stands on. */
export const ENTRADA = '__qvr.titulo.rueda.entradas[__qvr.titulo.rueda.sel].id'

/** Turns the title's wheel to an entry and takes it. */
export async function elegirEntrada(pagina: Page, id: string): Promise<void> {
  await hasta(pagina, "__qvr.titulo?.estado === 'menu'")
  const girar = async () => {
    const antes = await pagina.evaluate(ENTRADA)
    await jugada(pagina, () => pagina.keyboard.press('ArrowDown'), `${ENTRADA} !== '${antes}'`)
  }
  await insistir(() => pagina.evaluate(`${ENTRADA} === '${id}'`), girar)
  await pagina.keyboard.press('Enter')
}

/** Nobody looks at the picture, and drawing it by software takes nearly all of a frame. */
export const sinDibujo = (pagina: Page) =>
  pagina.evaluate('__qvr.R.render = escena => escena.updateMatrixWorld()')

/** A stage without a session around it, ready to be played. */
export async function abrirEscenario(st: string, opciones?: BrowserContextOptions) {
  const abierta = await abrirVisor(`?esc=${st}`, opciones)
  await enEscenario(abierta.pagina)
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
