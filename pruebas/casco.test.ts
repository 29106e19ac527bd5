// The headset, emulated: the menu offers it, the stage is drawn for two eyes, the stick walks.
import { test } from 'vitest'
import { abrirConCasco } from './con_casco'
import './sitio'

test('a headset enters the stage, its stick walks, and leaving brings the screen back', async () => {
  const c = await abrirConCasco('?esc=prueba')
  const { hasta, pagina } = c
  await hasta('__qvr.juego && !__qvr.trabas.carga')

  await pagina.keyboard.press('Tab')
  await pagina.getByText('HEADSET', { exact: true }).click()
  await pagina.getByRole('button', { name: 'Play in the headset' }).click()
  // One picture for each eye.
  await hasta('__qvr.R.xr.getCamera().cameras.length === 2')

  const antes = await pagina.evaluate(() => window.__qvr.rig.position.toArray())
  await c.palanca('left', 0, -1)
  await pagina.waitForFunction(
    ([x, , z]) => Math.hypot(window.__qvr.rig.position.x - x, window.__qvr.rig.position.z - z) > 1,
    antes,
  )
  await c.palanca('left', 0, 0)
  await c.foto('casco')

  await pagina.evaluate(() => window.__qvr.R.xr.getSession()?.end())
  await hasta('!__qvr.enVR')
  await c.cerrar()
})
