// Plays with the guard of the plain test stage, with real keys: calls him with a knock, then lets him find,
// chase and lose the player.
import type { Page } from 'playwright-core'
import { beforeAll, expect, test } from 'vitest'
import { abrirEscenario, jugada, MINIMA, mientras, poner, sinDibujo } from './sitio'

let pagina: Page
let errores: string[]

beforeAll(async () => {
  ;({ pagina, errores } = await abrirEscenario('prueba', MINIMA))
  await sinDibujo(pagina)
  await pagina.evaluate('globalThis.g = () => __qvr.juego.ctx.guardias[0]')
})

/** He walks his round along the north wall, at z −10. */
const enSuRonda =
  "g().estado === 'patrulla' && Math.abs(g().o.position.z + 10) < 0.5 && g().accion === 'camina'"

test('a knock on the wall makes the guard turn, come, look and go home', async () => {
  await poner(pagina, [4, 0, -5])
  await mientras(pagina, 'KeyW', '__qvr.trabas.pared')
  await jugada(
    pagina,
    `${enSuRonda} && Math.abs(g().o.position.x - 4) < 3`,
    () => pagina.keyboard.press('KeyG'),
    "g().estado === 'sospecha' && g().marca.visible",
    // Whoever knocked is gone by the time he has come round through the door.
    () => poner(pagina, [11, 0, 6]),
    'Math.hypot(g().o.position.x - 4, g().o.position.z + 6) < 1',
    'g().marcaQ.visible',
    enSuRonda,
  )
  expect(await pagina.evaluate('__qvr.juego.com.huboAlerta')).toBe(false)
})

test('who walks into his view is hunted; out of sight he is searched for, and then left in peace', async () => {
  await poner(pagina, [0, 0, -4])
  await jugada(
    pagina,
    `${enSuRonda} && Math.abs(g().o.position.x) > 3`,
    () => pagina.keyboard.down('KeyW'),
    '__qvr.rig.position.z < -8',
    () => pagina.keyboard.up('KeyW'),
    "__qvr.juego.modo === 1 && g().estado === 'alerta'",
    // Back through the door, and the guard runs after him.
    () => pagina.keyboard.down('KeyS'),
    'g().vel > g().pasoCaminar',
    '__qvr.rig.position.z > -4',
    async () => {
      await pagina.keyboard.up('KeyS')
      await poner(pagina, [-9.5, 0, 3.4])
    },
    "__qvr.juego.modo === 2 && g().estado === 'evasion'",
    '__qvr.juego.modo === 0',
    enSuRonda,
  )
  expect(errores.filter(e => !e.includes('404'))).toEqual([])
})
