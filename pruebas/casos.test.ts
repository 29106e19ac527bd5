// The case: a man with wet boots is grabbed and dragged to the mark, as hands do it.
import type { Page } from 'playwright-core'
import { expect, test } from 'vitest'
import { abrirPractica } from './practica'
import { CHICA, hasta, mientras, poner } from './sitio'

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
    // Beside him, and from there a long way with the button held.
    await pagina.evaluate(`${hombre}.o.position.set(1.5, 0, -2.6)`)
    await poner(pagina, [1.5, 0, -3.2])
    await pagina.keyboard.down('KeyJ')
    await hasta(pagina, `__qvr.juego.agarrado === ${hombre}`)
    await mientras(pagina, 'KeyW', "__qvr.vr.estado !== 'juego'")
    await pagina.keyboard.up('KeyJ')
    return pagina.evaluate('__qvr.vr.estado')
  }
  expect([await llevar('dormido'), await llevar('frio')]).toEqual(['derrota', 'clear'])
  expect(errores.filter(e => !e.includes('404'))).toEqual([])
  await cerrar()
})
