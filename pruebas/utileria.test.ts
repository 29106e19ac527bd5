// Breaks what can be broken, with real keys: a way through a pane, and three drums with one magazine.
import type { Page } from 'playwright-core'
import { expect, test } from 'vitest'
import { elegirEscenario } from './navegador'
import { abrirEscenario, CHICA, cuadros, hasta, jugada, mientras, poner, sinGuardias } from './sitio'

let pagina: Page
let errores: string[]

async function entrar(st: string): Promise<void> {
  ;({ pagina, errores } = await abrirEscenario(st, CHICA))
  await sinGuardias(pagina)
  await pagina.evaluate(`{
    globalThis.cuantos = tipo => __qvr.din.extras.actores.filter(x => x.a.tipo === tipo).length
  }`)
}

/** The eyes follow with the next frame. */
async function pararse(x: number, z: number, yaw = 0, pitch = 0): Promise<void> {
  await poner(pagina, [x, 0, z], yaw, pitch)
  await cuadros(pagina, 2)
}

/** The pistol fires when the button comes up. A press that was needed for something else doesn't count. */
async function disparar(): Promise<void> {
  const balas = () => pagina.evaluate<number>('__qvr.inventario.armas[0]')
  const habia = await balas()
  for (let i = 0; i < 5 && (await balas()) === habia; i++) {
    await mientras(pagina, 'KeyJ', '__qvr.armas.tervikListo')
    await hasta(pagina, '!__qvr.armas.tervikListo')
  }
}

test('three shots make a way of a pane', async () => {
  await entrar('vivero')
  await pararse(0, 13)
  await pagina.keyboard.down('KeyW')
  await hasta(pagina, '__qvr.rig.position.z < 11.6')
  await cuadros(pagina, 8)
  expect(await pagina.evaluate<number>('__qvr.rig.position.z'), 'the pane stands').toBeGreaterThan(11)
  await pagina.keyboard.up('KeyW')

  const panos = await pagina.evaluate<number>("cuantos('GLASS')")
  for (const quedan of [panos, panos, panos - 1]) {
    await disparar()
    await expect.poll(() => pagina.evaluate("cuantos('GLASS')")).toBe(quedan)
  }
  await mientras(pagina, 'KeyW', '__qvr.rig.position.z < 10')
  expect(errores.filter(e => !e.includes('404'))).toEqual([])
  await pagina.context().close()
})

test('one drum sets off the next; who stands beside them is hurt, and the others come', async () => {
  await entrar('salina')
  await pagina.evaluate(`{
    __qvr.inventario.darTodo()
    __qvr.inventario.equiparArma(0)
    globalThis.enteros = () => __qvr.din.extras.blancos.filter(b => b.x.a.tipo === 'DRUMCAN').length
  }`)
  await pararse(18.3, 21.5, 0, -0.2)
  await disparar()
  await disparar()
  expect(await pagina.evaluate('enteros()')).toBe(3)
  // They would come for the noise and stand in the way.
  await pagina.evaluate(`{
    globalThis.cerca = traer(3, 19.7, 0, 18)
    globalThis.lejos = traer(2, 12, 0, -11, true)
    globalThis.antes = cerca.vital
  }`)
  await disparar()
  await hasta(pagina, 'enteros() === 0')
  await hasta(pagina, 'cerca.vital < antes')
  await hasta(pagina, '__qvr.juego.modo > 0 || lejos.o.position.z > -9')
  expect(errores.filter(e => !e.includes('404'))).toEqual([])
  await pagina.context().close()
})

test('what broke leaves nothing behind in the next stage', async () => {
  await entrar('prueba')
  /** So many of each kind live and break; then the stage begins anew. */
  const vuelta = async (n: number) => {
    await pagina.evaluate(`{
      const tipos = ['GLASS', 'CHAIR', 'MONITOR1', 'PAPER', 'DRUMCAN', 'TEXTURE']
      const X = __qvr.din.extras
      globalThis.hechos = 0
      for (const [i, tipo] of Array(${n}).fill(tipos).flat().entries()) {
        const opts = { s: [500, 500, 0], I: [[...X.lamp.keys()].map(k => parseInt(k, 16))[0]] }
        const a = { tipo, nombre: 900 + i, p: [i * 1500, 1000, 4000], d: [0, 0, 0], opts }
        X.crear({ ...a, valores: [i * 1500, 1000, 4000, 0, 0, 0, 400, 400] }).then(() => hechos++)
      }
    }`)
    await hasta(pagina, `hechos === ${6 * n}`)
    const romper = `{
      const X = __qvr.din.extras
      for (const b of [...X.blancos]) X.explosion(b.centro)
      X.meltDie([0, 1000, 4000], 6)
    }`
    await jugada(pagina, () => pagina.evaluate(romper), '__qvr.din.extras.efectos.length > 3')
    await hasta(pagina, '__qvr.din.extras.efectos.length === 0')
    await pagina.evaluate('{ globalThis.viejo = __qvr.din }')
    await elegirEscenario(pagina, 'prueba')
    await hasta(pagina, '__qvr.din && __qvr.din !== viejo && __qvr.juego && !__qvr.trabas.carga')
    await cuadros(pagina, 9)
    return pagina.evaluate<{ geometries: number; textures: number }>('({ ...__qvr.R.info.memory })')
  }
  const antes = await vuelta(1)
  const despues = await vuelta(4)
  // A picture more or less draws one thing more or less; what stays behind would do so four times.
  expect(despues.geometries).toBeLessThanOrEqual(antes.geometries + 2)
  expect(despues.textures).toBeLessThanOrEqual(antes.textures + 2)
  expect(errores.filter(e => !e.includes('404'))).toEqual([])
})
