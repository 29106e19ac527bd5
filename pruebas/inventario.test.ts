// Picks things up and chooses among them in the rotating menus: with keys, with a pad, with a finger.
import type { BrowserContextOptions, Page } from 'playwright-core'
import { expect, test } from 'vitest'
import { IT, WP } from '../visor/comun/equipo'
import { TELEFONO } from './navegador'
import { abrirEscenario, cuadros, hasta, jugada, mientras } from './sitio'

/** Few pixels: the software renderer keeps up with the game. */
const CHICA = { viewport: { width: 640, height: 360 } }

/** The test yard; cigarettes, binoculars and rations in his pockets, two weapons on his back. */
async function entrar(opciones: BrowserContextOptions = CHICA) {
  const p = await abrirEscenario('prueba', opciones)
  await hasta(p.pagina, '__qvr.inventario.listo && __qvr.trabas.enSuelo')
  await p.pagina.evaluate(`{
    globalThis.inv = __qvr.inventario
    __qvr.juego.activo = false
    for (const id of [${IT.CIGS}, ${IT.SCOPE}]) inv.items[id] = 1
    inv.items[${IT.RATION}] = 2
    inv.armas[${WP.TERVIK}] = 12
    inv.armas[${WP.STUN}] = 3
  }`)
  return p
}

const abierto = 'inv.lados.some(L => L.estado === 1)'
const enMano = (pagina: Page) => pagina.evaluate<number[]>('[inv.item, inv.arma]')

/** The steps that the rules make within a few frames. */
const pasos = (pagina: Page) =>
  pagina.evaluate<number>(`(async () => {
    const antes = __qvr.juego.frame
    for (let i = 0; i < 6; i++) await new Promise(requestAnimationFrame)
    return __qvr.juego.frame - antes
  })()`)

test('keys: time stands still while he chooses, and letting go takes what stands in the corner', async () => {
  const { pagina, errores, cerrar } = await entrar()
  expect(await pasos(pagina)).toBeGreaterThan(0)
  // Empty, it would cost as much as full.
  const lienzo = pagina.locator('#invcv')
  expect(await lienzo.isVisible()).toBe(false)
  await pagina.keyboard.down('KeyZ')
  await hasta(pagina, abierto)
  expect(await lienzo.isVisible()).toBe(true)
  expect(await pasos(pagina)).toBe(0)
  const lugar = await pagina.evaluate('({ ...__qvr.rig.position })')
  // Held on, it would turn on.
  await mientras(pagina, 'KeyA', 'inv.lados[0].sel === 1')
  await hasta(pagina, 'inv.lados[0].lista[inv.lados[0].sel].pos === 0')
  await pagina.keyboard.up('KeyZ')
  await hasta(pagina, 'inv.menu < 0')
  expect(await enMano(pagina)).toEqual([IT.CIGS, WP.NINGUNA])
  // The key that turned the menu didn't walk.
  expect(await pagina.evaluate(`__qvr.rig.position.distanceTo(${JSON.stringify(lugar)})`)).toBeLessThan(0.02)
  expect(await pasos(pagina)).toBeGreaterThan(0)

  // Nothing is drawn while nothing changes.
  await hasta(pagina, 'inv.lados[0].parpadeo === 0')
  await pagina.evaluate('new Promise(requestAnimationFrame)')
  const dibujos = await pagina.evaluate('inv.lienzo.version')
  await pasos(pagina)
  expect(await pagina.evaluate('inv.lienzo.version')).toBe(dibujos)
  expect(errores).toEqual([])
  await cerrar()
})

test('a pad does the same, and its action button eats the ration', async () => {
  const { pagina, errores, cerrar } = await entrar()
  await pagina.evaluate(`{
    globalThis.bajos = new Set()
    const botones = () => Array.from({ length: 17 }, (_, i) => ({ pressed: bajos.has(i), value: +bajos.has(i) }))
    __controles.simular(() => [{ id: 'pad', index: 0, connected: true, axes: [0, 0, 0, 0], buttons: botones() }])
  }`)
  const [CIRCULO, L2, R2, ABAJO, DER] = [1, 6, 7, 13, 15]
  const baja = (b: number) => pagina.evaluate(`bajos.add(${b})`)
  const sube = (b: number) => pagina.evaluate(`bajos.delete(${b})`)
  await baja(R2)
  await hasta(pagina, abierto)
  expect(await pasos(pagina)).toBe(0)
  await baja(ABAJO)
  await jugada(pagina, 'inv.lados[1].sel === 1', () => sube(ABAJO))
  await sube(R2)
  await hasta(pagina, 'inv.menu < 0')
  expect(await enMano(pagina)).toEqual([IT.NINGUNO, WP.TERVIK])

  await pagina.evaluate('inv.setVida(100)')
  await baja(L2)
  await hasta(pagina, abierto)
  await baja(DER)
  await jugada(pagina, `inv.lados[0].lista[inv.lados[0].sel].id === ${IT.RATION}`, () => sube(DER))
  await baja(CIRCULO)
  await hasta(pagina, 'inv.getVida() === inv.vidaMax')
  await sube(CIRCULO)
  await sube(L2)
  await hasta(pagina, 'inv.menu < 0')
  expect(await pagina.evaluate(`[inv.item, inv.items[${IT.RATION}]]`)).toEqual([IT.RATION, 1])
  expect(errores).toEqual([])
  await cerrar()
})

test('a finger opens the box, touches a cell, and takes it with a second touch', async () => {
  const { pagina, errores, cerrar } = await entrar(TELEFONO)
  await pagina.evaluate(`inv.equiparItem(${IT.RATION})`)
  await hasta(pagina, `inv.lados[0].actual.id === ${IT.RATION}`)
  await pagina.locator('.inv-caja').first().tap()
  await hasta(pagina, abierto)
  expect(await pasos(pagina)).toBe(0)
  /** The middle of a cell on the screen. */
  const celda = (id: number) =>
    pagina.evaluate<[number, number]>(`(() => {
      const L = inv.lados[0]
      const p = inv.posPanel(L, L.lista.find(c => c.id === ${id}).pos)
      const { left, top, width } = inv.cv.getBoundingClientRect()
      const k = width / inv.cv.width
      return [left + (p.x + 22) * k, top + (p.y + 10) * k]
    })()`)
  await pagina.touchscreen.tap(...(await celda(IT.CIGS)))
  await hasta(pagina, `inv.lados[0].lista[inv.lados[0].sel].id === ${IT.CIGS}`)
  await pagina.touchscreen.tap(...(await celda(IT.CIGS)))
  await hasta(pagina, 'inv.menu < 0')
  expect(await enMano(pagina)).toEqual([IT.CIGS, WP.NINGUNA])

  // The trigger, too; a touch beside the cells puts the menu away.
  // A busy machine takes a tap for a long press, which closes the menu again.
  const armas = 'inv.menu === 1 && inv.zoom === 256'
  await expect
    .poll(async () => {
      if ((await pagina.evaluate<number>('inv.menu')) < 0) await pagina.locator('[data-b=r2]').tap()
      await cuadros(pagina, 9)
      return pagina.evaluate(armas)
    })
    .toBe(true)
  await pagina.touchscreen.tap(420, 380)
  await hasta(pagina, 'inv.menu < 0')
  expect(errores).toEqual([])
  await cerrar()
})
