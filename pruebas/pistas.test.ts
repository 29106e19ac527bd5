// A switch tells whoever stands before it which button works it, answers him, and is silent once it has been thrown:
// for somebody who looks at it, and for somebody who ran into it and leans on it with his back.
import type { Page } from 'playwright-core'
import { expect, test } from 'vitest'
import { enEscenario, TELEFONO } from './navegador'
import {
  abrirEscenario,
  abrirVisor,
  CHICA,
  cuadros,
  hasta,
  jugada,
  mientras,
  poner,
  RITMO,
  recordando,
} from './sitio'

/** Before the switchboard over the pit. */
const ANTE_LA_LLAVE = 'window.__qvr.rig.position.set(14, 0.05, -6.1)'

const pista = (pagina: Page) => pagina.locator('#pista')

test.each(['primera', 'hombro'])('%s: a switch says its button and answers', async vista => {
  const { pagina, cerrar } = await abrirEscenario('bombas', { ...CHICA, ...recordando({ hw_vista: vista }) })
  await hasta(pagina, '!__qvr.demo?.ocupada')
  await pagina.evaluate(`{
    const { juego } = window.__qvr
    juego.activo = false
    window.golpes = 0
    juego.ruidoPared = () => window.golpes++
  }`)
  expect(await pista(pagina).isVisible()).toBe(false)
  await pagina.evaluate(`${ANTE_LA_LLAVE}; window.__qvr.yaw = 0`)
  if (vista === 'hombro') {
    await mientras(pagina, 'w', 'window.__qvr.pared')
  }
  await hasta(pagina, '!document.getElementById("pista").hidden')
  expect(await pista(pagina).textContent()).toBe('G Use')
  // Whoever changes the language reads the new one at once.
  await pagina.evaluate('window.qvrIdioma.poner("texto", "es")')
  await hasta(pagina, 'document.getElementById("pista").textContent === "G Usar"')
  await pagina.keyboard.press('g', { delay: 200 })
  await hasta(pagina, 'document.getElementById("pista").hidden')
  // It stays so: the current is off, and there is nothing more to do here.
  await cuadros(pagina, 13)
  expect(await pista(pagina).isVisible()).toBe(false)
  // A hand on a switch is no knock on the wall.
  expect(await pagina.evaluate('window.golpes')).toBe(0)
  await cerrar()
})

test('a finger reads that the fire button grabs, when it does', async () => {
  const { pagina, cerrar } = await abrirEscenario('salina', {
    ...TELEFONO,
    ...recordando({ hw_vista: 'arriba', hw_hud: 'adaptado' }),
  })
  await hasta(pagina, '!__qvr.demo?.ocupada')
  const rotulo = pagina.locator('#tactil [data-b=cuadrado]')
  expect(await rotulo.textContent()).toBe('□FIRE')
  // Nobody looks round, and he stands behind the first of them.
  await pagina.evaluate(`{
    const { juego, rig } = window.__qvr
    const [g, ...otros] = juego.ctx.guardias
    for (const o of otros) o.inactivo = true
    juego.vision = juego.pensar = juego.mover = () => {}
    rig.position.copy(g.o.position).z += 0.7
  }`)
  await hasta(pagina, 'document.querySelector("#tactil [data-b=cuadrado] span").textContent === "GRAB"')
  expect(await pista(pagina).textContent()).toBe('□ Grab')
  // It goes on with the same button, before he gets free.
  await jugada(
    pagina,
    () => rotulo.tap(),
    `document.querySelector("#tactil [data-b=cuadrado] span").textContent === "CHOKE" &&
      document.getElementById("aviso").textContent.includes("□ AGAIN AND AGAIN")`,
  )
  await cerrar()
})

test('who first stands before a soldier with empty hands reads how he brings him down', async () => {
  const { pagina, cerrar } = await abrirEscenario('salina', CHICA)
  await hasta(pagina, '!__qvr.demo?.ocupada')
  await pagina.evaluate('window.__controles.asignarTecla("circulo", "KeyP")')
  // First behind him, then before him: he stands on open ground, looks south, and does nothing.
  await pagina.evaluate(`{
    const { juego } = window.__qvr
    juego.pensar = juego.mover = () => {}
    const [g, ...otros] = juego.ctx.guardias
    for (const o of otros) o.inactivo = true
    g.o.position.set(-7, 0, 15.5)
    g.rot = g.turn = g.facedir = g.alertLevel = 0
  }`)
  const ponerse = (m: number) => poner(pagina, [-7, 0, 15.5 + m])
  await ponerse(-3)
  await hasta(pagina, '/^Stand behind him/.test(document.getElementById("aviso").textContent)')
  await ponerse(2)
  await hasta(pagina, '/P again and again knocks/.test(document.getElementById("aviso").textContent)')
  // A calm hand does it, too: three blows a second, each a single one.
  await pagina.evaluate(`{
    const { juego, rig } = window.__qvr
    const [g] = juego.ctx.guardias
    rig.position.copy(g.o.position).z += 0.8
    window.calmo = setInterval(() => juego.ov.combo || juego.golpear(rig.position, g.o.position.clone().sub(rig.position)), 330)
  }`)
  await hasta(pagina, '["cae", "piso"].includes(__qvr.juego.ctx.guardias[0].accion)')
  await cerrar()
})

test("a phone's menu takes a hint away: it comes again", async () => {
  const { pagina, cerrar } = await abrirEscenario('salina', TELEFONO)
  // Whichever comes next, in the frame in which it appears: nobody can have read it yet.
  const dice = await pagina.evaluate<string>(`new Promise(si => {
    const aviso = document.getElementById('aviso')
    new MutationObserver((_, o) => {
      const dice = aviso.textContent
      if (!/: move|: crouch|: knock/.test(dice)) return
      o.disconnect()
      document.getElementById('mostrar').click()
      si(dice)
    }).observe(aviso, { childList: true })
  })`)
  await hasta(pagina, 'document.getElementById("aviso").style.opacity === "0"')
  await pagina.locator('#mostrar').tap()
  await hasta(pagina, 'document.getElementById("aviso").style.opacity === "1"')
  expect(await pagina.locator('#aviso').textContent()).toBe(dice)
  await cerrar()
})

/** When each notice came, ms. */
const AVISOS = `addEventListener('DOMContentLoaded', () => {
  const aviso = document.getElementById('aviso')
  globalThis.avisos = []
  new MutationObserver(() => avisos.push([aviso.textContent, performance.now()])).observe(aviso, { childList: true })
})`

test('what he takes tells its buttons when he has read what stands there', async () => {
  const { pagina, cerrar } = await abrirVisor('?esc=salina', CHICA, `${RITMO}\n${AVISOS}`)
  await enEscenario(pagina)
  const dice = (algo: string) => hasta(pagina, `avisos.some(([t]) => t.includes('${algo}'))`)
  await dice('move')
  // The binoculars lie at the foot of the bank.
  await mientras(pagina, 'w', '__qvr.rig.position.z < 20.2')
  await mientras(pagina, 'a', '__qvr.inventario.items[1] > 0')
  await dice('pick an item')
  const [antes, suyo] = await pagina.evaluate<number[]>(
    "avisos.slice(avisos.findIndex(([t]) => t.includes('pick an item')) - 1).map(([, t]) => t)",
  )
  expect(Number(suyo) - Number(antes)).toBeGreaterThan(5000)
  await cerrar()
})
