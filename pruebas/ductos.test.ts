// Into a duct by what a newcomer does: he holds a direction until he is there, whatever the picture does meanwhile.
import type { Page } from 'playwright-core'
import { expect, test } from 'vitest'
import { elegirEscenario, enEscenario } from './navegador'
import { abrirVisor, CHICA, hasta, jugada, recordando, sinDibujo, sinGuardias } from './sitio'

/** Nobody disturbs there. */
async function estar(pagina: Page, x: number, y: number, z: number): Promise<void> {
  await sinGuardias(pagina)
  await sinDibujo(pagina)
  // What the script still has queued is dropped before he is set down; the wait below ends when he
  // has ground under him.
  await pagina.evaluate(`{ __qvr.guion.cola = []; __qvr.rig.position.set(${x}, ${y}, ${z}) }`)
  await hasta(pagina, '__qvr.trabas.enSuelo')
}

/**
 * Same shape as palanca below, a push and a release, so one test body can drive either.
 */
const tecla = (pagina: Page, k: string) => ({
  empujar: () => pagina.keyboard.down(k),
  soltar: () => pagina.keyboard.up(k),
})

/** Held a little aslant, as thumbs do. */
function palanca(pagina: Page, x: number, y: number) {
  // The axes go in as an argument, because the function runs in the page and can't see the test's
  // variables. A push lasts until soltar centres the stick.
  const poner = (ejes: number[]) =>
    pagina.evaluate(axes => {
      const buttons = Array.from({ length: 17 }, () => ({ pressed: false, touched: false, value: 0 }))
      const pad = { id: 'pad', index: 0, connected: true, mapping: 'standard', timestamp: 0, axes, buttons }
      window.__controles.simular(() => [pad])
    }, ejes)
  return { empujar: () => poner([x, y, 0, 0]), soltar: () => poner([0, 0, 0, 0]) }
}

// The rows hold functions of the page, since no page is open yet when the table is built. The
// first stick direction is about 15 degrees off north: 0.26 aside against 0.97 ahead.
test.each([
  ['key', (p: Page) => tecla(p, 'KeyW'), (p: Page) => tecla(p, 'KeyD')],
  ['stick', (p: Page) => palanca(p, 0.26, -0.97), (p: Page) => palanca(p, 0.95, 0.3)],
])(
  "a held %s leads into the drain of salina after leaning, and through torre's hatch",
  async (_, norte, este) => {
    const { pagina, errores, cerrar } = await abrirVisor('?esc=salina', {
      ...CHICA,
      ...recordando({ hw_vista: 'arriba' }),
    })
    await enEscenario(pagina, 'salina')
    await estar(pagina, -26.8, 0, -20.8)
    const alDesague = norte(pagina)
    // He first has to lean on the wall and let go; only then does he crouch, and a second push
    // takes him in.
    await jugada(pagina, alDesague.empujar, '__qvr.trabas.pared', alDesague.soltar)
    await pagina.keyboard.press('KeyC')
    await jugada(pagina, alDesague.empujar, '__qvr.rig.position.z < -22.6', async () => {
      expect(await pagina.evaluate('__qvr.inventario.ducto')).toBe(true)
      await alDesague.soltar()
    })

    await elegirEscenario(pagina, 'torre')
    await enEscenario(pagina, 'torre')
    await estar(pagina, -9.4, 0, 7.25)
    await pagina.keyboard.press('KeyC')
    const aLaTorre = este(pagina)
    // ducto has to be false here though he is through, unlike in the drain of salina; both are
    // read while the direction is still held.
    await jugada(pagina, aLaTorre.empujar, '__qvr.rig.position.x > -7.2', async () => {
      expect(await pagina.evaluate('__qvr.inventario.ducto')).toBe(false)
      await aLaTorre.soltar()
    })
    expect(errores.filter(e => !e.includes('404'))).toEqual([])
    await cerrar()
  },
)
