// Finds weapons where the sample game hides them and uses them, with real keys: the pistol, the first card and
// what lies behind its door, a stun grenade for two, a charge on a wall.
import type { Page } from 'playwright-core'
import { expect, test } from 'vitest'
import { insistir } from './navegador'
import { abrirEscenario, CHICA, cuadros, hasta, jugada, mientras, poner, sinGuardias } from './sitio'

/**
 * Shared by the tests, and their order matters: the last one never calls `entrar` but goes on in
 * the page that the second leaves open, with its errors too.
 */
let pagina: Page
let errores: string[]

async function entrar(st: string): Promise<void> {
  ;({ pagina, errores } = await abrirEscenario(st, CHICA))
  await sinGuardias(pagina)
}

/** Holds the menu's button, turns to the next weapon, lets go. */
async function elegirArma(): Promise<void> {
  const lado = '__qvr.inventario.lados[1]'
  await pagina.keyboard.down('KeyX')
  await hasta(pagina, `${lado}.estado === 1`)
  // Read once the menu is open. The same frame number at the end shows that the game stood still
  // while the weapons turned.
  const [frame, sel] = await pagina.evaluate<number[]>(`[__qvr.juego.frame, ${lado}.sel]`)
  await mientras(pagina, 'ArrowRight', `${lado}.sel !== ${sel}`)
  // The turn has to come to rest at 0 before the key is let go.
  await hasta(pagina, `${lado}.lista[${lado}.sel].pos === 0`)
  expect(await pagina.evaluate('__qvr.juego.frame')).toBe(frame)
  await pagina.keyboard.up('KeyX')
}

/**
 * Holds the key until the game itself reports the trigger, so a press can't be too short to be
 * noticed.
 */
async function gatillo(): Promise<void> {
  await mientras(pagina, 'KeyJ', '__qvr.armas.gatillo')
}

test('finds the pistol in the lit shed, chooses it while time stands still, and hits a guard', async () => {
  await entrar('salina')
  await poner(pagina, [16.6, 0.9, 10], Math.PI)
  await mientras(pagina, 'KeyW', '__qvr.inventario.armas[0] > 0')
  await elegirArma()
  await hasta(pagina, '__qvr.armas.actual === 0')
  await poner(pagina, [-7, 0, 18])
  // Five units ahead of the player, who stands at z 18. The guard is kept as a global so that the
  // later conditions, which run in the page, can reach him.
  await pagina.evaluate('globalThis.g = traer(0, -7, 0, 13)')
  const antes = await pagina.evaluate<number>('g.vital')
  await gatillo()
  // Exactly 64 less: a hit that takes another amount never meets this, and the wait fails.
  await hasta(pagina, `g.vital === ${antes - 64}`)
  expect(await pagina.evaluate('__qvr.inventario.armas[0]')).toBe(11)
  expect(errores.filter(e => !e.includes('404'))).toEqual([])
  await pagina.context().close()
})

test('opens the tool room with the card, and uses what lies there', async () => {
  await entrar('bombas')
  // Without the card the door stays shut.
  await poner(pagina, [-1, 0, 11.8], Math.PI / 2)
  await pagina.keyboard.down('KeyW')
  // He starts at x -1 and walks towards lower x, so the door must stop him within 1.4 units.
  await cuadros(pagina, 23)
  await pagina.keyboard.up('KeyW')
  expect(await pagina.evaluate<number>('__qvr.rig.position.x')).toBeGreaterThan(-2.4)

  await poner(pagina, [14.4, 0, 4.6])
  await mientras(pagina, 'KeyW', '__qvr.inventario.tarjeta === 1')
  // The same spot and heading as in the walk that was blocked, now with the card found and item 17
  // equipped.
  await poner(pagina, [-1, 0, 11.8], Math.PI / 2)
  expect(await pagina.evaluate('__qvr.inventario.equiparItem(17)')).toBe(true)
  await mientras(pagina, 'KeyW', '__qvr.inventario.armas[7] > 0')

  await poner(pagina, [0, 0, 10])
  await pagina.evaluate('globalThis.dos = [traer(0, -0.6, 0, 3), traer(1, 0.6, 0, 3.4)]')
  await pagina.evaluate('__qvr.inventario.equiparArma(7)')
  await hasta(pagina, '__qvr.armas.actual === 7')
  await jugada(
    pagina,
    () => pagina.keyboard.down('KeyJ'),
    '__qvr.armas.gatillo',
    () => pagina.keyboard.up('KeyJ'),
    "dos.every(g => g.accion === 'piso' || g.accion === 'cae')",
    // Nobody wakes up in the next test.
    () => pagina.evaluate('for (const g of dos) g.inactivo = true'),
  )
  expect(await pagina.evaluate('__qvr.inventario.armas[7]')).toBe(1)
  expect(errores.filter(e => !e.includes('404'))).toEqual([])
})

test('a charge on the wall goes off at the touch of the action button', async () => {
  await pagina.evaluate('{ __qvr.inventario.armas[6] = 2; __qvr.inventario.equiparArma(6) }')
  await poner(pagina, [-2, 0, 8.6], Math.PI / 2)
  await hasta(pagina, '__qvr.armas.arma.id === 6')
  // He looks there.
  await cuadros(pagina, 3)
  await gatillo()
  // The charge must be on the wall before he walks off to z 12.5. The guard is then put 0.6 units
  // from where it was laid, some four from the player, whose life must still be 1 at the end.
  await hasta(pagina, '__qvr.armas.plaxet.length === 1')
  await poner(pagina, [0, 0, 12.5])
  await pagina.evaluate('globalThis.g = traer(2, -1.4, 0, 8.6)')
  const antes = await pagina.evaluate<number>('g.vital')
  // Whoever is busy with something else presses again.
  await insistir(
    () => pagina.evaluate('__qvr.armas.plaxet.length === 0'),
    async () => {
      await pagina.keyboard.press('KeyG')
      // Gives a press half a second to work before the charges are counted again.
      await pagina.waitForTimeout(500)
    },
  )
  await hasta(pagina, `g.vital < ${antes}`)
  expect(await pagina.evaluate('__qvr.juego.vida')).toBe(1)
  expect(errores.filter(e => !e.includes('404'))).toEqual([])
})
