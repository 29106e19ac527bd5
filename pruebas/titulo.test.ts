// From the title into the game and back: by keys, by pad, by finger.
import type { Page } from 'playwright-core'
import { expect, test } from 'vitest'
import { partidaNueva, TELEFONO } from './navegador'
import { abrirVisor, alMenuTitulo, CHICA, cuadros, hasta, jugada, padDe } from './sitio'

const en = (pagina: Page, estado: string) => hasta(pagina, `__qvr.titulo?.estado === '${estado}'`)

/** What play leaves behind: nothing of a stage may still run or sound. */
const RESTOS = `({
  nivel: __qvr.nivel, juego: __qvr.juego, partida: __qvr.partida, guardias: __qvr.escena.getObjectByName('mundo').children.length,
  musica: __qvr.audio.escenario, menu: __qvr.titulo.estado,
})`
const NADA = { nivel: null, juego: null, partida: null, guardias: 0, musica: 'title', menu: 'menu' }

test('keys lead through every screen into a new game; its menu leads back, and nothing of it runs on', async () => {
  const { pagina, errores, cerrar } = await abrirVisor('', CHICA)
  await en(pagina, 'tocar')
  await partidaNueva(pagina)
  expect(await pagina.evaluate('__qvr.titulo.registro.map(r => r.estado)')).toEqual(
    expect.arrayContaining(['tocar', 'modo', 'logo1', 'start', 'menu', 'saliendo']),
  )
  await hasta(pagina, "__qvr.nivel?.id === 'salina' && !__qvr.trabas.carga")
  // The first question was through which camera he wants to see it.
  expect(await pagina.evaluate("localStorage.getItem('hw_vista')")).toBe('arriba')
  await hasta(pagina, '!__qvr.demo.ocupada || __qvr.demo.saltear()')
  await expect
    .poll(async () => {
      if (await pagina.locator('#opt-titulo').isVisible()) return true
      await pagina.keyboard.press('Tab')
      return false
    })
    .toBe(true)
  await pagina.locator('#opt-titulo').click()
  await en(pagina, 'menu')
  expect(await pagina.evaluate(RESTOS)).toEqual(NADA)

  // A pad goes in once more, thinks better of it, and finds itself where it was.
  const pad = padDe(pagina)
  await pad(null)
  await cuadros(pagina, 3)
  await pad(1)
  await pagina.locator('#partida-ui').getByText('CONTINUE', { exact: true }).waitFor()
  await pad(null)
  await cuadros(pagina, 4)
  await pad(0)
  await en(pagina, 'menu')
  expect(await pagina.evaluate('__qvr.titulo.rueda.sel')).toBe(0)
  expect(errores).toEqual([])
  await cerrar()
})

test('a finger: a swipe turns the wheel, a touch chooses; who gives up after his death is back at the title', async () => {
  const { pagina, errores, cerrar } = await abrirVisor('?inicio=0', TELEFONO)
  const tocar = (x: number, y: number) => pagina.touchscreen.tap(x, y)
  await en(pagina, 'tocar')
  await jugada(pagina, () => tocar(422, 200), "__qvr.titulo.estado === 'logo1'")
  await tocar(422, 200)
  await en(pagina, 'start')
  await tocar(422, 200)
  await en(pagina, 'menu')
  const deslizar = (y0: number, y1: number) =>
    pagina.evaluate(`{
      const capa = document.querySelector('[aria-label^="Quenvar"]')
      const dedo = (tipo, y) => capa.dispatchEvent(
        new PointerEvent(tipo, { pointerId: 7, pointerType: 'touch', clientX: 422, clientY: y, bubbles: true }),
      )
      dedo('pointerdown', ${y0})
      dedo('pointerup', ${y1})
    }`)
  await deslizar(250, 210)
  await hasta(pagina, '__qvr.titulo.rueda.sel === 1')
  await deslizar(210, 250)
  await hasta(pagina, '__qvr.titulo.rueda.sel === 0')
  // The selected entry stands at row 182 of 224.
  await tocar(422, (390 * 185) / 224)
  const menu = pagina.locator('#partida-ui')
  for (const fila of ['NEW GAME', 'NORMAL']) await menu.getByText(fila, { exact: true }).tap()
  // A phone has no mouse to let go of, and sees the opening all the same.
  await hasta(pagina, '__qvr.demo.activa')
  await hasta(pagina, "__qvr.nivel?.id === 'salina' && !__qvr.trabas.carga")
  await hasta(pagina, '!__qvr.demo.ocupada || __qvr.demo.saltear()')
  await pagina.evaluate('__qvr.juego.dañoOrvek(9999, 0)')
  // EXIT stands on the right half; it answers once the screen has written it.
  await expect
    .poll(
      async () => {
        if (await pagina.locator('#game-over').isVisible()) await tocar(560, 210)
        return pagina.evaluate('__qvr.titulo.estado')
      },
      { interval: 500 },
    )
    .toBe('menu')
  expect(await pagina.evaluate(RESTOS)).toEqual(NADA)
  expect(errores).toEqual([])
  await cerrar()
})

test('whoever still holds the key that opened the developer room has chosen nothing in it', async () => {
  const { pagina, errores, cerrar } = await abrirVisor('?inicio=0', CHICA)
  await alMenuTitulo(pagina)
  await pagina.evaluate(`{
    const { rueda } = __qvr.titulo
    rueda.sel = rueda.entradas.findIndex(e => e.id === 'desarrollo')
  }`)
  await pagina.keyboard.down('Enter')
  await pagina.locator('#desarrollo').waitFor()
  const foto = async () => {
    await cuadros(pagina, 3)
    return pagina.evaluate("document.querySelector('#desarrollo canvas').toDataURL()")
  }
  const primera = await foto()
  // Down once more is what a held key sends.
  for (let i = 0; i < 3; i++) await pagina.keyboard.down('Enter')
  expect(await foto()).toBe(primera)
  await pagina.keyboard.up('Enter')
  await pagina.keyboard.press('Enter')
  expect(await foto()).not.toBe(primera)
  expect(errores).toEqual([])
  await cerrar()
})
