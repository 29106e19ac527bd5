// From the title into the game without taking the headset off: by buttons, and by pointing.
import { expect, test } from 'vitest'
import { abrirConCasco } from './con_casco'
import './sitio'

test('the title, its menus and the opening are seen and worked in the headset', {
  timeout: 180_000,
}, async () => {
  const c = await abrirConCasco('?inicio=0')
  const { hasta, pagina } = c
  await hasta('__qvr.titulo.registro.length > 0')
  await c.entrar()
  // The main loop ends early here: the picture must go on all the same.
  await hasta("__qvr.paneles.panel('titulo').subidas > 3")
  await c.foto('casco-titulo')

  while (!(await pagina.evaluate('__qvr.paneles.conPartida'))) await c.pulsar('right', 'a-button')
  const menu = () => pagina.evaluate("__qvr.paneles.panel('partida').firma()")
  const inicio = await menu()
  await c.apuntar('right', 'partida', 160, 134)
  await hasta(`__qvr.paneles.panel('partida').firma().split('|')[0] !== '${String(inicio).split('|')[0]}'`)
  await c.foto('casco-partida')
  await c.apuntar('right', 'partida', 160, 112)
  await c.pulsar('right', 'trigger')
  await c.pulsar('right', 'a-button')
  await hasta('!__qvr.paneles.conPartida && __qvr.demo.activa')

  // A scene has no panel before it, and any button ends it.
  expect(await pagina.evaluate('__qvr.paneles.mostrados.length')).toBe(0)
  while (await pagina.evaluate('__qvr.demo.ocupada')) await c.pulsar('left', 'trigger')
  await hasta("__qvr.nivel?.id === 'salina' && !__qvr.trabas.carga && !__qvr.paneles.ocupaMandos")
  expect(c.errores).toEqual([])
  await c.cerrar()
})
