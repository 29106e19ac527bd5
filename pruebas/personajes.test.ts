// People who are no soldiers, and things to look at, as a player meets them.
import { expect, test } from 'vitest'
import { insistir } from './navegador'
import { abrirEscenario, detenerCuando, hasta, jugada, leerCuando, MINIMA, mientras, poner } from './sitio'

/** Small pictures: what counts here is time, and the soldiers have gone home. */
async function entrar(st: string) {
  const { pagina, errores, cerrar } = await abrirEscenario(st, MINIMA)
  await pagina.evaluate('for (const g of __qvr.juego.ctx.guardias) g.inactivo = g.borrado = true')
  return { pagina, errores, cerrar }
}
const QUIEN = '__qvr.personajes.personajes[0]'

test('the gardener, once free, leads between the mines to the back door', async () => {
  const { pagina, errores, cerrar } = await entrar('vivero')
  await poner(pagina, [6.1, 0, -10.6], Math.PI)
  // The bolt is rusty: it takes more than one pull.
  await insistir(
    () => pagina.evaluate(`${QUIEN}.punto > 0`),
    () => pagina.keyboard.press('KeyG', { delay: 250 }),
  )
  // In her steps, a little behind, as long as she walks.
  await pagina.evaluate(`{
    const huellas = []
    const { juego, rig } = __qvr
    const cuadro = juego.cuadro
    juego.cuadro = () => {
      cuadro.call(juego)
      const { x, z } = ${QUIEN}.o.position
      const ultima = huellas.at(-1)
      if (!ultima || Math.hypot(x - ultima[0], z - ultima[1]) > 0.05) huellas.push([x, z])
      if (huellas.length > 24) rig.position.set(huellas[0][0], 0, huellas.shift()[1])
    }
  }`)
  await hasta(pagina, `${QUIEN}.punto === ${QUIEN}.pts.length - 1`)
  expect(await pagina.evaluate('[__qvr.juego.vida, __qvr.rig.position.x < 5, __qvr.juego.muerto]')).toEqual([
    1,
    true,
    false,
  ])
  expect(errores).toEqual([])
  await cerrar()
})

test('the worker locks himself in, and who follows him unseen is inside with him', async () => {
  const { pagina, errores, cerrar } = await entrar('bombas')
  await poner(pagina, [-8.6, 0, 5.6], 0)
  // He comes out, and back from his gauges.
  await detenerCuando(pagina, `${QUIEN}.punto >= 9`)
  await poner(pagina, [-8.9, 0, -5.2], Math.PI)
  await detenerCuando(pagina, `${QUIEN}.mov.x < -11500`)
  await poner(pagina, [-9, 0, 0], Math.PI / 2)
  await mientras(pagina, 'KeyW', '__qvr.rig.position.x < -10.9')
  expect(await pagina.evaluate(`__qvr.personajes.registro.some(r => r.t === 'doll ve')`)).toBe(false)
  expect(errores).toEqual([])
  await cerrar()
})

test('who stops behind the pumps and looks finds what was hidden there', async () => {
  const { pagina, errores, cerrar } = await entrar('bombas')
  const cosas = () => pagina.evaluate('__qvr.juego.ctx.items.length')
  const antes = Number(await cosas())
  await jugada(pagina, () => poner(pagina, [0.4, -3.6, -3.4], -0.32), '__qvr.trabas.jefe')
  await hasta(pagina, '!__qvr.trabas.jefe')
  expect(await cosas()).toBe(antes + 1)
  expect(errores).toEqual([])
  await cerrar()
})

test('from wherever he comes to the pit, he is shown the red door; who mutters meanwhile waits for his turn', async () => {
  const { pagina, errores, cerrar } = await entrar('bombas')
  // It shows it to him for a moment only.
  await detenerCuando(pagina, 'true')
  await poner(pagina, [-1.4, 0, 9.4], 1.2)
  const x = await leerCuando<number>(
    pagina,
    '__qvr.padDemo.activo && __qvr.armas.zoomItem > 400',
    '__qvr.cam.getWorldDirection(__qvr.cam.position.clone()).x',
  )
  expect(Math.abs(x)).toBeLessThan(0.02)

  // Sabel speaks, and he wants to; then the other way round.
  const dichos = await pagina.evaluate(`(async () => {
    const { vocast, personajes } = __qvr
    const dichos = []
    const oir = async n => {
      while (dichos.length < n) {
        const quien = (vocast.vozJuego ? 'Sabel ' : '') + (personajes.streamStatus() === 2 ? 'he' : '')
        if (quien && quien !== dichos.at(-1)) dichos.push(quien)
        await new Promise(requestAnimationFrame)
      }
    }
    await oir(1)
    personajes.voxStream(9001)
    await oir(2)
    void vocast.reproducirVoz(5890)
    await oir(3)
    return dichos
  })()`)
  expect(dichos).toEqual(['Sabel ', 'he', 'Sabel '])
  expect(errores).toEqual([])
  await cerrar()
})
