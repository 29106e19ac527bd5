// The headset's menu: what is chosen in it is seen, felt and kept.
import { expect, test } from 'vitest'
import { abrirConCasco } from './con_casco'
import './sitio'

/** What it says is read, not seen. */
const CHICA = { viewport: { width: 320, height: 160 } }

type Pagina = Awaited<ReturnType<typeof abrirConCasco>>

/** The row that is chosen, as it reads in English. */
const fila = ({ pagina }: Pagina) =>
  pagina.evaluate<string>(`(({ entradas, sel }) => {
    const r = entradas[sel].en ?? entradas[sel].texto
    return typeof r === 'string' ? r : r()
  })(__qvr.paneles.menuCasco)`)

/** Moves the choice with the stick, one row at a time. */
async function ir(c: Pagina, empieza: string, dir: 1 | -1 = 1): Promise<void> {
  // The row is read before the stick moves, so a choice that already fits stays put. Nothing
  // bounds the loop: a label that never comes up runs on to the test's timeout. The beginning has
  // to be long enough to tell rows apart, as 'CONTROL' would stop at both CONTROLS and CONTROLLER
  // BUTTONS.
  while (!(await fila(c)).startsWith(empieza)) {
    await c.palanca('left', 0, dir)
    await c.cuadros(2)
    // Back in the centre for two frames before the next reading, so that each turn of the loop is
    // a push of its own.
    await c.palanca('left', 0, 0)
    await c.cuadros(2)
  }
}

/**
 * Pushes the stick to the right once and gives the chosen row as it reads afterwards, which lets a
 * test compare the new value directly.
 */
async function derecha(c: Pagina): Promise<string> {
  await c.palanca('left', 1, 0)
  await c.cuadros(2)
  await c.palanca('left', 0, 0)
  await c.cuadros(2)
  return fila(c)
}

test('view, light, height, quality and a button are changed without lifting the headset', {
  timeout: 180_000,
}, async () => {
  const c = await abrirConCasco('?esc=prueba', CHICA)
  const { hasta, pagina, pulsar } = c
  await hasta('__qvr.juego && !__qvr.trabas.carga')
  await c.entrar()
  await pulsar('left', 'thumbstick')
  await hasta('__qvr.paneles.menuAbierto')

  await ir(c, 'CAMERA:')
  expect(await derecha(c)).toBe('CAMERA: THIRD PERSON')
  await ir(c, 'LIGHT')
  await pulsar('right', 'a-button')
  expect(await fila(c)).toBe('LIGHT: MODERN')
  // Lowered before POSITION is chosen. The eyes must then come to 1.6 within 0.05, and a headset
  // at 1.1 is 0.5 short of that, so the wait can't pass without a correction.
  await pagina.evaluate('casco.position.y = 1.1')
  await ir(c, 'POSITION')
  await pulsar('right', 'a-button')
  expect(await fila(c)).toBe('POSITION: SITTING')
  // His eyes are where Orvek's are.
  await hasta('Math.abs(__qvr.cam.position.y - 1.6) < 0.05')
  await ir(c, 'HEADSET QUALITY')
  expect(await derecha(c)).toBe('HEADSET QUALITY: BALANCED')
  // The choices are kept under other words than the rows show: THIRD PERSON as 'hombro', MODERN as
  // 'moderna', BALANCED as '1'. Storage holds strings, so the last one is no number.
  expect(
    await pagina.evaluate('[localStorage.hw_vista, localStorage.hw_luz, localStorage.hw_vrcalidad]'),
  ).toEqual(['hombro', 'moderna', '1'])

  // Each press of A here goes one list deeper, which is why the way out below takes three presses
  // of B: two that land on a row of the list above, and one that closes the menu.
  await ir(c, 'CONTROLS')
  await pulsar('right', 'a-button')
  await ir(c, 'CONTROLLER BUTTONS')
  await pulsar('right', 'a-button')
  await ir(c, 'X:')
  expect(await derecha(c)).toBe('X: ITEMS (HOLD)')
  // One step back at a time, and out.
  for (const arriba of ['SEE THE CONTROLS', 'CONTINUE']) {
    await pulsar('right', 'b-button')
    expect(await fila(c)).toBe(arriba)
  }
  await pulsar('right', 'b-button')
  await hasta('!__qvr.paneles.menuAbierto')
  // X is held, not tapped, until the inventory opens: the row just set says HOLD, and this shows
  // that the button obeys it.
  await c.poner('left', 'x-button', true)
  await hasta('__qvr.inventario.abierto')
  await c.poner('left', 'x-button', false)
  expect(c.errores).toEqual([])
  await c.cerrar()
})

test('water colours and clouds the view of who dives in the headset, and of nobody else', async () => {
  const c = await abrirConCasco('?esc=prueba', CHICA)
  const { hasta, pagina } = c
  // Kept as text because it runs inside the page. It is put into larger conditions, both plain and
  // negated.
  const TINTE = '__qvr.cam.children.some(o => o.renderOrder === 9999 && o.visible)'
  await hasta('__qvr.juego && !__qvr.trabas.carga')
  await c.entrar()
  // His head is as low as that of somebody who kneels, in the basin.
  await pagina.evaluate('casco.position.set(0, 0.7, 0); __qvr.rig.position.set(-8, -1.1, 8)')
  await hasta(`__qvr.escena.fog && ${TINTE}`)
  await c.foto('casco-agua')
  // The rig stays at -1.1, so rig and headset together go from -0.4 up to 0.6, out of the water.
  await pagina.evaluate('casco.position.y = 1.7')
  await hasta(`!__qvr.escena.fog && !${TINTE}`)
  await pagina.evaluate('casco.position.y = 0.7')
  // He dives again first: if the view were already clear, the check after the session ends would
  // prove nothing.
  await hasta('__qvr.escena.fog')
  await pagina.evaluate(() => window.__qvr.R.xr.getSession()?.end())
  await hasta(`!__qvr.enVR && !__qvr.escena.fog && !${TINTE}`)
  expect(c.errores).toEqual([])
  await c.cerrar()
})

test('the title’s options open the controls over it, and lead back to them', async () => {
  const c = await abrirConCasco('?inicio=0', CHICA)
  const { hasta, pagina, pulsar } = c
  await hasta("__qvr.titulo.visible && __qvr.titulo.estado !== 'carga'")
  await c.entrar()
  // With `void` the call doesn't wait for the promise of `mostrar`; the next line waits for the
  // state instead.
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
  expect(await pagina.evaluate('[__qvr.titulo.estado, __qvr.paneles.menuCasco.prio]')).toEqual([
    'opciones',
    75,
  ])
  expect(c.errores).toEqual([])
  await c.cerrar()
})
