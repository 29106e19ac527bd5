// The truck road in the browser: what the player throws stops who hunts him, the road ends in the valley, and stages
// that come and go leave nothing of it.
import type { Page } from 'playwright-core'
import { expect, test } from 'vitest'
import { elegirEscenario, enEscenario } from './navegador'
import { abrirVisor } from './sitio'

const VENTANA = { viewport: { width: 320, height: 180 } }
const CAZA = '__qvr.jefes.lista.find(j => j.caza).caza'
const hasta = (pagina: Page, que: string) =>
  pagina.waitForFunction(`window.__qvr && (${que})`, null, { timeout: 90_000, polling: 30 })

test('a sack stops the truck that aims, and the end of the road leads home', async () => {
  const { pagina, errores, cerrar } = await abrirVisor('?esc=camino', VENTANA)
  await enEscenario(pagina, 'camino')
  // To the heap in the middle; the truck comes meanwhile.
  await pagina.evaluate('__qvr.rig.position.z = -2.6')
  await hasta(pagina, `${CAZA}.camion?.acto === 'sigue'`)
  const vida = () => pagina.evaluate<number>(`${CAZA}.camion.blanco.vital`)
  const antes = await vida()
  await pagina.evaluate(`${CAZA}.camion.carril = 1, ${CAZA}.camion.p.x = 0, ${CAZA}.camion.pasar('apunta')`)
  await pagina.keyboard.down('KeyG')
  await hasta(pagina, `${CAZA}.camion.acto === 'aturdido'`)
  await pagina.keyboard.up('KeyG')
  expect(await vida()).toBe(antes - 100)

  await pagina.evaluate(`${CAZA}.t = 95 * 30 - 2`)
  await enEscenario(pagina, 'valle')
  expect(errores).toEqual([])
  await cerrar()
})

test('ten changes of stage leave nothing of the chase', async () => {
  const { pagina, errores, cerrar } = await abrirVisor('?esc=prueba', VENTANA)
  await enEscenario(pagina, 'prueba')
  const vuelta = async () => {
    for (const st of ['camino', 'prueba']) {
      await elegirEscenario(pagina, st)
      await enEscenario(pagina, st)
      if (st === 'camino') await hasta(pagina, `${CAZA}.camion && __qvr.jefes.frame > 90`)
    }
    await pagina.waitForTimeout(700)
    return pagina.evaluate<{ geometries: number; textures: number }>('({ ...__qvr.R.info.memory })')
  }
  const antes = await vuelta()
  let despues = antes
  for (let i = 0; i < 4; i++) despues = await vuelta()
  expect(despues.geometries).toBeLessThanOrEqual(antes.geometries + 2)
  expect(despues.textures).toBeLessThanOrEqual(antes.textures + 2)
  expect(errores).toEqual([])
  await cerrar()
})
