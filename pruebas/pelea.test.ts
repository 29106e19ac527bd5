// Fights the guard of the plain test stage with real keys: takes him from behind, is knocked down by him,
// is shot and starts again.
import type { Page } from 'playwright-core'
import { beforeAll, expect, test } from 'vitest'
import { empezarDeNuevo } from './navegador'
import { abrirEscenario, CHICA, detenerCuando, hasta, jugada, mientras } from './sitio'

let pagina: Page
let errores: string[]

beforeAll(async () => {
  ;({ pagina, errores } = await abrirEscenario('prueba', CHICA))
  await pagina.evaluate('globalThis.guardia = () => __qvr.juego.ctx.guardias[0]')
})

/** The guard stands at 3, −10 and looks east; the player stands so far from him, looking at him. */
const frenteA = (dx: number) =>
  pagina.evaluate(`{
    const g = guardia()
    g.o.position.set(3, 0, -10)
    g.nodos = [{ p: g.o.position.clone(), cmd: 0 }]
    __qvr.juego.reanudarRuta(g)
    g.rot = g.turn = g.facedir = 1024
    __qvr.rig.position.set(3 + ${dx}, 0, -10)
    __qvr.yaw = ${Math.sign(dx)} * Math.PI / 2
  }`)

const SOLTADO = "!__qvr.juego.agarrado && guardia().accion === 'piso'"

test('sneaks up, grabs, drags and drops a guard', async () => {
  await frenteA(-2.5)
  await pagina.keyboard.down('ShiftLeft')
  await mientras(pagina, 'KeyW', '__qvr.rig.position.x > 2.25')
  await pagina.keyboard.up('ShiftLeft')
  await hasta(pagina, '!__qvr.juego.ov.mov')
  await pagina.keyboard.down('KeyJ')
  await detenerCuando(pagina, '__qvr.juego.agarrado === guardia()')
  await pagina.keyboard.down('KeyS')
  await detenerCuando(pagina, 'guardia().o.position.x < 1.8')
  expect(await pagina.evaluate('guardia().accion')).toBe('agarrado')
  await pagina.keyboard.up('KeyS')
  await jugada(pagina, () => pagina.keyboard.up('KeyJ'), SOLTADO)
  expect(await pagina.evaluate('[__qvr.juego.vida, __qvr.juego.modo]')).toEqual([1, 0])
})

test('who presses the button a step too early takes that step, and has him', async () => {
  await hasta(pagina, "guardia().accion === 'quieto'")
  await frenteA(-1.5)
  await hasta(pagina, "!document.getElementById('pista').hidden")
  await pagina.keyboard.down('KeyJ')
  await detenerCuando(pagina, '__qvr.juego.agarrado === guardia()')
  await jugada(pagina, () => pagina.keyboard.up('KeyJ'), SOLTADO)
})

test('is knocked down, gets up with a key and escapes', async () => {
  await hasta(pagina, "guardia().accion === 'quieto'")
  await frenteA(0.8)
  // Whoever lies looks up first; a press before that is lost.
  await detenerCuando(pagina, "__qvr.juego.ov.reac?.tipo === 'piso' && __qvr.juego.ov.reac.t > 2")
  expect(await pagina.evaluate<number>('__qvr.juego.vida')).toBeLessThan(1)
  await pagina.keyboard.press('KeyW')
  // To the other side of the wall, before the guard throws him down again; whoever comes after him finds nobody.
  await jugada(pagina, "__qvr.juego.ov.reac?.tipo === 'levanta'", () =>
    pagina.evaluate(`{
      globalThis.vista = __qvr.juego.com.vista
      __qvr.juego.com.vista = [1, 1, 1]
      __qvr.rig.position.set(9, 0, 9)
    }`),
  )
  await hasta(pagina, '!__qvr.juego.ov.reac')
  await hasta(pagina, '__qvr.juego.modo === 2')
})

test('is shot, reads why, and starts again with a key', async () => {
  await pagina.evaluate('{ __qvr.juego.com.vista = vista; __qvr.juego.vida = 0.1 }')
  await frenteA(2.5)
  await hasta(pagina, '__qvr.juego.muerto')
  expect(await pagina.textContent('#aviso')).toContain('You were shot')
  await empezarDeNuevo(pagina)
  const { x, z, vida } = await pagina.evaluate<{ x: number; z: number; vida: number }>(
    '({ ...__qvr.rig.position, vida: __qvr.juego.vida })',
  )
  expect([x, z, vida]).toEqual([0, 8, 1])
  expect(errores.filter(e => !e.includes('404'))).toEqual([])
})
