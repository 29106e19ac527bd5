// The headset, emulated: the menu offers it, the stage is drawn for two eyes, the stick walks.
import { readFileSync } from 'node:fs'
import { inject, test } from 'vitest'
import { navegador } from './sitio'

test('a headset enters the stage, its stick walks, and leaving brings the screen back', async () => {
  const pagina = await navegador.newPage({ viewport: { width: 640, height: 360 } })
  const iwer = readFileSync(new URL('../node_modules/iwer/build/iwer.min.js', import.meta.url), 'utf8')
  await pagina.addInitScript(`${iwer}
    globalThis.casco = new IWER.XRDevice(IWER.metaQuest3, { stereoEnabled: true })
    casco.installRuntime({ forceInstall: true })`)
  await pagina.goto(`${inject('sitio')}visor/?esc=prueba`)
  await pagina.waitForFunction(() => window.__qvr?.juego && !window.__qvr.trabas.carga, null, {
    timeout: 60_000,
  })

  await pagina.keyboard.press('Tab')
  await pagina.getByText('CASCO', { exact: true }).click()
  await pagina.getByRole('button', { name: 'Entrar con el casco' }).click()
  // One picture for each eye.
  await pagina.waitForFunction(() => window.__qvr.R.xr.getCamera().cameras.length === 2, null, {
    timeout: 20_000,
  })

  const antes = await pagina.evaluate(() => window.__qvr.rig.position.toArray())
  await pagina.evaluate("casco.controllers.left.updateAxes('thumbstick', 0, -1)")
  await pagina.waitForFunction(
    ([x, , z]) => Math.hypot(window.__qvr.rig.position.x - x, window.__qvr.rig.position.z - z) > 1,
    antes,
    { timeout: 30_000 },
  )
  await pagina.evaluate("casco.controllers.left.updateAxes('thumbstick', 0, 0)")
  if (process.env.HW_FOTOS) await pagina.screenshot({ path: `${process.env.HW_FOTOS}/casco.png` })

  await pagina.evaluate(() => window.__qvr.R.xr.getSession()?.end())
  await pagina.waitForFunction(() => !window.__qvr.enVR)
})
