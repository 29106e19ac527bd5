// Found by the squad of the water tower's first floor, with real keys: the alarm runs through the whole house, and
// whoever is quick down the stairs lives to see them give up.
import type { Page } from 'playwright-core'
import { beforeAll, expect, test } from 'vitest'
import { abrirEscenario, hasta, jugada, MINIMA, sinDibujo } from './sitio'

let pagina: Page
let errores: string[]

beforeAll(async () => {
  ;({ pagina, errores } = await abrirEscenario('torre', MINIMA))
  await hasta(pagina, '__qvr.zako?.listoEntrada')
  await sinDibujo(pagina)
  await pagina.evaluate(
    `globalThis.flags = () => [...__qvr.zako.comandantes.values()].map(c => c.flag).join()`,
  )
})

/** The rules' clock runs ahead of the slow picture. */
const adelante = (condicion: string) =>
  pagina.evaluate(`{
    let n = 0
    while (!(${condicion}) && ++n < 1200) __qvr.juego.cuadro()
    if (n === 1200) throw new Error(flags() + ' ' + __qvr.juego.modo)
  }`)

test('he is found, hunted, lost and searched for', async () => {
  const alturas = await pagina.evaluate('__qvr.zako.soldados.map(z => Math.round(z.g.o.position.y)).join()')
  expect(alturas).toBe('0,0,6,6,6,12,12,12,12')
  const lamparas = "z => z.g.o.getObjectByName('hueso_4').children.some(o => o.isSprite)"
  expect(await pagina.evaluate(`__qvr.zako.soldados.filter(${lamparas}).map(z => z.tipo).join()`)).toBe(
    'RELEVO_C,RELEVO_C,RELEVO_C',
  )
  await jugada(
    pagina,
    () => pagina.evaluate('{ __qvr.rig.position.set(0.5, 6, 3.4); __qvr.yaw = Math.PI / 2 }'),
    '__qvr.zako.soldados.some(z => z.g.marca.visible)',
    // From the shout on everybody knows: here they hunt, above and below they take their posts.
    "__qvr.juego.modo === 1 && flags() === '1,2,1,1'",
    async () => {
      // He is on the stairs down.
      await pagina.evaluate('{ __qvr.rig.position.set(-7.2, 4, 0); __qvr.yaw = 0 }')
      await pagina.keyboard.down('KeyW')
    },
    '__qvr.rig.position.y < 3.6',
    async () => {
      await pagina.keyboard.up('KeyW')
      await adelante("__qvr.juego.modo === 2 && flags().includes('3')")
      await adelante("__qvr.juego.modo === 0 && flags() === '0,0,0,0'")
    },
  )
  expect(await pagina.evaluate('__qvr.juego.vida > 0 && !__qvr.juego.muerto')).toBe(true)
  expect(errores.filter(e => !e.includes('404'))).toEqual([])
})
