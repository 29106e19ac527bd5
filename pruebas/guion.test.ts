// What the level script hears of the page and does to it: an alarm, a death, the way out.
import { expect, test } from 'vitest'
import { empezarDeNuevo } from './navegador'
import { abrirEscenario, hasta, MINIMA, sinDibujo } from './sitio'

test('the script raises an alarm, skips the opening after a death, and sends the player on', async () => {
  const { pagina, errores, cerrar } = await abrirEscenario('salina', MINIMA)
  await sinDibujo(pagina)

  // A danger zone, switched on.
  await pagina.evaluate(`{
    const { op } = window.__qvr.guion
    op.crearActor({ tipo: 'DANGERZONE', nombre: 7, opts: {} })
    op.mensaje(7, [0xdd2], { trampa: false, entrada: false, origen: null })
  }`)
  await hasta(pagina, '__qvr.juego.modo === 1')

  await pagina.evaluate('window.__qvr.juego.vida = 0')
  await hasta(pagina, '__qvr.trabas.muerte')
  await empezarDeNuevo(pagina)
  await hasta(pagina, '__qvr.guion.t > 30')
  const hechos = await pagina.evaluate(() =>
    window.__qvr.guion.traza
      .filter(t => t.que === 'demo' || t.que === 'escenario')
      .map(t => t.sector ?? t.entrada),
  )
  expect(hechos).toEqual([100, 'disco', 101, 'partida'])

  // Just before the gate's zone, where the exit itself begins.
  await pagina.evaluate(`{
    const { juego, nivel, rig } = window.__qvr
    juego.activo = false
    const [a, b] = nivel.salidas.at(-1).cajas[0]
    rig.position.set((a[0] + b[0]) / 2000, 0, b[2] / 1000 + 0.06)
  }`)
  await hasta(pagina, "__qvr.nivel?.id === 'bombas' && !__qvr.trabas.carga")
  expect(await pagina.evaluate(() => window.__qvr.guion.traza.find(t => t.que === 'load'))).toMatchObject({
    dest: 'bombas',
    porSalida: true,
  })
  expect(errores.filter(e => !e.includes('404'))).toEqual([])
  await cerrar()
})
