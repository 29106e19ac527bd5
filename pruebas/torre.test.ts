// The water tower, played with real keys: up its stairs to the third storey, down a hole onto the right one, and up
// with the lift, chosen at its panel.
import type { Page } from 'playwright-core'
import { beforeAll, expect, test } from 'vitest'
import { LLEGADAS } from '../muestra/escenarios/llegadas'
import { ALTO, POZO, TORRE } from '../muestra/escenarios/torre'
import { strcode } from '../visor/comun/hash'
import { empezarDeNuevo } from './navegador'
import { abrirEscenario } from './sitio'

const VENTANA = { viewport: { width: 320, height: 180 } }
const SUR = Math.PI
const GALERIA = ALTO
const ARCHIVO = 2 * ALTO

let pagina: Page
let errores: string[]

beforeAll(async () => {
  ;({ pagina, errores } = await abrirEscenario('torre', VENTANA))
  await hasta('torre.torvane && torre.ascensor')
  // Who lives here has tests of his own, and nobody looks at the picture. Calls would take the keys.
  await pagina.evaluate(`{
    const { juego, guion, R } = __qvr
    juego.activo = false
    for (const g of juego.ctx.guardias) g.inactivo = true
    guion.cola = []
    R.render = escena => escena.updateMatrixWorld()
  }`)
}, 120_000)

const hasta = (que: string) =>
  pagina.waitForFunction(
    `(() => { const { rig, juego, trabas, torre, din } = __qvr; return ${que} })()`,
    null,
    {
      timeout: 60_000,
      polling: 'raf',
    },
  )
const poner = (x: number, y: number, z: number, rumbo: number) =>
  pagina.evaluate(`{ __qvr.rig.position.set(${x}, ${y}, ${z}); __qvr.yaw = ${rumbo} }`)
const seccion = () => pagina.evaluate('__qvr.torre.torvane.seccion')

async function mientras(tecla: string, que: string): Promise<void> {
  await pagina.keyboard.down(tecla)
  await hasta(que)
  await pagina.keyboard.up(tecla)
}

test('up both flights of stairs to the archive', { timeout: 120_000 }, async () => {
  const secciones: unknown[] = [await seccion()]
  for (const [x, y] of [
    [-7.2, 0],
    [7.2, GALERIA],
  ] as const) {
    await poner(x, y, -7, SUR)
    await mientras('KeyW', `rig.position.y > ${y + ALTO - 0.1}`)
    await mientras('KeyW', 'rig.position.z > 4')
    expect(await pagina.evaluate('__qvr.rig.position.y')).toBeCloseTo(y + ALTO)
    secciones.push(await seccion())
  }
  expect(secciones).toEqual([0, 1, 2])
})

test('whoever falls down the stairwell lands one storey lower', { timeout: 60_000 }, async () => {
  await poner(7.2, ARCHIVO + 0.5, 0, SUR)
  await hasta('trabas.enSuelo && rig.position.y < 11')
  expect(await pagina.evaluate('__qvr.rig.position.y')).toBeGreaterThan(GALERIA)
  await mientras('KeyS', 'rig.position.z < -6.4')
  expect(await pagina.evaluate('[__qvr.rig.position.y, __qvr.torre.torvane.seccion]')).toEqual([
    expect.closeTo(GALERIA),
    1,
  ])
})

test('up with the lift: its panel takes keys and pointer, its gate opens above', {
  timeout: 120_000,
}, async () => {
  const [x, z] = POZO.medio
  await poner(x, 0, z - 3, SUR)
  await hasta('torre.ascensor.estado === 0')
  await mientras('KeyW', `rig.position.z > ${z}`)
  await pagina.keyboard.press('KeyG', { delay: 300 })
  await hasta('torre.ascensor.vista && trabas.jefe')
  await pagina.waitForTimeout(1500)
  // Beside the buttons: he leaves it.
  await pagina.mouse.click(20, 100)
  await hasta('!torre.ascensor.vista && !trabas.jefe')

  await pagina.keyboard.press('KeyG', { delay: 300 })
  await hasta('torre.ascensor.vista')
  await pagina.waitForTimeout(1500)
  await pagina.keyboard.press('ArrowUp', { delay: 200 })
  await hasta('torre.ascensor.sel === 0')
  await pagina.keyboard.press('Enter', { delay: 200 })
  await hasta('torre.torvane.seccion === 1')
  await hasta('torre.ascensor.estado === 2 && !trabas.jefe')
  expect(await pagina.evaluate('__qvr.rig.position.y')).toBeCloseTo(ARCHIVO, 1)
  await mientras('KeyS', `rig.position.z < ${z - 2.6}`)
  expect(await seccion()).toBe(2)
})

test("through the foreman's door and back: he stands before it, two storeys up", {
  timeout: 180_000,
}, async () => {
  const { p, rumbo, mapa } = LLEGADAS.torreArriba
  await poner(p[0], ARCHIVO + p[1], p[2], 0)
  await hasta(`din.puertas.find(p => p.actor.nombre === ${strcode(TORRE.puertas.cima)}).f === 1`)
  await pagina.keyboard.down('KeyW')
  await pagina.waitForFunction("__qvr.nivel?.id === 'cima' && __qvr.juego && !__qvr.trabas.carga", null, {
    timeout: 90_000,
  })
  await pagina.keyboard.up('KeyW')
  const [x, y, z] = p.map(v => v * 1000)
  await pagina.evaluate(
    `__qvr.guion.op.cargar('torre', { m: ${strcode(mapa!)}, p: [${x}, ${y! + 1100}, ${z}], rot: ${rumbo}, n: false })`,
  )
  await hasta("__qvr.nivel?.id === 'torre' && juego && !trabas.carga && torre.torvane?.seccion === 2")
  expect(await pagina.evaluate('__qvr.rig.position.y')).toBeCloseTo(ARCHIVO + p[1])
  expect(errores.filter(e => !e.includes('404'))).toEqual([])
})

test('who dies in the archive without a session goes on from the pipes before it', {
  timeout: 180_000,
}, async () => {
  await poner(0, ARCHIVO, 4, 0)
  // The script has heard of it and taken its save point.
  await hasta(`__qvr.guion.sv.get('$s:L000e') === ${strcode(TORRE.mapas[2])}`)
  await pagina.evaluate('__qvr.juego.activo = true, __qvr.juego.vida = 0')
  await hasta('juego.muerto')
  await empezarDeNuevo(pagina)
  await hasta('torre.torvane?.seccion === 2')
  await pagina.waitForTimeout(1000)
  expect(await pagina.evaluate('__qvr.rig.position.toArray()')).toEqual([
    expect.closeTo(5.2, 1),
    expect.closeTo(ARCHIVO - 0.4, 1),
    expect.closeTo(-9.5, 1),
  ])
})
