// The ways between the page's modes: museum, catalogue and stage explorer, from the title and from the side menu.
import type { Page } from 'playwright-core'
import { expect, test } from 'vitest'
import { abrirVisor, cuadros, ENTRADA, elegirEntrada, hasta, padDe } from './sitio'

const CHICA = { viewport: { width: 640, height: 360 } }
/** Whatever a test leaves out of the pack must not come from the browser's own copy. */
const SIN_COPIA = { ...CHICA, serviceWorkers: 'block' } as const

/**
 * The marked button tells the mode, `trabas.carga` whether its loading is over; a test that went
 * on after the first alone could meet a half-built world.
 */
const en = (pagina: Page, modo: string) =>
  hasta(
    pagina,
    `document.querySelector('#panel .activo[data-modo]')?.dataset.modo === '${modo}' && !__qvr.trabas.carga`,
  )
/** Leaves the title by one of its entries. */
async function elegir(pagina: Page, id: string): Promise<void> {
  await elegirEntrada(pagina, id)
  await hasta(pagina, '!__qvr.titulo.visible')
}

async function abrirMenu(pagina: Page): Promise<void> {
  const panel = pagina.locator('#panel')
  // Tab is pressed only while the panel is out of sight, so a menu that is already open stays
  // open.
  if (!(await panel.isVisible())) await pagina.keyboard.press('Tab')
  await panel.waitFor()
}

/** Who stands in the world by the catalogue's name, and where the player is. */
const gente = (pagina: Page) =>
  pagina.evaluate<string[]>(
    "__qvr.escena.getObjectByName('mundo').children.flatMap(o => o.userData.actor?.tipo === 'MUSEO' ? o.userData.actor.modelo : [])",
  )
const lugar = (pagina: Page) => pagina.evaluate<number[]>('__qvr.rig.position.toArray()')

/** The practice rooms' menu leads back to the title, past its films. */
async function abrirTitulo() {
  const abierta = await abrirVisor('?inicio=0&modo=vr', CHICA)
  // Escape comes after the fade, when the menu can take it, and is held for 150 ms so that a slow
  // frame doesn't miss it. The title itself is not awaited here.
  await hasta(abierta.pagina, "__qvr.vr?.estado === 'menu' && !__qvr.vr.menuVR.fade")
  await abierta.pagina.keyboard.press('Escape', { delay: 150 })
  return abierta
}

test('the title leads into the museum, where one walks as in a stage, and the menu back', async () => {
  const { pagina, errores, cerrar } = await abrirTitulo()
  await elegir(pagina, 'museo')
  await en(pagina, 'museo')
  const [, , z = 0] = await lugar(pagina)
  // There is no body that one could see from outside.
  await pagina.keyboard.press('KeyV')
  await pagina.keyboard.down('KeyW')
  // Ahead is towards smaller z. The key stays down until he has gone half a metre, however slow
  // the frames are.
  await expect.poll(async () => (await lugar(pagina))[2]).toBeLessThan(z - 0.5)
  await pagina.keyboard.up('KeyW')
  // Within 0.05 of the floor: he walks and doesn't float.
  expect((await lugar(pagina))[1]).toBeCloseTo(0, 1)
  // The press of V must not have been remembered as a choice of view either; nothing stored at all
  // is fine too.
  expect(await pagina.evaluate("localStorage.getItem('hw_vista')")).not.toBe('hombro')

  const unos = await gente(pagina)
  await abrirMenu(pagina)
  await pagina.locator('#mus-todos').check()
  // The figures come in as they load, so the number is asked for until it exceeds the one from
  // before the tick.
  await expect.poll(async () => (await gente(pagina)).length).toBeGreaterThan(unos.length)
  await en(pagina, 'museo')
  await abrirMenu(pagina)
  await pagina.locator('#opt-titulo').click()
  await hasta(pagina, "__qvr.titulo.estado === 'menu'")
  expect(await pagina.evaluate(ENTRADA)).toBe('museo')
  // Leaving clears the museum's figures out of the world.
  expect(await pagina.evaluate("__qvr.escena.getObjectByName('mundo').children.length")).toBe(0)
  // The sample has no catalogue of missions, which the rooms ask for.
  expect(errores.filter(e => !e.includes('404'))).toEqual([])
  await cerrar()
})

test('search, a model, its motions; and whom one looked at last can be put into a stage', async () => {
  const { pagina, errores, cerrar } = await abrirVisor('?modo=catalogo', CHICA)
  await en(pagina, 'catalogo')
  await abrirMenu(pagina)
  // What is typed there does nothing else: M would close the menu.
  await pagina.locator('#buscar').pressSequentially('lamp m')
  // `fill` sets the text in one go, while the typing before it sent real keys, M among them.
  await pagina.locator('#buscar').fill('lamp')
  expect(await pagina.locator('#mus-lista li:not(.grupo-lista)').count()).toBe(2)
  expect(await pagina.locator('#esc-sel option').count()).toBe(0)
  await pagina.locator('#buscar').fill('odrel')
  await pagina.locator('#mus-lista').getByText('Odrel').click()
  const ficha = pagina.locator('#ficha')
  await ficha.getByText('Odrel').waitFor()
  await pagina.locator('#cat-clip').selectOption({ label: 'Walking' })
  await pagina.locator('#cat-sigue').click()
  // The search still says "odrel", yet the next one is the Soldier: the arrows go on past what was
  // searched for.
  await ficha.getByText('Soldier', { exact: true }).waitFor()
  await pagina.locator('#cat-antes').click()
  await ficha.getByText('Odrel').waitFor()
  // Beside the open menu both arrows can be reached.
  await pagina.setViewportSize({ width: 940, height: 529 })
  await abrirMenu(pagina)
  // A trial click does everything but click, and fails if something lies over the arrow, as the
  // menu might.
  for (const flecha of ['#cat-antes', '#cat-sigue']) await pagina.locator(flecha).click({ trial: true })
  await pagina.setViewportSize(CHICA.viewport)

  // Clicked from within the page, so it doesn't matter whether the small window leaves the button
  // within reach of a mouse.
  await pagina.locator('#panel [data-modo=escenarios]').evaluate((b: HTMLElement) => b.click())
  await en(pagina, 'escenarios')
  // The condition acts as well: each time it is looked at during a scene, it tries to skip it.
  await hasta(pagina, '__qvr.juego && (!__qvr.demo.ocupada || __qvr.demo.saltear())')
  await pagina.locator('#esc-poner').evaluate((b: HTMLElement) => b.click())
  // Odrel was the last one shown, after the way to the Soldier and back, and he alone may stand
  // there.
  await expect.poll(() => gente(pagina)).toEqual(['personajes/odrel.glb'])
  expect(errores).toEqual([])
  await cerrar()
})

test('a list of songs has the pad and the keys to itself', async () => {
  const { pagina, cerrar } = await abrirTitulo()
  await elegir(pagina, 'musica')
  await pagina.getByText('MUSIC', { exact: true }).waitFor()
  const pad = padDe(pagina)
  // The pad is first seen with nothing pressed, for some frames, so that button 9 then counts as a
  // new press.
  await pad(null)
  await cuadros(pagina, 4)
  await pad(9)
  await cuadros(pagina, 7)
  await pad(null)
  await pagina.keyboard.press('KeyM')
  expect(await pagina.locator('#panel').isVisible()).toBe(false)
  await cerrar()
})

test('a model that is missing is named in its place; without an index there is neither museum nor catalogue', async () => {
  // The page is opened in another mode first, because the routes must be in place before the
  // catalogue asks for its models. With service workers blocked, those requests do reach the
  // routes.
  const { pagina, cerrar } = await abrirVisor('?modo=nada', SIN_COPIA)
  const ir = (modo: string) => pagina.goto(pagina.url().replace(/modo=\w+/, `modo=${modo}`))
  await pagina.route('**/personajes/orvek.glb', r => r.fulfill({ status: 404 }))
  await ir('catalogo')
  // After the address changes, `__qvr` is missing until the page has started, and `en` reads it
  // without a guard.
  await hasta(pagina, 'globalThis.__qvr !== undefined')
  await en(pagina, 'catalogo')
  await expect.poll(() => pagina.locator('#cat-clase').textContent()).toBe('could not be loaded')
  // One missing model doesn't stop the catalogue: the next one still comes up.
  await pagina.locator('#cat-sigue').click()
  await pagina.locator('#ficha').getByText('The salt works').waitFor()

  await pagina.route('**/modelos/indice.json', r => r.fulfill({ status: 404 }))
  await ir('museo')
  await hasta(pagina, "globalThis.__qvr?.titulo?.estado === 'menu'")
  const ids = await pagina.evaluate<string[]>('__qvr.titulo.rueda.entradas.map(e => e.id)')
  // That the stages are listed shows the title was filled, so the two absences below mean
  // something.
  expect(ids).toContain('escenarios')
  expect(ids).not.toContain('museo')
  expect(ids).not.toContain('objetos')
  await cerrar()
})
