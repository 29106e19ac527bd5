// The player's own keys and pad buttons, as the built page plays with them.
import type { Page } from 'playwright-core'
import { expect, inject, test } from 'vitest'
import { abrirPagina } from './navegador'
import { navegador } from './sitio'

/** Opens the test stage in a small window (it is drawn in software) after `antes` has run in the page, ahead of its own modules. */
async function entrar(antes: string): Promise<{ pagina: Page; cerrar: () => Promise<void> }> {
  const ventana = { viewport: { width: 640, height: 400 } }
  const abierta = await abrirPagina(navegador, `${inject('sitio')}visor/?esc=prueba`, ventana, antes)
  await abierta.pagina.waitForFunction(() => document.getElementById('pantalla-carga')?.hidden)
  return abierta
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

/** A pad that the test holds: buttons that are down stand in `bajos`. */
const PAD = `
  globalThis.bajos = new Set()
  const botones = () =>
    Array.from({ length: 17 }, (_, i) => ({ pressed: bajos.has(i), touched: bajos.has(i), value: bajos.has(i) ? 1 : 0 }))
  const pad = { id: 'Xbox <i>pad</i>', index: 0, connected: true, mapping: 'standard', timestamp: 0, axes: [0, 0, 0, 0] }
  Object.defineProperty(navigator, 'getGamepads', {
    configurable: true,
    value: () => [{ ...pad, buttons: botones() }],
  })
`

test('with a pad alone: change a button, play with it, restore the factory settings', async () => {
  const { pagina, cerrar } = await entrar(PAD)
  /** One after the other: down for two frames, then up for two. */
  const apretar = (...botones: number[]) =>
    pagina.evaluate(`(async () => {
      const cuadros = async () => {
        for (let i = 0; i < 2; i++) await new Promise(requestAnimationFrame)
      }
      for (const b of ${JSON.stringify(botones)}) {
        bajos.add(b)
        await cuadros()
        bajos.delete(b)
        await cuadros()
      }
    })()`)
  const [CRUZ, CIRCULO, START, L3, ABAJO] = [0, 1, 9, 10, 13]
  const bajarHasta = async (sel: string) => {
    for (let i = 0; i < 40; i++) {
      if (await pagina.locator(`${sel}.foco-mando`).count()) return
      await apretar(ABAJO)
    }
    throw new Error(`${sel} is out of reach`)
  }
  const abrirControles = async () => {
    await apretar(START)
    if (!(await pagina.locator('#ctl-config').isVisible())) {
      await bajarHasta('#g-controles summary')
      await apretar(CIRCULO)
    }
    await bajarHasta('#ctl-config')
    await apretar(CIRCULO)
    await pagina.locator('#controles-capa').waitFor()
  }

  await abrirControles()
  expect(await pagina.locator('.cc-estado').textContent()).toContain('Xbox <i>pad</i>')
  await bajarHasta('[data-k="boton:cruz"]')
  // It waits for the new button for some seconds only.
  await apretar(CIRCULO, L3)
  expect(await pagina.locator('.cc-aviso').textContent()).toBe('“Crouch / lie down” = LS')
  // The new button goes back: out of the screen, then out of the menu.
  await apretar(L3)
  await pagina.locator('#controles-capa').waitFor({ state: 'hidden' })
  expect(await agachado(pagina)).toBe(false)
  await apretar(L3)
  await pagina.locator('#panel').waitFor({ state: 'hidden' })

  await apretar(CRUZ)
  expect(await agachado(pagina)).toBe(false)
  await apretar(L3)
  expect(await agachado(pagina)).toBe(true)

  await abrirControles()
  await bajarHasta('[data-k="p:restaurar"]')
  await apretar(CIRCULO)
  await apretar(CRUZ)
  await pagina.locator('#controles-capa').waitFor({ state: 'hidden' })
  await apretar(CRUZ)
  await pagina.locator('#panel').waitFor({ state: 'hidden' })
  await apretar(CRUZ)
  expect(await agachado(pagina)).toBe(false)
  await cerrar()
})
