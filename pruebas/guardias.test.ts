// Plays with the guard of the plain test stage, with real keys: calls him with a knock, then lets him find,
// chase and lose the player.
import type { Page } from 'playwright-core'
import { beforeAll, expect, test } from 'vitest'
import { abrirEscenario, hasta, MINIMA, mientras, poner } from './sitio'

let pagina: Page
let errores: string[]

beforeAll(async () => {
  ;({ pagina, errores } = await abrirEscenario('prueba', MINIMA))
  await pagina.evaluate('globalThis.g = () => __qvr.juego.ctx.guardias[0]')
})

/** He walks his round along the north wall, at z −10. */
const enSuRonda =
  "g().estado === 'patrulla' && Math.abs(g().o.position.z + 10) < 0.5 && g().accion === 'camina'"

test('a knock on the wall makes the guard turn, come, look and go home', async () => {
  await poner(pagina, [4, 0, -5])
  await hasta(pagina, `${enSuRonda} && Math.abs(g().o.position.x - 4) < 3`)
  await mientras(pagina, 'KeyW', '__qvr.trabas.pared')
  await pagina.keyboard.press('KeyG')
  await hasta(pagina, "g().estado === 'sospecha' && g().marca.visible")
  // Whoever knocked is gone by the time he has come round through the door.
  await poner(pagina, [11, 0, 6])
  await hasta(pagina, 'Math.hypot(g().o.position.x - 4, g().o.position.z + 6) < 1')
  await hasta(pagina, 'g().marcaQ.visible')
  await hasta(pagina, enSuRonda)
  expect(await pagina.evaluate('__qvr.juego.com.huboAlerta')).toBe(false)
})

test('who walks into his view is hunted; out of sight he is searched for, and then left in peace', async () => {
  await poner(pagina, [0, 0, -4])
  await hasta(pagina, `${enSuRonda} && Math.abs(g().o.position.x) > 3`)
  await mientras(pagina, 'KeyW', '__qvr.rig.position.z < -8')
  await hasta(pagina, "__qvr.juego.modo === 1 && g().estado === 'alerta'")

  // Back through the door, and the guard runs after him.
  await pagina.keyboard.down('KeyS')
  await hasta(pagina, 'g().vel > g().pasoCaminar')
  await hasta(pagina, '__qvr.rig.position.z > -4')
  await pagina.keyboard.up('KeyS')
  await poner(pagina, [-9.5, 0, 3.4])
  await hasta(pagina, "__qvr.juego.modo === 2 && g().estado === 'evasion'")
  await hasta(pagina, '__qvr.juego.modo === 0')
  await hasta(pagina, enSuRonda)
  expect(errores.filter(e => !e.includes('404'))).toEqual([])
})
