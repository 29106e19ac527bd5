// The machines that watch, with real keys: a camera finds the player and has him hunted, and doesn't when he goes
// behind its back, jams it or pulls its fuse; a searchlight loses him; a mine changes hands.
import type { Page } from 'playwright-core'
import { expect, test } from 'vitest'
import { abrirEscenario, CHICA, detenerCuando, hasta, jugada, mientras, poner, sinGuardias } from './sitio'

/**
 * Yaws in radians for poner. A quarter turn to the left of north is π/2, so west is positive and
 * east negative.
 */
const [NORTE, OESTE, ESTE] = [0, Math.PI / 2, -Math.PI / 2]

/**
 * Both are set anew by entrar, which therefore has to come first in each test; the helpers and the
 * test bodies read them. One pair is enough because the tests of a file run one after the other.
 */
let pagina: Page
let errores: string[]

/** Guards see nothing: whatever they know, a machine told them. */
async function entrar(st: string): Promise<void> {
  ;({ pagina, errores } = await abrirEscenario(st, CHICA))
  await hasta(pagina, '__qvr.sensores.lista.length')
  // The outer braces keep juego and sensores local to this script; only s and de stay behind for
  // later conditions. de filters the list on each call, so a count taken after a mine is gone is a
  // fresh one.
  await pagina.evaluate(`{
    const { juego, sensores } = __qvr
    juego.com.vista = [1, 1, 1]
    for (const g of juego.ctx.guardias) g.opts = {}
    globalThis.s = sensores
    globalThis.de = tipo => sensores.lista.filter(x => x.tipo === tipo)
  }`)
}

/** All is quiet, and stays so for as long as the camera's sweep takes. */
async function nadieLoVe(): Promise<void> {
  // Starting from 100, the wait ends at 351. An alert ends it at once, and then the check below
  // fails on the mode itself instead of on a timeout.
  const desde = await pagina.evaluate<number>('s.cuadros')
  await hasta(pagina, `s.cuadros > ${desde + 250} || __qvr.juego.com.modo !== 0`)
  expect(await pagina.evaluate('__qvr.juego.com.modo')).toBe(0)
}

async function cerrar(): Promise<void> {
  // Messages that mention 404 are let pass, any other error fails the test. In that case the
  // context isn't closed here but by the afterEach that comes with sitio.
  expect(errores.filter(e => !e.includes('404'))).toEqual([])
  await pagina.context().close()
}

test('behind the camera’s back nobody is seen; before it he is hunted', async () => {
  await entrar('bombas')
  await poner(pagina, [9, 0, -5.6], OESTE)
  await mientras(pagina, 'KeyW', '__qvr.rig.position.x < 4.4')
  await nadieLoVe()
  await pagina.keyboard.down('KeyW')
  // Stops the page in the very frame in which m2 is 5, with the key still down. Passing x = -1
  // ends the walk too, so that he can't run on for ever; the step after it then has to show that
  // he was noticed.
  await detenerCuando(pagina, "de('CAMERA')[0].m2 === 5 || __qvr.rig.position.x < -1")
  await jugada(pagina, () => pagina.keyboard.up('KeyW'), "de('CAMERA')[0].marcaSpr.visible")
  await hasta(pagina, '__qvr.juego.com.modo === 1')
  await hasta(pagina, '__qvr.juego.ctx.guardias.some(g => g.think.t1 === 1)')
  await cerrar()
})

test('chaff blinds it, and so does its fuse, for good', async () => {
  await entrar('bombas')
  await pagina.evaluate('{ __qvr.inventario.armas[8] = 2; __qvr.inventario.equiparArma(8) }')
  await poner(pagina, [8, 0, -5.6], ESTE)
  await hasta(pagina, '__qvr.armas.actual === 8')
  await mientras(pagina, 'KeyJ', '__qvr.armas.granadaMano')
  await hasta(pagina, "s.chaffActivo && de('CAMERA')[0].m1 === 3")
  await poner(pagina, [0, 0, -5.6])
  // The page is left standing here, so the mode read next belongs to this moment. The jugada after
  // it moves him while nothing runs and then sets the page going again.
  await detenerCuando(pagina, 's.chaffT < 60')
  expect(await pagina.evaluate('__qvr.juego.com.modo')).toBe(0)

  await jugada(
    pagina,
    () => poner(pagina, [16.2, 0, -6.2], NORTE),
    "!s.chaffActivo && de('CAMERA')[0].m1 === 0",
  )
  await pagina.keyboard.press('KeyG')
  await hasta(pagina, "!de('CAMERA')[0].activo && !de('CAMERA')[0].ledSpr.visible")
  await poner(pagina, [0, 0, -5.6])
  await nadieLoVe()
  await cerrar()
})

test('a searchlight catches him; out of its reach the alert comes to an end', async () => {
  await entrar('salina')
  // Kept in the page as the object itself, so that the conditions below follow this one
  // searchlight, the second in the list.
  await pagina.evaluate("globalThis.luz = de('SEARCHLIGHT')[1]")
  await jugada(pagina, () => poner(pagina, [17.4, 0, 17.6]), 'luz.enLuz && luz.sombraObj.visible')
  await hasta(pagina, '__qvr.juego.com.modo === 1 && luz.m1 === 1')
  // Hunters would find him by themselves.
  await sinGuardias(pagina)
  await poner(pagina, [2, 0, 20.6])
  await hasta(pagina, '__qvr.juego.com.modo === 2 && luz.m1 === 2')
  // Set only once the mode has been seen at 2. It cuts short what is left of this phase, so the
  // test needn't sit it out.
  await pagina.evaluate('__qvr.juego.com.evasion = 30')
  await hasta(pagina, '__qvr.juego.com.modo === 0 && luz.m1 === 0')
  await cerrar()
})

test('whoever crawls up to a mine takes it, and may lay it for somebody else', async () => {
  await entrar('vivero')
  await sinGuardias(pagina)
  const minas = await pagina.evaluate<number>("de('FENNICK').length")
  await poner(pagina, [-6.9, 0, 10.6], NORTE)
  await pagina.keyboard.press('KeyC')
  await mientras(pagina, 'KeyW', '__qvr.inventario.armas[5] === 1')
  await hasta(pagina, `de('FENNICK').length === ${minas - 1}`)
  // An unhurt player tells a mine that was taken from one that went off: either could make the
  // list shorter by one.
  expect(await pagina.evaluate('__qvr.juego.vida')).toBe(1)
  await pagina.keyboard.press('KeyC')
  await hasta(pagina, '!__qvr.trabas.reptando')
  await pagina.evaluate('__qvr.inventario.equiparArma(5)')
  await hasta(pagina, '__qvr.armas.actual === 5')
  await mientras(pagina, 'KeyJ', '__qvr.armas.minas.length === 1')
  // The count goes from 1 back to 0: the mine on the ground is the one he picked up, not one more.
  expect(await pagina.evaluate('__qvr.inventario.armas[5]')).toBe(0)
  await cerrar()
})
