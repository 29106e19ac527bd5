// What lies over the game: the menu with its button, the alert panel of the HUD, the debug log.
import { expect, test } from 'vitest'
import { abrirVisor } from './sitio'

test('menu, alert panel and debug log', async () => {
  const { pagina } = await abrirVisor('?esc=prueba', {
    viewport: { width: 960, height: 540 },
  })
  await pagina.waitForFunction(() => document.getElementById('pantalla-carga')?.hidden)
  const boton = pagina.locator('#mostrar')
  const panel = pagina.locator('#panel')
  const abiertos = () =>
    pagina.locator('#panel details[open]').evaluateAll(gs => gs.map(g => g.id).filter(id => id !== 'g-juego'))

  // The stage group opens by itself and isn't remembered for that.
  await pagina.keyboard.press('KeyM')
  await panel.waitFor()
  await expect.poll(() => boton.textContent()).toContain('CLOSE')
  expect(await abiertos()).toEqual(['g-escenarios'])
  await pagina.locator('#g-opciones summary').click()
  await expect
    .poll(() => pagina.evaluate(() => localStorage.getItem('hw_menu_grupos')))
    .toBe('{"g-juego":true,"g-opciones":true}')

  // The HUD's place changes the button's.
  const antes = await boton.boundingBox()
  await pagina.locator('#opt-hud').click()
  await expect.poll(() => boton.boundingBox()).not.toEqual(antes)
  await pagina.keyboard.press('Escape')
  await panel.waitFor({ state: 'hidden' })

  // An alert can't be missed: the panel turns red.
  const rojos = () =>
    pagina.evaluate(() => {
      const cv = document.getElementById('hudcv')
      if (!(cv instanceof HTMLCanvasElement)) return 0
      const d = cv.getContext('2d')?.getImageData(0, 0, cv.width, cv.height).data ?? []
      let n = 0
      for (let i = 0; i < d.length; i += 4) if (d[i] > 150 && d[i + 1] < 60 && d[i + 3] > 100) n++
      return n
    })
  expect(await rojos()).toBeLessThan(300)
  await pagina.evaluate('__qvr.juego.alertaExterna(255)')
  await expect.poll(rojos).toBeGreaterThan(4000)

  // Whatever fails in the page can be read on it.
  await pagina.evaluate(() => {
    console.error('boom', new Error('a fault'))
    Promise.reject(new Error('a promise'))
  })
  await pagina.keyboard.press('Control+Shift+KeyD')
  const registro = pagina.getByText('DEBUG · session').locator('../..')
  await expect.poll(() => registro.textContent()).toContain('error boom Error: a fault')
  expect(await registro.textContent()).toContain('error promesa: Error: a promise')
  expect(await registro.textContent()).toContain('stage prueba')
})

test('the menu gives back the mouse that the game holds, and takes it again when it closes', async () => {
  const { pagina, cerrar } = await abrirVisor('?esc=prueba', { viewport: { width: 640, height: 480 } })
  await pagina.waitForFunction(() => document.getElementById('pantalla-carga')?.hidden)
  const tomado = (si: boolean) =>
    pagina.waitForFunction(x => (document.pointerLockElement !== null) === x, si)
  const menu = pagina.locator('#panel')
  // Asked twice for the mouse, the browser speaks of it before it is captured: nobody has let go.
  await pagina.evaluate(() => document.dispatchEvent(new Event('pointerlockchange')))
  expect(await menu.isVisible()).toBe(false)
  await pagina.mouse.click(500, 300)
  await tomado(true)
  await pagina.keyboard.press('Tab')
  await tomado(false)
  await pagina.locator('#g-opciones summary').click()
  await pagina.locator('#opt-brillo').click()
  expect(await pagina.locator('#opt-brillo').textContent()).toBe('Brightness: +1')
  await pagina.keyboard.press('Tab')
  await tomado(true)
  await menu.waitFor({ state: 'hidden' })
  // So does a click beside it.
  await pagina.keyboard.press('Tab')
  await tomado(false)
  await pagina.mouse.click(600, 300)
  await tomado(true)
  await menu.waitFor({ state: 'hidden' })
  await cerrar()
})
