// The player's own keys and pad buttons, as the built page plays with them.
import type { Browser, Page } from 'playwright-core'
import { afterAll, beforeAll, expect, inject, test } from 'vitest'
import { abrirNavegador } from './navegador'

let navegador: Browser
beforeAll(async () => {
  navegador = await abrirNavegador()
})
afterAll(() => navegador.close())

/** Opens the test stage in a small window (it is drawn in software) after `antes` has run in the page, ahead of its own modules. */
async function entrar(antes: string): Promise<{ pagina: Page; cerrar: () => Promise<void> }> {
  const contexto = await navegador.newContext({ viewport: { width: 640, height: 400 } })
  const pagina = await contexto.newPage()
  await pagina.addInitScript(antes)
  await pagina.goto(`${inject('sitio')}visor/?esc=prueba`)
  await pagina.waitForFunction(() => document.getElementById('pantalla-carga')?.hidden, null, {
    timeout: 45_000,
  })
  return { pagina, cerrar: () => contexto.close() }
}

const agachado = (pagina: Page) => pagina.evaluate<boolean>('__qvr.trabas.agachado')

test('a chosen key arrives as the factory key, and the factory key no more', async () => {
  const { pagina, cerrar } = await entrar(
    `localStorage.setItem('hw_controles', JSON.stringify({ teclas: { cruz: ['KeyQ'] } }))`,
  )
  await pagina.evaluate(`
    globalThis.oidas = []
    addEventListener('keydown', e => oidas.push(e.code), true)
  `)
  await pagina.keyboard.press('KeyC')
  await pagina.keyboard.press('KeyV')
  expect(await agachado(pagina)).toBe(false)
  await pagina.keyboard.press('KeyQ')
  expect(await agachado(pagina)).toBe(true)
  expect(await pagina.evaluate('oidas')).toEqual(['KeyV', 'KeyC'])
  await cerrar()
})
