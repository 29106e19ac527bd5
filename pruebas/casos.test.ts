// The case: a man with wet boots is grabbed and dragged to the mark, as hands do it.
import type { Page } from 'playwright-core'
import { expect, test } from 'vitest'
import { abrirPractica } from './practica'
import { CHICA, hasta, jugada, mientras, poner } from './sitio'

/** In the order in which the room lists them. */
const FRIO = 2
const hombre = `__qvr.vr.guardias[${FRIO}]`

async function empezar(pagina: Page, variante: string): Promise<void> {
  await pagina.evaluate(`void __qvr.vr.cargarMision('caso', { variante: '${variante}' })`)
  await hasta(pagina, "__qvr.vr.estado === 'ventana'")
  await mientras(pagina, 'Enter', "__qvr.vr.estado === 'juego'")
}

test('whoever is dragged to the mark is the answer', async () => {
  const { pagina, errores, cerrar } = await abrirPractica(CHICA)
  const llevar = async (variante: string) => {
    await empezar(pagina, variante)
    let acaba: unknown
    await jugada(
      pagina,
      // Beside him, and from there a long way with the button held. Who walks would throw him.
      async () => {
        await pagina.evaluate(`${hombre}.o.position.set(1.5, 0, -2.6)`)
        await poner(pagina, [1.5, 0, -3.2])
      },
      '!__qvr.juego.ov.mov',
      () => pagina.keyboard.down('KeyJ'),
      `__qvr.juego.agarrado === ${hombre}`,
      () => pagina.keyboard.down('KeyW'),
      "__qvr.vr.estado !== 'juego'",
      async () => {
        acaba = await pagina.evaluate('__qvr.vr.estado')
        await pagina.keyboard.up('KeyW')
        await pagina.keyboard.up('KeyJ')
      },
    )
    return acaba
  }
  expect([await llevar('dormido'), await llevar('frio')]).toEqual(['derrota', 'clear'])
  expect(errores.filter(e => !e.includes('404'))).toEqual([])
  await cerrar()
})
