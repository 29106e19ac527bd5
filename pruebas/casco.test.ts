// The headset, emulated: the menu offers it, the stage is drawn for two eyes, and one plays it with one's own head and
// hands.
import { expect, test } from 'vitest'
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
  // He sits: his eyes come up to Orvek's, and go down with them.
  await pagina.evaluate('casco.position.y = 1.1')
  await c.contestar(true)
  await hasta('Math.abs(__qvr.cam.position.y - 1.6) < 0.01 && !__qvr.paneles.menuAbierto')
  await c.pulsar('right', 'b-button')
  await hasta('__qvr.cam.parent.position.y < -0.4')
  await c.pulsar('right', 'b-button')
  await c.pulsar('right', 'b-button')
  await hasta('__qvr.cam.parent.position.y > -0.2')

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
  expect(await pagina.evaluate('__qvr.cam.parent.position.length()')).toBe(0)
  await c.cerrar()
})

test('he fires from his hand, through his own eyes and from behind, and calls for help', {
  timeout: 180_000,
}, async () => {
  const c = await abrirConCasco('?esc=prueba')
  const { hasta, pagina, poner, pulsar } = c
  await hasta('__qvr.juego && !__qvr.trabas.carga')
  await c.entrar()
  await pagina.evaluate(`{
    globalThis.guardia = __qvr.juego.ctx.guardias[0]
    __qvr.inventario.darTodo()
    __qvr.inventario.equiparArma(0)
  }`)
  /** The guard stands 4 m ahead and looks away; the right hand points at his back. */
  const apuntar = async () => {
    await pagina.evaluate(`{
      const g = guardia
      g.o.position.set(3, 0, -10)
      g.nodos = [{ p: g.o.position.clone(), cmd: 0 }]
      __qvr.juego.reanudarRuta(g)
      g.rot = g.turn = g.facedir = 1024
      __qvr.rig.position.set(-1, 0, -10)
      __qvr.yaw = -Math.PI / 2
    }`)
    await c.cuadros(5)
    await pagina.evaluate(`{
      const { position, quaternion } = casco.controllers.right
      const o = __qvr.cam.clone(false)
      o.position.copy(position)
      const pecho = guardia.o.position.clone()
      pecho.y += 1.1
      o.lookAt(__qvr.cam.parent.worldToLocal(pecho))
      quaternion.set(...o.quaternion)
    }`)
    await c.cuadros(2)
  }
  for (const vista of ['primera', 'tercera']) {
    await apuntar()
    const vital = await pagina.evaluate<number>('guardia.vital')
    await pulsar('right', 'trigger')
    await hasta(`guardia.vital < ${vital}`)
    await c.foto(`casco-tiro-${vista}`)
    await pagina.evaluate("document.getElementById('opt-vista').click()")
  }

  // Held, the button that opened the radio doesn't close it.
  await poner('left', 'y-button', true)
  await hasta('__qvr.vocast.abierto')
  await c.cuadros(8)
  expect(await pagina.evaluate('__qvr.vocast.abierto')).toBe(true)
  await poner('left', 'y-button', false)
  await c.cuadros(3)
  await poner('left', 'y-button', true)
  await hasta('!__qvr.vocast.abierto')
  expect(c.errores).toEqual([])
  await c.cerrar()
})
