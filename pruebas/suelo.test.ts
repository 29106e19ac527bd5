// The ground: stages load one after the other, what is missing is named and played without, a stage that can't
// be loaded ends in a message with a retry, and nothing stays behind.
import { expect, inject, test } from 'vitest'
import { abrirPagina, elegirEscenario, enEscenario } from './navegador'
import { abrirVisor, cuadros, hasta, MINIMA, mientras, navegador } from './sitio'

// The retry asks for the same absent stage, so the message has to come back. Only then is the way
// out through the title tried, and a good stage has to load in the same page.
test('a stage that is not there ends in a message, and the next one loads as usual', async () => {
  const { pagina, cerrar } = await abrirVisor('?esc=no_hay', MINIMA)
  const reintentar = pagina.getByRole('button', { name: 'Try again' })
  await reintentar.waitFor()
  expect(await pagina.locator('#pantalla-carga').isVisible()).toBe(false)
  await reintentar.click()
  await reintentar.waitFor()
  await pagina.getByRole('button', { name: 'Back to the title' }).click()
  await hasta(pagina, '__qvr.titulo?.visible')
  await elegirEscenario(pagina, 'prueba')
  await enEscenario(pagina, 'prueba')
  await cerrar()
})

test('a piece and a collision file that fail are named, and the stage plays on without them', async () => {
  // A blank page first: the console listener and both routes must be there before the stage asks
  // for its files.
  const { pagina, cerrar } = await abrirPagina(navegador, 'about:blank', MINIMA)
  const avisos: string[] = []
  pagina.on('console', m => avisos.push(m.text()))
  let pieza = ''
  // The first model asked for becomes the broken one, and stays so if it is asked for again; the
  // others are passed on untouched.
  await pagina.route('**/niveles/prueba/*.glb', (ruta, pedido) => {
    pieza ||= pedido.url().split('/assets/')[1]
    return pedido.url().endsWith(pieza) ? ruta.fulfill({ body: 'not a model' }) : ruta.continue()
  })
  // JSON that breaks off in the middle: the request succeeds, and only parsing it fails.
  await pagina.route('**/niveles/prueba/suelo.json', ruta => ruta.fulfill({ body: '{"grupos":' }))
  await pagina.goto(`${inject('sitio')}visor/?esc=prueba`)
  await enEscenario(pagina, 'prueba')
  expect(avisos.some(a => a.includes(pieza))).toBe(true)
  expect(avisos.some(a => a.includes('niveles/prueba/suelo.json'))).toBe(true)
  await cerrar()
})

test('a newer request stops an older one, and loads leave nothing behind', async () => {
  const { pagina, errores, cerrar } = await abrirVisor('?esc=mudanza', MINIMA)
  await enEscenario(pagina, 'mudanza')
  await elegirEscenario(pagina, 'salina')
  // Two frames let the request for salina get under way before the next one overtakes it. Nobody
  // waits for salina; only prueba has to arrive.
  await cuadros(pagina, 2)
  await elegirEscenario(pagina, 'prueba')
  await enEscenario(pagina, 'prueba')

  const cdp = await pagina.context().newCDPSession(pagina)
  await cdp.send('Performance.enable')
  // Garbage is collected first, or nodes and listeners that nobody holds any more would still be
  // counted. Geometries and textures come from the renderer's own counters, which fall only when
  // something is disposed of.
  const restos = async () => {
    await cdp.send('HeapProfiler.collectGarbage')
    const { metrics } = await cdp.send('Performance.getMetrics')
    const { geometries, textures } = await pagina.evaluate(() => {
      const m = window.__qvr.R.info.memory
      return { geometries: m.geometries, textures: m.textures }
    })
    const de = (nombre: string) => metrics.find(m => m.name === nombre)?.value
    return { geometries, textures, oyentes: de('JSEventListeners'), nodos: de('Nodes') }
  }
  const vuelta = async () => {
    for (const st of ['mudanza', 'prueba']) {
      await elegirEscenario(pagina, st)
      await enEscenario(pagina, st)
    }
    // A few frames, so that everything has been drawn once.
    await cuadros(pagina, 9)
  }
  // One round before measuring, so that what is loaded once and kept is already in the first
  // count.
  await vuelta()
  const antes = await restos()
  // Six loads: one thing left behind by each shows beyond what a picture more or less makes.
  for (let i = 0; i < 3; i++) await vuelta()
  const despues = await restos()
  // With 40 before, 45 still pass; one left by each of six loads makes 46 and fails. Listeners get
  // no such margin, they have to be back at the same number.
  expect(despues.geometries).toBeLessThanOrEqual(antes.geometries + 5)
  expect(despues.textures).toBeLessThanOrEqual(antes.textures + 5)
  expect(despues.oyentes).toBe(antes.oyentes)
  expect(despues.nodos).toBeLessThanOrEqual((antes.nodos ?? 0) + 5)
  expect(errores.filter(e => !e.includes('404'))).toEqual([])
  await cerrar()
})

test('where maps replace one another, walking into the middle brings the second room and its guard', async () => {
  const { pagina, cerrar } = await abrirVisor('?esc=mudanza', MINIMA)
  await enEscenario(pagina, 'mudanza')
  // The first room ends at −4 m.
  await mientras(pagina, 'KeyW', '__qvr.rig.position.z < -5')
  // Polled, since the guard may become active some time after the line is crossed. Exactly one:
  // guards of the first room mustn't still be active beside him.
  await expect.poll(() => pagina.evaluate(() => window.__qvr.juego?.activos().length)).toBe(1)
  await cerrar()
})
