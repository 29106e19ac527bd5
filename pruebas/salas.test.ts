// Practises in Sabel's loft as a newcomer does: from the menu into a room, over the salt to the chalk mark, and back to
// his time in the list. Then he runs, is heard, and tries again.
import type { Page } from 'playwright-core'
import { expect, test } from 'vitest'
import { abrirVisor, cuadros, hasta, mientras, recordando } from './sitio'

/** The sample has no catalogue of missions, which the mode asks for. */
const masQueFalta = (e: string) => !e.includes('404')

const LENTA = { timeout: 300_000 }
const estado = (pagina: Page, e: string) => hasta(pagina, `__qvr.vr?.estado === '${e}'`)

/** Holds a key until this holds, or the round has ended. */
const llevar = (pagina: Page, tecla: string, condicion: string) =>
  mientras(pagina, tecla, `__qvr.vr.estado !== 'juego' || ${condicion}`)

/** Down the menu's rows, and in: to another page, or out of the menu. */
async function elegir(pagina: Page, fila: number): Promise<void> {
  const quieto = '__qvr.vr.menuVR.estado === 0 && !__qvr.vr.menuVR.fade'
  await hasta(pagina, quieto)
  const { pag } = await pagina.evaluate<{ pag: number }>('({ pag: __qvr.vr.menuVR.pag })')
  for (let n = 0; n < fila; n++) {
    const { cur } = await pagina.evaluate<{ cur: number }>('({ cur: __qvr.vr.menuVR.cur })')
    await mientras(pagina, 'ArrowDown', `__qvr.vr.menuVR.cur !== ${cur}`)
  }
  await pagina.keyboard.press('Enter')
  await hasta(pagina, `__qvr.vr.estado !== 'menu' || (${quieto} && __qvr.vr.menuVR.pag !== ${pag})`)
}

async function empezar(pagina: Page): Promise<void> {
  await estado(pagina, 'ventana')
  await pagina.keyboard.press('Enter')
  await estado(pagina, 'juego')
}

const mejor = (pagina: Page) =>
  pagina.evaluate<{ t: number; def: boolean }[]>(
    "['vr01_1_1', 'vr01_1_2', 'vr01_1_3'].map(k => __qvr.vr.records.get(k))",
  )

test('a room is left by held keys, and its time stands in the menu, also later', LENTA, async () => {
  const { pagina, errores, cerrar } = await abrirVisor('?modo=vr', recordando({ qvr_vr_progreso: '2' }))
  await estado(pagina, 'menu')
  await elegir(pagina, 1)
  await elegir(pagina, 0)
  await empezar(pagina)
  expect(await pagina.evaluate('[__qvr.vr.st, __qvr.vr.modo].join()')).toBe('vr01,1')

  await llevar(pagina, 'ArrowRight', '__qvr.rig.position.x > 3.5')
  // Flat on both strips of salt, on his feet between them.
  for (const z of [0.6, -1.3, -3, -9]) {
    await pagina.keyboard.press('KeyC')
    await llevar(pagina, 'ArrowUp', `__qvr.rig.position.z < ${z}`)
  }
  expect(await pagina.evaluate('[__qvr.vr.estado, __qvr.vr.causa]')).toEqual(['clear', null])
  const { t } = await pagina.evaluate<{ t: number }>('({ t: __qvr.vr.resultado.cuadros })')
  const jugadas = (await mejor(pagina)).filter(m => !m.def)
  expect(jugadas).toMatchObject([{ t }])

  await pagina.reload()
  await estado(pagina, 'menu')
  expect((await mejor(pagina)).filter(m => !m.def)).toMatchObject([{ t }])
  expect(errores.filter(masQueFalta)).toEqual([])
  await cerrar()
})

test(
  'who runs over the salt is seen, and goes on; pause leads out, and nothing of the room is left',
  LENTA,
  async () => {
    const { pagina, errores, cerrar } = await abrirVisor('?modo=vr')
    await estado(pagina, 'menu')
    await elegir(pagina, 0)
    await elegir(pagina, 0)
    await empezar(pagina)
    const vista = () => pagina.evaluate("document.getElementById('opt-vista').textContent")
    await pagina.keyboard.press('KeyV')
    expect(await vista()).toContain('first person')
    // Its light isn't kept either; who has compared both has the one again that was on.
    await pagina.keyboard.press('KeyL')
    for (let n = 0; n < 2; n++) await pagina.evaluate("document.getElementById('opt-comparar').click()")
    expect(
      await pagina.evaluate("[document.getElementById('opt-luz').textContent, localStorage.hw_luz].join()"),
    ).toBe('Light: modern (L),')
    await pagina.keyboard.press('KeyL')
    await llevar(pagina, 'ArrowUp', 'false')
    expect(await pagina.evaluate('[__qvr.vr.causa, __qvr.vr.visto.quien]')).toEqual(['visto', 'guardia'])
    // Neither the view of a room nor its advice outlives it.
    expect(
      await pagina.evaluate('[localStorage.hw_vista, document.getElementById("aviso").style.opacity]'),
    ).toEqual([undefined, '0'])

    await hasta(pagina, '__qvr.vr.over?.eligiendo')
    await pagina.keyboard.press('Enter')
    await empezar(pagina)
    // Each room begins with the view from above.
    expect(await vista()).toContain('from above')
    await pagina.keyboard.press('Escape')
    await estado(pagina, 'pausa')
    for (let n = 0; n < 2; n++) await pagina.keyboard.press('ArrowDown', { delay: 120 })
    await pagina.keyboard.press('Enter')
    await estado(pagina, 'menu')
    expect(await pagina.evaluate("!!__qvr.escena.getObjectByName('vr')")).toBe(false)
    expect(errores.filter(masQueFalta)).toEqual([])
    await cerrar()
  },
)

test('a pad alone leads through the menu into a room', LENTA, async () => {
  const { pagina, cerrar } = await abrirVisor('?modo=vr')
  const circulo = async (abajo: boolean) => {
    await pagina.evaluate(`__controles.simular(() => [{
      id: 'pad', index: 0, connected: true, mapping: 'standard', timestamp: 0, axes: [0, 0, 0, 0],
      buttons: Array.from({ length: 17 }, (_, i) => ({ pressed: ${abajo} && i === 1, touched: false, value: 0 })),
    }])`)
    await cuadros(pagina, 5)
  }
  await estado(pagina, 'menu')
  for (const llega of ['__qvr.vr.menuVR.pag === 1', "__qvr.vr.estado === 'ventana'"]) {
    await hasta(pagina, '__qvr.vr.menuVR?.estado === 0 && !__qvr.vr.menuVR.fade')
    await circulo(true)
    await circulo(false)
    await hasta(pagina, llega)
  }
  await cerrar()
})
