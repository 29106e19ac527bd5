// Lights that are drawn together: each shines in its own place and in its own strength.
import { expect, inject, test } from 'vitest'
import { abrirCongelada, avanzar, fotografiar, type Punto } from './congelada'
import { navegador } from './sitio'

const CANAL: Punto = [-26.5, -0.07, 0]

// Both meshes are found by their traits: the glows by their render order, the rings by a colour
// attribute on the geometry, looked up only after a ring has been asked for.
test('glows face the eye from every side; a ring on the water spreads and fades', async () => {
  const { pagina, errores, cerrar } = await abrirCongelada(navegador, `${inject('sitio')}visor/?esc=salina`)
  await pagina.evaluate(`{
    const luces = __qvr.din.mundo.children.filter(o => o.isInstancedMesh)
    globalThis.halos = luces.find(o => o.renderOrder === 6)
    __qvr.din.onda(${CANAL}, 4096)
    globalThis.aros = __qvr.din.mundo.children.find(o => o.isInstancedMesh && o.geometry.attributes.color)
  }`)
  /** Pixels that it makes brighter, and by how much in all. */
  const luz = async (que: string, ojo: Punto, mira: Punto) => {
    const con = await fotografiar(pagina, ojo, mira)
    await pagina.evaluate(`${que}.material.visible = false`)
    const sin = await fotografiar(pagina, ojo, mira)
    await pagina.evaluate(`${que}.material.visible = true`)
    // Compares one byte in four, the green one, and keeps gains only: 90 with the mesh and 60
    // without counts as one pixel and 30.
    const mas = Array.from(con.bytes, (b, i) => b - sin.bytes[i]).filter((d, i) => i % 4 === 1 && d > 0)
    return { area: mas.length, suma: mas.reduce((s, d) => s + d, 0) }
  }

  await avanzar(pagina, 12)
  // The hundredth keeps the eye from standing exactly above its target, where the view direction
  // would be parallel to the up axis.
  const arriba: Punto = [CANAL[0], 6, 0.01]
  const joven = await luz('aros', arriba, CANAL)
  await avanzar(pagina, 36)
  const vieja = await luz('aros', arriba, CANAL)
  expect(joven.area).toBeGreaterThan(20)
  expect(vieja.area).toBeGreaterThan(2 * joven.area)
  // Light per pixel, not the total: a ring that spreads covers more pixels, so its sum alone would
  // not show that it fades.
  expect(vieja.suma / vieja.area).toBeLessThan(joven.suma / joven.area)

  // Elements 12 to 14 of a column-major matrix are its translation: the place of the first glow.
  const [x, y, z] = await pagina.evaluate<Punto>('[...halos.instanceMatrix.array.slice(12, 15)]')
  const lados = [
    [x, y, z + 5],
    [x + 5, y, z + 0.01],
    [x, y - 2.5, z + 2],
  ] as const
  for (const ojo of lados) expect((await luz('halos', ojo, [x, y, z])).area, `${ojo}`).toBeGreaterThan(300)
  expect(errores).toEqual([])
  await cerrar()
})
