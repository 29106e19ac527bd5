// The truck road in the browser: what the player throws stops who hunts him, the road ends in the valley, and stages
// that come and go leave nothing of it.
import { expect, test } from 'vitest'
import { elegirEscenario, enEscenario } from './navegador'
import { abrirVisor, cuadros, hasta, jugada, MINIMA, sinDibujo } from './sitio'

/**
 * Source text, evaluated afresh in the page at each use, so it finds the chase of the present
 * stage. It throws while no entry of the list has one.
 */
const CAZA = '__qvr.jefes.lista.find(j => j.caza).caza'

test('a sack stops the truck that aims, and the end of the road leads home', async () => {
  const { pagina, errores, cerrar } = await abrirVisor('?esc=camino', MINIMA)
  await enEscenario(pagina, 'camino')
  await sinDibujo(pagina)
  const vida = () => pagina.evaluate<number>(`${CAZA}.camion.blanco.vital`)
  let antes = 0
  await jugada(
    pagina,
    // To the heap in the middle; the truck comes meanwhile.
    () => pagina.evaluate('__qvr.rig.position.z = -2.6'),
    `${CAZA}.camion?.acto === 'sigue'`,
    async () => {
      // Read before the throw, since the check after it wants a loss of exactly 100.
      antes = await vida()
      await pagina.evaluate(`{
        const { camion } = ${CAZA}
        camion.carril = 1
        camion.p.x = 0
        camion.pasar('apunta')
      }`)
      await pagina.keyboard.down('KeyG')
    },
    `${CAZA}.camion.acto === 'aturdido'`,
    async () => {
      await pagina.keyboard.up('KeyG')
      expect(await vida()).toBe(antes - 100)
      // Puts the chase's clock at 2848, two short of 2850, so the road's end comes at once instead
      // of being played through.
      await pagina.evaluate(`${CAZA}.t = 95 * 30 - 2`)
    },
  )
  await enEscenario(pagina, 'valle')
  expect(errores).toEqual([])
  await cerrar()
})

test('ten changes of stage leave nothing of the chase', async () => {
  const { pagina, errores, cerrar } = await abrirVisor('?esc=prueba', MINIMA)
  await enEscenario(pagina, 'prueba')
  const vuelta = async () => {
    for (const st of ['camino', 'prueba']) {
      await elegirEscenario(pagina, st)
      await enEscenario(pagina, st)
      // The chase must be truly running before it is left, or there would be little to leave
      // behind.
      if (st === 'camino') await hasta(pagina, `${CAZA}.camion && __qvr.jefes.frame > 90`)
    }
    await cuadros(pagina, 9)
    return pagina.evaluate<{ geometries: number; textures: number }>('({ ...__qvr.R.info.memory })')
  }
  // The first round is the baseline, so what is loaded once and kept isn't counted as growth.
  const antes = await vuelta()
  let despues = antes
  // With the first, five rounds of two changes. One geometry left behind per round would add 4
  // here, above the 2 allowed.
  for (let i = 0; i < 4; i++) despues = await vuelta()
  expect(despues.geometries).toBeLessThanOrEqual(antes.geometries + 2)
  expect(despues.textures).toBeLessThanOrEqual(antes.textures + 2)
  expect(errores).toEqual([])
  await cerrar()
})
