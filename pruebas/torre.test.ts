// The water tower, played with real keys: up its stairs to the third storey, down a hole onto the right one, and up
// with the lift, chosen at its panel.
import type { Page } from 'playwright-core'
import { beforeAll, expect, test } from 'vitest'
import { LLEGADAS } from '../muestra/escenarios/llegadas'
import { ALTO, POZO, TORRE } from '../muestra/escenarios/torre'
import { strcode } from '../visor/comun/hash'
import { empezarDeNuevo } from './navegador'
import { abrirEscenario, cuadros, hasta, MINIMA, mientras, poner, sinDibujo, sinGuardias } from './sitio'

/**
 * Facing this way KeyW leads towards greater z and KeyS back towards smaller z; with a heading of
 * 0 it is the other way round.
 */
const SUR = Math.PI
const GALERIA = ALTO
const ARCHIVO = 2 * ALTO

/**
 * One page serves all tests of the file. Each puts the player where it needs him, but what else
 * they change in the stage stays for the next.
 */
let pagina: Page
let errores: string[]

beforeAll(async () => {
  ;({ pagina, errores } = await abrirEscenario('torre', MINIMA))
  await hasta(pagina, '__qvr.torre.torvane && __qvr.torre.ascensor')
  // Who lives here has tests of his own. Calls would take the keys.
  await sinGuardias(pagina)
  await pagina.evaluate('__qvr.juego.activo = false, __qvr.guion.cola = []')
  await sinDibujo(pagina)
})

const seccion = () => pagina.evaluate('__qvr.torre.torvane.seccion')

test('up both flights of stairs to the archive', async () => {
  const secciones: unknown[] = [await seccion()]
  // Foot of each flight: the first starts on the ground at x = -7.2, the second on the gallery at
  // x = 7.2.
  for (const [x, y] of [
    [-7.2, 0],
    [7.2, GALERIA],
  ] as const) {
    await poner(pagina, [x, y, -7], SUR)
    // First up to within 0.1 of the next floor, then on until z > 4, so that the height is
    // measured on the floor and not on the last steps.
    await mientras(pagina, 'KeyW', `__qvr.rig.position.y > ${y + ALTO - 0.1}`)
    await mientras(pagina, 'KeyW', '__qvr.rig.position.z > 4')
    expect(await pagina.evaluate('__qvr.rig.position.y')).toBeCloseTo(y + ALTO, 1)
    secciones.push(await seccion())
  }
  expect(secciones).toEqual([0, 1, 2])
})

test('whoever falls down the stairwell lands one storey lower', async () => {
  // Half a unit above the archive floor, so that he falls.
  await poner(pagina, [7.2, ARCHIVO + 0.5, 0], SUR)
  await hasta(pagina, '__qvr.trabas.enSuelo && __qvr.rig.position.y < 11')
  // He comes to rest higher than the gallery floor; walking backwards to z < -6.4 then brings him
  // down to it.
  expect(await pagina.evaluate('__qvr.rig.position.y')).toBeGreaterThan(GALERIA)
  await mientras(pagina, 'KeyS', '__qvr.rig.position.z < -6.4')
  expect(await pagina.evaluate('[__qvr.rig.position.y, __qvr.torre.torvane.seccion]')).toEqual([
    expect.closeTo(GALERIA),
    1,
  ])
})

test('up with the lift: its panel takes keys and pointer, its gate opens above', async () => {
  const [x, z] = POZO.medio
  await poner(pagina, [x, 0, z - 3], SUR)
  await hasta(pagina, '__qvr.torre.ascensor.estado === 0')
  await mientras(pagina, 'KeyW', `__qvr.rig.position.z > ${z}`)
  await pagina.keyboard.press('KeyG', { delay: 300 })
  await hasta(pagina, '__qvr.torre.ascensor.vista && __qvr.trabas.jefe')
  await cuadros(pagina, 19)
  // Beside the buttons: he leaves it.
  await pagina.mouse.click(20, 100)
  await hasta(pagina, '!__qvr.torre.ascensor.vista && !__qvr.trabas.jefe')

  await pagina.keyboard.press('KeyG', { delay: 300 })
  await hasta(pagina, '__qvr.torre.ascensor.vista')
  await cuadros(pagina, 19)
  await pagina.keyboard.press('ArrowUp', { delay: 200 })
  await hasta(pagina, '__qvr.torre.ascensor.sel === 0')
  await pagina.keyboard.press('Enter', { delay: 200 })
  // The ride goes through the section of the gallery. Waiting for it first shows that he travels
  // there instead of being set down at the top.
  await hasta(pagina, '__qvr.torre.torvane.seccion === 1')
  await hasta(pagina, '__qvr.torre.ascensor.estado === 2 && !__qvr.trabas.jefe')
  expect(await pagina.evaluate('__qvr.rig.position.y')).toBeCloseTo(ARCHIVO, 1)
  // He walked in facing greater z, so he leaves backwards. A closed gate would keep him from
  // getting this far.
  await mientras(pagina, 'KeyS', `__qvr.rig.position.z < ${z - 2.6}`)
  expect(await seccion()).toBe(2)
})

test("through the foreman's door and back: he stands before it, two storeys up", async () => {
  const { p, rumbo, mapa } = LLEGADAS.torreArriba
  // The height in p counts from the upper floor, so the two storeys are added here.
  await poner(pagina, [p[0], ARCHIVO + p[1], p[2]], 0)
  await hasta(
    pagina,
    `__qvr.din.puertas.find(p => p.actor.nombre === ${strcode(TORRE.puertas.cima)}).f === 1`,
  )
  await mientras(pagina, 'KeyW', "__qvr.nivel?.id === 'cima' && __qvr.juego && !__qvr.trabas.carga")
  // The script's call takes thousandths of a unit. Its height comes from p alone, without the two
  // storeys; that he still arrives up there is what the section and the height below check.
  const [x, y, z] = p.map(v => v * 1000)
  await pagina.evaluate(
    `__qvr.guion.op.cargar('torre', { m: ${strcode(mapa!)}, p: [${x}, ${y! + 1100}, ${z}], rot: ${rumbo}, n: false })`,
  )
  await hasta(
    pagina,
    "__qvr.nivel?.id === 'torre' && __qvr.juego && !__qvr.trabas.carga && __qvr.torre.torvane?.seccion === 2",
  )
  expect(await pagina.evaluate('__qvr.rig.position.y')).toBeCloseTo(ARCHIVO + p[1], 1)
  expect(errores.filter(e => !e.includes('404'))).toEqual([])
})

test('who dies in the archive without a session goes on from the pipes before it', async () => {
  await poner(pagina, [0, ARCHIVO, 4], 0)
  // The script has heard of it and taken its save point.
  await hasta(pagina, `__qvr.guion.sv.get('$s:L000e') === ${strcode(TORRE.mapas[2])}`)
  // The game was switched off for the other tests; it has to run again for him to die of having no
  // life left.
  await pagina.evaluate('__qvr.juego.activo = true, __qvr.juego.vida = 0')
  await hasta(pagina, '__qvr.juego.muerto')
  await empezarDeNuevo(pagina)
  await hasta(pagina, '__qvr.torre.torvane?.seccion === 2')
  await cuadros(pagina, 13)
  // Not the spot where he died, which was x = 0 and z = 4, but one 0.4 below the archive floor.
  expect(await pagina.evaluate('__qvr.rig.position.toArray()')).toEqual([
    expect.closeTo(5.2, 1),
    expect.closeTo(ARCHIVO - 0.4, 1),
    expect.closeTo(-9.5, 1),
  ])
})
