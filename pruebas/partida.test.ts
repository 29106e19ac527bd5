// A campaign across stages and page loads: what was taken stays taken, a death goes back to the save point, and a
// saved game survives a closed page, a wiped browser and full storage.
import type { BrowserContext, Page } from 'playwright-core'
import { beforeAll, expect, inject, test } from 'vitest'
import { IT } from '../visor/comun/equipo'
import { alMenuJugar, partidaNueva } from './navegador'
import { abrirVisor, CHICA, cuadros, hasta, jugada, sinGuardias } from './sitio'

let contexto: BrowserContext
let pagina: Page
let errores: string[]

/** The stage is there, and the scene that opens it has been skipped. */
async function jugando(st: string): Promise<void> {
  await hasta(pagina, `__qvr.juego && !__qvr.trabas.carga && __qvr.nivel?.id === '${st}'`)
  const frame = await pagina.evaluate('__qvr.juego.frame')
  await hasta(pagina, `__qvr.demo.saltear() || __qvr.juego.frame > ${frame} + 30`)
}
/** Looked for in every frame: an answer stands there for half a second, and a locator may look less often. */
const texto = (que: string) =>
  hasta(
    pagina,
    `[...document.querySelectorAll('#partida-ui *')].some(
      e => e.checkVisibility() && e.textContent.trim() === ${JSON.stringify(que)})`,
  )

/** Nobody sees him, so nothing hurries. */
async function invisible(): Promise<void> {
  await sinGuardias(pagina)
  await pagina.evaluate('__qvr.sensores?.destruir?.()')
}

/** What lies in the stage, by name. */
const hay = (nombre: string) =>
  pagina.evaluate<boolean>(`__qvr.juego.ctx.items.some(i => i.nombre === '${nombre}')`)

/** Puts his feet beside a thing and waits until he has it. */
async function tomar(nombre: string, item: number): Promise<void> {
  await pagina.evaluate(`{
    const { obj } = __qvr.juego.ctx.items.find(i => i.nombre === '${nombre}')
    __qvr.rig.position.copy(obj.position)
  }`)
  await hasta(pagina, `__qvr.inventario.items[${item}] > 0`)
}

/** Leaves by the exit to that stage through which one walks upright. */
const salir = (st: string) =>
  pagina.evaluate(`{
    const [a, b] = __qvr.nivel.salidas
      .filter(s => s.destino === '${st}')
      .flatMap(s => s.cajas)
      .find(([a, b]) => b[1] - a[1] > 2000)
    __qvr.rig.position.set((a[0] + b[0]) / 2000, a[1] / 1000, (a[2] + b[2]) / 2000)
  }`)

async function salirA(st: string): Promise<void> {
  await salir(st)
  await jugando(st)
  await invisible()
}

/** Sabel keeps the record of the night: her first answer opens the slots. */
async function llamarAlTaller(): Promise<void> {
  await pagina.keyboard.press('KeyT')
  await hasta(pagina, '__qvr.vocast.abierto && __qvr.vocast.estado === 1')
  await pagina.evaluate('__qvr.vocast.freq = 30041')
  await pagina.keyboard.press('ArrowUp')
  // The radio stands still between the look and the key, or the slots would take it.
  for (let abierta = false; !abierta; ) {
    await jugada(pagina, 'true', async () => {
      abierta = await pagina.locator('#partida-ui').isVisible()
      if (!abierta) await pagina.keyboard.press('Enter')
    })
    if (!abierta) await cuadros(pagina, 5)
  }
}

/** A row of the side menu. */
async function menu(id: string): Promise<void> {
  await pagina.keyboard.press('Tab')
  await pagina.locator(`#${id}`).click()
}

beforeAll(async () => {
  // A service worker would answer past the routes.
  ;({ pagina, errores } = await abrirVisor('?inicio=0', { ...CHICA, serviceWorkers: 'block' }))
  contexto = pagina.context()
  await partidaNueva(pagina)
  await jugando('salina')
})

test('a death leads back to where the stage was entered, with what he had then', async () => {
  await invisible()
  await tomar('SCOPE', IT.SCOPE)
  await salirA('bombas')
  await tomar('CARD', IT.CARD)
  await pagina.evaluate('__qvr.juego.dañoOrvek(9999, 0)')
  await hasta(pagina, '__qvr.trabas.muerte')
  // The screen flies in first; a key that comes too early does nothing.
  await expect
    .poll(
      async () => {
        await pagina.keyboard.press('Enter')
        return pagina.evaluate('__qvr.partida.continues')
      },
      { interval: 500 },
    )
    .toBe(1)
  await jugando('bombas')
  await hasta(pagina, '!__qvr.trabas.muerte')
  const llevaba = await pagina.evaluate<number[]>(
    `[__qvr.inventario.items[${IT.SCOPE}], __qvr.inventario.items[${IT.CARD}], __qvr.juego.vida]`,
  )
  expect(llevaba).toEqual([1, -1, 1])
  expect(await hay('CARD')).toBe(true)
  expect(errores).toEqual([])
})

test('saved, closed, opened again and loaded: everything is as it was', async () => {
  await llamarAlTaller()
  await texto('THE PUMP HOUSE')
  await pagina.keyboard.press('Enter')
  await pagina.locator('#partida-ui').waitFor({ state: 'hidden' })
  const lugar = await pagina.evaluate('__qvr.partida.entradaDeVars')
  // A browser that dies takes along what local storage hasn't written yet.
  await pagina.evaluate('localStorage.clear()')
  await pagina.close()

  pagina = await contexto.newPage()
  await pagina.goto(`${inject('sitio')}visor/?inicio=0`)
  await alMenuJugar(pagina)
  await texto('CONTINUE')
  await pagina.keyboard.press('ArrowUp')
  await pagina.keyboard.press('Enter')
  await texto('SAVE 1')
  await pagina.keyboard.press('Enter')
  await jugando('bombas')
  expect(await pagina.evaluate('__qvr.partida.entradaDeVars')).toEqual(lugar)
  expect(await pagina.evaluate(`[__qvr.inventario.items[${IT.SCOPE}], __qvr.partida.continues]`)).toEqual([
    1, 0,
  ])
  // The binoculars don't lie in the first stage any more; what he left there does.
  await invisible()
  await salirA('salina')
  expect([await hay('SCOPE'), await hay('BOX A')]).toEqual([false, true])
})

test('no network at an exit: the player reads so instead of walking into nothing, and tries again', async () => {
  // The next stage's record comes all the same: after a while it has been read ahead.
  await pagina.route('**/bombas/*.glb', r => r.abort())
  await salir('bombas')
  const otraVez = pagina.getByText('Try again', { exact: true })
  await otraVez.waitFor()
  expect(await pagina.evaluate('__qvr.nivel')).toBeNull()
  await pagina.unroute('**/bombas/*.glb')
  await otraVez.click()
  await jugando('bombas')
  const [paredes, guardias, antes] = await pagina.evaluate<[number, number, number[]]>(
    '[__qvr.colParedes.length, __qvr.juego.ctx.guardias.length, __qvr.partida.historial]',
  )
  expect(Math.min(paredes, guardias)).toBeGreaterThan(0)
  // He has crossed one exit.
  expect(antes[1]).not.toBe(antes[0])
})

test('a file brings the campaign back into a wiped browser; full storage keeps the old record', async () => {
  const clave = 'qvr_vocast_save_0'
  const guardada = () => pagina.evaluate<string>(`localStorage.getItem('${clave}')`)
  const antes = await guardada()
  await menu('opt-cargar')
  const baja = pagina.waitForEvent('download')
  await pagina.getByText('EXPORT').click()
  const archivo = await baja
  expect(archivo.suggestedFilename()).toMatch(/^qvr_bombas_NM_00h\d\d_\d{8}\.json$/)
  const ruta = await archivo.path()
  await texto('ENTER LOAD    ESC BACK')

  await pagina.evaluate('localStorage.clear()')
  const elige = pagina.waitForEvent('filechooser')
  await pagina.getByText('IMPORT').click()
  await (await elige).setFiles(ruta)
  await texto('COMPLETE')
  await texto('ENTER LOAD    ESC BACK')
  expect(JSON.parse(await guardada())).toEqual(JSON.parse(antes))
  await pagina.keyboard.press('Escape')
  await pagina.locator('#partida-ui').waitFor({ state: 'hidden' })

  await pagina.evaluate(
    `Storage.prototype.setItem = () => { throw new DOMException('full', 'QuotaExceededError') }`,
  )
  await pagina.locator('#opt-guardar').click()
  await pagina.locator('#partida-ui').waitFor()
  await pagina.keyboard.press('Enter')
  await texto('OVERWRITE OK?')
  await pagina.getByText('YES').click()
  await texto('ERROR')
  expect(JSON.parse(await guardada())).toEqual(JSON.parse(antes))
})
