// Down the tower while the water rises: who is out in time goes on, who isn't drowns, and the clock begins anew.
import type { Page } from 'playwright-core'
import { expect, test } from 'vitest'
import { LLEGADAS } from '../muestra/escenarios/llegadas'
import { bandera } from '../muestra/radio/etapa'
import { strcode } from '../visor/comun/hash'
import { empezarDeNuevo } from './navegador'
import { abrirEscenario, CHICA, hasta, mientras } from './sitio'

let pagina: Page
let errores: string[]

/** Others may stand before it in the list. */
const RELOJ = "__qvr.jefes?.lista.find(j => j.actor.tipo === 'COUNTDOWN2')"

/** Odrel is beaten, and Orvek comes out of his door. */
async function bajarDeLaCima(): Promise<void> {
  ;({ pagina, errores } = await abrirEscenario('prueba', CHICA))
  const { p, rumbo, mapa = '' } = LLEGADAS.torreArriba
  const info = { p: [p[0] * 1000, p[1] * 1000 + 1100, p[2] * 1000], rot: rumbo, m: strcode(mapa) }
  await pagina.evaluate(`{
    __qvr.guion.op.varsEntrada = (st, vars) => vars.set('${bandera('cima.odrel.odrelVencido').var}', 1)
    __qvr.guion.op.cargar('torre', ${JSON.stringify(info)})
  }`)
  await hasta(pagina, `__qvr.nivel?.id === 'torre' && !__qvr.trabas.carga && ${RELOJ}?.listo`)
}

test('the water takes who stays, and lets go who finds the gate', async () => {
  await bajarDeLaCima()
  const inicio = await pagina.evaluate<number>(`${RELOJ}.tiempo`)
  await hasta(pagina, `${RELOJ}.tiempo < ${inicio - 30}`)
  expect(await pagina.evaluate('__qvr.juego.ctx.guardias.every(g => g.inactivo)')).toBe(true)

  // Two storeys up he has air until the water has come to him. The rules' clock runs ahead of the slow picture.
  const sobreSusPies = await pagina.evaluate(`{
    Object.assign(${RELOJ}, { tiempo: 5 })
    const { juego, jefes, rig } = __qvr
    const pasar = si => { for (let n = 0; si() && n < 900; n++) juego.cuadro() }
    pasar(() => juego.o2 > 1000)
    const agua = jefes.lista.find(j => j.actor.tipo === 'CRECIDA').nivel / 1000
    pasar(() => !juego.muerto)
    agua - rig.position.y
  }`)
  expect(sobreSusPies).toBeGreaterThan(1.5)
  await hasta(pagina, "document.getElementById('aviso')?.textContent.includes('air')")
  expect(await pagina.textContent('#aviso')).toContain('out of air')
  await empezarDeNuevo(pagina)
  // Whoever runs into the gate while it is shut leans on it.
  await hasta(pagina, `${RELOJ}?.tiempo > 1000 && __qvr.din.persianas.some(p => p.ticks === 90 && p.f === 1)`)

  await pagina.evaluate('{ __qvr.rig.position.set(4.6, 0, 7); __qvr.yaw = Math.PI }')
  await mientras(pagina, 'KeyW', "__qvr.nivel?.id !== 'torre' && !__qvr.trabas.carga")
  expect(
    await pagina.evaluate('[__qvr.juego.muerto, document.querySelectorAll("#hud canvas").length]'),
  ).toEqual([false, 2])
  expect(errores.filter(e => !e.includes('404'))).toEqual([])
  await pagina.context().close()
})
