// What the level script hears of the page and does to it: an alarm, a death, the way out.
import { expect, test } from 'vitest'
import { empezarDeNuevo } from './navegador'
import { abrirEscenario } from './sitio'

test('the script raises an alarm, skips the opening after a death, and sends the player on', {
  timeout: 120_000,
}, async () => {
  const { pagina, errores, cerrar } = await abrirEscenario('salina', {
    viewport: { width: 320, height: 180 },
  })
  const hasta = (que: string) =>
    pagina.waitForFunction(`(({ guion, juego, nivel, trabas }) => ${que})(window.__qvr)`, null, {
      timeout: 60_000,
    })
  // Nobody looks at the picture, and drawing it by software takes nearly all of a frame.
  await pagina.evaluate('window.__qvr.R.render = escena => escena.updateMatrixWorld()')

  // A danger zone, switched on.
  await pagina.evaluate(`{
    const { op } = window.__qvr.guion
    op.crearActor({ tipo: 'DANGERZONE', nombre: 7, opts: {} })
    op.mensaje(7, [0xdd2], { trampa: false, entrada: false, origen: null })
  }`)
  await hasta('juego.modo === 1')

  await pagina.evaluate('window.__qvr.juego.vida = 0')
  await hasta('trabas.muerte')
  await empezarDeNuevo(pagina)
  await hasta('guion.t > 30')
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
  await hasta("nivel?.id === 'bombas' && !trabas.carga")
  expect(await pagina.evaluate(() => window.__qvr.guion.traza.find(t => t.que === 'load'))).toMatchObject({
    dest: 'bombas',
    porSalida: true,
  })
  expect(errores.filter(e => !e.includes('404'))).toEqual([])
  await cerrar()
})
