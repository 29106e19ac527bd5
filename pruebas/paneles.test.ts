// From the title into the game without taking the headset off: by buttons, and by pointing.
import { expect, test } from 'vitest'
import { PRUEBA } from '../muestra/escenarios/prueba'
import { ESTADO_MENU } from '../visor/inventario/tipos'
import { abrirConCasco } from './con_casco'
import { elegirEscenario, insistir } from './navegador'
import { jugada, leerCuando } from './sitio'

// Covers the way from the title to the first stage with the controllers alone. Each step waits for
// a state the page reports before the next input, because a press sent too early would land on the
// screen before it.
test('the title, its menus and the opening are seen and worked in the headset', async () => {
  const c = await abrirConCasco('?inicio=0')
  const { hasta, pagina } = c
  await hasta('__qvr.titulo.registro.length > 0')
  await c.entrar()
  // The main loop ends early here: the picture must go on all the same.
  await hasta("__qvr.paneles.panel('titulo').subidas > 3")
  await c.foto('casco-titulo')

  // Each press leads one screen on; one too many would choose in the menu.
  for (;;) {
    // Waits until the session menu is up or the title can take a press, then reads which of the
    // two it was. Zero stands for the menu; it can't be mistaken for a record length, since that
    // was already above zero before the headset went on.
    const n = await leerCuando<number>(
      pagina,
      "__qvr.paneles.conPartida || (__qvr.titulo.visible && __qvr.titulo.estado !== 'saliendo')",
      '__qvr.paneles.conPartida ? 0 : __qvr.titulo.registro.length',
    )
    if (!n) break
    await c.pulsar('right', 'a-button')
    // The record has to differ from the length read before the press, or the next round would
    // count the same screen again and press once too often. With a length of 4, for example, the
    // loop goes on once it is no longer 4, or once the menu has come.
    await hasta(`__qvr.paneles.conPartida || __qvr.titulo.registro.length !== ${n}`)
  }
  const menu = () => pagina.evaluate("__qvr.paneles.panel('partida').firma()")
  const inicio = await menu()
  await c.apuntar('right', 'partida', 160, 134)
  // Only the part of the signature before the first bar is compared. No button has been pressed
  // since it was read, so pointing alone must have changed it.
  await hasta(`__qvr.paneles.panel('partida').firma().split('|')[0] !== '${String(inicio).split('|')[0]}'`)
  await c.foto('casco-partida')
  await c.apuntar('right', 'partida', 160, 112)
  // The first choice is made with the trigger on the row pointed at, the next with the A button.
  // Only after both must the menu be gone and the opening scene be running.
  await c.pulsar('right', 'trigger')
  await c.pulsar('right', 'a-button')
  await hasta('!__qvr.paneles.conPartida && __qvr.demo.activa')

  // A scene has no panel before it, and any button ends it.
  expect(await pagina.evaluate('__qvr.paneles.mostrados.length')).toBe(0)
  // One press may come before the scene listens, so the trigger is pressed again until the scene
  // no longer occupies the game.
  await insistir(
    () => pagina.evaluate('!__qvr.demo.ocupada'),
    () => c.pulsar('left', 'trigger'),
  )
  await hasta("__qvr.nivel?.id === 'salina' && !__qvr.trabas.carga && !__qvr.paneles.ocupaMandos")
  expect(c.errores).toEqual([])
  await c.cerrar()
})

test('he takes a thing into his hand, dies, goes on and rides a lift, and never lifts the headset', async () => {
  // Nothing answers in the server's place.
  const c = await abrirConCasco('?esc=salina', {
    viewport: { width: 640, height: 320 },
    serviceWorkers: 'block',
  })
  const { hasta, pagina, pulsar } = c
  const muestra = (id: string) => hasta(`__qvr.paneles.panel('${id}').mostrado`)
  await hasta('__qvr.juego && !__qvr.trabas.carga')
  await c.entrar()

  // A step before the binoculars.
  await pagina.evaluate('__qvr.rig.position.set(-2.5, 0.05, 20.8)')
  // The stick stays pushed until the item count shows that the thing has been picked up; the
  // callback two lines of play later brings it back to the centre.
  await c.palanca('left', 0, -1)
  await jugada(pagina, '__qvr.inventario.items[1] > 0', () => c.palanca('left', 0, 0))
  // The grip is held from here until the item has been chosen. The list is open only meanwhile,
  // and letting go closes it with item 1 in hand.
  await c.poner('left', 'squeeze', true)
  await hasta(`__qvr.inventario.ladoAbierto?.estado === ${ESTADO_MENU.abierto}`)
  await muestra('items')
  await hasta("!__qvr.paneles.panel('hud').mostrado")
  // The second cell stands right of the chosen one.
  await c.apuntar('right', 'items', 88, 182)
  await pulsar('right', 'trigger')
  await c.foto('casco-items')
  await c.poner('left', 'squeeze', false)
  await hasta('__qvr.inventario.item === 1 && !__qvr.inventario.abierto')

  await pulsar('left', 'thumbstick')
  await muestra('menu')
  // The frame counter must stand still while five pictures are drawn with the menu open, and must
  // grow again once the B button has closed it.
  const antes = await pagina.evaluate('__qvr.juego.frame')
  await c.cuadros(5)
  expect(await pagina.evaluate('__qvr.juego.frame')).toBe(antes)
  await c.foto('casco-menu')
  await pulsar('right', 'b-button')
  await hasta(`__qvr.juego.frame > ${antes}`)

  await pagina.evaluate('__qvr.juego.dañoOrvek(9999)')
  await muestra('gameover')
  await c.apuntar('right', 'gameover', 100, 132)
  // The trigger is repeated until the panel has gone, and only then is the living player waited
  // for: the stage may still be loading at that point.
  await insistir(
    () => pagina.evaluate("!__qvr.paneles.panel('gameover').mostrado"),
    () => pulsar('right', 'trigger'),
  )
  await hasta('__qvr.juego?.muerto === false && !__qvr.trabas.carga')

  // The stage comes only when its panel has been seen.
  let seguir = () => {}
  // A gate for the stage's record. The route below holds the request until `seguir` is called, so
  // the loading panel can't vanish before it is checked and photographed. The route must be in
  // place before the stage is asked for.
  const visto = new Promise<void>(si => {
    seguir = si
  })
  await pagina.route('**/prueba/nivel.json', async ruta => {
    await visto
    await ruta.continue()
  })
  await elegirEscenario(pagina, 'prueba')
  await muestra('carga')
  await c.foto('casco-carga')
  seguir()
  await hasta("__qvr.nivel?.id === 'prueba' && !__qvr.trabas.carga")
  // The array turns into its numbers joined by commas, which makes them the separate arguments of
  // `set`.
  await pagina.evaluate(`__qvr.rig.position.set(${PRUEBA.lugarAscensor})`)
  await c.cuadros(3)
  await pulsar('right', 'a-button')
  await muestra('ascensor')
  await c.foto('casco-ascensor')
  await c.apuntar('right', 'ascensor', 96, 36)
  await pulsar('right', 'trigger')
  await hasta('__qvr.rig.position.y > 1')
  // Its script hears the action button: in the middle of the yard that sends the lift down again.
  await pagina.evaluate('__qvr.rig.position.set(0, 0, 0)')
  // The lift counts as down below 0.5; the rider was above 1 a moment ago. He has been moved off
  // it, so here the lift's own height is read and not his.
  await insistir(
    () => pagina.evaluate('__qvr.din.elevadores[0].o.position.y < 0.5'),
    () => pulsar('right', 'a-button'),
  )
  expect(c.errores).toEqual([])
  await c.cerrar()
})

test('a stage that is missing leads back to the title, and the title’s list to a song and back', async () => {
  const c = await abrirConCasco('?esc=prueba')
  const { hasta, pagina, pulsar } = c
  // Reads the English text of a row, whether it is kept as a function or a string, and falls back
  // to the plain text. Negative indexes count from the end, so -1 is the last row.
  const fila = (i: number) =>
    pagina.evaluate<string>(`(e => e?.en?.call ? e.en() : (e?.en ?? e?.texto))(
    __qvr.paneles.menuCasco.entradas.at(${i}))`)
  await hasta('__qvr.juego && !__qvr.trabas.carga')
  await c.entrar()
  // No such stage is in the selector, so the helper adds it as an option first. The failed load
  // must end in a menu, whose last two rows are the ways out.
  await elegirEscenario(pagina, 'nada')
  await hasta('__qvr.paneles.menuAbierto')
  expect([await fila(-2), await fila(-1)]).toEqual(['TRY AGAIN', 'BACK TO THE TITLE'])
  await c.foto('casco-fallo')
  await pulsar('right', 'b-button')
  await hasta("__qvr.titulo.visible && __qvr.titulo.estado === 'menu'")

  // The wheel is turned one entry at a time and has to come to rest before the selection is read
  // again; otherwise a further push could carry it past the song entry.
  await insistir(
    () => pagina.evaluate("(r => r.entradas[r.sel].id === 'musica')(__qvr.titulo.rueda)"),
    async () => {
      await c.mover(0, -1)
      await hasta('!__qvr.titulo.rueda.anda')
    },
  )
  await pulsar('right', 'a-button')
  await hasta('__qvr.paneles.menuAbierto')
  expect(await fila(1)).toBe('CHOOSE A SONG')
  await c.cuadros(2)
  await c.apuntar('right', 'menu', 160, 88)
  await pulsar('right', 'trigger')
  // Polled, because the row changes its text some time after the trigger and not with it.
  await expect.poll(() => fila(1)).toMatch(/^PLAYING: /)
  await c.foto('casco-musica')
  // Who closes the list is still in it.
  await pulsar('left', 'thumbstick')
  await hasta('__qvr.paneles.menuAbierto')
  await pulsar('right', 'b-button')
  await hasta('__qvr.titulo.visible && !__qvr.paneles.menuAbierto')

  // The title’s options open the controls over it, and lead back to them.
  const antes = c.errores.length
  // `void` drops the result, so that `evaluate` doesn't wait for whatever the call returns; the
  // state is waited for on the next line instead.
  await pagina.evaluate("void __qvr.titulo.mostrar({ desde: 'menu', cursor: 'opciones' })")
  await hasta("__qvr.titulo.estado === 'menu'")
  await pulsar('right', 'a-button')
  await hasta("__qvr.titulo.estado === 'opciones'")
  await pagina.evaluate("dispatchEvent(new CustomEvent('qvr:controles'))")
  await hasta("__qvr.paneles.panel('menu').mostrado")
  expect(await pagina.evaluate('__qvr.paneles.menuCasco.titulo')).toBe('CONTROLS')
  await c.foto('casco-controles-titulo')
  await pulsar('right', 'b-button')
  await hasta("!__qvr.paneles.menuAbierto && __qvr.paneles.panel('titulo').mostrado")
  // Closing the controls must leave the title where it was, in its options, and the headset menu
  // with the priority it is expected to have there.
  expect(await pagina.evaluate('[__qvr.titulo.estado, __qvr.paneles.menuCasco.prio]')).toEqual([
    'opciones',
    75,
  ])
  // Only errors added since the count was taken matter here. The missing stage asked for earlier
  // may have left some of its own.
  expect(c.errores.slice(antes)).toEqual([])
  await c.cerrar()
})

test('who puts it on during the title’s recorded walk has the title again; in the developer room the way back is one step', async () => {
  const c = await abrirConCasco('?inicio=0')
  const { hasta, pagina, pulsar } = c
  await hasta('__qvr.titulo.registro.length > 0')
  await pagina.evaluate("__qvr.titulo.ir('demo')")
  // Either the recorded walk or a scene may come up first. A scene is skipped and the wait begins
  // again, until it is the walk that runs.
  await insistir(
    () => leerCuando(pagina, '__qvr.padDemo.activo || __qvr.demo.activa', '__qvr.padDemo.activo'),
    () => pagina.evaluate('__qvr.demo.saltear()'),
  )
  await c.ponerse()
  // The walk's stage must be unloaded and its recorded pad switched off, or it would go on
  // steering beside the real controllers.
  await hasta('__qvr.nivel === null && !__qvr.padDemo.activo && __qvr.titulo.visible')
  await c.contestar()

  await pagina.evaluate(`{
    const { titulo } = __qvr
    titulo.ir('menu')
    titulo.rueda.sel = titulo.rueda.entradas.findIndex(e => e.id === 'desarrollo')
  }`)
  // All rows joined into one string serve as a fingerprint of the menu level: different after
  // going in, and the same as `raiz` after one step back.
  const filas = () => pagina.evaluate<string>("__qvr.paneles.menuCasco.entradas.map(e => e.texto).join('|')")
  await pulsar('right', 'a-button')
  await hasta('__qvr.paneles.menuAbierto')
  const raiz = await filas()
  await pagina.evaluate('__qvr.paneles.menuCasco.sel = 1')
  await pulsar('right', 'a-button')
  await hasta('__qvr.paneles.menuAbierto')
  expect(await filas()).not.toBe(raiz)
  await pulsar('right', 'b-button')
  expect(await filas()).toBe(raiz)
  await c.foto('casco-desarrollo')
  // From the root of the list the same button leads out to the title, where one level deeper it
  // only went back to the root.
  await pulsar('right', 'b-button')
  await hasta("!__qvr.paneles.menuAbierto && __qvr.titulo.visible && __qvr.titulo.estado === 'menu'")
  expect(c.errores).toEqual([])
  await c.cerrar()
})
