// What moves in a stage, as a player meets it: he rides a lift with a crate, is let through one door, finds
// another shut until the script opens it, and hears a shutter come down behind him.
import type { Page } from 'playwright-core'
import { expect, test } from 'vitest'
import { BOMBAS } from '../muestra/escenarios/bombas'
import { PRUEBA } from '../muestra/escenarios/prueba'
import { strcode } from '../visor/comun/hash'
import { abrirEscenario, cuadros, hasta, jugada, MINIMA, mientras, poner, sinDibujo } from './sitio'

const ESTE = -Math.PI / 2
const NORTE = 0

/**
 * Opens a stage with guards and drawing switched off. The caller has to run cerrar itself once its
 * checks are done.
 */
async function entrar(st: string) {
  const { pagina, errores, cerrar } = await abrirEscenario(st, MINIMA)
  // Guards have tests of their own.
  await pagina.evaluate('__qvr.juego.activo = false')
  await sinDibujo(pagina)
  return { pagina, errores, cerrar }
}

const lugar = (pagina: Page) => pagina.evaluate<number[]>('window.__qvr.rig.position.toArray()')

/** Pushes on for a while, and comes no further. */
async function empujar(pagina: Page, tecla: string): Promise<number[]> {
  await pagina.keyboard.down(tecla)
  // The wait is a fixed number of frames, because there is no condition to wait for when something
  // blocks the way; the caller judges by the place he got to.
  await cuadros(pagina, 23)
  await pagina.keyboard.up(tecla)
  return lugar(pagina)
}

test('up with the lift and a crate, chosen with the pointer; then through the door', async () => {
  const { pagina, errores, cerrar } = await entrar('prueba')
  const [x, , z] = PRUEBA.lugarAscensor
  await poner(pagina, [x, 0, z + 2.2], NORTE)
  await mientras(pagina, 'KeyW', `__qvr.rig.position.z < ${z + 0.6}`)
  // The key stays down for 300 ms between press and release, long enough for slow frames to see it
  // held.
  await pagina.keyboard.press('KeyG', { delay: 300 })
  await hasta(pagina, '__qvr.din.ascensorUI.visible')
  expect(await pagina.locator('#ascensor-menu canvas').isVisible()).toBe(true)
  const agachado = () => pagina.evaluate('window.__qvr.trabas.agachado')
  await cuadros(pagina, 10)
  // Leaves the menu, and doesn't crouch.
  await pagina.keyboard.press('KeyC')
  await hasta(pagina, '!__qvr.din.ascensorUI.visible')
  expect(await agachado()).toBe(false)

  await pagina.keyboard.press('KeyG', { delay: 300 })
  await hasta(pagina, '__qvr.din.ascensorUI.visible')
  await cuadros(pagina, 10)
  const placa = await pagina.locator('#ascensor-menu canvas').boundingBox()
  if (!placa) throw new Error('no menu')
  // Two steps of the play share these: one notes where he stands once the lift has risen 0.5, a
  // later one compares. The height is skipped, since it goes on changing.
  let [x0, , z0] = [0, 0, 0]
  await jugada(
    pagina,
    // The upper button.
    () => pagina.mouse.click(placa.x + placa.width / 2, placa.y + placa.height * 0.45),
    '__qvr.rig.position.y > 0.5',
    async () => {
      ;[x0, , z0] = await lugar(pagina)
      await pagina.keyboard.down('KeyW')
    },
    '__qvr.trabas.ascensor && __qvr.rig.position.y > 1.5',
    async () => {
      // KeyW has been down since height 0.5, yet x and z must be exactly the same past 1.5; only
      // the height may be any number.
      expect(await lugar(pagina), 'whoever rides stands still').toEqual([x0, expect.any(Number), z0])
      await pagina.keyboard.up('KeyW')
    },
  )
  await hasta(pagina, '!__qvr.trabas.ascensor')
  expect((await lugar(pagina))[1]).toBeCloseTo(3, 1)
  const bulto = strcode(PRUEBA.bulto)
  const alto = `din.mundo.children.find(o => o.userData.actor?.nombre === ${bulto}).position.y`
  expect(await pagina.evaluate(`(({ din }) => ${alto})(window.__qvr)`)).toBeCloseTo(3)
  // The deck carries him; where he stops, a slow machine says.
  await mientras(
    pagina,
    'KeyS',
    `__qvr.rig.position.z > ${z + 1.4} && Math.abs(__qvr.rig.position.y - 3) < 0.01`,
  )

  const [px, , pz] = PRUEBA.lugarPuerta
  await poner(pagina, [px, 0, pz + 2], NORTE)
  // f is 0 for shut and 1 for open. It must be 0 before he sets out and again once he is 1.8 past
  // the door, so it has closed behind him.
  await hasta(pagina, '__qvr.din.puertas[0].f === 0')
  await mientras(pagina, 'KeyW', `__qvr.rig.position.z < ${pz - 1.8}`)
  await hasta(pagina, '__qvr.din.puertas[0].f === 0')
  expect(errores.filter(e => !e.includes('404'))).toEqual([])
  await cerrar()
})

test('the red door waits for the pumps; the shutter opens at a switch and comes down behind him', async () => {
  const { pagina, errores, cerrar } = await entrar('bombas')
  // Gives the text of an expression, not an object: each use looks the actor up again in the page
  // and reads its current f.
  const indice = (lista: string, nombre: string) =>
    `__qvr.din.${lista}.find(p => p.actor.nombre === ${strcode(nombre)})`
  const persiana = indice('persianas', BOMBAS.persiana)
  const roja = indice('puertas', BOMBAS.puertas.norte)

  await poner(pagina, [0, 0, -5.8], NORTE)
  // From z −5.8 he heads for smaller z. Stopping short of −7.2 means shut; from the same spot he
  // later has to get past −8.
  expect((await empujar(pagina, 'KeyW'))[2], 'the red door is shut').toBeGreaterThan(-7.2)

  // Upstairs the current is cut.
  await poner(pagina, [14, 0, -6.2], NORTE)
  await cuadros(pagina, 8)
  await pagina.keyboard.press('KeyG', { delay: 400 })
  await hasta(pagina, `${persiana}.f > 0.9`)
  await poner(pagina, [17, -3.6, 0], ESTE)
  await mientras(pagina, 'KeyW', '__qvr.rig.position.x > 20')
  // The message is sent by hand once he is past x 20, so the shutter comes down with him on the
  // far side. Walking backwards he must then stay beyond 18.2, though he came from 17.
  await pagina.evaluate(
    `window.__qvr.guion.op.mensaje(${strcode(BOMBAS.persiana)}, [0x3a02], { trampa: false, entrada: false, origen: null })`,
  )
  await hasta(pagina, `${persiana}.f === 0`)
  expect((await empujar(pagina, 'KeyS'))[0], 'no way back').toBeGreaterThan(18.2)

  // The pumps' own switch opens the way on.
  await poner(pagina, [23, -3.6, 0], ESTE)
  await cuadros(pagina, 8)
  await pagina.keyboard.press('KeyG', { delay: 400 })
  await hasta(pagina, `${roja}.f === 1`)
  await poner(pagina, [0, 0, -5.8], NORTE)
  await mientras(pagina, 'KeyW', '__qvr.rig.position.z < -8')
  expect(errores.filter(e => !e.includes('404'))).toEqual([])
  await cerrar()
})

test('the lift of the pit comes for whoever is there, though it moved or stood still in an alarm when he came', async () => {
  const { pagina, errores, cerrar } = await entrar('bombas')
  // Here f runs from 0 at the bottom of the pit, height −3.6, to 1 at the top, height 0.
  const lift = '__qvr.din.elevadores[0]'
  await poner(pagina, [6.3, -3.6, 0], ESTE)
  // Down upon his head it doesn't come, and it hasn't forgotten him when he makes room.
  await hasta(pagina, `${lift}.f < 0.9`)
  await mientras(pagina, 'KeyW', '__qvr.rig.position.x > 8')
  await hasta(pagina, `${lift}.f === 0`)

  // The alarm is on before he backs onto the lift. After 75 frames the check wants the alarm still
  // running as well as f at 0, for a lift at rest once the alarm had ended would prove nothing.
  await jugada(
    pagina,
    async () => {
      await pagina.evaluate('__qvr.juego.ponerModo(1)')
      await pagina.keyboard.down('KeyS')
    },
    '__qvr.rig.position.x < 6.8',
    async () => {
      await pagina.keyboard.up('KeyS')
      await pagina.evaluate('globalThis.llego = __qvr.juego.frame')
    },
    '__qvr.juego.frame > llego + 75',
    async () => expect(await pagina.evaluate(`[__qvr.juego.com.modo > 0, ${lift}.f]`)).toEqual([true, 0]),
  )
  await hasta(pagina, `__qvr.juego.com.modo === 0 && ${lift}.f === 1`)
  expect((await lugar(pagina))[1]).toBeCloseTo(0, 1)
  expect(errores.filter(e => !e.includes('404'))).toEqual([])
  await cerrar()
})
